#pragma once

#include <vector>

#include "engine/scene/Ref.h"
#include "engine/scene/SceneObject.h"

namespace engine {

/// While it lives, an object is painted once more right above a shade that covers it, with all beneath it, and taps
/// meet it there. It stays where it is and goes on as ever: what shows is no copy. Nothing is lifted while the shade is
/// hidden, and nothing out of its list's window.
class Lift {
 public:
  Lift(SceneObject& object, SceneObject& shade, bool tappable = true);
  ~Lift();
  Lift(const Lift&) = delete;
  Lift& operator=(const Lift&) = delete;

  SceneObject* Object() const { return object_.Get(); }

  /// What is lifted above that shade, the foremost last; all of it, or what taps meet there.
  static std::vector<SceneObject*> Above(const SceneObject& shade, bool onlyTappable = false);

 private:
  Ref<SceneObject> object_, shade_;
  bool tappable_;
};

}  // namespace engine
