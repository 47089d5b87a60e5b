#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>

#include "engine/Routine.h"
#include "net/TapShieldType.h"

namespace engine {
class SceneObject;
class Template;
}  // namespace engine

namespace corvane {

class ScreenController;

/// Turns a key into a living screen or dialog. What is not built in comes from the bundle "scn_" and the key, and is
/// kept until the cache is cleared.
class ScreenCache : public Tracked {
 public:
  /// With null when it cannot be had, which is reported and, after a download, shown to the player.
  using OnLoaded = std::function<void(ScreenController*)>;
  void Load(const std::string& screenKey, TapShieldType shield, OnLoaded then);

  void ClearCache() { templates_.clear(); }

 private:
  /// The screen on that object, awake and not yet shown.
  static ScreenController* Wake(const std::string& screenKey, engine::SceneObject& object);
  engine::Routine LoadFromBundle(std::string screenKey, TapShieldType shield, OnLoaded then);

  std::map<std::string, std::shared_ptr<const engine::Template>> templates_;
  std::set<std::string> loadingScreens_;
};

}  // namespace corvane
