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

/// Creates screens and dialogs by key. If they are not built in, it downloads their bundle, which stays in use until
/// the cache is cleared.
class ScreenCache : public Tracked {
 public:
  /// Receives null after a failure. Failures are reported, and those of downloads are also shown to the player.
  using OnLoaded = std::function<void(ScreenController*)>;
  void Load(const std::string& screenKey, TapShieldType shield, OnLoaded then);

  /// The average progress of all downloads, or 0.
  float GetScreenDownloadingProgress() const;
  /// Releases the bundles, and destroys screens that were loaded but not opened.
  void ClearCache();

 private:
  static ScreenController* Wake(const std::string& screenKey, engine::SceneObject& object);
  engine::Routine LoadFromBundle(std::string screenKey, TapShieldType shield, OnLoaded then);

  std::set<std::string> loadingScreens_;
  std::multiset<std::string> bundles_;  // one entry per screen created from it
};

}  // namespace corvane
