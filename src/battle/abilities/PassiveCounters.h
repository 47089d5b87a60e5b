#pragma once

#include "battle/abilities/AbilityPassiveEffect_React.h"

namespace corvane {

/// Counts events. A damage modifier can read and spend the count, and its owner may show it as an effect.
struct AbilityPassiveEffect_Counter : AbilityPassiveEffect_React {
  bool showReactCounter = false;
  bool countsDown = false;
  bool consumeOnReact = false;
  void Describe(Fields& f) override;
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_Counter>(); }
  void stageBegin(PassiveUse& use, MissionInstance& mission, int stage, Show& show, AttackRecord* record,
                  StageBeginPhase phase) const override;

  /// By which a modifier finds it.
  virtual std::string_view GetCounterType() const { return {}; }
  void ConsumeCounter(PassiveUse& use, MissionInstance& mission, Show& show) const;

 protected:
  void IncrementCounter(PassiveUse& use, MissionInstance& mission, Show& show) const;

 private:
  void UpdateVisualCounter(PassiveUse& use, MissionInstance& mission, Show& show, bool rebuild) const;
};

/// Hits on its owner's side.
struct AbilityPassiveEffect_HitCounter final : AbilityPassiveEffect_Counter {
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_HitCounter>(); }
  std::string_view GetCounterType() const override { return "hit"; }
  void reactToHit(PassiveUse& use, MissionInstance& mission, BattleEntity& target, AttackPacket& packet,
                  AttackPhase phase, Show& show, AttackRecord* record) const override;
};

/// Turns of everybody.
struct AbilityPassiveEffect_TurnCounter final : AbilityPassiveEffect_Counter {
  Hooks Answers() const override { return PassiveHooks<AbilityPassiveEffect_TurnCounter>(); }
  std::string_view GetCounterType() const override { return "turn"; }
  void turnBegin(PassiveUse& use, MissionInstance& mission, Show& show, AttackRecord* record) const override;
};

/// What a unit has counted; 0 when it counts nothing of that type.
std::int32_t ReadCounter(BattleEntity& unit, std::string_view counterType, bool consume, MissionInstance& mission,
                         Show& show);

}  // namespace corvane
