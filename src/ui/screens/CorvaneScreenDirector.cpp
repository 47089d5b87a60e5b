/*
 * Extends the general director with a second dialog stack on its own overlay, a question before
 * quitting, a black fader and dialogs that wait for their sprite atlases. Only the top system
 * dialog is meant to be visible, so push and pop hide and show its neighbour or notify the screen
 * below. The back button goes to the system stack first, then to tutorials and the base director.
 * Screen changes are announced once the base class has made them.
 */
#include "ui/screens/CorvaneScreenDirector.h"

#include "assets/SpriteLoaderManager.h"
#include "engine/Binding.h"
#include "engine/device/Device.h"
#include "engine/ui/CanvasGroup.h"
#include "ui/RunningTutorials.h"
#include "ui/events.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDialogController.h"
#include "ui/screens/ScreenFade.h"

namespace corvane {

CorvaneScreenDirector& CorvaneScreenDirector::Director() {
  // Throws std::bad_cast if the active director is of another class.
  return dynamic_cast<CorvaneScreenDirector&>(ScreenDirector::Director());
}

void CorvaneScreenDirector::Bind(engine::Binding& bind) {
  ScreenDirector::Bind(bind);
  bind("tutorialOverlay", tutorialOverlay);
  bind("systemOverlay", systemOverlay_);
  bind("screenFader", screenFader_);
}

void CorvaneScreenDirector::OnCreated() {
  screenFader_->SetActive(false);
  systemOverlay_->SetActive(false);
  ScreenDirector::OnCreated();
}

void CorvaneScreenDirector::PushScreen(ScreenController& screen) {
  ScreenDirector::PushScreen(screen);
  EventManager::Fire(ScreenEntered(screen.ScreenKey()));
}

void CorvaneScreenDirector::PopScreen() {
  ScreenDirector::PopScreen();
  // Names the screen that was uncovered. Nothing is fired if no screen remains.
  if (CurrentScreen()) EventManager::Fire(ScreenEntered(CurrentScreen()->ScreenKey()));
}

// The key and the atlas names are taken by value, because the coroutine still needs them after its
// caller has returned.
engine::Routine CorvaneScreenDirector::PushWithAtlases(std::string dialogKey, std::vector<std::string> atlases,
                                                       OnScreenDialogLoaded then, TapShieldType shield) {
  ShieldHold hold = RequestWaitingShield(shield);
  std::vector<SpriteAtlasLoader::Item> kept;  // until the dialog uses them
  for (const std::string& atlas : atlases) {
    // Each atlas is awaited before the next is requested.
    const auto loaded = Services::Get<SpriteLoaderManager>().AtlasLoader().Get(atlas);
    const SpriteAtlasLoader::Item item = co_await loaded.Arrived();
    kept.push_back(item);
  }
  // Ends this function's own hold, as the push below is given the shield type itself.
  hold.reset();
  PushDialogWithKey(dialogKey, std::move(then), shield);
}

// --- system dialogs ---

void CorvaneScreenDirector::PushSystemDialog(ScreenDialogController& dialog) {
  ScreenFade::Begin(ScreenFade::Until::Painted);
  // Covers only what is on top. The screen is told about a dialog only if neither stack had one,
  // so a second dialog does not notify it again.
  if (ScreenDialogController* covered = CurrentSystemDialog())
    covered->Disappear();
  else if (CurrentScreen() && !CurrentDialog())
    CurrentScreen()->PresentDialog();
  systemDialogStack_.Push(dialog);
  systemOverlay_->SetActive(true);
  dialog.Object().SetParent(systemOverlay_.Get());
  HoldTapsBack();
  dialog.Begin();
  dialog.Appear();
}

void CorvaneScreenDirector::PopSystemDialog() {
  ScreenDialogController* dialog = CurrentSystemDialog();
  if (!dialog) return;
  ScreenFade::Begin(ScreenFade::Until::Painted);
  dialog->Disappear();
  dialog->End();
  // Must come before the checks below, which would otherwise still find the closed dialog on top.
  systemDialogStack_.Remove(*dialog);
  dialog->Object().Destroy();
  HoldTapsBack();
  systemOverlay_->SetActive(CurrentSystemDialog());
  if (ScreenDialogController* uncovered = CurrentSystemDialog())
    uncovered->Appear();
  else if (CurrentScreen() && !CurrentDialog())
    CurrentScreen()->HideDialog();
}

// --- quitting ---

bool CorvaneScreenDirector::OnBackButtonClicked() {
  // While a waiting shield is active, the system dialog does not get the button, and the checks
  // below decide.
  if (CurrentSystemDialog() && !IsWaitingShieldActive()) return CurrentSystemDialog()->OnBackButtonClicked();
  const auto* tutorials = Services::Find<RunningTutorials>();
  if (!tutorials || !tutorials->ScriptIsActive()) return ScreenDirector::OnBackButtonClicked();
  // During a tutorial script, a showing spotlight leads straight to the quit question and the base
  // director is not asked. Otherwise the question comes only if the base director did not handle
  // the button.
  if (tutorials->SpotlightIsShowing() || !ScreenDirector::OnBackButtonClicked()) ApplicationQuitRequested();
  return true;
}

void CorvaneScreenDirector::ApplicationQuitRequested() {
  constexpr const char* quitScreen = "quit_screen";
  // The quit dialog is recognised by the mark that the callback below stores in userData, so a
  // repeated request does not stack a second one.
  const auto dialogs = systemDialogStack_.FromTop();
  if (!engine::Device::Current().canQuit ||
      std::ranges::find(dialogs, quitScreen, &ScreenDialogController::userData) != dialogs.end())
    return;
  CorvaneDialogPresenter::PresentDefaultSystemDialog(
      {.title = "default_dialog_quit_game_confirm_title",
       .message = "default_dialog_quit_game_confirm_message",
       .onConfirmed = [] { engine::Driver::Current().Quit(); },
       .showsCancelButton = true,
       .confirmButtonTitle = "default_dialog_quit_game_confirm_title"},
      [=](ScreenDialogController& dialog) { dialog.userData = quitScreen; });
}

void CorvaneScreenDirector::RequestFade(bool fadeToBlack) {
  // Stops the earlier fade first, so that two tweens do not drive the same opacity.
  fade_.Stop();
  screenFader_->SetActive(true);
  screenFader_->GetOrAdd<engine::CanvasGroup>().SetOpacity(fadeToBlack ? 0 : 1);
  // To black runs from 0 to 1 in 0.25 and leaves the fader active, so the picture stays black.
  // Back runs from 1 to 0 and then hides it.
  fade_ = engine::Tween::Opacity(*screenFader_, fadeToBlack ? 1 : 0, fadeTime).Ease("Linear");
  if (!fadeToBlack) fade_.Then([this] { screenFader_->SetActive(false); });
}

void CorvaneScreenDirector::ClearCache() {
  // Stopped first, so that a dialog still waiting for atlases is not pushed after the caches are
  // cleared.
  preloading_.Stop();
  ScrollViewContentController::ClearCache();
  ScreenDirector::ClearCache();
}

}  // namespace corvane
