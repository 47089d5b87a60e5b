#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/Routine.h"
#include "engine/scene/SceneObject.h"

namespace corvane {

/// The landscape behind a screen, such as the world map. It is loaded once and kept while other screens are open.
/// Battles destroy it, because they need the memory.
///
///   static KeptBoard board("worldmapbase", "WorldMapBoard3", "WorldMap");
///   board.Load(Bound(this, [this] { board.Show(true); }));
class KeptBoard {
 public:
  KeptBoard(std::string bundle, std::string asset, std::string screenKey, std::vector<std::string> atlases = {});
  ~KeptBoard();
  KeptBoard(const KeptBoard&) = delete;
  KeptBoard& operator=(const KeptBoard&) = delete;

  /// Null until it is loaded and after it was destroyed.
  engine::SceneObject* Get() const { return object_.Get(); }
  template <class T>
  T* Get() const {
    return object_ ? object_->Get<T>() : nullptr;
  }
  /// Loads the landscape and its atlases. Calls back even after a failure. If the failure leaves an empty screen, the
  /// player can try again first. The landscape is hidden until `Show`.
  void Load(std::function<void()> then = {});
  void Show(bool shown);
  /// Does nothing while its screen is in front.
  void Destroy();
  static void DestroyAll();
  /// Loads landscapes that a battle has destroyed, before the player returns to them.
  static engine::Routine LoadDestroyed();

 private:
  engine::Routine LoadAsset();
  bool IsInFront() const;

  const std::string bundle_, asset_, screenKey_;
  const std::vector<std::string> atlases_;
  engine::Ref<engine::SceneObject> object_;
  engine::RoutineHandle loading_;
  bool wasDestroyed_ = false;
  std::vector<std::function<void()>> waiting_;
};

}  // namespace corvane
