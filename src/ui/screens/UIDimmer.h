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

/// Darkens images and texts of a disabled screen and restores their colours.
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
    // For texts with sprites, whose tags contain colours.
    std::string text;
    std::string dimmedText;
  };

  /// Returns false if its children must not be changed either.
  bool UpdateObject(engine::SceneObject* object);
  void UpdateTree(engine::SceneObject* object);
  Original& OriginalOf(engine::Graphic& graphic, engine::Color color);
  engine::Color ColorFor(engine::Color original) const;
  void ColorPictures(engine::Text& text, Original& original) const;

  Objects dimmerObjects;
  Objects dimmerObjectsIncludingChildern;
  Objects excludeObjects;
  engine::Color colorDivider;  // the colour difference of dimming
  DimmerState previous_ = DimmerState::NotIntialized;
  std::vector<Original> originals_;
};

}  // namespace corvane
