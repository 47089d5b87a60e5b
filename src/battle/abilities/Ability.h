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

/// A skill of one unit. Its rules are a shared definition, upgrades worked in; what changes in a battle stands here.
class Ability {
 public:
  enum class Source : std::int32_t { Xml, Equipment, Jewel };

  Ability(const std::shared_ptr<const AbilityXML>& xml, BattleEntity& owner, std::int32_t upgradeCount,
          std::int32_t indexID);
  Ability(const Ability&) = delete;

  /// The rules, as the ability's upgrades and the owner's other abilities have made them.
  const PreparedAbility& rules() const { return *rules_; }
  BattleEntity& parent() const { return *parent_; }

  const std::int32_t indexID;  ///< its place among its owner's abilities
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

  std::int32_t cooldownRemaining = 0;  ///< turns; it can be chosen only at 0
  std::int32_t uses = 0;
  bool active = true;       ///< what restricts it allows it in this battle
  float effectiveness = 1;  ///< of its effects' values and its passive stats
  std::vector<PassiveUse> passives;
  std::optional<float> actionCamChance;  ///< in place of the usual one, for tutorials

  const std::string& aiName() const { return rules_->AIName; }
  std::int32_t cooldown() const { return rules_->Cooldown; }
  std::string name() const;
  bool isSelectable() const { return active && !passive && cooldownRemaining < 1; }
  /// -1 stands for the owner's own.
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

  /// One use.
  void apply(MissionInstance& mission, BattleEntity& attacker, BattleEntity& target, AttackRecord& record);
  /// One effect on one unit, or on who guards it.
  void applyEffect(MissionInstance& mission, const AbilitySecondaryEffect& effect, BattleEntity& attacker,
                   BattleEntity& target, Show& show, AttackRecord* record);

  /// Narrows the units to those at which it may be aimed.
  void filterTargets(std::vector<BattleEntity*>& possibles, MissionInstance& mission, bool isAI) const;
  /// Units that the player may aim it at now.
  std::vector<BattleEntity*> TargetsForPlayer(MissionInstance& mission) const;
  bool canHitEnemies() const;
  /// Whether one of its standard filters asks for one of these groups.
  bool AimsAtAny(std::span<const Targetting> groups) const;
  /// What using it on the target is worth to the AI.
  std::int32_t evaluateTarget(MissionInstance& mission, BattleEntity& target);
  /// The part of its health that the target would keep; negative: the ability does no damage.
  float EstimatedHealthPerc(MissionInstance& mission, BattleEntity& attacker, BattleEntity& target);

 private:
  Ability(std::shared_ptr<const PreparedAbility> rules, BattleEntity& owner, std::int32_t upgradeCount,
          std::int32_t indexID);
  /// Takes over the rules that another ability of the unit has for it.
  void Extend(const AbilityExternalEffect& external);
  void AddPassives(const std::vector<std::shared_ptr<const AbilityPassiveEffect>>& rules);
  template <class Visit>
  void ForEachPassive(Hook hook, Visit&& visit);

  std::shared_ptr<const PreparedAbility> rules_;
  BattleEntity* parent_;
};

}  // namespace corvane
