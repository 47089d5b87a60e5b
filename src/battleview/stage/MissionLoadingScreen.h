#pragma once

#include <functional>

#include "ui/screens/LoadScreenController.h"

namespace corvane {

class TipsAndSplashLoadScreenController;

/// The loading screen before a battle. It appears before the server has answered, and the battle's screen then uses it.
struct MissionLoadingScreen {
  /// Calls back when it is ready, just before it covers the screen.
  static void Show(LoadingDestination destination, std::function<void()> onShown);
  /// Called if the battle does not start.
  static void Cancel();
  /// Returns the loading screen for the battle's screen, which adds its jobs and closes it at the end. Null if there is
  /// none.
  static TipsAndSplashLoadScreenController* Take();
};

}  // namespace corvane
