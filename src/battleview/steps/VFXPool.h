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

/// The effects of a battle by their paths, with copies that are ready when they are needed.
class VFXPool : public Tracked {
 public:
  explicit VFXPool(engine::SceneObject& space) : space_(&space) {}
  ~VFXPool();

  /// "vfx\vfx_shared\hitflash_01" is the asset "hitflash_01" of the bundle "vfx_shared". Both are empty for a path that
  /// names none.
  static std::pair<std::string, std::string> GetVFXBundleAndAssetFromPath(std::string_view path);

  /// Active, in the battle's space, and the caller's. An empty one while the effect is still loaded; null for a path
  /// that names none.
  engine::SceneObject* getVFXInstance(const std::string& path);
  /// The same, not active yet.
  engine::SceneObject* GetPooledVFXInstance(const std::string& path);
  /// Ends when as many copies wait; one that cannot be loaded is reported and asked for again later.
  engine::Routine CacheAndPoolVFX(std::string path, int count);
  /// Until as many copies wait of an effect that is there.
  void CreatePooledVFX(const std::string& path, int count);
  /// All that the unit's abilities may show.
  engine::Routine precacheVFXForCharacter(std::shared_ptr<BattleEntity> unit, int count);

 private:
  struct Effect {
    std::shared_ptr<const engine::Template> look;  // null while it is loaded
    std::deque<engine::Ref<engine::SceneObject>> ready;
  };
  engine::Ref<engine::SceneObject> space_;
  std::unordered_map<std::string, Effect> effects_;
};

}  // namespace corvane
