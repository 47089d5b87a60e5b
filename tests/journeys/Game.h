#pragma once

#include <gtest/gtest.h>

#include "app/Screens.h"
#include "engine/Driver.h"
#include "engine/Routine.h"
#include "engine/files/Files.h"
#include "engine/ui/Text.h"
#include "engine/ui/Touch.h"
#include "features/worldmap/board/WorldMapBoard.h"
#include "foundation/Clock.h"
#include "net/CommsManager.h"
#include "protocol/performance.h"
#include "session/BuildConfig.h"
#include "ui/screens/KeptBoard.h"
#include "ui/screens/ScreenDialogController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

/// Whether tutorials run.
enum class Lessons : bool { Off, On };

/// Skips time in step with the realm.
struct SharedTime : engine::Driver {
  using Driver::Driver;
  /// First waits for everything that the realm has sent or has to send by now: news, or the end of an event. It answers
  /// the ping afterwards, and the driver waits for answers.
  void RunFor(double seconds) {
    CommsManager& server = CommsManager::Instance();
    if (server.IsConnected())
      server.Request(QxPerformance_PingRequest(), {.shield = TapShieldType::None}, [](ResponseResult, auto*) {});
    Driver::RunFor(seconds);
  }
  /// The system stops the program in the background. Time that `RunFor` skips is not a sleep.
  void Sleep(double seconds) {
    const auto end = OnStep(engine::Phase::EndOfFrame, [&] {
      Clock::Skip(TimeSpan::FromSeconds(seconds));
      Quit();
    });
    Run();
  }
};

/// The whole program, as a player starts it.
struct Game {
  explicit Game(const std::string& launchRoot, const std::filesystem::path& data = {}, Lessons lessons = Lessons::Off)
      : driver({.offScreen = true, .dataFolder = data}) {
    BuildConfig::Set("PLATFORM_CANVAS_URL", launchRoot);
    BuildConfig::Set("LOGGLY_CLIENT_URL", Beside(launchRoot, "bulk/"));
    BuildConfig::Set("CLIENT_ADDRESS_URL", Beside(launchRoot, "address"));
    BuildConfig::Set("TELEMETRY_ENDPOINT_URL", Beside(launchRoot, "telemetry/"));
    BuildConfig::Set("ENABLE_TIMED_DIALOGS", false);  // tests that need them turn them on afterwards
    BuildConfig::Set("FORCE_NO_TUTORIAL", lessons == Lessons::Off);
    screens.emplace("LoginScreen");
  }

  /// The address of another service of the same realm.
  static std::string Beside(std::string launchRoot, const char* service) {
    const std::size_t end = launchRoot.rfind("launch/");
    return end == std::string::npos ? "" : launchRoot.replace(end, std::string::npos, service);
  }
  static std::filesystem::path Content() { return engine::Files::BuiltInFolder().parent_path() / "bundles"; }

  /// Waits for the map, the first screen after the login.
  bool SeesMap() {
    return Until([] { return ScreenDirector::Director().IsScreenActive("WorldMap"); });
  }
  /// Goes on from the map to the barracks.
  bool SeesHeroes() {
    const auto seen = [] { return ScreenDirector::Director().IsScreenActive("Barracks"); };
    return seen() || (SeesMap() && Until([&] { return seen() || (Tap("HudHeroes") && seen()); }));
  }
  /// Taps an island of the map, given by its name on the board.
  bool TapOnMap(const char* place) {
    engine::SceneObject* board = WorldMapBoard::Kept().Get();
    engine::SceneObject* island = board ? board->Find(place) : nullptr;
    return island && engine::Touch::ClickOn(*island->Find("riftOn"));
  }
  bool SeesDialog() {
    return Until([] { return ScreenDirector::Director().CurrentDialog() != nullptr; });
  }
  /// These two also wait until the dialog or screen can be used.
  bool SeesDialog(const char* key) {
    const bool shows = Until([key] { return ScreenDirector::Director().IsDialogActive(key); });
    driver.RunFor(1);
    return shows;
  }
  bool SeesScreen(const char* key) {
    const bool shows = Until([key] { return ScreenDirector::Director().IsScreenActive(key); });
    driver.RunFor(1);
    return shows;
  }
  bool Until(const std::function<bool()>& done) {
    for (int i = 0; i < 1000 && !done(); ++i) {
      driver.RunFor(0.1);
      // `RunFor` soon stops waiting for slow work, such as loading large pictures on a busy machine.
      engine::OutsideWork::AwaitOne(0.01);
    }
    return done();
  }
  engine::SceneObject& Front() {
    ScreenDirector& director = ScreenDirector::Director();
    return director.CurrentDialog() ? director.CurrentDialog()->Object() : director.CurrentScreen()->Object();
  }
  /// Returns false if there is no such part or it cannot be tapped.
  bool Tap(const char* part) {
    engine::SceneObject* found = Front().Find(part);
    return found && engine::Touch::ClickOn(*found);
  }
  std::string Reads(const char* part) { return Front().Find(part)->Get<engine::Text>()->GetText(); }

  SharedTime driver;
  std::optional<Screens> screens;
};

}  // namespace corvane
