/*
 * Ties the effect blocks to the names their elements and fields have in game data. A kind table
 * pairs an element name and a number with a block type, and the block's Describe then hands its
 * fields to Fields one by one. Each Describe calls its base first, so a beam passes the timing
 * fields, then the general visual fields, then its own. A field added to a block does not reach
 * Fields until the matching Describe names it.
 */
#include "battle/effects/FXDataBlocks.h"

namespace corvane {

// XmlNames returns this table for the enum, so a new Orientation value needs a row here to have a
// text form.
constexpr std::pair<VFXDataBlock::Orientation, std::string_view> orientationNames[] = {
    {VFXDataBlock::Orientation::None, "none"},
    {VFXDataBlock::Orientation::PointAtTarget, "point"},
    {VFXDataBlock::Orientation::OrientationOnly, "orient"},
    {VFXDataBlock::Orientation::Full, "full"},
    {VFXDataBlock::Orientation::FullOrient, "fullorient"}};
constexpr const auto& XmlNames(VFXDataBlock::Orientation) { return orientationNames; }

// A type keeps its number in each list it appears in, such as 6 for PersistentVFXDataBlock here
// and in persistentVFXKinds. Element names are not unique across lists: "vfx" stands for
// VFXDataBlock here but for PersistentVFXDataBlock there, so the choice of list decides the type.
const Kinds<FXBaseDataBlock> fxKinds = {
    Kind<ComponentDataBlock>{"component", 0},
    Kind<SFXDataBlock>{"sfx", 1},
    Kind<LightDimBlock>{"lightdim", 2},
    Kind<ProjectileVFXDataBlock>{"", 3},
    Kind<VFXDataBlock>{"vfx", 4},
    Kind<BeamVFXDataBlock>{"", 5},
    Kind<PersistentVFXDataBlock>{"", 6},
    Kind<ShakeVFXDataBlock>{"screenshake", 7},
    Kind<MaterialVFXDataBlock>{"", 8},
    Kind<ShaderVFXDataBlock>{"", 9},
};
const Kinds<FXBaseDataBlock> persistentVFXKinds = {Kind<PersistentVFXDataBlock>{"vfx", 6}};
const Kinds<FXBaseDataBlock> beamVFXKinds = {Kind<BeamVFXDataBlock>{"beamvfx", 5}};
const Kinds<FXBaseDataBlock> projectileVFXKinds = {Kind<ProjectileVFXDataBlock>{"projectilevfx", 3},
                                                   Kind<SFXDataBlock>{"sfx", 1}};

void FXBaseDataBlock::Describe(Fields& f) {
  f("delay", delay);
  // The 3.0f differs from the member's initial 0, so a block built in code without Describe keeps
  // a duration of 0.
  f("duration", duration, 3.0f);
  f({"event", "eventName"}, eventName);
  f("target", target);
  f({"event_target_count", "eventTargetCount"}, eventTargetCount);
}

void ComponentDataBlock::Describe(Fields& f) {
  FXBaseDataBlock::Describe(f);
  f("ident", ident);
  f("active", active);
}

void SFXDataBlock::Describe(Fields& f) {
  FXBaseDataBlock::Describe(f);
  f("name", name);
}

void VFXDataBlock::Describe(Fields& f) {
  FXBaseDataBlock::Describe(f);
  f("name", name);
  f({"spawn_world_locator", "spawnWorldPoint"}, spawnWorldPoint);
  f({"spawn_target", "spawnTarget"}, spawnTarget);
  // Here too the third argument differs from the initializer: a block that skips Describe keeps
  // locator_pelvis.
  f({"spawn_locator", "spawnLocator"}, spawnLocator, Locator::locator_characterRoot);
  f({"spawn_offset", "spawnOffset"}, spawnOffset);
  f({"attach", "orientation"}, orientation);
  f({"face_target", "faceTarget"}, faceTarget);
  f({"face_world_locator", "faceWorldPoint"}, faceWorldPoint);
  f({"face_offset", "targetOffset"}, targetOffset);
}

void ProjectileVFXDataBlock::Describe(Fields& f) {
  VFXDataBlock::Describe(f);
  f({"approach_perc", "approachperc"}, approachperc);
  f({"target_locator", "targetLocator"}, targetLocator);
  f({"hit_event_to_fire", "hitEventToFire"}, hitEventToFire);
  f({"hit_event_id", "hitEventID"}, hitEventID);
}

void BeamVFXDataBlock::Describe(Fields& f) {
  VFXDataBlock::Describe(f);
  f({"start_color", "startColor"}, startColor);
  f({"end_color", "endColor"}, endColor);
  f({"start_width", "startWidth"}, startWidth);
  f({"end_width", "endWidth"}, endWidth);
  f({"hit_event_offset", "hitEventOffset"}, hitEventOffset);
  f({"hit_event_to_fire", "hitEventToFire"}, hitEventToFire);
  f({"hit_event_id", "hitEventID"}, hitEventID);
}

void PersistentVFXDataBlock::Describe(Fields& f) {
  VFXDataBlock::Describe(f);
  f("id", id);
}

void ShakeVFXDataBlock::Describe(Fields& f) {
  VFXDataBlock::Describe(f);
  f("size", size);
}

void MaterialVFXDataBlock::Describe(Fields& f) {
  VFXDataBlock::Describe(f);
  f({"revert_on_complete", "revertOnComplete"}, revertOnComplete);
}

void ShaderVFXDataBlock::Describe(Fields& f) {
  VFXDataBlock::Describe(f);
  f({"revert_on_complete", "revertOnComplete"}, revertOnComplete);
}

}  // namespace corvane
