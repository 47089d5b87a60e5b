#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/Routine.h"
#include "engine/scene/SceneObject.h"

namespace corvane {

/// The landscape behind a screen: the world map, a guild's town. It is loaded once and kept while other screens show,
/// but goes for battles, which need the memory.
///
///   static KeptBoard board("worldmapbase", "WorldMapBoard3", "WorldMap");
///   board.Load(Bound(this, [this] { board.Show(true); }));
class KeptBoard {
 public:
  KeptBoard(std::string bundle, std::string asset, std::string screenKey, std::vector<std::string> atlases = {});
  ~KeptBoard();
  KeptBoard(const KeptBoard&) = delete;
  KeptBoard& operator=(const KeptBoard&) = delete;

  /// Null until it is loaded, and after it was destroyed.
  engine::SceneObject* Get() const { return object_.Get(); }
  template <class T>
  T* Get() const {
    return object_ ? object_->Get<T>() : nullptr;
  }
  /// With its atlases, so that it shows complete. Calls back at once when it is there, and also when it could not be
  /// loaded; but a player who stands before an empty screen is first asked whether to try again. It begins hidden, and
  /// wakes when it first shows.
  void Load(std::function<void()> then = {});
  void Show(bool shown);
  /// Unless its screen is in front.
  void Destroy();
  static void DestroyAll();
  /// What a battle took away, so that the way back ends in a complete world.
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
