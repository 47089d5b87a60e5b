#pragma once

#include <gtest/gtest.h>

#include "engine/Driver.h"
#include "engine/drawing/Display.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

namespace engine {

inline std::ostream& operator<<(std::ostream& out, Rect r) {
  return out << "[" << r.x << " " << r.y << " " << r.width << " " << r.height << "]";
}
inline std::ostream& operator<<(std::ostream& out, Vec2 v) { return out << "(" << v.x << " " << v.y << ")"; }

/// A canvas at its reference resolution, so that a unit is a pixel.
class Stage : public testing::Test {
 protected:
  Stage() { root.Add<Canvas>(); }

  static SceneObject& Put(SceneObject& parent, Place place, std::string name = "part") {
    SceneObject& object = SceneObject::Create(std::move(name), &parent);
    object.SetPlace(place);
    return object;
  }
  /// `at` starts at the parent's lower left corner.
  static SceneObject& PutBox(SceneObject& parent, Rect at, std::string name = "box") {
    SceneObject& object = Put(parent, {{0, 0}, {0, 0}, {0, 0}, {at.x, at.y}, {at.width, at.height}}, std::move(name));
    object.Add<Image>();
    return object;
  }

  Driver driver{{.offScreen = true, .size = {1280, 720}}};
  SceneObject& root = SceneObject::Create("root");
};

}  // namespace engine
