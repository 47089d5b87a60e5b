#pragma once

#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>

#include "engine/Routine.h"
#include "engine/scene/SceneObject.h"
#include "foundation/Tracked.h"

namespace engine {
class Template;
}

namespace corvane {

class BattleEntity;

/// The effects of a battle by path, with copies prepared in advance.
class VFXPool : public Tracked {
 public:
  explicit VFXPool(engine::SceneObject& space) : space_(&space) {}
  ~VFXPool();

  /// "vfx\vfx_shared\hitflash_01" gives the bundle "vfx_shared" and the asset "hitflash_01". Both are empty for invalid
  /// paths.
  static std::pair<std::string, std::string> GetVFXBundleAndAssetFromPath(std::string_view path);

  /// Returns an active copy in the battle's space, which the caller owns. It is empty while the effect is loading. Null
  /// for invalid paths.
  engine::SceneObject* getVFXInstance(const std::string& path);
  /// Returns an inactive copy.
  engine::SceneObject* GetPooledVFXInstance(const std::string& path);
  /// Loads the effect and prepares copies. Reports failures, and later requests try again.
  engine::Routine CacheAndPoolVFX(std::string path, int count);
  /// Prepares copies of a loaded effect up to this number.
  void CreatePooledVFX(const std::string& path, int count);
  /// Prepares all effects of the unit's abilities.
  engine::Routine precacheVFXForCharacter(std::shared_ptr<BattleEntity> unit, int count);

 private:
  struct Effect {
    std::shared_ptr<const engine::Template> look;  // null while loading
    std::deque<engine::Ref<engine::SceneObject>> ready;
  };
  engine::Ref<engine::SceneObject> space_;
  std::unordered_map<std::string, Effect> effects_;
};

}  // namespace corvane
