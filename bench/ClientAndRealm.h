#pragma once

#include <functional>
#include <optional>

#include "app/Screens.h"
#include "app/Tour.h"
#include "engine/Driver.h"
#include "engine/Routine.h"
#include "engine/files/Files.h"
#include "engine/input/Input.h"
#include "realm/Realm.h"
#include "session/BuildConfig.h"

namespace corvane {

/// The client with a realm, before the login. `AwaitLogin()` continues to the map.
struct ClientAndRealm {
  /// A small display reduces drawing, which the graphics card does in the real game.
  explicit ClientAndRealm(std::string newPlayer = {}, engine::Vec2 size = {1280, 720})
      : realm({.content = engine::Files::BuiltInFolder().parent_path() / "bundles", .newPlayer = std::move(newPlayer)}),
        driver({.offScreen = true, .size = size}) {
    BuildConfig::Set("PLATFORM_CANVAS_URL", realm.LaunchRoot());
    BuildConfig::DisableTutorial();
    screens.emplace("LoginScreen");
  }

  void Until(const std::function<bool()>& done) {
    for (int i = 0; i < 1000 && !done(); ++i) {
      driver.RunFor(0.1);
      engine::OutsideWork::AwaitOne(0.05);
    }
  }
  void Send(engine::InputEvent::Kind kind, float x) {
    engine::Input::Current().Add({.kind = kind, .position = {x, 560}});
    driver.Step();
  }

  realm::Realm realm;
  engine::Driver driver;
  std::optional<Screens> screens;
};

}  // namespace corvane
