/*
 * Implements what status effects share: they are built from a request and the entry of their kind,
 * started, counted down and finished. An effect is expired by setting its duration to 0, and the
 * carrier is then told through EffectsDirty, either here or by the caller. Start and finish both
 * report changed stats to the carrier, so overrides normally call the base version. Properties
 * such as priority, icon and crit bonus are looked up by type in the game data.
 */
#include "battle/effects/CombatEffect.h"

#include "battle/effects/EffectKind.h"
#include "battle/effects/EffectTypeAttribute.h"
#include "battle/flow/BattleHost.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/BattleEntity.h"
#include "foundation/EnumTable.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "gamedata/FromGameData.h"

namespace corvane {

CombatEffect::CombatEffect(const EffectMaking& making)
    : type(making.kind.its.carried == EffectType::None ? making.kind.type : making.kind.its.carried),
      made(making.request),
      duration(making.kind.its.duration == asRequested ? made.duration : making.kind.its.duration),
      target(&making.target),
      attacker(making.attacker),
      priority(AttributeOf(type).priority),
      exclusive(!making.kind.Is(Stacks)),
      tickAtFront(making.kind.Is(TicksFirst)),
      persistent(making.kind.Is(Persists)),
      dispellable(made.dispellable),
      critical(making.critical && !making.kind.Is(NeverCritical)),
      caresAboutDisenchant(made.caresAboutDisenchant || making.kind.Is(AlwaysDisenchants)),
      value_(making.kind.Value(*making.mission.data, made)) {
  // This has to wait for the constructor body, because CritFactor reads critical and type. A value
  // of 0.2 with a crit bonus of 0.5 becomes 0.3. Kinds without Scales must apply the factor
  // themselves if they want it.
  if (making.kind.Is(Scales)) value_ *= CritFactor();
}

const EffectTypeAttribute& CombatEffect::AttributeOf(EffectType type) {
  return FromGameData<EffectTypeAttributes>()->Of(type);
}
EffectPolarity CombatEffect::getEffectPolarity(EffectType type) { return AttributeOf(type).effectPolarity; }
bool CombatEffect::isVisualEffect(EffectType type) { return !AttributeOf(type).iconPath.empty(); }

// The copy is built by the factory from an adjusted form of the original request, but it is
// neither added nor started here, which is up to the caller. The copy rule picks the new applier:
// the carrier, the original attacker, or none for Copy::Values.
CombatEffect* CombatEffect::clone(MissionInstance& mission, BattleEntity& newTarget) const {
  const EffectKind* kind = EffectKind::Of(type);
  const Copy how = kind ? kind->copy : Copy::None;
  if (how == Copy::None) {
    Logger::Error("Can not clone combat effect", Logger::LocalAndRemote,
                  {{"effect", std::string(convertToString(type, effectTypeMembers))}});
    return nullptr;
  }
  EffectRequest copy = made;
  copy.duration = duration;
  copy.forceCrit = critical;
  copy.caresAboutDisenchant = caresAboutDisenchant;
  copy.dispellable = true;
  if (how == Copy::Values) copy.str1 = copy.str2 = {};
  BattleEntity* applier = how == Copy::OfHolder ? target : how == Copy::OfAttacker ? attacker : nullptr;
  // This comes last so that a kind can override the choices above, as Plague does with the
  // duration and Provoke with the applier.
  CopyValues(copy, applier);
  return &factory(mission, applier, newTarget, copy);
}

void CombatEffect::start(MissionInstance&, Show& show, AttackRecord*) {
  if (const EffectKind* kind = EffectKind::Of(type);
      kind && !(kind->Is(FineVisual) && BattleHost::Current().IsLowQualityDevice()))
    ShowVisual(show, *target, kind->its.visual);
  target->StatsChanged();
}

void CombatEffect::tick(MissionInstance&, Show&) {
  // A fresh effect is not counted down. One with 2 turns still has 2 after a tick while fresh, and
  // 1 after the next tick once it is not.
  if (!fresh) --duration;
}

void CombatEffect::finish(MissionInstance&, Show&, AttackRecord*, bool) {
  finished = true;
  target->StatsChanged();
}

void CombatEffect::End(MissionInstance& mission, Show& show) {
  duration = 0;
  target->EffectsDirty(mission, show);
}

void CombatEffect::ReportPrevented(MissionInstance& mission, float damage, std::string_view note) const {
  mission.ReportBattleDetail({BattleDetail::Type::DamagePrevented, TruncateToInt64(damage), attacker, target, note});
}

void CombatEffect::Regenerate(MissionInstance& mission, float amount, std::string_view note, Show& show) {
  // The check can reduce the amount to 0, in which case neither a report nor a visual appears.
  const float heal = target->CheckHealing(mission, amount, show);
  if (heal <= 0) return;
  target->HealDamageWithBattleReport(mission, heal, attacker, note, show, false, false);
  ShowVisual(show, *target, EffectVisual::QuickHeal);
}

void CombatEffect::purgeEffect(MissionInstance& mission, BattleEntity* purger, AttackRecord* record, Show& show,
                               EffectType purgeType) {
  // Only marks the effect as expired. Neither finish nor EffectsDirty is called here.
  duration = 0;
  mission.reportEffectPurged(purger, *target, *this, show, record);
  if (!record) return;
  if (purgeType != EffectType::None) record->addEffectToHero(*target, purgeType, 1);
  record->lastEffectPurgedTransferredOrStolen = this;
}

bool CombatEffect::allowEffect(MissionInstance&, CombatEffect& effect, Show&) {
  if (!exclusive || effect.type != type) return true;
  // The longer effect wins, and a tie goes to the new one. With 3 turns left, a new effect of 2
  // turns is refused, while one of 3 turns is accepted and expires this one.
  if (effect.duration < duration) return false;
  duration = 0;
  return true;
}

std::string CombatEffect::getTextureSource() const { return AttributeOf(type).iconPath; }

float CombatEffect::getCritBonus() const {
  const EffectTypeAttribute& attribute = AttributeOf(type);
  if (!attribute.hasCritEffect)
    Logger::Error("gettign crit bonus for effect that has no crit effect", Logger::LocalAndRemote,
                  {{"effect", std::string(convertToString(type, effectTypeMembers))}});
  return attribute.critBonus;
}

bool CombatEffect::isCurseable() const { return dispellable && AttributeOf(type).curseable; }
bool CombatEffect::isEvadable() const { return AttributeOf(type).evadable; }
bool CombatEffect::isPurgeable() const { return AttributeOf(type).purgeable; }
bool CombatEffect::isTransferable() const { return AttributeOf(type).transferable; }
bool CombatEffect::isSpreadable() const { return AttributeOf(type).spreadable; }
bool CombatEffect::isDisenchanted() const {
  // This is evaluated at each call, so the effect works again once the attacker loses its amnesia.
  // Effects without an attacker are not suspended.
  return caresAboutDisenchant && attacker && attacker->hasEffectOfType(EffectType::Amnesia);
}

}  // namespace corvane
