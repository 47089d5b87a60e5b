/*
 * Builds battle steps from effect data blocks and converts steps to and from their recorded JSON
 * form. Each step type names its plain fields once in Describe, which Record runs with a writer
 * and Read with a reader. Nested blocks, events, effect lists and `blockedHP` do not go through
 * Describe; they are handled by type in both Read and Record, so a change to one of them needs
 * both places. The `classIdent` text in a recording selects the type to restore.
 */
#include "battle/show/EffectSequence.h"

#include "battle/show/RecordedBlocks.h"
#include "battle/show/RecordedFields.h"
#include "battle/show/events.h"
#include "battle/units/BattleEntity.h"
#include "foundation/Json.h"
#include "foundation/Logger.h"

namespace corvane {
namespace {

// Describe of EffectSequence_FaceWorldPoint hands this table over with the value, so a new
// WorldPointType needs its name here too.
constexpr std::pair<WorldPointType, std::string_view> worldPointTypeMembers[] = {
    {WorldPointType::PlayerTeam, "PlayerTeam"},
    {WorldPointType::OpponentTeam, "OpponentTeam"},
    {WorldPointType::StageCenter, "StageCenter"},
    {WorldPointType::RunReference, "RunReference"},
    {WorldPointType::None, "None"}};

// These two kinds can be recorded, but Read returns nothing for them. They still match by
// `classIdent`, so they do not reach the error log for unknown kinds.
template <class Step>
constexpr bool isReadBack =
    !std::is_same_v<Step, EffectSequence_DimLights> && !std::is_same_v<Step, EffectSequence_ActionCameraSequence>;

// Tries the alternatives of EffectStep in order, one instantiation per index, until `classIdent`
// matches. A type added to the variant is therefore found without a change here, as long as it has
// a `classIdent` and a Describe. Past the last alternative the name is logged and nothing is
// returned.
template <std::size_t i = 0>
std::optional<EffectStep> Read(std::string_view classIdent, const JsonObject& json) {
  if constexpr (i < std::variant_size_v<EffectStep>) {
    using Step = std::variant_alternative_t<i, EffectStep>;
    if (classIdent != Step::classIdent) return Read<i + 1>(classIdent, json);
    if (!isReadBack<Step>) return std::nullopt;
    Step step;
    if constexpr (std::is_same_v<Step, EffectSequence_UpdateEffects>)
      for (const JsonValue& effect : json.GetArray("effects")) {
        if (!effect.AsObject()) throw FormatError("An effect is not an object.");
        step.effects.emplace_back(*effect.AsObject());
      }
    // Record leaves the field out unless it is above 0, so a missing one means 0.
    if constexpr (std::is_same_v<Step, EffectSequence_UpdateHP>) step.blockedHP = json.GetOr("blockedHP", 0.0f);
    if constexpr (std::is_same_v<Step, EffectSequence_FireEvent>) {
      step.msg = EventFromJson(json.GetObject("msg"));
      // Drops the step when no event results, because Record dereferences `msg` without a check.
      if (!step.msg) return std::nullopt;
    }
    // The member names decide here: a step with a member called `vfxData`, `beamFXData` or `data`
    // gets that block read, so these names must not be used for anything else in a step.
    if constexpr (requires { step.vfxData; }) ReadBlock(json.GetObject("vfxData"), step.vfxData);
    if constexpr (requires { step.beamFXData; }) ReadBlock(json.GetObject("beamFXData"), step.beamFXData);
    if constexpr (requires { step.data; }) ReadBlock(json.GetObject("data"), step.data);
    RecordedReader fields(json);
    step.Describe(fields);
    // Must follow Describe, which also handles `approachPerc`: the value from the block wins over
    // the one in the step's own field.
    if constexpr (std::is_same_v<Step, EffectSequence_LaunchProjectile>) step.approachPerc = step.vfxData.approachperc;
    return step;
  } else {
    Logger::Error("failed to FactoryFromJson in EffectSequence with classIdent " + std::string(classIdent));
    return std::nullopt;
  }
}

struct Shake {
  std::string_view size;
  float duration;
  float intensity;
};
// The sizes are distinct, so at most one entry applies to a block.
constexpr Shake shakes[] = {
    {"critical", 0.1f, 0.4f}, {"small", 0.1f, 0.4f}, {"medium", 0.2f, 0.6f}, {"large", 0.5f, 0.7f}};

/// Creates a step with the times of the block.
template <class Step>
Step Timed(const FXBaseDataBlock& block) {
  Step step;
  step.duration = block.duration;
  step.delay = block.delay;
  return step;
}

}  // namespace

// Describe is not virtual and each version hides the one of its base. A derived step must
// therefore call its base first, or its times would be missing from recordings.
// EffectSequence_DimLights has no version of its own and uses this one directly.
void EffectSequence::Describe(RecordedFields& f) {
  f.Optional("duration", duration);
  f.Optional("delay", delay);
}

// `blockedHP` is missing here because Read and Record treat it separately.
void EffectSequence_UpdateHP::Describe(RecordedFields& f) {
  EffectSequence::Describe(f);
  f("uniqueID", uniqueID);
  f.Optional("maxHp", maxHp);
  f.Optional("dead", dead);
  f.Optional("resurrectable", resurrectable);
  f.Optional("currentHP", currentHP);
  f.Optional("seqNum", seqNum);
  // Works in both directions because `currentHP` has been handled above: with 120 the change is
  // not described, with -1 `perc` and `dir` follow. Moving `currentHP` below this line would make
  // a reader decide by the default of -1.
  if (currentHP >= 0) return;
  f.Optional("perc", perc);
  f.Optional("dir", dir);
}

// The list `effects` is an array of objects, which Read and Record handle themselves.
void EffectSequence_UpdateEffects::Describe(RecordedFields& f) {
  EffectSequence::Describe(f);
  f("uniqueID", uniqueID);
  f.Optional("counter", counter);
}

void EffectSequence_UpdateAttackOrder::Describe(RecordedFields& f) {
  EffectSequence::Describe(f);
  f("uniqueID", uniqueID);
  f("attackOrder", attackOrder);
  f("initiative", initiative);
}

void EffectSequence_SelectCharacter::Describe(RecordedFields& f) {
  EffectSequence::Describe(f);
  f("uniqueID", uniqueID);
  f("abilityCooldowns", abilityCooldowns);
}

// Covers only the times; Record writes `msg` after this call and Read creates it before.
void EffectSequence_FireEvent::Describe(RecordedFields& f) { EffectSequence::Describe(f); }

void EffectSequence_PlayAnimation::Describe(RecordedFields& f) {
  EffectSequence::Describe(f);
  f("charUniqueID", charUniqueID);
  f("animName", animName);
}

void EffectSequence_PlayHitSequence::Describe(RecordedFields& f) {
  EffectSequence::Describe(f);
  f("uniqueID", uniqueID);
}

void EffectSequence_SetStunned::Describe(RecordedFields& f) {
  EffectSequence::Describe(f);
  f("charUniqueID", charUniqueID);
  f("isStunned", isStunned);
}

void EffectSequence_FaceCharacter::Describe(RecordedFields& f) {
  EffectSequence::Describe(f);
  f("characterToRotate", characterToRotate);
  f("characterToFace", characterToFace);
}

void EffectSequence_FaceWorldPoint::Describe(RecordedFields& f) {
  EffectSequence::Describe(f);
  f("characterToRotate", characterToRotate);
  f("targetWorldPoint", targetWorldPoint, worldPointTypeMembers);
}

void EffectSequence_ResetFacing::Describe(RecordedFields& f) {
  EffectSequence::Describe(f);
  f("characterToRotate", characterToRotate);
}

void EffectSequence_KillCharacter::Describe(RecordedFields& f) {
  EffectSequence::Describe(f);
  f("uniqueID", uniqueID);
}

void EffectSequence_ResurrectCharacter::Describe(RecordedFields& f) {
  EffectSequence::Describe(f);
  f("uniqueID", uniqueID);
}

// Shared part of the moving steps. This type has no `classIdent` and is not in EffectStep, so it
// is never recorded on its own.
void EffectSequence_MoveObject::Describe(RecordedFields& f) {
  EffectSequence::Describe(f);
  f("approachPerc", approachPerc);
  f("destination", destination);
}

void EffectSequence_ApproachTarget::Describe(RecordedFields& f) {
  EffectSequence_MoveObject::Describe(f);
  f("charToMove", charToMove);
  f("destinationCharacter", destinationCharacter);
  f("whatAnim", whatAnim);
}

void EffectSequence_MoveCharacterToRoot::Describe(RecordedFields& f) {
  EffectSequence_MoveObject::Describe(f);
  f("charToMove", charToMove);
  f("endrotation", endrotation);
}

// `vfxData` is handled outside. The `approachPerc` written by the base is replaced on reading by
// the one in that block.
void EffectSequence_LaunchProjectile::Describe(RecordedFields& f) {
  EffectSequence_MoveObject::Describe(f);
  f("attackerUniqueID", attackerUniqueID);
  f("targetUniqueID", targetUniqueID);
}

void EffectSequence_VFX::Describe(RecordedFields& f) {
  EffectSequence::Describe(f);
  f("attackerUniqueID", attackerUniqueID);
  f("targetUniqueID", targetUniqueID);
}

void EffectSequence_VFX_Standard::Describe(RecordedFields& f) { EffectSequence_VFX::Describe(f); }

void EffectSequence_VFX_ScreenShake::Describe(RecordedFields& f) {
  EffectSequence_VFX::Describe(f);
  f("shakeDuration", shakeDuration);
  f("intensity", intensity);
}

void EffectSequence_VFX_MaterialSwap::Describe(RecordedFields& f) {
  EffectSequence_VFX::Describe(f);
  f("materialName", materialName);
  f("revertOnComplete", revertOnComplete);
}

void EffectSequence_SingleTargetBeam::Describe(RecordedFields& f) {
  EffectSequence::Describe(f);
  f("attackerUniqueID", attackerUniqueID);
  f("targetUniqueID", targetUniqueID);
}

void EffectSequence_SFX::Describe(RecordedFields& f) {
  EffectSequence::Describe(f);
  f("path", path);
}

void EffectSequence_ToggleComponent::Describe(RecordedFields& f) {
  EffectSequence::Describe(f);
  f("uniqueID", uniqueID);
}

// Read returns before calling this, so for recordings these names matter only to the writer.
void EffectSequence_ActionCameraSequence::Describe(RecordedFields& f) {
  EffectSequence::Describe(f);
  f("attackerUniqueID", attackerUniqueID);
  f("targetUniqueID", targetUniqueID);
  f("sequenceIdent", sequenceIdent);
}

// Turns a side seen from the attacker into a fixed side of the stage: EnemyTeam gives OpponentTeam
// for an attacker on the player's team and PlayerTeam for one on the other side. RunReference is
// never returned.
WorldPointType worldPointTypeFromWorldPointTargetType(WorldPointTargetType type, const BattleEntity& attacker) {
  const bool isOurs = BattleEntity::IsSameTeam(attacker.teamType, TeamType::Player);
  switch (type) {
    case WorldPointTargetType::AttackerTeam:
      return isOurs ? WorldPointType::PlayerTeam : WorldPointType::OpponentTeam;
    case WorldPointTargetType::EnemyTeam:
      return isOurs ? WorldPointType::OpponentTeam : WorldPointType::PlayerTeam;
    case WorldPointTargetType::StageCenter:
      return WorldPointType::StageCenter;
    case WorldPointTargetType::None:
      break;
  }
  return WorldPointType::None;
}

// The first cast that succeeds decides the step, so a more derived block type has to be tested
// before its base. Every step made here takes `duration` and `delay` from the block.
std::optional<EffectStep> factoryFromData(const QxGukey& attacker, const QxGukey& target,
                                          const FXBaseDataBlock& block) {
  if (const auto* shake = dynamic_cast<const ShakeVFXDataBlock*>(&block)) {
    auto step = Timed<EffectSequence_VFX_ScreenShake>(block);
    step.attackerUniqueID = attacker;
    step.targetUniqueID = target;
    // A size that is not in the table leaves duration and intensity at 0.
    for (const auto& [size, duration, intensity] : shakes)
      if (size == shake->size) {
        step.shakeDuration = duration;
        step.intensity = intensity;
      }
    return step;
  }
  if (const auto* material = dynamic_cast<const MaterialVFXDataBlock*>(&block)) {
    auto step = Timed<EffectSequence_VFX_MaterialSwap>(block);
    // Both IDs name the target here, unlike in the other visual steps, so the attacker is not
    // kept.
    step.attackerUniqueID = step.targetUniqueID = target;
    step.materialName = material->name;
    step.revertOnComplete = material->revertOnComplete;
    return step;
  }
  if (const auto* visual = dynamic_cast<const VFXDataBlock*>(&block)) {
    auto step = Timed<EffectSequence_VFX_Standard>(block);
    step.attackerUniqueID = attacker;
    step.targetUniqueID = target;
    // The step holds its block through a shared pointer, so copies of the step share one block.
    step.vfxData = CopyOf(*visual);
    return step;
  }
  if (const auto* sound = dynamic_cast<const SFXDataBlock*>(&block)) {
    auto step = Timed<EffectSequence_SFX>(block);
    step.path = sound->name;
    return step;
  }
  if (const auto* component = dynamic_cast<const ComponentDataBlock*>(&block)) {
    auto step = Timed<EffectSequence_ToggleComponent>(block);
    // The component belongs to the attacker; the target is not used.
    step.uniqueID = attacker;
    step.data = *component;
    return step;
  }
  if (dynamic_cast<const LightDimBlock*>(&block)) return Timed<EffectSequence_DimLights>(block);
  return std::nullopt;
}

// An event step must have `msg` set and a standard visual step `vfxData`, since both are
// dereferenced unchecked.
bool Record(const EffectStep& step, std::string& out) {
  return std::visit(
      [&]<class Step>(const Step& it) {
        RecordedWriter writer(out);
        JsonObject msg;
        if constexpr (std::is_same_v<Step, EffectSequence_FireEvent>) {
          it.msg->ToJson(msg);
          // An event that writes no fields has no stored format. Testing this before Open means no
          // object is begun for a step that is refused.
          if (msg.Size() == 0) return false;
        }
        writer.Open(Step::classIdent);
        const_cast<Step&>(it).Describe(writer);  // writing does not change it
        if constexpr (std::is_same_v<Step, EffectSequence_FireEvent>) msg.WriteTo(writer.Name("msg"));
        if constexpr (std::is_same_v<Step, EffectSequence_UpdateHP>)
          if (float blocked = it.blockedHP; blocked > 0) writer("blockedHP", blocked);
        if constexpr (std::is_same_v<Step, EffectSequence_UpdateEffects>) {
          writer.Name("effects") += '[';
          for (const EffectIcon& effect : it.effects) {
            // Comparing addresses finds the first element, so the comma goes only between
            // elements; an empty list becomes [].
            if (&effect != &it.effects.front()) out += ',';
            effect.ToJson().WriteTo(out);
          }
          out += ']';
        }
        // This type holds its block by pointer, while the other step with `vfxData` holds it by
        // value, hence the two branches.
        if constexpr (std::is_same_v<Step, EffectSequence_VFX_Standard>)
          RecordBlock(*it.vfxData, writer.Name("vfxData"));
        else if constexpr (requires { it.vfxData; })
          RecordBlock(it.vfxData, writer.Name("vfxData"));
        if constexpr (requires { it.beamFXData; }) RecordBlock(it.beamFXData, writer.Name("beamFXData"));
        if constexpr (requires { it.data; }) RecordBlock(it.data, writer.Name("data"));
        writer.Close();
        return true;
      },
      step);
}

std::optional<EffectStep> FactoryFromJson(const JsonObject& json) {
  return Read(json.Get<std::string>("classIdent"), json);
}

}  // namespace corvane
