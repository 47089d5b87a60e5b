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

/// A player's commander skills: bonuses for all heroes of an element or of a faction, bought level by level. A skill is
/// named after the stat that it raises, or after two: "armor_power".
class CommanderSkillsManager {
 public:
  using Skill = QxCommanderSkills_Skill;
  using Requirement = QxCommanderSkills_Requirement;

  /// Those that have skills, in the order of their tabs.
  static constexpr std::string_view ELEMENTS[] = {"fire", "water", "nature", "dark", "light", "shadow", "ethereal"};
  static constexpr std::string_view FACTIONS[] = {"imperium", "enlightened", "nomad", "mechborn", "voidspawn"};

  void Init(const QxCommanderSkills_SkillWallet& wallet);
  void UpdateSkill(const Skill& skill);

  // Names are those of the tables, in any letter case; an empty one stands for no element, or no faction.
  /// Null when the player has never bought it.
  const Skill* GetSkill(std::string_view element, std::string_view faction, std::string_view stat) const;
  std::int32_t GetSkillLevel(std::string_view element, std::string_view faction, std::string_view stat) const;
  std::vector<Skill> GetSkills(std::string_view element, std::string_view faction) const;
  const std::vector<Skill>& GetAllSkills() const { return skills_; }
  /// Another skill must be raised first.
  bool IsSkillLocked(std::string_view element, std::string_view faction, std::string_view stat) const;
  /// Whether the local player can pay for its next level; true when there is none.
  bool CanAffordUpgrade(std::string_view element, std::string_view faction, std::string_view stat) const;

  /// What all skills together give to a stat of the hero, in points or percent.
  float GetCombinedCommanderSkillsStat(StatType type, const BattleEntity& hero) const;

  // --- of the tables ---
  static std::int32_t GetMaxSkillLevel();
  static bool IsLevelValid(std::int32_t level);
  static std::vector<std::string> GetStatsForElementAndFaction(std::string_view element, std::string_view faction);
  static float GetModForLevel(std::string_view affectedStat, std::int32_t level);
  /// Nothing for a level that there is not.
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
  mutable std::vector<Bonuses> bonuses_;  // as far as they were asked for
};

}  // namespace corvane
