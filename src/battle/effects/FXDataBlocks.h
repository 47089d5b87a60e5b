/*
 * Defines the data blocks for visuals, sounds and similar effects as plain structs whose fields
 * are bound by Describe. Timing, event name and target sit in FXBaseDataBlock; VFXDataBlock adds
 * where a visual spawns and what it faces, and the more special visuals build on it. The Kinds
 * lists at the end state which block types may appear in which kind of list.
 */
#pragma once

#include "battle/effects/Locator.h"
#include "gamedata/Fields.h"

namespace corvane {

// The order fixes the numbers, from AttackerTeam at 0 to None at 3. None is therefore not the zero
// value, and the fields of this type set it explicitly.
enum class WorldPointTargetType : std::int32_t { AttackerTeam, EnemyTeam, StageCenter, None };
constexpr std::pair<WorldPointTargetType, std::string_view> worldPointNames[] = {
    {WorldPointTargetType::AttackerTeam, "attacker_team"},
    {WorldPointTargetType::EnemyTeam, "enemy_team"},
    {WorldPointTargetType::StageCenter, "stage_center"},
    {WorldPointTargetType::None, "none"}};
constexpr const auto& XmlNames(WorldPointTargetType) { return worldPointNames; }

/// A visual, sound or other effect of an ability, hit or animation, with its timing.
struct FXBaseDataBlock : Rule {
  float delay = 0;
  float duration = 0;
  std::string eventName;
  std::string target;
  std::int32_t eventTargetCount = 1;
  void Describe(Fields& f) override;
};

/// Shows or hides a part of the model.
struct ComponentDataBlock : FXBaseDataBlock {
  std::string ident;
  bool active = false;
  void Describe(Fields& f) override;
};

struct SFXDataBlock : FXBaseDataBlock {
  std::string name;
  void Describe(Fields& f) override;
};

// Has no Describe of its own, so it offers just the fields of FXBaseDataBlock.
struct LightDimBlock : FXBaseDataBlock {};

struct VFXDataBlock : FXBaseDataBlock {
  // Unlike in WorldPointTargetType, None is 0 here.
  enum class Orientation : std::int32_t { None, PointAtTarget, OrientationOnly, Full, FullOrient };

  std::string name;
  WorldPointTargetType spawnWorldPoint = WorldPointTargetType::None;
  std::string spawnTarget = "target";
  Locator spawnLocator = Locator::locator_pelvis;
  engine::Vec3 spawnOffset;
  Orientation orientation = Orientation::None;
  std::string faceTarget = "target";
  WorldPointTargetType faceWorldPoint = WorldPointTargetType::None;
  engine::Vec3 targetOffset;
  void Describe(Fields& f) override;
};

struct ProjectileVFXDataBlock : VFXDataBlock {
  float approachperc = 1;
  Locator targetLocator = Locator::locator_hit;
  std::string hitEventToFire;
  std::int32_t hitEventID = 0;
  void Describe(Fields& f) override;
};

struct BeamVFXDataBlock : VFXDataBlock {
  std::string startColor;
  std::string endColor;
  float startWidth = 1;
  float endWidth = 1;
  float hitEventOffset = 0;
  std::string hitEventToFire;
  std::int32_t hitEventID = 0;
  void Describe(Fields& f) override;
};

struct PersistentVFXDataBlock : VFXDataBlock {
  std::string id;
  void Describe(Fields& f) override;
};

struct ShakeVFXDataBlock : VFXDataBlock {
  std::string size;
  void Describe(Fields& f) override;
};

struct MaterialVFXDataBlock : VFXDataBlock {
  bool revertOnComplete = true;
  void Describe(Fields& f) override;
};

struct ShaderVFXDataBlock : VFXDataBlock {
  bool revertOnComplete = true;
  void Describe(Fields& f) override;
};

// The extern declarations give these const objects external linkage; without them each definition
// would be local to its source file.
extern const Kinds<FXBaseDataBlock> fxKinds;
/// Lists that contain only one type of block use different element names.
extern const Kinds<FXBaseDataBlock> persistentVFXKinds;
extern const Kinds<FXBaseDataBlock> beamVFXKinds;
extern const Kinds<FXBaseDataBlock> projectileVFXKinds;

}  // namespace corvane
