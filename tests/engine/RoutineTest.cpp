#include "engine/Routine.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/Driver.h"
#include "engine/scene/Scene.h"
#include "foundation/Clock.h"
#include "foundation/Errors.h"
#include "support/LogLines.h"

namespace engine {
namespace {

class RoutineTest : public testing::Test {
 protected:
  Driver driver{{.offScreen = true}};
  std::string trace;
};

class Owner : public Component {};

TEST_F(RoutineTest, WaitsResumeInTheRightFrame) {
  const auto work = [](std::string& trace, Driver& driver) -> Routine {
    trace += "at once ";
    co_await NextFrame();
    trace += std::to_string(driver.Frame()) + " ";
    co_await EndOfFrame();
    trace += "end of " + std::to_string(driver.Frame()) + " ";
    co_await Seconds(1);
    trace += std::to_string(driver.Frame()) + " ";
    driver.SetTimeScale(0.5f);
    co_await RealSeconds(1);
    trace += std::to_string(driver.Frame()) + " ";
    co_await Seconds(1);
    trace += std::to_string(driver.Frame()) + " ";
    co_await Until([&] { return driver.Frame() == 130; });
    trace += "done";
  };
  const RoutineHandle handle = engine::Run(work(trace, driver));
  EXPECT_EQ(trace, "at once ");
  driver.RunFor(129 / 30.0);
  EXPECT_TRUE(handle.Running());
  driver.Step();
  EXPECT_FALSE(handle.Running());
  EXPECT_EQ(trace, "at once 1 end of 1 31 61 121 done");
}

RoutineOf<int> Half(int n) {
  co_await NextFrame();
  if (n % 2) throw corvane::ArgumentError("odd");
  co_return n / 2;
}

TEST_F(RoutineTest, ResultsAndErrorsReachTheAwaitingRoutine) {
  const auto work = [](std::string& trace) -> Routine {
    trace += std::to_string(co_await Half(4));
    try {
      co_await Half(3);
    } catch (const corvane::ArgumentError& error) {
      trace += error.what();
    }
    try {
      co_await Until([]() -> bool { throw corvane::Error(" condition"); });
    } catch (const corvane::Error& error) {
      trace += error.what();
    }
    co_await Half(1);
    trace += "never";
  };
  const corvane::LogLines log;
  engine::Run(work(trace));
  driver.RunFor(1);
  EXPECT_EQ(trace, "2odd condition");
  EXPECT_TRUE(log.Contain("odd"));  // errors of root routines are logged
}

TEST_F(RoutineTest, AnswersAreReceivedInTheSameStep) {
  const auto passOn = [](Answer<int> from, Answer<int> to) -> Routine { to.Set(co_await from.Arrived() + 1); };
  const auto give = [](Answer<int> to) -> Routine {
    co_await NextFrame();
    to.Set(1);
  };
  Answer<int> first, second, third;
  engine::Run(passOn(second, third));
  engine::Run(passOn(first, second));
  engine::Run(give(first));
  driver.Step();
  ASSERT_TRUE(third.IsSet());
  EXPECT_EQ(third.Get(), 3);
}

TEST_F(RoutineTest, ManyAwaitsDoNotOverflowTheStack) {
  const auto one = []() -> RoutineOf<int> { co_return 1; };
  const auto sum = [&](int& total) -> Routine {
    for (int i = 0; i < 300'000; ++i) total += co_await one();
  };
  int total = 0;
  engine::Run(sum(total));
  EXPECT_EQ(total, 300'000);
}

// However a routine ends, its variables are released and the rest of it does not run.
TEST_F(RoutineTest, EndsWhenStoppedOrWhenItsOwnerIsGoneOrHidden) {
  const auto hold = std::make_shared<int>();
  SceneObject* object = nullptr;
  Owner* owner = nullptr;
  RoutineHandle handle;
  const auto work = [](std::shared_ptr<int>, std::function<void()> meanwhile, std::string& trace) -> Routine {
    co_await NextFrame();
    meanwhile();
    trace += "up to its next wait ";
    co_await Half(2);
    trace += "never ";
  };
  const std::vector<std::pair<const char*, std::function<void()>>> ends = {
      {"stopped", [&] { handle.Stop(); }},
      {"owner destroyed", [&] { object->Destroy(); }},
      {"component removed", [&] { object->Remove(*owner); }},
      {"object hidden", [&] { object->SetActive(false); }},
  };
  for (const auto& [name, end] : ends) {
    for (const bool itself : {true, false}) {
      SCOPED_TRACE(std::string(name) + (itself ? " by itself" : " from outside"));
      trace.clear();
      object = &SceneObject::Create("object");
      owner = &object->Add<Owner>();
      handle = owner->Run(work(
          hold, itself ? end : [] {}, trace));
      driver.Step();
      if (!itself) end();
      EXPECT_FALSE(handle.Running());
      EXPECT_EQ(hold.use_count(), 1);
      driver.RunFor(0.2);
      EXPECT_EQ(trace, "up to its next wait ");
      driver.GetScene().Change("");
    }
  }
}

TEST_F(RoutineTest, SkippingTimeWaitsForOutsideWork) {
  Answer<int> answer;
  const auto ask = [](Answer<int> answer, std::string& trace, Driver& driver) -> Routine {
    trace = std::to_string(co_await answer.Arrived()) + " in frame " + std::to_string(driver.Frame());
  };
  engine::Run(ask(answer, trace, driver));
  std::thread server([answer, work = OutsideWork()]() mutable {
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    // The work must last until the answer is delivered.
    Driver::Post([answer, work = std::move(work)]() mutable { answer.Set(7); });
  });
  driver.RunFor(60);
  server.join();
  EXPECT_EQ(trace, "7 in frame 1");

  // An answer that never comes delays skipping only briefly.
  const OutsideWork lost;
  const auto start = std::chrono::steady_clock::now();
  const double clock = corvane::Clock::Seconds();
  driver.RunFor(60);
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
  EXPECT_GE(corvane::Clock::Seconds() - clock, 60);
}

}  // namespace
}  // namespace engine
