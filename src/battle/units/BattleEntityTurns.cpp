#include "battle/effects/CombatEffect.h"
#include "battle/flow/BattleTrace.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/CharacterAI.h"
#include "battle/units/Passives.h"
#include "gamedata/FromGameData.h"

namespace corvane {
namespace {

/// Checks for effects that mark extra attacks.
bool MakesExtraAttack(const BattleEntity& unit) {
  static const EffectTypes marks = {EffectType::CounterAttacking, EffectType::FreeAttacking,
                                    EffectType::RevengeAttacking};
  return unit.HasEffectOfAnyType(marks);
}

void FinishIfOver(CombatEffect& effect, MissionInstance& mission, Show& show, AttackRecord& record) {
  if (effect.duration < 1 && !effect.finished) effect.finish(mission, show, &record, false);
}

std::string_view LostTurnText(const CombatEffect* denier) {
  switch (denier ? denier->type : EffectType::None) {
    case EffectType::Sleep:
    case EffectType::SleepEmpowered:
      return "turnlost_sleep_floaty_text";
    case EffectType::Stun:
    case EffectType::StunEmpowered:
      return "turnlost_stun_floaty_text";
    default:
      return "turnlost_floaty_text";
  }
}

}  // namespace

bool BattleEntity::selfTurnBegin(MissionInstance& mission, const Team&, Show& show) {
  if (BattleTrace::attacks) BattleTrace::Say({"Turn begins for ", XmlName(), " ID(", uniqueID.ToString(), ")"});
  ++ActionsTaken;
  if (!MakesExtraAttack(*this)) {
    ++TurnsTaken;
    AttackRecord record(this, nullptr, this);
    if (ai) ai->turnBegin(mission, *this);
    for (const auto& ability : Abilities) ability->selfTurnBegin(mission, show, &record);
    mission.reportTurnBegin(show, &record);
    {
      const EffectList::Walk walk(effects_);
      const std::vector<CombatEffect*> present(Effects().begin(), Effects().end());
      for (CombatEffect* effect : present) {
        if (BattleTrace::attacks)
          BattleTrace::Say({"  has effect ", convertToString(effect->type, effectTypeMembers), " ", effect->duration});
        effect->fresh = false;
        if (effect->tickAtFront) effect->tick(mission, show);
        FinishIfOver(*effect, mission, show, record);
      }
      AddQueuedEffects(mission, show, record, true);
    }
    EffectsDirty(mission, show);
  }

  CombatEffect* denier = nullptr;
  if (ActionAllowed(mission, show, &denier)) return true;
  if (HP() > 0) show.FloatyText(*this, FloatyTextType::Status, LostTurnText(denier));
  return false;
}

void BattleEntity::AddQueuedEffects(MissionInstance& mission, Show& show, AttackRecord& record, bool isTurnBegin) {
  for (CombatEffect* effect : std::exchange(queuedEffects_, {})) {
    if (isTurnBegin) effect->fresh = false;
    addEffect(mission, nullptr, *effect, show, &record);
    if (isTurnBegin && effect->tickAtFront) effect->tick(mission, show);
    FinishIfOver(*effect, mission, show, record);
  }
}

bool BattleEntity::ActionAllowed(MissionInstance& mission, Show& show, CombatEffect** denier) {
  if (HP() <= 0) return false;
  bool isAllowed = true;
  ForEachEffect(Hook::TurnAllowed, mission, show, [&](CombatEffect& effect) {
    isAllowed = effect.turnAllowed(mission, show);
    if (!isAllowed && denier) *denier = &effect;
    return isAllowed;
  });
  return isAllowed;
}

void BattleEntity::TurnEnds(MissionInstance& mission, Show& show) {
  {
    EffectList::Walk walk(effects_);
    while (CombatEffect* effect = walk.Next()) {
      if (!effect->tickAtFront && !effect->fresh) effect->tick(mission, show);
      if (effect->duration >= 1) continue;
      AttackRecord record(nullptr, nullptr, this);
      FinishIfOver(*effect, mission, show, record);
    }
    AttackRecord record(this, nullptr, this);
    AddQueuedEffects(mission, show, record, false);
  }
  EffectsDirty(mission, show);
}

void BattleEntity::generalTurnTaken(MissionInstance& mission, Show& show) {
  ForEachEffect(Hook::GeneralTurnTaken, mission, show, [&](CombatEffect& effect) {
    effect.generalTurnTaken(mission, show);
    return true;
  });
}

float BattleEntity::CheckInit(MissionInstance& mission, float amount, Show& show) {
  ForEachEffect(Hook::CheckInit, mission, show, [&](CombatEffect& effect) {
    amount = effect.checkInit(mission, amount, show);
    return true;
  });
  ForEachPassive(*this, Hook::CheckInit, [&](PassiveUse& use) { amount = use->checkInit(use, mission, amount, show); });
  return amount;
}

void BattleEntity::AddInitiative(float amount) {
  const float most = FromGameData<BattleNumbers>()->speedBarMax;
  SetStatBaseValue(StatType::Initiative, std::min(getStatValue(StatType::Initiative) + amount, most));
}

float BattleEntity::CheckMod(float mod, float min, float max) const {
  if (mod < 0) mod *= 1 - getStatValue(StatType::InitResist);
  return std::max(min, std::min(mod, max));
}

}  // namespace corvane
