#include "engine/Driver.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "foundation/Clock.h"
#include "foundation/Errors.h"

namespace engine {
namespace {

TEST(Driver, RunsPhasesInOrderAndSkipsCancelledHandlers) {
  Driver driver({.offScreen = true});
  std::string trace;
  std::vector<StepHold> holds;
  for (const auto& [phase, letter] :
       {std::pair(Phase::EndOfFrame, 'e'), std::pair(Phase::LateUpdate, 'l'), std::pair(Phase::Routines, 'r'),
        std::pair(Phase::Update, 'u'), std::pair(Phase::Connection, 'c'), std::pair(Phase::Input, 'i')})
    holds.push_back(driver.OnStep(phase, [&trace, letter = letter] { trace += letter; }));
  const StepHold broken = driver.OnStep(Phase::Input, [] { throw corvane::Error("logged"); });
  Driver::Post([&] { trace += 'p'; });
  driver.Step();
  EXPECT_EQ(trace, "ipcurle");

  // Handlers that are cancelled during a step do not run any more, not even in that step.
  trace.clear();
  const StepHold first = driver.OnStep(Phase::Input, [&] { holds.clear(); });
  driver.Step();
  EXPECT_EQ(trace, "i");
}

TEST(Driver, ReportsFocusOnlyWhenItChanges) {
  Driver driver({.offScreen = true});
  std::string trace;
  const StepHold hold = driver.OnFocus([&](bool focused) { trace += focused ? 'y' : 'n'; });
  driver.SetFocused(true);
  driver.SetFocused(false);
  driver.SetFocused(false);
  driver.SetFocused(true);
  EXPECT_EQ(trace, "ny");
}

/// A graphic that changes in every step and takes long to draw.
class SlowPicture : public Graphic {
 public:
  void OnStep() override { Rebuild(); }

 protected:
  void BuildMesh(Mesh&, Vec2, float, float) override { std::this_thread::sleep_for(std::chrono::milliseconds(100)); }
};

TEST(Driver, SlowDrawingDoesNotSlowDownTheGame) {
  Driver driver({.offScreen = true});
  SceneObject& canvas = SceneObject::Create("canvas");
  canvas.Add<Canvas>();
  SceneObject::Create("picture", &canvas).Add<SlowPicture>();
  const double start = corvane::Clock::Seconds();
  const StepHold end = driver.OnStep(Phase::Update, [&] {
    if (corvane::Clock::Seconds() > start + 1) driver.Quit();
  });
  driver.Run();
  EXPECT_GT(driver.Time(), 0.7 * (corvane::Clock::Seconds() - start));
}

}  // namespace
}  // namespace engine
