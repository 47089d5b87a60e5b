/*
 * Turns an ability's definition into the form that a unit uses at a given upgrade count, and keeps
 * the result for reuse. PreparedAbility::Of looks in the cache and constructs what is missing. The
 * constructor copies the definition, derives flags from its restrictions and filters, applies the
 * upgrades and then settles whether cooldowns may be modified. The cached objects are shared and
 * const, so With adds the rules of other abilities to a copy.
 */
#include "battle/abilities/PreparedAbility.h"

#include "battle/abilities/AbilityActivationRestriction.h"
#include "battle/abilities/AbilityPassiveEffect.h"
#include "battle/abilities/SecondaryEffects.h"
#include "battle/abilities/TargettingFilter.h"
#include "battle/units/BattleEntity.h"
#include "foundation/Logger.h"
#include "gamedata/FromGameData.h"

namespace corvane {
namespace {

/// Cleared together with the game data.
struct PreparedAbilities {
  explicit PreparedAbilities(const GameData&) {}
  struct Entry {
    std::shared_ptr<const AbilityXML> xml;  // keeps the address in the key from being reused
    std::shared_ptr<const PreparedAbility> prepared;
  };
  // Mutable so that entries can be added through a const PreparedAbilities.
  mutable std::map<std::pair<const AbilityXML*, std::int32_t>, Entry> entries;
};

}  // namespace

std::shared_ptr<const PreparedAbility> PreparedAbility::Of(const std::shared_ptr<const AbilityXML>& xml,
                                                           std::int32_t upgradeCount, const BattleEntity& owner) {
  // A definition without upgrades is the same at each count, so counts of 3 and 5 both use the
  // entry for 0. The owner is not part of the key, and later owners share what was built for the
  // first.
  auto& entry = FromGameData<PreparedAbilities>()->entries[{xml.get(), xml->Upgrades ? upgradeCount : 0}];
  if (!entry.prepared) entry = {xml, std::make_shared<const PreparedAbility>(*xml, upgradeCount, owner)};
  return entry.prepared;
}

// The definition is copied first, so the other members are computed from the copy. An
// InitialCooldown of 99 gives the full Cooldown, 0 stays 0, and 2 becomes 3.
PreparedAbility::PreparedAbility(const AbilityXML& xml, std::int32_t upgradeCount, const BattleEntity& owner)
    : AbilityXML(xml),
      initialCooldown(InitialCooldown == 0    ? 0
                      : InitialCooldown == 99 ? Cooldown
                                              : InitialCooldown + 1),
      allowsCooldownMod(CooldownModAllowed),
      artifactOnly(ArtifactAbility),
      passive(PassiveEffects || ExternalEffects) {
  const std::string name = owner.XmlName();
  ReadRestrictions();
  ReadFilters(name);
  // The conflict is only reported, and the ability keeps all its rules.
  if (PassiveEffects && !PassiveEffects->empty() &&
      !(BaseDamagerMods.empty() && SecondaryEffects.empty() && PreDamagerEffects.empty()))
    Logger::Error("Abilities with Passive effects cannot have damagers, pre-damager effects or secondary effects.",
                  Logger::LocalAndRemote, {{"ability", Name}, {"character", name}});
  if (!passive && Anim.empty() && owner.EntityType != HeroType::material)
    Logger::Warning("Ability has no anim name", Logger::LocalOnly, {{"abilityName", Name}, {"heroXML", name}});
  if (Upgrades) Upgrade(upgradeCount, name);

  // A reset always counts as a change of cooldowns, while a decrease can be exempted by its
  // overrideCooldownChanges flag. The check has to follow the upgrades, because they decide which
  // effects remain.
  const auto changesCooldowns = [](const std::shared_ptr<const AbilitySecondaryEffect>& effect) {
    return effect->requestedType() == EffectType::CooldownReset ||
           (effect->requestedType() == EffectType::CooldownDecrease && !effect->overrideCooldownChanges);
  };
  if (std::ranges::any_of(PreDamagerEffects, changesCooldowns) ||
      std::ranges::any_of(SecondaryEffects, changesCooldowns))
    allowsCooldownMod = false;
  // Comes last so that it overrides the result above for abilities without a cooldown.
  if (Cooldown == 0) allowsCooldownMod = true;
}

// Goes through all restrictions once. A flag stays set as soon as one restriction asks for it, but
// of several unlock restrictions the last one determines stars and level.
void PreparedAbility::ReadRestrictions() {
  for (const auto& restriction : ActivateRestrictions) {
    const AbilityActivationRestriction* const it = restriction.get();
    if (const auto* unlock = dynamic_cast<const AbilityActivationRestriction_Unlock*>(it)) {
      unlockStars = unlock->UnlockStars;
      unlockLevel = unlock->UnlockLevel;
    }
    leaderOnly |= dynamic_cast<const AbilityActivationRestriction_Leader*>(it) != nullptr;
    artifactOnly |= dynamic_cast<const AbilityActivationRestriction_Artifact*>(it) != nullptr;
    crownOnly |= dynamic_cast<const AbilityActivationRestriction_Crown*>(it) != nullptr;
  }
}

void PreparedAbility::ReadFilters(const std::string& owner) {
  if (!TargettingRestrictions) {
    // From here on the list exists, which the loop below relies on. For passive effects it stays
    // empty.
    TargettingRestrictions.emplace();
    if (!PassiveEffects) TargettingRestrictions->push_back(std::make_shared<TargettingFilter_Standard>());
  }
  for (const auto& filter : *TargettingRestrictions) {
    ignoresStealth |= filter->ignoreStealth;
    ignoresTaunt |= filter->ignoreTaunt;
    // Collects the standard filters as a set of bits, one for each filter value: a value of 3 sets
    // the bit worth 8. Values have to stay below 32 to fit.
    if (const auto* standard = dynamic_cast<const TargettingFilter_Standard*>(filter.get()))
      aims_ |= 1u << static_cast<std::uint32_t>(standard->filter);
    const auto* own = dynamic_cast<const AbilityTargettingFilter_Standard*>(filter.get());
    if (own && own->IsBad())
      Logger::Error(
          "Bad filter in Ability targetting.  Cannot use Target, TargetTeam or TargetTeamExclusive for ability "
          "targetting, use Enemy",
          Logger::LocalAndRemote, {{"ability", Name}, {"character", owner}});
  }
}

// Needs Upgrades to be present, which the constructor checks. Rules are dropped before the
// upgrades are applied, so what an upgrade adds is not measured against upgradeMin here.
void PreparedAbility::Upgrade(std::int32_t upgradeCount, const std::string& owner) {
  const auto dropLater = [upgradeCount](auto& rules) {
    // At a count of 2 a rule with upgradeMin 2 stays and one with 3 goes.
    std::erase_if(rules, [&](const auto& rule) { return rule->upgradeMin > static_cast<float>(upgradeCount); });
  };
  dropLater(BaseDamagerMods);
  dropLater(PreDamagerEffects);
  dropLater(SecondaryEffects);
  if (PassiveEffects) dropLater(*PassiveEffects);
  // Upgrades are applied in their listed order, so later ones work on the result of earlier ones.
  // A count of 5 with 3 listed upgrades applies 3, and a negative count applies none.
  for (std::int32_t i = 0; i < std::min(upgradeCount, static_cast<std::int32_t>(Upgrades->size())); ++i)
    (*Upgrades)[static_cast<std::size_t>(i)]->apply(*this, owner);
}

PreparedAbility PreparedAbility::With(const AbilityExternalEffect& external) const {
  // Works on a copy because the original may be shared through the cache.
  PreparedAbility result = *this;
  const auto append = [](auto& rules, const auto& further) {
    // The added rules go behind the ability's own, whose order stays the same.
    rules.insert(rules.end(), further.begin(), further.end());
  };
  append(result.BaseDamagerMods, external.BaseDamagerMods);
  append(result.PreDamagerEffects, external.PreDamagerEffects);
  append(result.PreHitEffects, external.PreHitEffects);
  append(result.HitEffects, external.HitEffects);
  append(result.SecondaryEffects, external.SecondaryEffects);
  return result;
}

}  // namespace corvane
