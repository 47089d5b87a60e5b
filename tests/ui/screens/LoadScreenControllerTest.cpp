/*
 * Gives a loading screen some jobs, lets the driver run for a while and compares the bar and the
 * number of completion calls. The fixture opens the screen and counts the calls. The jobs are
 * coroutines that wait and report progress, so they advance only while the driver runs.
 */
#include "ui/screens/LoadScreenController.h"

#include <gtest/gtest.h>

#include "app/Screens.h"
#include "engine/Driver.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Touch.h"
#include "support/LogLines.h"
#include "ui/screens/BasicDialogController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

class LoadScreenControllerTest : public testing::Test {
 protected:
  // The push calls back before it returns, so screen is already set in the next statement.
  LoadScreenControllerTest() {
    director.PushScreenWithKey("LoadScreen", [this](LoadScreenController& loaded) { screen = &loaded; });
    screen->SetOnCompletionCallback([this] { ++completed; });
  }
  /// Returns a job that takes this long.
  static LoadingJob Job(double seconds) {
    // Reports 0.5 at half time and nothing after it; the other half counts once the routine has
    // ended.
    return LoadingJob([seconds](LoadingJob& job) -> engine::Routine {
      co_await engine::RealSeconds(seconds / 2);
      job.SetProgress(0.5f);
      co_await engine::RealSeconds(seconds / 2);
    });
  }
  float Bar() const { return screen->Object().Find("loadingBarSlider")->Get<engine::Slider>()->Value(); }

  // Members are built in this order and destroyed in reverse, so the log covers the whole life of
  // the driver and the screens.
  const LogLines log;
  engine::Driver driver{{.offScreen = true}};
  const Screens screens{"StyleSheet"};
  ScreenDirector& director = ScreenDirector::Director();
  LoadScreenController* screen = nullptr;
  int completed = 0;
};

TEST_F(LoadScreenControllerTest, RunsItsJobsInOrderAndReportsTheEndOnce) {
  screen->AddLoadingJobs({Job(1), Job(2)});
  driver.RunFor(0.7);
  // Each job has an equal share of the bar, whatever its length: half of the first of two jobs
  // gives 0.25.
  EXPECT_NEAR(Bar(), 0.25, 0.01);
  driver.RunFor(0.6);
  // After 1.3 seconds the first job is done and the second has not reached its half, at 2 seconds:
  // 1 of 2.
  EXPECT_NEAR(Bar(), 0.5, 0.01);
  screen->AddLoadingJob(Job(1));
  EXPECT_TRUE(log.Contain("Loading Jobs added after loading started and will not be executed."));
  engine::Touch::Press(engine::Key::Back);
  driver.RunFor(1.5);
  // The two jobs need 1 + 2 seconds, and only 2.8 have passed.
  EXPECT_EQ(completed, 0);
  driver.RunFor(1);
  EXPECT_EQ(completed, 1);
  EXPECT_EQ(Bar(), 1);
  EXPECT_EQ(director.CurrentScreen(), screen) << "its owner removes it";
}

TEST_F(LoadScreenControllerTest, IsShownForAMinimumTimeOnceItMayBegin) {
  screen->SetIsReadyToLoad(false);
  screen->AddLoadingJob(Job(0.4));
  driver.RunFor(3);
  EXPECT_EQ(Bar(), 0);
  screen->SetIsReadyToLoad(true);
  driver.RunFor(1);
  // The job ended after 0.4 seconds, but the end is held back until the minimum time is over,
  // between 1 and 2.2 seconds.
  EXPECT_NEAR(Bar(), 0.9, 0.01) << "the bar continues although the jobs are done";
  EXPECT_EQ(completed, 0);
  driver.RunFor(1.2);
  EXPECT_EQ(completed, 1);
}

TEST_F(LoadScreenControllerTest, StartsWhenItIsOpen) {
  int ended = 0;
  LoadScreenController* later = nullptr;
  director.LoadScreen("LoadScreen", [&](LoadScreenController& loaded) { later = &loaded; });
  later->SetOnCompletionCallback([&] { ++ended; });
  driver.RunFor(3);  // such as for a slow download of its picture
  EXPECT_EQ(ended, 0);
  // Time counts from the push: the 3 seconds before it bring no end, even without any jobs.
  director.PushScreen(*later);
  driver.RunFor(2.2);
  EXPECT_EQ(ended, 1);
}

TEST_F(LoadScreenControllerTest, AFailedJobOpensAnErrorDialog) {
  screen->AddLoadingJob(LoadingJob([](LoadingJob&) -> engine::Routine {
    co_await engine::NextFrame();
    throw Error("no such stage");
  }));
  driver.RunFor(3);
  // The exception ends the loading without the completion callback, so the owner does not go on as
  // if all had worked.
  EXPECT_EQ(completed, 0);
  EXPECT_TRUE(log.Contain("no such stage"));
  EXPECT_TRUE(dynamic_cast<BasicDialogController*>(director.CurrentDialog()));
}

}  // namespace
}  // namespace corvane
