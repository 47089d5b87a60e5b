#pragma once

#include "battle/abilities/AbilityPassiveEffect_React.h"

namespace corvane {

/// Counts events. Damage modifiers can read and reset the counter, and an effect can show it.
struct AbilityPassiveEffect_Counter : AbilityPassiveEffect_React {
  bool showReactCounter = false;
  bool countsDown = false;
  bool consumeOnReact = false;
  void Describe(Fields& f) override;
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_Counter>(); }
  void stageBegin(PassiveUse& use, MissionInstance& mission, int stage, Show& show, AttackRecord* record,
                  StageBeginPhase phase) const override;

  /// The name by which modifiers find the counter.
  virtual std::string_view GetCounterType() const { return {}; }
  void ConsumeCounter(PassiveUse& use, MissionInstance& mission, Show& show) const;

 protected:
  void IncrementCounter(PassiveUse& use, MissionInstance& mission, Show& show) const;

 private:
  void UpdateVisualCounter(PassiveUse& use, MissionInstance& mission, Show& show, bool rebuild) const;
};

/// Counts hits on its owner, or on the whole team without `selfOnly`.
struct AbilityPassiveEffect_HitCounter final : AbilityPassiveEffect_Counter {
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_HitCounter>(); }
  std::string_view GetCounterType() const override { return "hit"; }
  void reactToHit(PassiveUse& use, MissionInstance& mission, BattleEntity& target, AttackPacket& packet,
                  AttackPhase phase, Show& show, AttackRecord* record) const override;
};

/// Counts the turns of all units.
struct AbilityPassiveEffect_TurnCounter final : AbilityPassiveEffect_Counter {
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_TurnCounter>(); }
  std::string_view GetCounterType() const override { return "turn"; }
  void turnBegin(PassiveUse& use, MissionInstance& mission, Show& show, AttackRecord* record) const override;
};

/// Returns the value of a unit's counter, or 0 if it has none.
std::int32_t ReadCounter(BattleEntity& unit, std::string_view counterType, bool consume, MissionInstance& mission,
                         Show& show);

}  // namespace corvane
