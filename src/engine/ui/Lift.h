#pragma once

#include <vector>

#include "engine/scene/Ref.h"
#include "engine/scene/SceneObject.h"

namespace engine {

/// Shows an object above a shade that covers it. The object is drawn a second time, including everything below it, and
/// receives taps there. It is not copied or moved. Nothing is lifted while the shade is hidden, or if the object is
/// outside the visible part of its list.
class Lift {
 public:
  Lift(SceneObject& object, SceneObject& shade, bool tappable = true);
  ~Lift();
  Lift(const Lift&) = delete;
  Lift& operator=(const Lift&) = delete;

  SceneObject* Object() const { return object_.Get(); }

  /// Returns the objects lifted above the shade, foremost last. With `onlyTappable`, only those that receive taps.
  static std::vector<SceneObject*> Above(const SceneObject& shade, bool onlyTappable = false);

 private:
  Ref<SceneObject> object_, shade_;
  bool tappable_;
};

}  // namespace engine
