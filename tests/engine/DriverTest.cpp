#include "engine/Driver.h"

#include <gtest/gtest.h>

#include "engine/scene/Scene.h"
#include "foundation/Errors.h"

namespace engine {
namespace {

TEST(Driver, StepsItsPhasesInOrderAndDropsWhoLetGo) {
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

  // Let go of during a dispatch: not called any more, in this step already.
  trace.clear();
  const StepHold first = driver.OnStep(Phase::Input, [&] { holds.clear(); });
  driver.Step();
  EXPECT_EQ(trace, "i");
}

TEST(Driver, TellsOfFocusOnlyWhenItChanges) {
  Driver driver({.offScreen = true});
  std::string trace;
  const StepHold hold = driver.OnFocus([&](bool focused) { trace += focused ? 'y' : 'n'; });
  driver.SetFocused(true);
  driver.SetFocused(false);
  driver.SetFocused(false);
  driver.SetFocused(true);
  EXPECT_EQ(trace, "ny");
}

}  // namespace
}  // namespace engine
