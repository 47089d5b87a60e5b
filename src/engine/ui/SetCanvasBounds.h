#pragma once

#include <memory>

#include "engine/scene/Component.h"

namespace engine {

/// Keeps its object, or the panel given, clear of notches and round corners. What lies around it fills the display.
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
