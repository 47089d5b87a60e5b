#pragma once

#include <string>
#include <vector>

#include "engine/Geometry.h"
#include "engine/scene/Component.h"

namespace engine {
class Graphic;
class Text;
}  // namespace engine

namespace corvane {

/// Darkens images and texts of a screen while they are out of use, and gives them their own colours back.
class UIDimmer : public engine::Component {
 public:
  enum class DimmerState : std::int32_t { NotIntialized, FullBright, Dimming, Dimmed };

  void Bind(engine::Binding& bind) override;
  void OnStep() override;

  DimmerState dimmerState = DimmerState::NotIntialized;

 private:
  using Objects = std::vector<engine::Ref<engine::SceneObject>>;
  struct Original {
    engine::Ref<engine::Graphic> graphic;
    engine::Color color;
    // Of texts with pictures in them, whose marks hold colours too.
    std::string text;
    std::string dimmedText;
  };

  /// False when its children are to be left alone too.
  bool UpdateObject(engine::SceneObject* object);
  void UpdateTree(engine::SceneObject* object);
  Original& OriginalOf(engine::Graphic& graphic, engine::Color color);
  engine::Color ColorFor(engine::Color original) const;
  void ColorPictures(engine::Text& text, Original& original) const;

  Objects dimmerObjects;
  Objects dimmerObjectsIncludingChildern;
  Objects excludeObjects;
  engine::Color colorDivider;  // what dimming takes away
  DimmerState previous_ = DimmerState::NotIntialized;
  std::vector<Original> originals_;
};

}  // namespace corvane
