#pragma once

#include <string>

#include "engine/drawing/Texture.h"
#include "engine/scene/Component.h"
#include "engine/scene/Ref.h"

namespace engine {
class Button;
}

namespace corvane {

/// Beside a `HeroViewer`: makes a short film of its hero, who celebrates, and lets the player send it to others.
class ShareButton final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

 private:
  engine::Routine Share();
  engine::RoutineOf<std::vector<engine::Pixels>> Record();
  /// What the player sees of the hero now: a square.
  engine::Pixels Photograph() const;

  engine::Ref<engine::Button> button;
  engine::Ref<engine::SceneObject> waitingSpinner;
  std::string sharingTextLocalizationID;
};

/// A button that leads to a page on the web.
class LinkOpener final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

  std::string Link;
};

}  // namespace corvane
