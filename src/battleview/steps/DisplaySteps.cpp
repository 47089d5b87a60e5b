// Steps that change the displayed values of units.
#include "battle/units/BattleEntity.h"
#include "battleview/stage/BaseMissionVisualizer.h"
#include "battleview/stage/events.h"
#include "battleview/steps/RunningStep.h"
#include "foundation/EventManager.h"

namespace corvane {
namespace {

/// Calls `Show` with the displayed unit and its place.
template <class Show>
void WithUnit(BaseMissionVisualizer& screen, const QxGukey& uniqueID, const Show& show) {
  const Spawner spawner = Find(screen, uniqueID);
  if (spawner && spawner->character) show(*spawner, *spawner->character);
}

/// The value already includes all bonuses. Displayed units add those of their equipment again, as amounts and
/// percentages, so this finds the base value that leads to it.
void SetMaxHP(BattleEntity& unit, float most) {
  const auto shownFor = [&unit](float base) {
    unit.SetStatBaseValue(StatType::HP, base);
    return unit.getStatValue(StatType::HP);
  };
  const float without = shownFor(0), with = shownFor(most);
  if (with > without) unit.SetStatBaseValue(StatType::HP, most * (most - without) / (with - without));
}

void Do(const EffectSequence_UpdateHP& step, BaseMissionVisualizer& screen) {
  if (!screen.TakeHPUpdate(step.uniqueID, step.seqNum)) return;
  WithUnit(screen, step.uniqueID, [&](CharacterSpawnController& spawner, BattleEntity& unit) {
    spawner.blockedHP = step.blockedHP;
    unit.Dead = step.dead;
    unit.allowResurrect = step.resurrectable;
    const float before = unit.HP() / std::max(unit.getStatValue(StatType::HP), 1.0f);
    if (step.maxHp > 0) SetMaxHP(unit, step.maxHp);
    const float most = unit.getStatValue(StatType::HP);
    if (step.currentHP >= 0) return unit.SetCurrentHP(step.currentHP);
    if (step.dir == EffectSequence_UpdateHP::DIR_DAMAGE) unit.SetCurrentHP(std::max(before + step.perc, 0.0f) * most);
    if (step.dir == EffectSequence_UpdateHP::DIR_HEAL) unit.SetCurrentHP(std::min(before + step.perc, 1.0f) * most);
    if (step.dir == EffectSequence_UpdateHP::DIR_FORCE) unit.SetCurrentHP(step.perc * most);
  });
}

void Do(const EffectSequence_UpdateEffects& step, BaseMissionVisualizer& screen) {
  WithUnit(screen, step.uniqueID, [&](CharacterSpawnController& spawner, BattleEntity& unit) {
    if (step.counter != -1 && spawner.lastEffectUpdate >= step.counter) return;
    spawner.lastEffectUpdate = step.counter;
    spawner.effects = step.effects;
    ++spawner.effectsVersion;
    unit.IsSilenced = std::ranges::any_of(step.effects, [](const EffectIcon& effect) {
      return effect.type == EffectType::Silence || effect.type == EffectType::SilenceEmpowered;
    });
  });
}

void Do(const EffectSequence_UpdateAttackOrder& step, BaseMissionVisualizer& screen) {
  WithUnit(screen, step.uniqueID, [&](auto&, BattleEntity& unit) {
    unit.SetStatBaseValue(StatType::AttackOrder, static_cast<float>(step.attackOrder));
    unit.SetStatBaseValue(StatType::Initiative, step.initiative);
  });
}

void Do(const EffectSequence_SelectCharacter& step, BaseMissionVisualizer&) {
  EventManager::Fire(SelectCharacterMessage(step.uniqueID, step.abilityCooldowns));
}

void Do(const EffectSequence_FireEvent& step, BaseMissionVisualizer&) { EventManager::Fire(*step.msg); }

}  // namespace

RunningStepPtr MakeDisplayStep(const EffectStep& step, BaseMissionVisualizer& screen) {
  return std::visit(
      [&screen]<class Step>(const Step& it) -> RunningStepPtr {
        if constexpr (requires { Do(it, screen); })
          return Once(it, screen, [&screen, it] { Do(it, screen); });
        else
          return nullptr;
      },
      step);
}

}  // namespace corvane
