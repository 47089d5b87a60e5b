#pragma once

#include "engine/Prototype.h"
#include "engine/ui/Image.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenController.h"

namespace corvane {

class DOXText;

/// Logs an error when its object is enabled or disabled, so that it is easy to notice.
class IsActiveChangedLogger : public engine::Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
};

/// Creates many rotated copies to measure their cost.
class CubeSpawner : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnStep() override;

 private:
  engine::Prototype<engine::Image> CubePrefab;
  float Interval = 0.5f;
  double timer_ = 0;
};

class TestCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  engine::Ref<engine::Text> caption;
};

/// "TestTools": small tests for parts of the engine: `./play --screen TestTools`.
class TestTools : public ScreenController, public CellsOf<TestCell> {
 public:
  void Bind(engine::Binding& bind) override;

  int NumberOfCellsInTable() override { return 5; }
  void ConfigureCellForIndex(TestCell& cell, int index) override;
  void CellSelected(TestCell& cell, int index) override;

 private:
  engine::Ref<ScrollViewContentController> list_;
  engine::Ref<DOXText> lines_;
  engine::Ref<engine::SceneObject> blinking_;
};

}  // namespace corvane
