/*
 * Parses a requirement text into four lists (heroes, archetypes, ranks and elements), tests a team
 * against them and describes them to the player. The constructor first adds every entry and then
 * folds large groups of heroes into archetypes, so the checks and texts see the folded lists. A
 * check works on sorted copies and either uses up requirements until none are left or, in "any"
 * mode, just counts matches. Both text builders share BuildStringList, which hands over one
 * finished text at a time.
 */
#include "account/HeroRequirements.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "foundation/EnumTable.h"
#include "foundation/LocalizationService.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "gamedata/GameData.h"

namespace corvane {
namespace {

/// This many heroes of an archetype are shown as "any" of them.
constexpr std::ptrdiff_t WholeFamily = 5;

/// Elements are capitalised, unlike heroes: "Fire".
std::optional<ElementType> FindElement(std::string_view name) {
  // Only a capital followed by lower-case letters can be an element: "Fire" is looked up as
  // "fire", while "fire" and "FIRE" are rejected and can still be tried as hero names.
  if (name.empty() || name[0] < 'A' || name[0] > 'Z') return std::nullopt;
  const std::string lower = LowerCase(name);
  return lower.substr(1) == name.substr(1) ? FindEnum(lower, elementNames) : std::nullopt;
}

/// Each hero is assigned to the last requirement that it meets. Sorting by rank leaves stronger heroes for stronger
/// requirements.
template <class Req>
bool Take(std::vector<Req>& open, const BattleEntity& hero, bool isTaken) {
  // The lists are sorted by ascending rank, so searching from the end finds the strictest
  // requirement. With ranks 2 and 4 open, a hero of rank 5 takes 4 and one of rank 3 takes 2.
  const auto met = std::find_if(open.rbegin(), open.rend(), [&](const Req& its) { return its.MeetsRequirement(hero); });
  if (met == open.rend()) return false;
  // The base of a reverse iterator points one element further on, so it takes one more step to
  // erase the element that was found.
  if (isTaken) open.erase(std::next(met).base());
  return true;
}

/// Visits each different requirement with its count.
template <class Req, class Visit>
void ForEachKind(const std::vector<Req>& all, Visit&& visit) {
  // A value is visited only where it first occurs, and counted from there: "Fire, Water, Fire"
  // gives Fire with 2, then Water with 1.
  for (auto its = all.begin(); its != all.end(); ++its)
    if (std::find(all.begin(), its, *its) == its) visit(*its, std::count(its, all.end(), *its));
}

std::string Text(std::string_view key, std::initializer_list<FormatArgument> arguments = {}) {
  return Services::Get<LocalizationService>().GetLocalizedString(key, arguments);
}

const HeroData& HeroOf(const ArchetypeReq& req) {
  const auto& heroes = GameData::Current().heroData;
  // The result is dereferenced without a check for the end. This relies on FoldArchetypes, which
  // takes each archetype from a row of this same table.
  return std::ranges::find(heroes, req.archetype, [](const auto& hero) { return hero.second.archetype; })->second;
}

}  // namespace

bool CharacterReq::MeetsRequirement(const BattleEntity& unit) const {
  return (unit.BaseXMLName == xmlName || unit.XmlName() == xmlName) && unit.Rank >= rank;
}
bool ArchetypeReq::MeetsRequirement(const BattleEntity& unit) const {
  return unit.Archetype == archetype && unit.Rank >= rank;
}
bool RankReq::MeetsRequirement(const BattleEntity& unit) const { return unit.Rank >= rank; }
bool ElementReq::MeetsRequirement(const BattleEntity& unit) const {
  return unit.Element == element && unit.Rank >= rank;
}

HeroRequirements::HeroRequirements(std::string text) {
  std::erase(text, ' ');
  if (text.empty()) return;
  for (const std::string_view entry : SplitAll(text, ',')) Add(entry);
  // Must come after all entries are added, since it counts how many heroes share an archetype.
  FoldArchetypes();
}

void HeroRequirements::Add(std::string_view entry) {
  const auto words = SplitAll(entry, ':');
  const std::string_view name = words[0];
  const auto number = [&](std::size_t index) {
    // A missing number means 1 and an unreadable one means 0: "knight_water" has rank 1, "rank:3"
    // has 3 and "rank:x" has 0.
    return index < words.size() ? ParseInteger<std::int32_t>(words[index]).value_or(0) : 1;
  };
  if (EqualsIgnoringCase(name, "settings")) {
    // A bare "settings" changes nothing. "settings:any" keeps the default count of 1, and
    // "settings:any:2" sets it to 2. The position in the text does not matter, because the mode is
    // only read after parsing.
    if (words.size() == 1) return;
    anyIsEnough_ = EqualsIgnoringCase(words[1], "any");
    if (anyIsEnough_ && words.size() > 2) anyRequirementCount_ = number(2);
    return;
  }
  const std::int32_t rank = number(1);
  if (name == "rank")
    ranks_.push_back({rank});
  else if (const auto element = FindElement(name))
    elements_.push_back({*element, rank});
  else if (GameData::Current().heroData.Has(name))
    characters_.push_back({std::string(name), rank});
  else
    Logger::Error("unknown hero requirement", Logger::LocalAndRemote,
                  {{"requirementMainPart", std::string(name)}, {"requirementRank", std::to_string(rank)}});
}

void HeroRequirements::FoldArchetypes() {
  const auto family = [](const CharacterReq& req) {
    return ArchetypeReq{GameData::Current().heroData[req.xmlName].archetype, req.rank};
  };
  std::vector<ArchetypeReq> families;
  for (const CharacterReq& req : characters_) families.push_back(family(req));
  // Heroes are grouped by archetype and rank together, so three at rank 2 and two at rank 3 are
  // not folded. Five at the same rank become one requirement that a single hero of that archetype
  // can meet. The loop runs over `families`, so erasing from `characters_` does not disturb it.
  ForEachKind(families, [&](const ArchetypeReq& its, std::ptrdiff_t count) {
    if (count < WholeFamily) return;
    archetypes_.push_back(its);
    std::erase_if(characters_, [&](const CharacterReq& req) { return family(req) == its; });
  });
}

bool HeroRequirements::HasMetRequirements(std::span<const std::shared_ptr<Character>> heroes,
                                          BusyContext busyContext) const {
  // Take erases fulfilled requirements, so it must work on copies.
  auto characters = characters_;
  auto archetypes = archetypes_;
  auto ranks = ranks_;
  auto elements = elements_;
  const auto byRank = [](const auto& a, const auto& b) { return a.rank < b.rank; };
  std::ranges::stable_sort(characters, byRank);
  std::ranges::stable_sort(archetypes, byRank);
  std::ranges::stable_sort(ranks, byRank);
  std::ranges::stable_sort(elements, byRank);
  std::int32_t met = 0;
  for (const auto& hero : heroes) {
    if (!hero || LocalPlayer().IsItemWithIDBusyInContext(hero->uniqueID, busyContext)) continue;
    const bool isTaken = !anyIsEnough_;
    // Each type has its own list, so a fire hero of rank 3 fulfils both "Fire" and "rank:3". In
    // "any" mode nothing is erased, and one hero can add up to 4 to the count.
    met += Take(characters, *hero, isTaken) + Take(archetypes, *hero, isTaken) + Take(ranks, *hero, isTaken) +
           Take(elements, *hero, isTaken);
  }
  if (anyIsEnough_) return met >= anyRequirementCount_;
  // Without any requirements the lists start out empty, and every team passes, even an empty one.
  return characters.empty() && archetypes.empty() && ranks.empty() && elements.empty();
}

// --- texts ---

std::string HeroRequirements::Header(bool always) const {
  if (anyIsEnough_) return Text("event_requires_some", {std::int64_t{anyRequirementCount_}});
  return always ? Text("event_requires") : std::string();
}

std::string HeroRequirements::BuildHeroRegionCellRequirementsList() const {
  std::string line;
  BuildStringList(false, [&](const std::string& text) { line += (line.empty() ? "" : ", ") + text; });
  return Header(true) + line;
}

std::string HeroRequirements::BuildHeroPanelString(bool isRed) const {
  std::string lines = Header(false);
  if (!lines.empty()) lines += '\n';
  // Short texts are used below the header of "any" mode, and long ones where there is no header.
  BuildStringList(!anyIsEnough_, [&](const std::string& text) { lines += text + '\n'; });
  return isRed ? "<color=#FF3854FF>" + lines + "</color>" : lines;
}

void HeroRequirements::BuildStringList(bool useLongStrings,
                                       const std::function<void(const std::string&)>& append) const {
  const auto say = [&](std::string key, std::initializer_list<FormatArgument> arguments) {
    // The key is put together from parts: "hero_rank" in short form becomes
    // "mission_launch_missing_required_hero_rank_short". A new kind of requirement needs texts for
    // both forms.
    append(Text("mission_launch_missing_required_" + key + (useLongStrings ? "" : "_short"), arguments));
  };
  // The short form of a requirement without a minimum rank is just its name.
  const auto name = [&](const char* key, const std::string& text, std::int32_t rank) {
    if (rank > 1)
      say(std::string(key) + "_rank", {text, std::int64_t{rank}});
    else if (useLongStrings)
      say(key, {text});
    else
      append(text);
  };
  ForEachKind(elements_, [&](const ElementReq& its, std::int64_t count) {
    const std::string element = Character::GetLocalizedElementName(its.element);
    if (count == 1)
      name("element", element, 1);
    else if (useLongStrings)
      say("elements", {count, element});
    else
      append(std::to_string(count) + 'x' + element);
  });
  ForEachKind(ranks_, [&](const RankReq& its, std::int64_t count) {
    if (count == 1)
      say("rank", {std::int64_t{its.rank}});
    else
      say("ranks", {count, std::int64_t{its.rank}});
  });
  // Folding adds each archetype and rank only once, so no count is needed here.
  for (const ArchetypeReq& its : archetypes_) name("archetype", Text(HeroOf(its).classNameKey), its.rank);
  for (const CharacterReq& its : characters_)
    name("hero", Text(GameData::Current().heroData[its.xmlName].heroNameKey), its.rank);
}

}  // namespace corvane
