#include "features/heroes/CommanderSkillsManager.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "battle/units/BattleEntity.h"
#include "foundation/EnumTable.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "gamedata/RewardTexts.h"

namespace corvane {
namespace {

/// Alternative names of some stats in skills.
constexpr std::pair<StatType, std::string_view> alternativeStatNames[] = {{StatType::HP, "health"},
                                                                          {StatType::Dodge, "block"},
                                                                          {StatType::Amp, "critmult"},
                                                                          {StatType::HealingOutputBoost, "healingdone"},
                                                                          {StatType::AllDamage, "damagedone"}};

std::optional<StatType> StatCalled(std::string_view name) {
  const auto stat = FindEnum(name, alternativeStatNames);
  return stat ? stat : FindEnum(name, statTypeNames);
}

/// Resolves a cell of the requirements: "same", "all", or a name.
std::vector<std::string_view> Meant(std::string_view cell, std::string_view inView,
                                    std::span<const std::string_view> all) {
  if (cell == "all") return {all.begin(), all.end()};
  return {cell == "same" ? inView : cell};
}

}  // namespace

void CommanderSkillsManager::Init(const QxCommanderSkills_SkillWallet& wallet) {
  skills_ = wallet.skills;
  bonuses_.clear();
}

void CommanderSkillsManager::UpdateSkill(const Skill& skill) {
  const auto known = std::ranges::find_if(skills_, [&](const Skill& its) {
    return its.affectedStat == skill.affectedStat && its.requirement == skill.requirement;
  });
  if (known == skills_.end())
    skills_.push_back(skill);
  else
    *known = skill;
  bonuses_.clear();
}

bool CommanderSkillsManager::RequirementMatches(const Requirement& requirement, std::string_view element,
                                                std::string_view faction) {
  return (requirement.element.empty() || EqualsIgnoringCase(requirement.element, element)) &&
         (requirement.faction.empty() || EqualsIgnoringCase(requirement.faction, faction));
}

const CommanderSkillsManager::Skill* CommanderSkillsManager::GetSkill(std::string_view element,
                                                                      std::string_view faction,
                                                                      std::string_view stat) const {
  const auto skill = std::ranges::find_if(skills_, [&](const Skill& its) {
    return EqualsIgnoringCase(its.affectedStat, stat) && RequirementMatches(its.requirement, element, faction);
  });
  return skill == skills_.end() ? nullptr : &*skill;
}

std::int32_t CommanderSkillsManager::GetSkillLevel(std::string_view element, std::string_view faction,
                                                   std::string_view stat) const {
  const Skill* skill = GetSkill(element, faction, stat);
  return skill ? skill->level : 0;
}

std::vector<CommanderSkillsManager::Skill> CommanderSkillsManager::GetSkills(std::string_view element,
                                                                             std::string_view faction) const {
  std::vector<Skill> found;
  std::ranges::copy_if(skills_, std::back_inserter(found),
                       [&](const Skill& skill) { return RequirementMatches(skill.requirement, element, faction); });
  return found;
}

bool CommanderSkillsManager::IsSkillLocked(std::string_view element, std::string_view faction,
                                           std::string_view stat) const {
  const Row row = GameData::Current().commanderSkillsRequirements[stat];
  const std::string before = row ? row.GetOr("statReq", "") : "";
  if (before.empty()) return false;
  const std::int32_t level = row.GetOr("statReqLvl", 0);
  const std::string itsElement = row.GetOr("element", "");
  const std::string itsFaction = row.GetOr("faction", "");
  const auto isTooLow = [&](std::string_view ofElement, std::string_view ofFaction) {
    return GetSkillLevel(ofElement, ofFaction, before) < level;
  };
  if (!itsElement.empty())
    return std::ranges::any_of(Meant(itsElement, element, ELEMENTS),
                               [&](std::string_view one) { return isTooLow(one, itsFaction); });
  return !itsFaction.empty() && std::ranges::any_of(Meant(itsFaction, faction, FACTIONS),
                                                    [&](std::string_view one) { return isTooLow({}, one); });
}

bool CommanderSkillsManager::CanAffordUpgrade(std::string_view element, std::string_view faction,
                                              std::string_view stat) const {
  return std::ranges::all_of(
      GetUpgradeCostForLevel(GetSkillLevel(element, faction, stat) + 1, !element.empty()),
      [](const QxCurrency_Pair& price) { return LocalPlayer().currency.CanAffordCurrencyPair(price); });
}

// --- bonuses ---

float CommanderSkillsManager::GetCombinedCommanderSkillsStat(StatType type, const BattleEntity& hero) const {
  if (skills_.empty() || std::ranges::count(hero.EntityData().disabledCommanderSkills, type)) return 0;
  return BonusesFor(hero.Element, hero.Faction)[type];
}

const StatValues& CommanderSkillsManager::BonusesFor(ElementType element, FactionType faction) const {
  for (const Bonuses& known : bonuses_)
    if (known.element == element && known.faction == faction) return known.values;
  StatValues& values = bonuses_.emplace_back(Bonuses{element, faction, StatValues()}).values;
  for (const Skill& skill : skills_) {
    if (!RequirementMatches(skill.requirement, convertToString(element, elementNames),
                            convertToString(faction, factionNames)))
      continue;
    const float bonus = GetModForLevel(skill.affectedStat, skill.level);
    for (const std::string_view name : Split(skill.affectedStat, '_'))
      if (const auto stat = StatCalled(name)) values[*stat] += bonus;
  }
  return values;
}

// --- game data ---

float CommanderSkillsManager::GetModForLevel(std::string_view affectedStat, std::int32_t level) {
  const Row row = GameData::Current().commanderSkillsData[affectedStat];
  const std::int32_t maxLevel = row ? row.GetOr("maxLevel", 0) : 0;
  if (maxLevel <= 0) return 0;
  return row.GetOr("maxValue", 0.0f) * static_cast<float>(std::min(maxLevel, level)) / static_cast<float>(maxLevel);
}

std::int32_t CommanderSkillsManager::GetMaxSkillLevel() {
  std::int32_t highest = -1;
  for (const Row row : GameData::Current().commanderSkillsLevels)
    highest = std::max(highest, ParseInteger<std::int32_t>(row.Key()).value_or(highest));
  return highest;
}

bool CommanderSkillsManager::IsLevelValid(std::int32_t level) {
  return GameData::Current().commanderSkillsLevels.Has(std::to_string(level));
}

std::vector<std::string> CommanderSkillsManager::GetStatsForElementAndFaction(std::string_view element,
                                                                              std::string_view faction) {
  std::vector<std::string> stats;
  for (const Row row : GameData::Current().commanderSkillsData) {
    const std::string requirement = row.GetOr("requirement", "");
    if ((requirement == "element" && !element.empty()) || (requirement == "faction" && !faction.empty()))
      stats.push_back(row.GetOr("statType", ""));
  }
  return stats;
}

std::vector<QxCurrency_Pair> CommanderSkillsManager::GetUpgradeCostForLevel(std::int32_t level, bool isElemental) {
  const Row row = GameData::Current().commanderSkillsLevels.Find(std::to_string(level));
  if (!row) return {};
  return getCurrencyPairsFromString(row.GetOr(isElemental ? "elementUpgradeCost" : "factionUpgradeCost", ""));
}

}  // namespace corvane
