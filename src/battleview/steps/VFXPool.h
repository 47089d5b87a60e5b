#pragma once

#include <deque>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/Routine.h"
#include "engine/scene/SceneObject.h"

namespace corvane {

class BattleEntity;

/// The effects of a battle by their paths ("vfx\vfx_shared\hitflash_01": bundle "vfx_shared", asset "hitflash_01"),
/// with copies that are ready when they are needed.
class VFXPool {
 public:
  explicit VFXPool(engine::SceneObject& space);
  ~VFXPool();

  /// Active, in the battle's space, and the caller's. Empty while it is still being loaded; null for no path.
  engine::SceneObject* getVFXInstance(const std::string& path);
  engine::Routine CacheAndPoolVFX(std::string path, int count);
  /// All that the unit's abilities may show.
  engine::Routine precacheVFXForCharacter(std::shared_ptr<BattleEntity> unit, int count);

  static bool GetVFXBundleAndAssetFromPath(std::string_view path, std::string& bundle, std::string& asset);

 private:
  struct Entry;
  engine::Ref<engine::SceneObject> store_;
  std::unordered_map<std::string, std::unique_ptr<Entry>> entries_;
};

}  // namespace corvane
