/*
 * Fills in how an ability looks where its rules leave this open. GiveLooks settles the hits first,
 * because the default movement depends on their kind and number, and the further effects and the
 * camera depend on the movement. Movement, effect lists and camera that are already set stay as
 * they are. The damager and its hits are copied, changed and put back, so other holders of the
 * shared objects see no change. Passive and external abilities are left alone.
 */
#include "content/packer/AbilityLooks.h"

#include "battle/abilities/AbilityBaseDamager.h"
#include "battle/abilities/AbilityBaseDamagerMod.h"
#include "battle/abilities/AbilitySecondaryEffect.h"
#include "battle/abilities/AbilityUpgrade.h"
#include "battle/abilities/AbilityXML.h"
#include "foundation/Json.h"
#include "gamedata/StoredForms.h"

namespace corvane::content {
namespace {

constexpr const char* arrival = "arrival";  // event that projectiles raise at their end

// The prefix is a raw string that keeps its backslashes: "hit_fire" becomes
// vfx\vfx_shared\hit_fire.
template <class Block>
std::shared_ptr<Block> Effect(const std::string& name, float duration, Locator locator) {
  auto block = std::make_shared<Block>();
  block->name = R"(vfx\vfx_shared\)" + name;
  block->duration = duration;
  block->spawnLocator = locator;
  return block;
}

/// Returns the number of hits with all upgrades. Only upgrades of hits have a field with this name.
std::int32_t MostHits(const AbilityXML& ability, const AbilityBaseDamager& damager) {
  // A base of 1 hit and two upgrades with 1 extra hit each give 3. Reading the upgrades as JSON
  // needs no cast for each type, and one without the field adds 0.
  std::int32_t hits = damager.hits;
  const JsonObject record = JsonObject::Parse(ToJson(ability));
  if (const JsonArray* upgrades = record.FindArray("UpgradeBinders"))
    for (const JsonValue& upgrade : *upgrades)
      if (upgrade.AsObject()) hits += upgrade.AsObject()->GetOr("hits", 0);
  return hits;
}

/// Abilities with several hits use special movements, which all figures have.
std::string Move(const std::string& name, std::int32_t hits) {
  // 1 hit keeps "attack", 3 hits give "attack_3", and 5 or more share "attack_8".
  if (hits <= 1) return name;
  return name + (hits <= 4 ? '_' + std::to_string(hits) : "_8");
}

std::shared_ptr<SFXDataBlock> Heard(const std::string& name) {
  auto block = std::make_shared<SFXDataBlock>();
  block->name = name;
  return block;
}

// Returns a completed copy of the same concrete type, as the hit itself is const. For types not
// handled here it returns null, and GiveLooks then keeps the original. A hit that brings its own
// HitFXData gets no default effect or sound.
std::shared_ptr<const AbilityHitData> Dressed(const AbilityHitData& hit, const std::string& element) {
  const auto dress = [&](auto copy, const std::string& sound = "strike") {
    if (!copy->HitFXData.empty()) return copy;
    copy->HitFXData.push_back(Effect<VFXDataBlock>("hit_" + element, 0.6f, Locator::locator_hit));
    copy->HitFXData.push_back(Heard(sound));
    return copy;
  };
  if (const auto* projectile = dynamic_cast<const AbilityHitData_Projectile*>(&hit)) {
    auto copy = dress(std::make_shared<AbilityHitData_Projectile>(*projectile), "burst_" + element);
    // A hit with its own projectile also keeps its event names, since the names below belong to
    // the default projectile.
    if (!copy->ProjectileVFXData.empty()) return copy;
    auto flying = Effect<ProjectileVFXDataBlock>("projectile_" + element, 0.24f, Locator::locator_muzzle01);
    // The projectile fires the event whose name the hit carries, so both must get the same name.
    flying->hitEventToFire = copy->hitEventName = arrival;
    copy->launchEventName = "launch";
    copy->ProjectileVFXData.push_back(std::move(flying));
    return copy;
  }
  if (const auto* beam = dynamic_cast<const AbilityHitData_Beam*>(&hit)) {
    auto copy = dress(std::make_shared<AbilityHitData_Beam>(*beam), "burst_" + element);
    if (!copy->BeamVFXData.empty()) return copy;
    auto ray = Effect<BeamVFXDataBlock>("beam_" + element, 0.4f, Locator::locator_rightPalm);
    ray->startWidth = 0.16f;
    ray->endWidth = 0.1f;
    ray->hitEventOffset = 0.08f;
    ray->hitEventToFire = copy->hitEventName = arrival;
    copy->launchEventName = "launch";
    copy->BeamVFXData.push_back(std::move(ray));
    return copy;
  }
  if (const auto* wide = dynamic_cast<const AbilityHitData_AOE*>(&hit))
    return dress(std::make_shared<AbilityHitData_AOE>(*wide));
  if (const auto* melee = dynamic_cast<const AbilityHitData_Melee*>(&hit))
    return dress(std::make_shared<AbilityHitData_Melee>(*melee));
  return nullptr;
}

}  // namespace

void GiveLooks(AbilityXML& ability, const std::string& element, bool near) {
  if (ability.PassiveEffects || ability.ExternalEffects) return;
  // Only the first damager counts. An empty list and a first damager of another type both lead to
  // the branch for abilities without standard hits.
  const auto* damager = ability.BaseDamager.empty()
                            ? nullptr
                            : dynamic_cast<const AbilityBaseDamager_Standard*>(ability.BaseDamager[0].get());
  if (!damager) {
    if (ability.Anim.empty()) ability.Anim = "cast";
    if (!ability.FXEvents.empty()) return;
    auto light = Effect<VFXDataBlock>("cast_" + element, 1, Locator::locator_characterRoot);
    light->eventName = "predamage";
    light->target = "attacker";
    ability.FXEvents.push_back(std::move(light));
    auto sound = Heard("cast_" + element);
    sound->eventName = "predamage";
    ability.FXEvents.push_back(std::move(sound));
    return;
  }
  auto own = std::make_shared<AbilityBaseDamager_Standard>(*damager);
  if (own->hitFX.empty())
    own->hitFX.push_back(near ? std::shared_ptr<const AbilityHitData>(std::make_shared<AbilityHitData_Melee>())
                              : std::make_shared<AbilityHitData_Projectile>());
  // The first hit decides for the whole ability. Any type other than melee and area hits counts as
  // flying, including beams, so near units get no default approach for it.
  const bool flies = !dynamic_cast<const AbilityHitData_Melee*>(own->hitFX[0].get()) &&
                     !dynamic_cast<const AbilityHitData_AOE*>(own->hitFX[0].get());
  for (auto& hit : own->hitFX)
    if (auto dressed = Dressed(*hit, element)) hit = std::move(dressed);
  ability.BaseDamager[0] = own;

  const bool leaps = near && !flies;
  if (ability.Anim.empty()) {
    const std::int32_t hits = MostHits(ability, *own);
    // With a cooldown of 4 and 1 hit, a leaping unit gets "heavy" and others get "cast". With the
    // same cooldown and 3 hits they get "attack_3" and "shot_3".
    const bool strong = ability.Cooldown >= 4 && hits <= 1;
    ability.Anim = leaps ? strong ? "heavy" : Move("attack", hits) : strong ? "cast" : Move("shot", hits);
  }
  // Tests the name instead of `strong`, so a movement set by the ability's own rules gets these
  // effects too.
  if ((ability.Anim == "heavy" || ability.Anim == "cast") && ability.FXEvents.empty()) {
    auto darkness = std::make_shared<LightDimBlock>();
    darkness->eventName = "predamage";
    darkness->duration = 0.6f;
    ability.FXEvents.push_back(std::move(darkness));
    if (ability.Anim == "heavy")
      for (const auto& [event, active] : {std::pair("approachComplete", true), std::pair("cameraFlip", false)}) {
        auto trail = std::make_shared<ComponentDataBlock>();
        trail->ident = "XWeaponTrails";
        trail->active = active;
        trail->eventName = event;
        trail->target = "attacker";
        ability.FXEvents.push_back(std::move(trail));
      }
  }
  if (leaps && !ability.Approach) ability.Approach = ApproachData{.ApproachPerc = 0.8f, .ResetTime = 0.3f};
  if (ability.ExtraHitsAnim.empty() && !ability.BaseDamagerMods.empty()) ability.ExtraHitsAnim = "again";
  // Abilities used every other turn do not need a camera.
  if (ability.ActionCamSequence.empty() && ability.Cooldown >= 3)
    // The long camera sequence only fits the long movement. With others it would wait for a hit that is already over.
    ability.ActionCamSequence = !leaps ? "ranged1" : ability.Anim == "heavy" ? "melee1" : "quickmelee1";
}

}  // namespace corvane::content
