#pragma once

#include <functional>
#include <set>
#include <string>

#include "engine/Routine.h"
#include "net/TapShieldType.h"

namespace engine {
class SceneObject;
}

namespace corvane {

class ScreenController;

/// Turns a key into a living screen or dialog. What is not built in comes from a bundle of its own, which stays in use
/// until the cache is cleared.
class ScreenCache : public Tracked {
 public:
  /// With null when it cannot be had, which is reported and, after a download, shown to the player.
  using OnLoaded = std::function<void(ScreenController*)>;
  void Load(const std::string& screenKey, TapShieldType shield, OnLoaded then);

  /// The mean of what is on its way; 0 when there is nothing.
  float GetScreenDownloadingProgress() const;
  void ClearCache();

 private:
  static ScreenController* Wake(const std::string& screenKey, engine::SceneObject& object);
  engine::Routine LoadFromBundle(std::string screenKey, TapShieldType shield, OnLoaded then);

  std::set<std::string> loadingScreens_;
  std::multiset<std::string> bundles_;  // once for each time that a screen was taken from it
};

}  // namespace corvane
