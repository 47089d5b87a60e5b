/*
 * Applies an upgrade step to a prepared ability. After changing the ability itself, apply walks
 * its damager mods, effect lists and passives and hands rules with a matching tag to the virtual
 * Change functions. ChangeEach replaces each visited rule by a copy, so other holders of the old
 * shared rule see no change.
 */
#include "battle/abilities/AbilityUpgrade.h"

#include "battle/abilities/AbilityPassiveEffect_React.h"
#include "battle/abilities/MovingEffects.h"
#include "battle/abilities/PreparedAbility.h"
#include "battle/effects/EffectApplyMod.h"
#include "battle/effects/EffectProcMod.h"
#include "foundation/LocalizationService.h"

namespace corvane {

void AbilityUpgrade::Describe(Fields& f) {
  f("tags", tags);
  f("description", description);
  f({"dynamic_attribute", "dynamicAttribute"}, dynamicAttribute);
}

// The caption's number is passed even when description replaces its key. The key is a view, so
// caption() must return text that outlives the call.
std::string AbilityUpgrade::getName() const {
  const auto [key, number] = caption();
  return Services::Get<LocalizationService>().GetLocalizedString(description.empty() ? key : description, {number});
}

void AbilityUpgrade::apply(PreparedAbility& ability, const std::string& owner) const {
  ChangeAbility(ability, owner);
  ChangeEach(ability.BaseDamagerMods, baseDamagerModKinds, [this](AbilityBaseDamagerMod& mod) {
    if (IsAbout(mod.tag)) ChangeDamagerMod(mod);
  });
  for (auto* effects :
       {&ability.PreDamagerEffects, &ability.PreHitEffects, &ability.HitEffects, &ability.SecondaryEffects})
    ChangeEffects(*effects);
  if (!ability.PassiveEffects) return;
  ChangeEach(*ability.PassiveEffects, passiveEffectKinds, [this](AbilityPassiveEffect& passive) {
    if (IsAbout(passive.tag)) ChangePassive(passive);
    // ChangePassive runs either way; this only guards the effects and proc mods inside the
    // passive.
    if (!reachesPassives()) return;
    if (auto* effects = passive.effectList()) ChangeEffects(*effects);
    if (auto* react = dynamic_cast<AbilityPassiveEffect_React*>(&passive)) ChangeProcMods(react->procMods);
  });
}

void AbilityUpgrade::ChangeEffects(Rules<AbilitySecondaryEffect>& effects) const {
  ChangeEach(effects, secondaryEffectKinds, [this](AbilitySecondaryEffect& effect) {
    if (IsAbout(effect.tag)) ChangeEffect(effect);
    // Nested mods are visited even if the effect's own tag doesn't match. A copied effect still
    // points to the same mods as the old one, so they need copies of their own.
    ChangeProcMods(effect.procMods);
    ChangeEach(effect.applyMods, effectApplyModKinds, [this](EffectApplyMod& mod) {
      if (IsAbout(mod.tag)) ChangeApplyMod(mod);
    });
    // Results of a transmutation only get ChangeEffect; their own mods stay as they are.
    auto* transmute = reachesTransmuted() ? dynamic_cast<AbilitySecondaryEffect_TransmuteEffects*>(&effect) : nullptr;
    if (transmute)
      ChangeEach(transmute->TransmuteResults, secondaryEffectKinds, [this](AbilitySecondaryEffect& result) {
        if (IsAbout(result.tag)) ChangeEffect(result);
      });
  });
}

void AbilityUpgrade::ChangeProcMods(Rules<EffectProcMod>& mods) const {
  ChangeEach(mods, effectProcModKinds, [this](EffectProcMod& mod) {
    if (IsAbout(mod.tag)) ChangeProcMod(mod);
  });
}

}  // namespace corvane
