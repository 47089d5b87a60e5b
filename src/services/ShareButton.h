#pragma once

#include <string>

#include "engine/drawing/Texture.h"
#include "engine/scene/Component.h"
#include "engine/scene/Ref.h"

namespace engine {
class Button;
}

namespace corvane {

/// Belongs next to a `HeroViewer`. Records a short film of the hero and lets the player share it.
class ShareButton final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

 private:
  engine::Routine Share();
  engine::RoutineOf<std::vector<engine::Pixels>> Record();
  /// Returns a square picture of the visible hero.
  engine::Pixels Photograph() const;

  engine::Ref<engine::Button> button;
  engine::Ref<engine::SceneObject> waitingSpinner;
  std::string sharingTextLocalizationID;
};

}  // namespace corvane
