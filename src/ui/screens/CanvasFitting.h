#pragma once

#include <memory>

#include "engine/scene/Component.h"

namespace corvane {

/// On the canvas: keeps the reference width on ordinary displays, and on very wide ones goes halfway to its height.
class ExtraWideScreenCanvasScaler : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

 private:
  void Fit();
  float aspectRatioThreshold = 2;
  std::shared_ptr<void> resized_;
};

/// Marks the corners of what is usable on the root canvas, for what must stay within them.
class RootCanvasHelper : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  static engine::Ref<RootCanvasHelper> instance;  ///< the latest
  engine::Ref<engine::SceneObject> upperRightAnchor;
  engine::Ref<engine::SceneObject> lowerLeftAnchor;
};

}  // namespace corvane
