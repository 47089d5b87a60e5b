#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "battle/abilities/AbilityPassiveEffect.h"
#include "battle/abilities/PreparedAbility.h"
#include "battle/abilities/TargetSelection.h"

namespace corvane {

class Team;
enum class AreaRestriction : std::int32_t;

/// An ability of a unit. Its rules are shared and include upgrades. State that changes during a battle is stored here.
class Ability {
 public:
  enum class Source : std::int32_t { Xml, Equipment, Jewel };

  Ability(const std::shared_ptr<const AbilityXML>& xml, BattleEntity& owner, std::int32_t upgradeCount,
          std::int32_t indexID);
  Ability(const Ability&) = delete;

  /// The rules, including upgrades and changes by other abilities of the owner.
  const PreparedAbility& rules() const { return *rules_; }
  BattleEntity& parent() const { return *parent_; }

  const std::int32_t indexID;  ///< position among the owner's abilities
  const std::int32_t upgradeLevel;
  Source source = Source::Xml;
  std::int32_t sourceStars = 1;

  const std::int32_t initialCooldown;
  const bool allowsCooldownMod;
  const std::int32_t unlockStars;
  const std::int32_t unlockLevel;
  const bool leaderOnly;
  const bool artifactOnly;
  const bool crownOnly;
  const bool passive;

  std::int32_t cooldownRemaining = 0;  ///< turns; the ability can be used at 0
  std::int32_t uses = 0;
  bool active = true;       ///< false if a restriction disables it in this battle
  float effectiveness = 1;  ///< factor for the values of its effects and passive stats
  std::vector<PassiveUse> passives;
  std::optional<float> actionCamChance;  ///< overrides the default, for tutorials

  const std::string& aiName() const { return rules_->AIName; }
  std::int32_t cooldown() const { return rules_->Cooldown; }
  std::string name() const;
  bool isSelectable() const { return active && !passive && cooldownRemaining < 1; }
  /// -1 means the owner's current value.
  bool isUnlocked(std::int32_t targetStars = -1, std::int32_t targetLevel = -1) const;
  bool IsActiveWithRestrictions(AreaRestriction area, const Team* team);
  bool IsMaxUpgraded() const;
  std::int32_t GetMaxUpgrades() const;
  std::string GetDescription(bool includeExtras, bool includeInitialCooldown, bool onlyShowBase,
                             std::span<const std::int32_t> additionalInstanceLevels = {}) const;
  float GetDynamicDescriptionAmountForLevel(std::int32_t level) const;

  void missionBegin(MissionInstance& mission, AreaRestriction area, const Team& team, Show& show);
  void stageBegin(MissionInstance& mission, int stage, Show& show, AttackRecord* record, StageBeginPhase phase);
  void selfTurnBegin(MissionInstance& mission, Show& show, AttackRecord* record);

  /// Performs one use.
  void apply(MissionInstance& mission, BattleEntity& attacker, BattleEntity& target, AttackRecord& record);
  /// Applies one effect to a unit or its guard.
  void applyEffect(MissionInstance& mission, const AbilitySecondaryEffect& effect, BattleEntity& attacker,
                   BattleEntity& target, Show& show, AttackRecord* record);

  /// Keeps only the units that can be targeted.
  void filterTargets(std::vector<BattleEntity*>& possibles, MissionInstance& mission, bool isAI) const;
  /// Units that the player may aim it at now.
  std::vector<BattleEntity*> TargetsForPlayer(MissionInstance& mission) const;
  bool canHitEnemies() const;
  /// True if one of its standard filters uses one of these groups.
  bool AimsAtAny(std::span<const Targetting> groups) const;
  /// Returns the AI's score for using it on the target.
  std::int32_t evaluateTarget(MissionInstance& mission, BattleEntity& target);
  /// Returns the estimated health of the target afterwards, as a fraction. Negative if the ability does no damage.
  float EstimatedHealthPerc(MissionInstance& mission, BattleEntity& attacker, BattleEntity& target);

 private:
  Ability(std::shared_ptr<const PreparedAbility> rules, BattleEntity& owner, std::int32_t upgradeCount,
          std::int32_t indexID);
  /// Adds rules from another ability of the unit.
  void Extend(const AbilityExternalEffect& external);
  void AddPassives(const std::vector<std::shared_ptr<const AbilityPassiveEffect>>& rules);
  template <class Visit>
  void ForEachPassive(Hook hook, Visit&& visit);

  std::shared_ptr<const PreparedAbility> rules_;
  BattleEntity* parent_;
};

}  // namespace corvane
