#include "ui/screens/ScreenDirector.h"

#include "engine/Binding.h"
#include "engine/ui/Button.h"
#include "engine/ui/Touch.h"
#include "foundation/Errors.h"
#include "foundation/Logger.h"
#include "ui/screens/ScreenCache.h"
#include "ui/screens/ScreenDialogController.h"
#include "ui/screens/ScreenFade.h"

namespace corvane {
namespace {

engine::Ref<ScreenDirector> mainDirector;

}  // namespace

ScreenDirector::ScreenDirector() : screenCache_(std::make_unique<ScreenCache>()) {}
ScreenDirector::~ScreenDirector() = default;

ScreenDirector& ScreenDirector::Director() { return *mainDirector; }
bool ScreenDirector::ScreenDirectorIsInitialized() { return bool(mainDirector); }

void ScreenDirector::Bind(engine::Binding& bind) {
  bind("RootCanvas", RootCanvas_);
  bind("directorParent", directorParent_);
  bind("dialogDivider", dialogDivider_, engine::Need::Optional);
  bind("shields", shields_);
  bind.Value("initialScreenKey", initialScreenKey);
}

void ScreenDirector::OnCreated() {
  if (mainDirector) return Object().Destroy();
  mainDirector = this;
  Object().Survive();
  if (dialogDivider_) {
    dialogDivider_->SetActive(false);
    dialogDivider_->GetOrAdd<engine::Button>().onClick.Add([this] {
      ScreenDialogController* dialog = CurrentDialog();
      if (dialog && dialog->CancelOnDialogDividerClick) dialog->DialogDidCancel();
    });
  }
  initialCanvasRenderMode_ = RootCanvas_->GetMode();
  backKey_ = engine::Touch::OnBackKey([this] { return OnBackButtonClicked(); });
  if (initialScreenKey.empty())
    Logger::Error("Error: ScreenDirector could not start up without an initial screen key.");
  else
    PushScreenWithKey(initialScreenKey);
}

// --- by key ---

void ScreenDirector::LoadScreen(const std::string& screenKey, OnScreenControllerLoaded then) {
  screenCache_->Load(screenKey, TapShieldType::Show, std::move(then));
}

void ScreenDirector::LoadDialogScreen(const std::string& dialogKey, OnScreenDialogLoaded then, TapShieldType shield) {
  screenCache_->Load(dialogKey, shield, [then](ScreenController* screen) {
    auto* dialog = dynamic_cast<ScreenDialogController*>(screen);
    if (screen && !dialog) screen->Object().Destroy();
    then(dialog);
  });
}

void ScreenDirector::PushScreenWithKey(const std::string& screenKey, OnScreenControllerLoaded then) {
  LoadScreen(screenKey, Bound(this, [this, screenKey, then](ScreenController* screen) {
               if (screen)
                 PushScreen(*screen);
               else
                 Logger::Error("Screen Load Failed for screen: " + screenKey);
               then(screen);
             }));
}

void ScreenDirector::ReplaceCurrentScreenWithKey(const std::string& screenKey, OnScreenControllerLoaded then) {
  LoadScreen(screenKey, Bound(this, [this, then](ScreenController& screen) {
               ReplaceCurrentScreen(screen);
               then(&screen);
             }));
}

void ScreenDirector::ReplaceRootScreenWithKey(const std::string& screenKey, OnScreenControllerLoaded then) {
  LoadScreen(screenKey, Bound(this, [this, then](ScreenController& screen) {
               while (CurrentScreen()) RemoveCurrentScreen();
               PushScreen(screen);
               then(&screen);
             }));
}

void ScreenDirector::PushDialogWithKey(const std::string& dialogKey, OnScreenDialogLoaded then, TapShieldType shield) {
  const auto push = [this, dialogKey, then](ScreenDialogController* dialog) {
    if (dialog)
      PushDialog(*dialog);
    else
      Logger::Error("Screen Dialog Load Failed for Screen: " + dialogKey);
    then(dialog);
  };
  LoadDialogScreen(dialogKey, Bound(this, push), shield);
}

// --- screens ---

void ScreenDirector::Place(ScreenController& screen) {
  screen.Object().SetParent(directorParent_.Get());
  screen.Object().SetAsLastSibling();
  Arrange();
}

void ScreenDirector::PushScreen(ScreenController& screen) {
  if (dynamic_cast<ScreenDialogController*>(&screen))
    return Logger::Error("Screen is a Dialog.  Use PushDialogWithKey instead.");
  ScreenFade::Begin(ScreenFade::Until::PicturesAreThere);
  PopAllDialogs();
  if (ScreenController* covered = CurrentScreen()) {
    covered->Disappear();
    covered->Object().SetActive(false);
  }
  screenStack_.Push(screen);
  Place(screen);
  screen.Begin();
  screen.Appear("Exception in ScreenDidAppear for Screen: ");
}

void ScreenDirector::RemoveCurrentScreen() {
  ScreenFade::Begin(ScreenFade::Until::PicturesAreThere);
  PopAllDialogs();
  ScreenController& screen = *CurrentScreen();
  screen.Disappear();
  screen.End();
  Forget(screen);
}

void ScreenDirector::PopScreen() {
  if (!CurrentScreen()) return;
  RemoveCurrentScreen();
  ScreenController* uncovered = CurrentScreen();
  if (!uncovered) return;
  uncovered->Object().SetActive(true);
  uncovered->Appear();
}

void ScreenDirector::ReplaceCurrentScreen(ScreenController& screen) {
  if (CurrentScreen()) RemoveCurrentScreen();
  PushScreen(screen);
}

void ScreenDirector::PushBelowCurrentScreen(ScreenController& screen) {
  ScreenController* top = CurrentScreen();
  if (!top) throw NullError("Cannot put " + screen.ScreenKey() + " below other screens: none is open");
  screenStack_.Remove(*top);
  PushScreen(screen);
  PushScreen(*top);
}

// --- dialogs ---

void ScreenDirector::PushDialog(ScreenDialogController& dialog) {
  ScreenFade::Begin(ScreenFade::Until::Painted);
  if (ScreenDialogController* covered = CurrentDialog())
    covered->Disappear();
  else if (ScreenController* screen = CurrentScreen())
    screen->PresentDialog();
  dialogStack_.Push(dialog);
  Place(dialog);
  dialog.Begin();
  dialog.Appear();
}

void ScreenDirector::PopDialog() { RemoveCurrentDialog(true); }

void ScreenDirector::RemoveCurrentDialog(bool showsQueued) {
  ScreenDialogController* dialog = CurrentDialog();
  if (!dialog) return;
  ScreenFade::Begin(ScreenFade::Until::Painted);
  dialog->Disappear();
  dialog->End();
  Forget(*dialog);
  if (ScreenDialogController* uncovered = CurrentDialog())
    uncovered->Appear();
  else if (ScreenController* screen = CurrentScreen())
    screen->HideDialog(showsQueued);
}

void ScreenDirector::PopAllDialogs() {
  // This also prevents queued dialogs from opening.
  for (std::size_t open = DialogsOnStack().size(); open > 0; --open) RemoveCurrentDialog(false);
  // Destroy dialogs opened by these hooks without calling theirs, which could continue endlessly.
  for (ScreenDialogController* dialog : DialogsOnStack()) Forget(*dialog);
}

// --- closing ---

void ScreenDirector::Forget(ScreenController& screen) {
  screenStack_.Remove(screen);
  dialogStack_.Remove(screen);
  screen.Object().Destroy();
  Arrange();
}

void ScreenDirector::Close(ScreenController& screen) {
  if (&screen == CurrentDialog()) return PopDialog();
  if (&screen == CurrentScreen()) return PopScreen();
  if (!std::ranges::count(DialogsOnStack(), &screen) && !std::ranges::count(ScreensOnStack(), &screen)) return;
  screen.End();  // it has already disappeared
  Forget(screen);
}

void ScreenDirector::Arrange() {
  HoldTapsBack();
  const auto screens = ScreensOnStack();
  const bool overlay = std::ranges::any_of(screens, &ScreenController::RequiresCanvasOverlay);
  RootCanvas_->SetMode(overlay ? engine::Canvas::Mode::Overlay : initialCanvasRenderMode_);
  if (!dialogDivider_) return;
  const auto dialogs = DialogsOnStack();
  dialogDivider_->SetActive(std::ranges::any_of(dialogs, &ScreenDialogController::ShowsDialogDivider));
  if (dialogs.empty()) return;
  dialogDivider_->SetAsLastSibling();
  dialogs.front()->Object().SetAsLastSibling();
}

// --- queries ---

int ScreenDirector::IndexOfScreenInStack(const ScreenController& screen) const {
  const auto screens = ScreensOnStack();
  return static_cast<int>(screens.end() - std::ranges::find(screens, &screen)) - 1;
}

bool ScreenDirector::IsScreenActive(std::string_view screenKey) const { return screenStack_.Has(screenKey); }
bool ScreenDirector::IsDialogActive(std::string_view dialogKey) const { return dialogStack_.Has(dialogKey); }

bool ScreenDirector::OnBackButtonClicked() {
  if (IsWaitingShieldActive()) return false;
  for (ScreenDialogController* dialog : DialogsOnStack())
    if (dialog->OnBackButtonClicked()) return true;
  if (ScreenDialogController* dialog = CurrentDialog()) return dialog->OnBackButtonClicked();
  ScreenController* screen = CurrentScreen();
  return !screen || screen->OnBackButtonClicked();
}

// --- waiting ---

ShieldHold ScreenDirector::RequestWaitingShield(TapShieldType type) { return shields_->Request(type); }

void ScreenDirector::RequestWaitingShieldOnAction(std::function<void()> action, TapShieldType type) {
  const auto shielded = [](ShieldHold, std::function<void()> action) -> engine::Routine {
    co_await engine::NextFrame();
    action();
  };
  Run(shielded(RequestWaitingShield(type), std::move(action)));
}

float ScreenDirector::ScreenDownloadingProgress() const { return screenCache_->GetScreenDownloadingProgress(); }

void ScreenDirector::ClearCache() {
  screenCache_->ClearCache();
  screenCache_ = std::make_unique<ScreenCache>();  // ends its running loads
}

}  // namespace corvane
