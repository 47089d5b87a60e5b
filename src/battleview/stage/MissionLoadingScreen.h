#pragma once

#include <functional>

#include "ui/screens/LoadScreenController.h"

namespace corvane {

class TipsAndSplashLoadScreenController;

/// The loading screen on the way into a battle. It is up while the server is still asked, and the battle's own screen
/// goes on with it.
struct MissionLoadingScreen {
  /// Calls back when it can be shown, just before it covers everything.
  static void Show(LoadingDestination destination, std::function<void()> onShown);
  /// There will be no battle.
  static void Cancel();
  /// For the battle's screen, which fills it with jobs and pops it in the end. Null when there is none.
  static TipsAndSplashLoadScreenController* Take();
};

}  // namespace corvane
