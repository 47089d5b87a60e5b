#pragma once

#include "battle/abilities/AbilityPassiveEffect.h"
#include "battle/abilities/TargetChar.h"

namespace corvane {

struct AbilitySecondaryEffect;

/// Applies effects at certain times.
struct AbilityPassiveEffect_BuffEffect final : AbilityPassiveEffect {
  enum class RefreshInterval : std::int32_t { MissionBegin, StageBegin, TurnBegin, StageTurnBegin };

  Rules<AbilitySecondaryEffect> effects;
  RefreshInterval refreshInterval = RefreshInterval::MissionBegin;
  StageBeginPhase applicationPhase{2};  ///< `Debuffs`
  bool refreshOnResurrect = false;
  void Describe(Fields& f) override;
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_BuffEffect>(); }
  Rules<AbilitySecondaryEffect>* effectList() override { return &effects; }
  void missionBegin(PassiveUse& use, MissionInstance& mission, Show& show) const override;
  void stageBegin(PassiveUse& use, MissionInstance& mission, int stage, Show& show, AttackRecord* record,
                  StageBeginPhase phase) const override;
  void selfTurnBegin(PassiveUse& use, MissionInstance& mission, Show& show, AttackRecord* record) const override;
  void resurrect(PassiveUse& use, MissionInstance& mission, Show& show, AttackRecord* record) const override;

 private:
  void attachToTargets(PassiveUse& use, MissionInstance& mission, Show& show, AttackRecord* record) const;
};

/// Raises a stat of its owner or the whole team from the start of the mission.
struct AbilityPassiveEffect_StatBuff final : AbilityPassiveEffect {
  StatType stat = StatType::None;
  float perc = 0;
  bool party = true;
  std::vector<std::string> basedonXMLs;  ///< requires living heroes of these definitions in the team
  bool useMult = false;                  ///< applies once for each of them
  bool isAdditive = false;
  float baseCount = 0;
  void Describe(Fields& f) override;
  void Begin(PassiveUse& use) const override { use.value = perc; }
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_StatBuff>(); }
  void missionBegin(PassiveUse& use, MissionInstance& mission, Show& show) const override;
};

/// Adds a fraction of one of its owner's stats to the same or another stat.
struct AbilityPassiveEffect_StatMod final : AbilityPassiveEffect {
  StatType modifiedStat = StatType::None;
  StatType baseStat = StatType::None;
  float perc = 0;
  float max = 10000;
  void Describe(Fields& f) override;
  Hooks Answers() const override { return baseStat == StatType::None ? Hook::Stats : Hook::StatsAtRead; }
  void AddStats(const PassiveUse& use, StatSums& sums) const override;
  float getStatMod(const PassiveUse& use, StatType stat) const override;
};

/// Restricts the attackers by element and faction, instead of the owner.
struct AttackRestriction : AbilityPassiveEffect {
 protected:
  bool IsMeant(const PassiveUse& use, const AttackPacket& packet) const;
};

struct AbilityPassiveEffect_DamageReduction final : AttackRestriction {
  float amount = 0;
  /// Unit whose stat decides; "self" also raises the owner's damage reduction.
  TargetChar targetChar = TargetChar::Target;
  StatType targetStat = StatType::None;
  float targetScalingFactor = 1;
  Compare thresholdCompare = Compare::LessThanOrEqual;
  TargetChar thresholdChar = TargetChar::Target;
  StatType thresholdStat = StatType::None;
  float thresholdScalingFactor = 0;
  void Describe(Fields& f) override;
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_DamageReduction>(); }
  void AddStats(const PassiveUse& use, StatSums& sums) const override;
  void checkDamage(PassiveUse& use, MissionInstance& mission, AttackPacket& packet, Show& show) const override;
};

/// Limits the damage of a hit.
struct AbilityPassiveEffect_DamageLimit final : AttackRestriction {
  float flatLimit = std::numeric_limits<float>::max();
  float percentlimit = 1;  ///< relative to the owner's health; never rises again during the battle
  std::string floatyTextStr;
  void Describe(Fields& f) override;
  void Begin(PassiveUse& use) const override { use.value = flatLimit; }
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_DamageLimit>(); }
  void checkFinalDamage(PassiveUse& use, MissionInstance& mission, AttackPacket& packet, Show& show) const override;
};

/// Prevents a single hit from reducing health below a fraction.
struct AbilityPassiveEffect_DamageThresholdLimit final : AttackRestriction {
  float limit = 0;
  TargetChar targetChar = TargetChar::Target;
  float targetScalingFactor = 1;
  Compare thresholdCompare = Compare::LessThanOrEqual;
  TargetChar thresholdChar = TargetChar::Target;
  float thresholdScalingFactor = 0;
  std::string floatyTextStr;
  void Describe(Fields& f) override;
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_DamageThresholdLimit>(); }
  void checkFinalDamage(PassiveUse& use, MissionInstance& mission, AttackPacket& packet, Show& show) const override;
};

/// Stronger attack at high health, stronger defence at low health.
struct AbilityPassiveEffect_Ferret final : AbilityPassiveEffect {
  float threshold = 0.5f;
  void Describe(Fields& f) override;
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_Ferret>(); }
  void stageBegin(PassiveUse& use, MissionInstance& mission, int stage, Show& show, AttackRecord* record,
                  StageBeginPhase phase) const override;
  void takeDamage(PassiveUse& use, MissionInstance& mission, BattleEntity& damaged, AttackPacket& packet,
                  Show& show) const override;
  void takeHealing(PassiveUse& use, MissionInstance& mission, BattleEntity* healer, float amount,
                   Show& show) const override;

 private:
  bool IsInAttackMode(const BattleEntity& owner) const;
  void SetMode(const PassiveUse& use, MissionInstance& mission, Show& show, AttackRecord* record) const;
};

struct AbilityPassiveEffect_InitiativeMod final : AbilityPassiveEffect {
  float mod = 0;
  void Describe(Fields& f) override;
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_InitiativeMod>(); }
  float checkInit(PassiveUse&, MissionInstance&, float amount, Show&) const override { return amount * (1 + mod); }
};

}  // namespace corvane
