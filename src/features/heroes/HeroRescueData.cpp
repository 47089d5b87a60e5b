/*
 * Builds the rescues from the game data and derives their progress from completed quests. No
 * progress is stored: each query asks ConditionsChecker again, so results follow the player's
 * quests.
 */
#include "features/heroes/HeroRescueData.h"

#include "account/ConditionsChecker.h"
#include "gamedata/GameData.h"

namespace corvane {
namespace {

bool IsFound(const HeroRescueData::Part& part) {
  return ConditionsChecker::HasMetAllConditions("quest_completed " + part.quest);
}

}  // namespace

HeroRescueData::HeroRescueData(const Row& row) {
  row.Read("herorescue_id", id);
  row.Read("header", header);
  row.Read("blurb", blurb);
  row.Read("icon", icon);
  row.Read("label", label);
  // Columns are numbered from 1 and reading stops at the first gap: hero1, hero2 and hero4 give
  // two parts.
  for (int n = 1; row.Has("hero" + std::to_string(n) + "_name"); ++n) {
    const std::string column = "hero" + std::to_string(n);
    Part part;
    part.name = row.GetOr(column + "_name", "");
    part.quest = row.GetOr(column + "_quest", "");
    // Needs the id read above; "lost_crew" and "ann" give "hero_rescue_lost_crew_ann_header".
    const std::string prefix = "hero_rescue_" + id + '_' + part.name;
    part.header = prefix + "_header";
    part.description = prefix + "_description";
    part.goText = prefix + "_go";
    parts.push_back(std::move(part));
  }
}

// True for a rescue without parts, which therefore is never active.
bool HeroRescueData::isCompleted() const { return std::ranges::all_of(parts, IsFound); }
bool HeroRescueData::isStarted() const { return !parts.empty() && IsFound(parts.front()); }

HeroRescueDataManager::HeroRescueDataManager(const GameData& data) {
  for (const Row row : data.heroRescueData) {
    const HeroRescueData rescue(row);
    rescues_.Put(rescue.id, rescue);
  }
}

// The pointers lead into rescues_ and must not outlive this manager.
std::vector<const HeroRescueData*> HeroRescueDataManager::ActiveHeroRescues() const {
  std::vector<const HeroRescueData*> active;
  for (const auto& [id, rescue] : rescues_)
    if (!rescue.isCompleted()) active.push_back(&rescue);
  return active;
}

bool HeroRescueDataManager::ActiveHeroRescuesHasQuestKey(std::string_view questKey) const {
  // Quests already completed still match while another part of their rescue is open.
  for (const HeroRescueData* rescue : ActiveHeroRescues())
    if (std::ranges::find(rescue->parts, questKey, &HeroRescueData::Part::quest) != rescue->parts.end()) return true;
  return false;
}

}  // namespace corvane
