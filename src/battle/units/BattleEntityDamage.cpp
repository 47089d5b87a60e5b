#include "battle/effects/CombatEffect.h"
#include "battle/effects/EffectVisuals.h"
#include "battle/flow/BattleTrace.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/CharacterAI.h"
#include "battle/units/Passives.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "gamedata/FromGameData.h"

namespace corvane {
namespace {

/// Units that return while hidden become transparent after getting up.
const MaterialVFXDataBlock& StealthVFX() {
  static const MaterialVFXDataBlock block = [] {
    MaterialVFXDataBlock made;
    made.name = "character_stealth_mat";
    made.delay = 1.3f;
    made.revertOnComplete = false;
    return made;
  }();
  return block;
}

}  // namespace

void BattleEntity::CheckDamage(MissionInstance& mission, AttackPacket& packet, Show& show) {
  const float before = packet.actualDamageDealt;
  {
    EffectList::Walk walk(effects_);
    while (CombatEffect* effect = walk.Next(Hook::CheckDamage)) effect->checkDamage(mission, packet, show);
    ForEachPassive(*this, Hook::CheckDamage, [&](PassiveUse& use) { use->checkDamage(use, mission, packet, show); });
  }
  UnlockEffects(mission, show);
  if (packet.actualDamageDealt != before) ++EffectsSig;
}

void BattleEntity::CheckFinalDamage(MissionInstance& mission, AttackPacket& packet, Show& show) {
  const float before = packet.actualDamageDealt;
  {
    EffectList::Walk walk(effects_);
    while (CombatEffect* effect = walk.Next(Hook::CheckFinalDamage)) effect->checkFinalDamage(mission, packet, show);
    ForEachPassive(*this, Hook::CheckFinalDamage,
                   [&](PassiveUse& use) { use->checkFinalDamage(use, mission, packet, show); });
  }
  UnlockEffects(mission, show);
  if (packet.actualDamageDealt != before) ++EffectsSig;
}

float BattleEntity::GetArmorDamageMod(float armorPenetration) const {
  const float armor = std::max(0.0f, getStatValue(StatType::Armor)) * (1 - std::min(1.0f, armorPenetration));
  const float dilution = FromGameData<BattleNumbers>()->armorDilutionFactor;
  return armor > 0 ? 1 - armor / (armor + dilution) : 1;
}

void BattleEntity::TakeDamage(MissionInstance& mission, AttackPacket& packet, Show& show, std::string_view note) {
  float& damage = packet.actualDamageDealt;
  if (const float limit = getStatValue(StatType::DamageLimit); limit > 0) damage = std::min(damage, limit);
  const float taken = damage;
  if (taken < 0) {
    Logger::Error("takeDamage just got called with a negative number.  THIS IS NOT ACCEPTABLE.");
    return;
  }
  SetCurrentHP(HP() - taken);
  if (BattleTrace::attacks) BattleTrace::Say({XmlName(), " now has ", HP(), " health of ", getStatValue(StatType::HP)});
  ForEachEffect(Hook::TakeDamage, mission, show, [&](CombatEffect& effect) {
    effect.takeDamage(mission, packet, show);
    return true;
  });
  mission.ReportDamageTaken(*this, packet, show, note);

  const FloatyTextType kind = packet.isSuperCritical ? FloatyTextType::SuperCrit
                              : packet.isCritical    ? FloatyTextType::Crit
                              : packet.isWeak        ? FloatyTextType::Blocked
                                                     : FloatyTextType::Normal;
  show.FloatyText(*this, kind, "damage_value_floaty_text", TruncateToInt64(taken));
  show.UpdateHP(*this);
}

float BattleEntity::CheckHealing(MissionInstance& mission, float amount, Show& show) {
  ForEachEffect(Hook::CheckHealing, mission, show, [&](CombatEffect& effect) {
    amount = effect.checkHealing(mission, amount, show);
    return true;
  });
  ForEachPassive(*this, Hook::CheckHealing,
                 [&](PassiveUse& use) { amount = use->checkHealing(use, mission, amount, show); });
  return amount * getStatValue(StatType::HealingReceivedBoost);
}

std::int64_t BattleEntity::HealDamageWithBattleReport(MissionInstance& mission, float heal, BattleEntity* healer,
                                                      std::string_view note, Show& show, bool showVFX, bool crit) {
  const std::int64_t wanted = TruncateToInt64(heal);
  const std::int64_t healed = HealDamage(mission, heal, healer, show, showVFX, crit);
  mission.ReportBattleDetail({.type = BattleDetail::Type::EffectiveHealing,
                              .amount = mission.numbers.healOverflowCounts ? wanted : healed,
                              .affector = healer,
                              .affectee = this,
                              .note = note});
  return healed;
}

std::int64_t BattleEntity::HealDamage(MissionInstance& mission, float heal, BattleEntity* healer, Show& show,
                                      bool showVFX, bool crit) {
  if (HP() <= 0) return 0;
  if (heal < 0) {
    Logger::Error("healDamage was just called with a negative number. THIS IS NOT ACCEPTABLE");
    return 0;
  }
  // Negative if the maximum is below the current health.
  const std::int64_t missing = TruncateToInt64(getStatValue(StatType::HP)) - TruncateToInt64(HP());
  SetCurrentHP(HP() + heal);
  ForEachPassive(*this, Hook::TakeHealing,
                 [&](PassiveUse& use) { use->takeHealing(use, mission, healer, heal, show); });

  show.FloatyText(*this, crit ? FloatyTextType::CritHeal : FloatyTextType::Heal, "heal_value_floaty_text",
                  TruncateToInt64(heal));
  show.UpdateHP(*this);
  if (showVFX) ShowVisual(show, *this, EffectVisual::BasicHeal);
  return std::clamp<std::int64_t>(missing, 0, TruncateToInt64(heal));
}

void BattleEntity::CheckCharacterDied(MissionInstance& mission, BattleEntity& deceased, BattleEntity* killer,
                                      Show& show, AttackRecord* record) {
  {
    EffectList::Walk walk(effects_);
    ForEachPassive(*this, Hook::CharacterDied,
                   [&](PassiveUse& use) { use->characterDied(use, mission, deceased, killer, show, record); });
    while (CombatEffect* effect = walk.Next(Hook::CharacterDied))
      effect->characterDied(mission, deceased, killer, show);
    if (ai) ai->characterDied(mission, *this, deceased, show);
  }
  UnlockEffects(mission, show);
}

void BattleEntity::EndEffects() {
  for (CombatEffect* effect : Effects())
    if (!effect->persistent) effect->duration = 0;
}

void BattleEntity::Resurrect(MissionInstance& mission, Show& show, AttackRecord* record) {
  SetCurrentHP(1);
  Dead = false;
  SetStatBaseValue(StatType::Initiative, 0);
  EndEffects();
  ForEachPassive(*this, Hook::Resurrect, [&](PassiveUse& use) { use->resurrect(use, mission, show, record); });
  for (CombatEffect* effect : std::exchange(PostResurrectEffects, {})) {
    AppendEffect(*effect);
    effect->start(mission, show, nullptr);
  }
  EffectsDirty(mission, show);
  if (hasEffectOfType(EffectType::Stealth)) show.Play(*this, *this, StealthVFX());
}

void BattleEntity::Respawn(MissionInstance& mission, Show& show) {
  Dead = false;
  SetCurrentHP(getStatValue(StatType::HP));
  SetStatBaseValue(StatType::Initiative, getStatValue(StatType::Speed));
  EndEffects();
  EffectsDirty(mission, show);
}

}  // namespace corvane
