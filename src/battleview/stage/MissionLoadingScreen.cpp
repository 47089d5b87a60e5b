/*
 * Keeps at most one pending loading screen in a static reference, from its creation until the
 * battle's screen takes it or the start is cancelled. Show fills the reference, while Take and
 * Cancel both empty it, so the first of them to run decides what becomes of the screen.
 */
#include "battleview/stage/MissionLoadingScreen.h"

#include "features/launch/TipsAndSplashLoadScreenController.h"
#include "foundation/Localized.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

static engine::Ref<TipsAndSplashLoadScreenController> loadingScreen;

void MissionLoadingScreen::Show(LoadingDestination destination, std::function<void()> onShown) {
  // Buttons that start battles must not be tapped again before the loading screen covers them.
  const ShieldHold shield = ScreenDirector::Director().RequestWaitingShield();
  ScreenDirector::Director().LoadScreen("LoadScreen", [=](TipsAndSplashLoadScreenController& screen) {
    loadingScreen = &screen;
    screen.SetTitleText(Localized("missionload_loading_mission"));
    screen.SetIsReadyToLoad(false);
    screen.Init(destination, Bound(&screen, [&screen, onShown, shield] {
                  onShown();
                  // onShown may already have taken or cancelled the screen, which empties the
                  // reference; the screen is then not pushed here.
                  if (loadingScreen.Get() == &screen) ScreenDirector::Director().PushScreen(screen);
                }));
    screen.SetLoadingTipText();
  });
}

void MissionLoadingScreen::Cancel() {
  TipsAndSplashLoadScreenController* screen = Take();
  if (!screen) return;
  ScreenDirector& director = ScreenDirector::Director();
  // Before the push the screen is not in the stack, so its object is destroyed directly.
  if (director.IndexOfScreenInStack(*screen) < 0)
    screen->Object().Destroy();
  else
    director.Close(*screen);
}

TipsAndSplashLoadScreenController* MissionLoadingScreen::Take() { return std::exchange(loadingScreen, nullptr).Get(); }

}  // namespace corvane
