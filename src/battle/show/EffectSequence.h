#pragma once

#include <memory>
#include <variant>
#include <vector>

#include "battle/effects/EffectIcon.h"
#include "battle/effects/FXDataBlocks.h"
#include "foundation/QxGukey.h"

namespace corvane {

class BattleEntity;
class EventManagerEvent;
class JsonObject;
class RecordedFields;

// The steps that show a battle. They contain all necessary data, so that a recorded battle looks the same. The battle
// screen implements them.

struct EffectSequence {
  float duration = 0;  ///< in seconds
  float delay = 0;     ///< seconds before it starts
  void Describe(RecordedFields& f);
};

// --- display of a unit ---
struct EffectSequence_UpdateHP : EffectSequence {
  static constexpr std::string_view classIdent = "EffectSequence_UpdateHP";
  enum Direction : std::int32_t { DIR_FORCE, DIR_HEAL, DIR_DAMAGE };
  QxGukey uniqueID;
  float maxHp = 0;  ///< including effects; 0 leaves it unchanged
  bool dead = false;
  bool resurrectable = true;
  float currentHP = -1;     ///< if negative, `perc` and `dir` describe the change
  std::int32_t seqNum = 0;  ///< updates with a lower number are outdated; 0 has no number
  float perc = 0;
  std::int32_t dir = DIR_HEAL;
  float blockedHP = 0;  ///< reduction of the maximum by effects; only recorded if it is not 0
  void Describe(RecordedFields& f);
};
struct EffectSequence_UpdateEffects : EffectSequence {
  static constexpr std::string_view classIdent = "EffectSequence_UpdateEffects";
  QxGukey uniqueID;
  std::int32_t counter = -1;  ///< like `seqNum`; -1 has no number
  std::vector<EffectIcon> effects;
  void Describe(RecordedFields& f);
};
struct EffectSequence_UpdateAttackOrder : EffectSequence {
  static constexpr std::string_view classIdent = "EffectSequence_UpdateAttackOrder";
  QxGukey uniqueID;
  std::int32_t attackOrder = 0;
  float initiative = 0;
  void Describe(RecordedFields& f);
};
struct EffectSequence_SelectCharacter : EffectSequence {
  static constexpr std::string_view classIdent = "EffectSequence_SelectCharacter";
  QxGukey uniqueID;
  std::vector<std::int32_t> abilityCooldowns;
  void Describe(RecordedFields& f);
};
/// Fires an event at the right time. Recorded if the event has a stored format.
struct EffectSequence_FireEvent : EffectSequence {
  static constexpr std::string_view classIdent = "EffectSequence_FireEvent";
  std::shared_ptr<const EventManagerEvent> msg;
  void Describe(RecordedFields& f);
};

// --- figures ---
struct EffectSequence_PlayAnimation : EffectSequence {
  static constexpr std::string_view classIdent = "EffectSequence_PlayAnimation";
  QxGukey charUniqueID;
  std::string animName;
  void Describe(RecordedFields& f);
};
struct EffectSequence_PlayHitSequence : EffectSequence {
  static constexpr std::string_view classIdent = "EffectSequence_PlayHitSequence";
  QxGukey uniqueID;
  void Describe(RecordedFields& f);
};
struct EffectSequence_SetStunned : EffectSequence {
  static constexpr std::string_view classIdent = "EffectSequence_SetStunned";
  QxGukey charUniqueID;
  bool isStunned = false;
  void Describe(RecordedFields& f);
};
struct EffectSequence_FaceCharacter : EffectSequence {
  static constexpr std::string_view classIdent = "EffectSequence_FaceCharacter";
  QxGukey characterToRotate;
  QxGukey characterToFace;
  void Describe(RecordedFields& f);
};
enum class WorldPointType : std::int32_t { PlayerTeam, OpponentTeam, StageCenter, RunReference, None };
/// Converts a target type for the attacker's side.
WorldPointType worldPointTypeFromWorldPointTargetType(WorldPointTargetType type, const BattleEntity& attacker);
struct EffectSequence_FaceWorldPoint : EffectSequence {
  static constexpr std::string_view classIdent = "EffectSequence_FaceWorldPoint";
  QxGukey characterToRotate;
  WorldPointType targetWorldPoint = WorldPointType::None;
  void Describe(RecordedFields& f);
};
struct EffectSequence_ResetFacing : EffectSequence {
  static constexpr std::string_view classIdent = "EffectSequence_ResetFacing";
  QxGukey characterToRotate;
  void Describe(RecordedFields& f);
};
struct EffectSequence_KillCharacter : EffectSequence {
  static constexpr std::string_view classIdent = "EffectSequence_KillCharacter";
  static constexpr float FADE_TIME = 1;
  QxGukey uniqueID;
  void Describe(RecordedFields& f);
};
struct EffectSequence_ResurrectCharacter : EffectSequence {
  static constexpr std::string_view classIdent = "EffectSequence_ResurrectCharacter";
  static constexpr float FADE_TIME = 0.25f;
  QxGukey uniqueID;
  void Describe(RecordedFields& f);
};

// --- movement ---
struct EffectSequence_MoveObject : EffectSequence {
  float approachPerc = 1;  ///< fraction of the distance
  engine::Vec3 destination;
  void Describe(RecordedFields& f);
};
struct EffectSequence_ApproachTarget : EffectSequence_MoveObject {
  static constexpr std::string_view classIdent = "EffectSequence_ApproachTarget";
  QxGukey charToMove;
  QxGukey destinationCharacter;
  std::string whatAnim;  ///< its events mark start and end of the movement
  void Describe(RecordedFields& f);
};
struct EffectSequence_MoveCharacterToRoot : EffectSequence_MoveObject {
  static constexpr std::string_view classIdent = "EffectSequence_MoveCharacterToRoot";
  QxGukey charToMove;
  std::string endrotation = "0,0,0,1";  ///< not used; the unit gets the rotation of its place
  void Describe(RecordedFields& f);
};
struct EffectSequence_LaunchProjectile : EffectSequence_MoveObject {
  static constexpr std::string_view classIdent = "EffectSequence_LaunchProjectile";
  QxGukey attackerUniqueID;
  QxGukey targetUniqueID;
  ProjectileVFXDataBlock vfxData;
  void Describe(RecordedFields& f);
};

// --- effects, sounds and cameras ---
struct EffectSequence_VFX : EffectSequence {
  QxGukey attackerUniqueID;
  QxGukey targetUniqueID;
  void Describe(RecordedFields& f);
};
struct EffectSequence_VFX_Standard : EffectSequence_VFX {
  static constexpr std::string_view classIdent = "EffectSequence_VFX_Standard";
  std::shared_ptr<const VFXDataBlock> vfxData;
  void Describe(RecordedFields& f);
};
struct EffectSequence_VFX_ScreenShake : EffectSequence_VFX {
  static constexpr std::string_view classIdent = "EffectSequence_VFX_ScreenShake";
  float shakeDuration = 0;
  float intensity = 0;
  void Describe(RecordedFields& f);
};
struct EffectSequence_VFX_MaterialSwap : EffectSequence_VFX {
  static constexpr std::string_view classIdent = "EffectSequence_VFX_MaterialSwap";
  std::string materialName;  ///< empty restores the original
  bool revertOnComplete = true;
  void Describe(RecordedFields& f);
};
struct EffectSequence_SingleTargetBeam : EffectSequence {
  static constexpr std::string_view classIdent = "EffectSequence_SingleTargetBeam";
  QxGukey attackerUniqueID;
  QxGukey targetUniqueID;
  BeamVFXDataBlock beamFXData;
  void Describe(RecordedFields& f);
};
struct EffectSequence_SFX : EffectSequence {
  static constexpr std::string_view classIdent = "EffectSequence_SFX";
  std::string path;
  void Describe(RecordedFields& f);
};
struct EffectSequence_ToggleComponent : EffectSequence {
  static constexpr std::string_view classIdent = "EffectSequence_ToggleComponent";
  QxGukey uniqueID;
  ComponentDataBlock data;
  void Describe(RecordedFields& f);
};
struct EffectSequence_DimLights : EffectSequence {
  static constexpr std::string_view classIdent = "EffectSequence_DimLights";
};
struct EffectSequence_ActionCameraSequence : EffectSequence {
  static constexpr std::string_view classIdent = "EffectSequence_ActionCameraSequence";
  static constexpr float longest = 20;  ///< in seconds
  QxGukey attackerUniqueID;
  QxGukey targetUniqueID;
  std::vector<QxGukey> otherTargetsUniqueID;
  std::string sequenceIdent;
  void Describe(RecordedFields& f);
};

using EffectStep =
    std::variant<EffectSequence_UpdateHP, EffectSequence_UpdateEffects, EffectSequence_UpdateAttackOrder,
                 EffectSequence_SelectCharacter, EffectSequence_FireEvent, EffectSequence_PlayAnimation,
                 EffectSequence_PlayHitSequence, EffectSequence_SetStunned, EffectSequence_FaceCharacter,
                 EffectSequence_FaceWorldPoint, EffectSequence_ResetFacing, EffectSequence_KillCharacter,
                 EffectSequence_ResurrectCharacter, EffectSequence_ApproachTarget, EffectSequence_MoveCharacterToRoot,
                 EffectSequence_LaunchProjectile, EffectSequence_VFX_Standard, EffectSequence_VFX_ScreenShake,
                 EffectSequence_VFX_MaterialSwap, EffectSequence_SingleTargetBeam, EffectSequence_SFX,
                 EffectSequence_ToggleComponent, EffectSequence_DimLights, EffectSequence_ActionCameraSequence>;

/// Creates the step for a block. Returns nothing for blocks without a step.
std::optional<EffectStep> factoryFromData(const QxGukey& attacker, const QxGukey& target, const FXBaseDataBlock& block);

/// Adds the step to a recording. Returns false if it has no stored format.
bool Record(const EffectStep& step, std::string& out);
/// Logs kinds that recordings do not restore and returns nothing. Throws Error for invalid data.
std::optional<EffectStep> FactoryFromJson(const JsonObject& json);

}  // namespace corvane
