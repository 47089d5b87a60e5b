#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "gamedata/ElementType.h"
#include "gamedata/StatType.h"
#include "protocol/commanderskills.h"

namespace corvane {

class BattleEntity;
class QxCurrency_Pair;

/// A player's commander skills, which are bonuses for all heroes of an element or a faction, bought level by level. A
/// skill is named after the stat or the two stats that it raises, such as "armor_power".
class CommanderSkillsManager {
 public:
  using Skill = QxCommanderSkills_Skill;
  using Requirement = QxCommanderSkills_Requirement;

  /// Elements and factions that have skills, in the order of their tabs.
  static constexpr std::string_view ELEMENTS[] = {"fire", "water", "nature", "dark", "light", "shadow", "ethereal"};
  static constexpr std::string_view FACTIONS[] = {"imperium", "enlightened", "nomad", "mechborn", "voidspawn"};

  void Init(const QxCommanderSkills_SkillWallet& wallet);
  void UpdateSkill(const Skill& skill);

  // Names are those of the tables, in any letter case. An empty name means no element or no faction.
  /// Returns null if the player has never bought this skill.
  const Skill* GetSkill(std::string_view element, std::string_view faction, std::string_view stat) const;
  std::int32_t GetSkillLevel(std::string_view element, std::string_view faction, std::string_view stat) const;
  std::vector<Skill> GetSkills(std::string_view element, std::string_view faction) const;
  const std::vector<Skill>& GetAllSkills() const { return skills_; }
  /// True if another skill must be raised first.
  bool IsSkillLocked(std::string_view element, std::string_view faction, std::string_view stat) const;
  /// True if the local player can pay for the next level, or if there is no next level.
  bool CanAffordUpgrade(std::string_view element, std::string_view faction, std::string_view stat) const;

  /// Returns the bonus of all skills to a stat of the hero, in points or percent.
  float GetCombinedCommanderSkillsStat(StatType type, const BattleEntity& hero) const;

  // --- game data ---
  static std::int32_t GetMaxSkillLevel();
  static bool IsLevelValid(std::int32_t level);
  static std::vector<std::string> GetStatsForElementAndFaction(std::string_view element, std::string_view faction);
  static float GetModForLevel(std::string_view affectedStat, std::int32_t level);
  /// Returns an empty list if the level does not exist.
  static std::vector<QxCurrency_Pair> GetUpgradeCostForLevel(std::int32_t level, bool isElemental);

  static bool RequirementMatches(const Requirement& requirement, std::string_view element, std::string_view faction);

 private:
  const StatValues& BonusesFor(ElementType element, FactionType faction) const;

  std::vector<Skill> skills_;
  struct Bonuses {
    ElementType element;
    FactionType faction;
    StatValues values;
  };
  mutable std::vector<Bonuses> bonuses_;  // filled on demand
};

}  // namespace corvane
