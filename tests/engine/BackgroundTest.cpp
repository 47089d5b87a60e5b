#include "engine/Background.h"

#include <thread>

#include "engine/Driver.h"
#include "foundation/Errors.h"

namespace engine {
namespace {

TEST(BackgroundTest, ResultsAndErrorsReachTheRoutine) {
  Driver driver({.offScreen = true});
  std::string got;
  const auto thread = std::this_thread::get_id();
  const auto run = [&]() -> Routine {
    const auto elsewhere = [thread] { return std::this_thread::get_id() != thread ? std::string("elsewhere") : ""; };
    got = co_await InBackground(elsewhere);
    const auto fail = []() -> int { throw corvane::Error("failed"); };
    try {
      co_await InBackground(fail);
    } catch (const corvane::Error& error) {
      got += std::string(", ") + error.what();
    }
  };
  engine::Run(run());
  driver.RunFor(1);
  EXPECT_EQ(got, "elsewhere, failed");
}

}  // namespace
}  // namespace engine
