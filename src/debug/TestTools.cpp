/*
 * Holds small engine tests: a logger for enabling and disabling, a component that keeps copying a
 * prototype, and a screen with a list. The screen is the data source of its own list: it fills the
 * cells and, when one is selected, logs it, adds a line of text and toggles an object.
 */
#include "debug/TestTools.h"

#include "debug/DOXText.h"
#include "engine/Driver.h"
#include "engine/ui/Text.h"
#include "foundation/Logger.h"
#include "foundation/Random.h"

namespace corvane {

void IsActiveChangedLogger::OnEnabled() { Logger::Error("Object is now Enabled"); }
void IsActiveChangedLogger::OnDisabled() { Logger::Error("Object is now Disabled"); }

void CubeSpawner::Bind(engine::Binding& bind) {
  bind("CubePrefab", CubePrefab);
  bind.Value("Interval", Interval, 0.5f);
}

void CubeSpawner::OnStep() {
  timer_ += engine::Driver::Current().DeltaTime();
  if (timer_ <= Interval) return;
  // The timer restarts at zero and drops the excess, so a long frame creates one cube, not
  // several. With steps of 0.3 s and an interval of 0.5 s, a cube appears every 0.6 s.
  timer_ = 0;
  engine::SceneObject& cube = CubePrefab.Copy(&Object()).Object();
  engine::Place place = cube.GetPlace();
  place.rotation = static_cast<float>(Random::Between(0, 359));
  cube.SetPlace(place);
  cube.SetActive(true);
}

void TestCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("caption", caption);
}

void TestTools::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind.List("list", list_).Cells<TestCell>(this);
  bind("lines", lines_);
  bind("blinking", blinking_);
}

void TestTools::ConfigureCellForIndex(TestCell& cell, int index) { cell.caption->SetText(std::to_string(index)); }

void TestTools::CellSelected(TestCell&, int index) {
  const std::string said = "Cell Selected: " + std::to_string(index);
  Logger::Log(said);
  lines_->AddText(said, true);
  blinking_->SetActive(!blinking_->ActiveSelf());
}

}  // namespace corvane
