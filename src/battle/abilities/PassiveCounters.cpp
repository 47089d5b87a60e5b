/*
 * Counts hits or turns for a passive ability and can show the count as an effect on its owner. The
 * rules are const and keep no state, so the count and the pointer to the shown effect live in the
 * PassiveUse. An event passes through reactToHit or turnBegin to IncrementCounter, which resets
 * the count at the threshold or refreshes the display. ReadCounter lets other code find a counter
 * by its type and reset it.
 */
#include "battle/abilities/PassiveCounters.h"

#include <algorithm>

#include "battle/effects/CombatEffect.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/Passives.h"
#include "foundation/Random.h"

namespace corvane {

void AbilityPassiveEffect_Counter::Describe(Fields& f) {
  AbilityPassiveEffect_React::Describe(f);
  f({"show_counter", "showReactCounter"}, showReactCounter);
  f({"counts_down", "countsDown"}, countsDown);
  f({"consume_on_react", "consumeOnReact"}, consumeOnReact);
}

void AbilityPassiveEffect_Counter::stageBegin(PassiveUse& use, MissionInstance& mission, int, Show& show, AttackRecord*,
                                              StageBeginPhase phase) const {
  // Reacts to a single phase so that the display is renewed once and not in each phase of the
  // stage's beginning.
  if (phase == StageBeginPhase::NeutralBuffs) UpdateVisualCounter(use, mission, show, true);
}

void AbilityPassiveEffect_Counter::ConsumeCounter(PassiveUse& use, MissionInstance& mission, Show& show) const {
  // The reset has to come first, because the displayed number is computed from the counter.
  use.counter = 0;
  UpdateVisualCounter(use, mission, show, false);
}

void AbilityPassiveEffect_Counter::IncrementCounter(PassiveUse& use, MissionInstance& mission, Show& show) const {
  ++use.counter;
  // With a threshold of 3 the counter runs 1, 2 and then back to 0. Below the threshold a missing
  // display is not created, only an existing one is updated.
  if (consumeOnReact && use.counter >= reactThreshold)
    ConsumeCounter(use, mission, show);
  else if (use.display)
    UpdateVisualCounter(use, mission, show, false);
}

void AbilityPassiveEffect_Counter::UpdateVisualCounter(PassiveUse& use, MissionInstance& mission, Show& show,
                                                       bool rebuild) const {
  if (!showReactCounter) return;
  BattleEntity& owner = *use.owner;
  // With a threshold of 5 and a counter of 1 this gives 4 when counting down and 2 when counting
  // up. Counting up starts at 1 for an empty counter.
  const std::int32_t shown = countsDown ? reactThreshold - use.counter : use.counter + 1;
  // An effect left from the last stage would block the new one.
  if (use.display && (!rebuild || std::ranges::count(owner.Effects(), use.display))) {
    // The effect's duration carries the displayed number, so changing it in place is enough.
    use.display->duration = shown;
    return owner.EffectsDirty(mission, show);
  }
  use.display = &CombatEffect::factory(mission, &owner, owner, {.type = EffectType::CounterDisplay, .duration = shown});
  // The display gets a record of its own, so it does not appear in the record of an attack that is
  // under way.
  AttackRecord record(&owner, nullptr, &owner);
  if (owner.addEffect(mission, &owner, *use.display, show, &record)) use.display->start(mission, show, &record);
}

void AbilityPassiveEffect_HitCounter::reactToHit(PassiveUse& use, MissionInstance& mission, BattleEntity& target,
                                                 AttackPacket& packet, AttackPhase phase, Show& show,
                                                 AttackRecord* record) const {
  if (!ShouldReact(use) || !IsPhase(phase) || !IsAbout(use, &target) || packet.noReact) return;
  // Counting comes before the trigger, so whatever the trigger starts finds this hit already
  // counted, or finds 0 if the threshold has just reset the counter.
  IncrementCounter(use, mission, show);
  trigger(use, mission, packet.attacker, target, &packet, show, record);
}

void AbilityPassiveEffect_TurnCounter::turnBegin(PassiveUse& use, MissionInstance& mission, Show& show,
                                                 AttackRecord*) const {
  // Happens before the check, so the uses are reset each turn even if the passive does not react.
  use.usesThisTurn = 0;
  if (!ShouldReact(use)) return;
  // Kept apart from the counter, which consumeOnReact may reset in the next call, so the condition
  // below does not depend on that reset.
  ++use.reactCount;
  IncrementCounter(use, mission, show);
  if (use.reactCount >= reactThreshold && use.proc > Random::rollPercent()) Spend(use);
}

std::int32_t ReadCounter(BattleEntity& unit, std::string_view counterType, bool consume, MissionInstance& mission,
                         Show& show) {
  std::int32_t count = 0;
  for (const auto& ability : unit.PassiveAbilities)
    for (PassiveUse& use : ability->passives) {
      if (use.IsSilenced()) continue;
      const auto* counter = dynamic_cast<const AbilityPassiveEffect_Counter*>(use.rule);
      const bool isMeant = counter && counter->GetCounterType() == counterType;
      if (isMeant) {
        // The value is taken before the reset, so the caller gets the count that it consumes.
        count = use.counter;
        if (consume) counter->ConsumeCounter(use, mission, show);
      }
      if (isMeant || count > 0) break;  // continue with the next ability
    }
  return count;
}

}  // namespace corvane
