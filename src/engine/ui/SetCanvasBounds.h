#pragma once

#include <memory>

#include "engine/scene/Component.h"

namespace engine {

/// Keeps its object or another panel away from notches and rounded corners, while its surroundings fill the display.
class SetCanvasBounds : public Component {
 public:
  void Bind(Binding& bind) override;
  void OnStarted() override;

 private:
  void Fit();
  Ref<SceneObject> panel;
  std::shared_ptr<void> resized_;
};

}  // namespace engine
