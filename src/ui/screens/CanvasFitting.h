#pragma once

#include <memory>

#include "engine/scene/Component.h"

namespace corvane {

/// Keeps the reference width of the canvas on ordinary displays. On very wide displays it also considers the height.
class ExtraWideScreenCanvasScaler : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

 private:
  void Fit();
  float aspectRatioThreshold = 2;
  std::shared_ptr<void> resized_;
};

/// Marks the corners of the usable area on the root canvas.
class RootCanvasHelper : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  static engine::Ref<RootCanvasHelper> instance;  ///< newest instance
  engine::Ref<engine::SceneObject> upperRightAnchor;
  engine::Ref<engine::SceneObject> lowerLeftAnchor;
};

}  // namespace corvane
