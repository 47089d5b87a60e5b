/*
 * Describes the fields of hit visuals and lists the kinds that can be chosen by name. Area and
 * melee hits use the shared launch and impact fields alone, while beams and projectiles add their
 * own.
 */
#include "battle/abilities/AbilityHitData.h"

namespace corvane {

const Kinds<AbilityHitData> hitDataKinds = {Kind<AbilityHitData_AOE>{"aoe", 0}, Kind<AbilityHitData_Beam>{"beam", 1},
                                            Kind<AbilityHitData_Melee>{"melee", 2},
                                            Kind<AbilityHitData_Projectile>{"projectile", 3}};

void AbilityHitData::Describe(Fields& f) {
  f({"launch_event", "launchEventName"}, launchEventName);
  f({"launch_event_count", "launchEventCount"}, launchEventCount);
  f({"hit_event", "hitEventName"}, hitEventName);
  f({"hit_event_count", "hitEventCount"}, hitEventCount);
  f({"aoe_enabled", "aoeEnabled"}, aoeEnabled);
  f.List({"launch_vfx", "LaunchVFXDataBinders"}, LaunchVFXData, fxKinds);
  f.List({"hit_vfx", "HitFXDataBinders"}, HitFXData, fxKinds);
}

// The beam's list is kept apart from the launch and impact lists because Flying() returns it as
// the visuals shown between the two.
void AbilityHitData_Beam::Describe(Fields& f) {
  AbilityHitData::Describe(f);
  f({"hit_event_offset", "hitEventOffset"}, hitEventOffset);
  f.List({"beam_vfx", "BeamVFXDataBinders"}, BeamVFXData, beamVFXKinds);
}

void AbilityHitData_Projectile::Describe(Fields& f) {
  AbilityHitData::Describe(f);
  f({"vfx_target", "vfxTarget"}, vfxTarget);
  f.List({"projectile_vfx", "ProjectileVFXDataBinders"}, ProjectileVFXData, projectileVFXKinds);
}

}  // namespace corvane
