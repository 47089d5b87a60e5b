/*
 * Converts effect blocks to and from the JSON of recorded battles. One Describe function for each
 * type names its fields, and those of derived types start with the one of their base. The same
 * function serves both directions, depending on whether it gets a RecordedWriter or a
 * RecordedReader. The table `kinds` links class names with types: writing and copying look up the
 * exact type of a block, reading looks up its "classIdent". ComponentDataBlock is handled outside
 * the table.
 */
#include "battle/show/RecordedBlocks.h"

#include "battle/show/RecordedFields.h"
#include "foundation/Json.h"
#include "foundation/TypeName.h"

namespace corvane {
namespace {

// The texts are part of the stored format: reading throws for a text that is not in the table.
constexpr std::pair<WorldPointTargetType, std::string_view> worldPointMembers[] = {
    {WorldPointTargetType::AttackerTeam, "AttackerTeam"},
    {WorldPointTargetType::EnemyTeam, "EnemyTeam"},
    {WorldPointTargetType::StageCenter, "StageCenter"},
    {WorldPointTargetType::None, "None"}};

using Orientation = VFXDataBlock::Orientation;
constexpr std::pair<Orientation, std::string_view> orientationMembers[] = {
    {Orientation::None, "None"},
    {Orientation::PointAtTarget, "PointAtTarget"},
    {Orientation::OrientationOnly, "OrientationOnly"},
    {Orientation::Full, "Full"},
    {Orientation::FullOrient, "FullOrient"}};

void Describe(RecordedFields& f, FXBaseDataBlock& block) {
  f.Optional("delay", block.delay);
  f.Optional("duration", block.duration);
  f.Optional("eventName", block.eventName);
  f.Optional("target", block.target);
  f.Optional("eventTargetCount", block.eventTargetCount);
}

void Describe(RecordedFields& f, VFXDataBlock& block) {
  Describe(f, static_cast<FXBaseDataBlock&>(block));
  f("name", block.name);
  f.Optional("spawnWorldPoint", block.spawnWorldPoint, worldPointMembers);
  f.Optional("spawnTarget", block.spawnTarget);
  f.Optional("spawnLocator", block.spawnLocator, locatorMembers);
  f.Optional("spawnOffset", block.spawnOffset);
  f.Optional("orientation", block.orientation, orientationMembers);
  f.Optional("faceTarget", block.faceTarget);
  f.Optional("faceWorldPoint", block.faceWorldPoint, worldPointMembers);
  f.Optional("targetOffset", block.targetOffset);
}

void Describe(RecordedFields& f, ProjectileVFXDataBlock& block) {
  Describe(f, static_cast<VFXDataBlock&>(block));
  f.Optional("approachperc", block.approachperc);
  f.Optional("targetLocator", block.targetLocator, locatorMembers);
  // A projectile without this field gets "projectileHit", even if the block held another event
  // before. When writing, Has is always true, so the block is not changed, which Write depends on.
  if (!f.Has("hitEventToFire")) block.hitEventToFire = "projectileHit";
  f.Optional("hitEventToFire", block.hitEventToFire);
  f.Optional("hitEventID", block.hitEventID);
}

// Unlike for a projectile, the event is required here, as are the other fields that a beam adds.
void Describe(RecordedFields& f, BeamVFXDataBlock& block) {
  Describe(f, static_cast<VFXDataBlock&>(block));
  f("startColor", block.startColor);
  f("endColor", block.endColor);
  f("startWidth", block.startWidth);
  f("endWidth", block.endWidth);
  f("hitEventOffset", block.hitEventOffset);
  f("hitEventToFire", block.hitEventToFire);
  f("hitEventID", block.hitEventID);
}

void Describe(RecordedFields& f, PersistentVFXDataBlock& block) {
  Describe(f, static_cast<VFXDataBlock&>(block));
  f("id", block.id);
}

void Describe(RecordedFields& f, ShakeVFXDataBlock& block) {
  Describe(f, static_cast<VFXDataBlock&>(block));
  f("size", block.size);
}

void Describe(RecordedFields& f, MaterialVFXDataBlock& block) {
  Describe(f, static_cast<VFXDataBlock&>(block));
  f("revertOnComplete", block.revertOnComplete);
}

void Describe(RecordedFields& f, ShaderVFXDataBlock& block) {
  Describe(f, static_cast<VFXDataBlock&>(block));
  f("revertOnComplete", block.revertOnComplete);
}

// Builds on the fields of FXBaseDataBlock directly, so those of VFXDataBlock, such as "name", are
// not recorded.
void Describe(RecordedFields& f, ComponentDataBlock& block) {
  Describe(f, static_cast<FXBaseDataBlock&>(block));
  f("ident", block.ident);
  f.Optional("active", block.active);
}

// Holds plain function pointers for one type, so code that knows only the base can read, copy or
// write the right type. `copy` and `write` expect a block of exactly `type`, since they cast
// without a check.
struct BlockKind {
  std::string_view classIdent;
  const std::type_info* type;
  std::shared_ptr<VFXDataBlock> (*read)(const JsonObject&);
  std::shared_ptr<VFXDataBlock> (*copy)(const VFXDataBlock&);
  void (*write)(const FXBaseDataBlock&, RecordedWriter&);
};

template <class T>
void Write(const FXBaseDataBlock& block, RecordedWriter& writer) {
  Describe(writer, const_cast<T&>(static_cast<const T&>(block)));  // writing does not change it
}

template <class T>
constexpr BlockKind KindOf(std::string_view classIdent) {
  return {classIdent, &typeid(T),
          [](const JsonObject& json) -> std::shared_ptr<VFXDataBlock> {
            const auto block = std::make_shared<T>();
            RecordedReader reader(json);
            Describe(reader, *block);
            return block;
          },
          [](const VFXDataBlock& block) -> std::shared_ptr<VFXDataBlock> {
            return std::make_shared<T>(static_cast<const T&>(block));
          },
          &Write<T>};
}

// ReadBlock falls back to the first entry, so VFXDataBlock must stay there. A new block type needs
// a Describe function and an entry here.
const BlockKind kinds[] = {KindOf<VFXDataBlock>("VFXDataBlock"),
                           KindOf<ProjectileVFXDataBlock>("ProjectileVFXDataBlock"),
                           KindOf<BeamVFXDataBlock>("BeamVFXDataBlock"),
                           KindOf<PersistentVFXDataBlock>("PersistentVFXDataBlock"),
                           KindOf<ShakeVFXDataBlock>("ShakeVFXDataBlock"),
                           KindOf<MaterialVFXDataBlock>("MaterialVFXDataBlock"),
                           KindOf<ShaderVFXDataBlock>("ShaderVFXDataBlock")};

// Compares the dynamic type exactly. A class derived from a listed one throws instead of being
// recorded without its additional fields.
const BlockKind& KindOf(const FXBaseDataBlock& block) {
  for (const BlockKind& kind : kinds)
    if (*kind.type == typeid(block)) return kind;
  throw KeyError("Recordings do not support " + ClassName(typeid(block)) + '.');
}

template <class T>
void ReadOne(const JsonObject& json, T& block) {
  RecordedReader reader(json);
  Describe(reader, block);
}

}  // namespace

void RecordBlock(const FXBaseDataBlock& block, std::string& out) {
  RecordedWriter writer(out);
  // Handled separately because the functions in the table return VFXDataBlock pointers.
  if (typeid(block) == typeid(ComponentDataBlock)) {
    writer.Open("ComponentDataBlock");
    Write<ComponentDataBlock>(block, writer);
  } else {
    const BlockKind& kind = KindOf(block);
    writer.Open(kind.classIdent);
    kind.write(block, writer);
  }
  writer.Close();
}

// A missing or unknown class name is read as a plain VFXDataBlock, so only the fields of that type
// are taken. `block` is replaced after the read has succeeded and keeps its old value if that
// throws.
void ReadBlock(const JsonObject& json, std::shared_ptr<const VFXDataBlock>& block) {
  const std::string classIdent = json.GetOr("classIdent", "");
  for (const BlockKind& kind : kinds)
    if (kind.classIdent == classIdent) {
      block = kind.read(json);
      return;
    }
  block = kinds[0].read(json);
}

// The caller fixes the type in these overloads, so "classIdent" is ignored.
void ReadBlock(const JsonObject& json, ProjectileVFXDataBlock& block) { ReadOne(json, block); }
void ReadBlock(const JsonObject& json, BeamVFXDataBlock& block) { ReadOne(json, block); }
void ReadBlock(const JsonObject& json, ComponentDataBlock& block) { ReadOne(json, block); }

// Copying through the exact type avoids slicing to VFXDataBlock; an unlisted type throws KeyError.
std::shared_ptr<const VFXDataBlock> CopyOf(const VFXDataBlock& block) { return KindOf(block).copy(block); }

}  // namespace corvane
