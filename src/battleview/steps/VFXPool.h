#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/Routine.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class Template;
}

namespace corvane {

class BattleEntity;

/// The effects of a battle by their paths ("vfx\vfx_shared\hitflash_01": bundle "vfx_shared", asset "hitflash_01"),
/// with copies that are ready when they are needed.
class VFXPool {
 public:
  explicit VFXPool(engine::SceneObject& space);
  ~VFXPool();

  /// Active, in the battle's space, and the caller's. An empty one while the effect is still loaded; null for a path
  /// that names none.
  engine::SceneObject* getVFXInstance(const std::string& path);
  /// Ends when as many copies wait; one that cannot be loaded is reported and asked for again later.
  engine::Routine CacheAndPoolVFX(std::string path, int count);
  /// All that the unit's abilities may show.
  engine::Routine precacheVFXForCharacter(std::shared_ptr<BattleEntity> unit, int count);

 private:
  struct Entry;
  engine::SceneObject& Copy(const Entry& entry);

  engine::Ref<engine::SceneObject> space_;
  std::shared_ptr<std::unordered_map<std::string, Entry>> entries_;
};

}  // namespace corvane
