#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/Driver.h"
#include "engine/scene/Component.h"
#include "engine/ui/Canvas.h"
#include "ui/screens/LoadedCallback.h"
#include "ui/screens/ScreenStack.h"
#include "ui/screens/WaitingShields.h"

namespace corvane {

class ScreenCache;
class ScreenController;
class ScreenDialogController;

using OnScreenControllerLoaded = LoadedCallback<ScreenController>;
using OnScreenDialogLoaded = LoadedCallback<ScreenDialogController>;

/// Manages a stack of screens, and a stack of dialogs above the top screen. Both are opened by key:
///
///   director.PushScreenWithKey("Barracks");
///   director.PushDialogWithKey("HeroInfo", [hero](HeroInfoDialog& dialog) { dialog.Show(hero); });
///
/// Screens call `Director()`, other code `ScreenDirector::Director()`. Most screens open immediately, but some must be
/// downloaded first. Callbacks that could outlive their owner must therefore use `Bound`.
class ScreenDirector : public engine::Component {
 public:
  ScreenDirector();
  ~ScreenDirector() override;
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// Throws NullError before the director was created.
  static ScreenDirector& Director();
  static bool ScreenDirectorIsInitialized();

  /// Opened when the director starts.
  std::string initialScreenKey;

  // --- screens ---
  void PushScreenWithKey(const std::string& screenKey, OnScreenControllerLoaded then = {});
  void ReplaceCurrentScreenWithKey(const std::string& screenKey, OnScreenControllerLoaded then = {});
  /// Closes all other screens.
  void ReplaceRootScreenWithKey(const std::string& screenKey, OnScreenControllerLoaded then = {});
  virtual void PopScreen();

  // --- dialogs ---
  void PushDialogWithKey(const std::string& dialogKey, OnScreenDialogLoaded then = {},
                         TapShieldType shield = TapShieldType::Show);
  void PopDialog();
  void PopAllDialogs();

  /// Closes a screen or dialog, even if others cover it.
  void Close(ScreenController& screen);

  // --- loading and opening separately; the caller owns a loaded screen until it is pushed ---
  void LoadScreen(const std::string& screenKey, OnScreenControllerLoaded then);
  void LoadDialogScreen(const std::string& dialogKey, OnScreenDialogLoaded then,
                        TapShieldType shield = TapShieldType::Show);
  virtual void PushScreen(ScreenController& screen);
  void ReplaceCurrentScreen(ScreenController& screen);
  void PushBelowCurrentScreen(ScreenController& screen);
  void PushDialog(ScreenDialogController& dialog);

  // --- open screens ---
  /// Returns null if there is none.
  ScreenController* CurrentScreen() const { return screenStack_.Top(); }
  ScreenDialogController* CurrentDialog() const { return dialogStack_.Top(); }
  /// From top to bottom.
  std::vector<ScreenController*> ScreensOnStack() const { return screenStack_.FromTop(); }
  std::vector<ScreenDialogController*> DialogsOnStack() const { return dialogStack_.FromTop(); }
  /// 0 is the root screen, -1 means that it is not open.
  int IndexOfScreenInStack(const ScreenController& screen) const;
  bool IsScreenActive(std::string_view screenKey) const;
  bool IsDialogActive(std::string_view dialogKey) const;

  // --- waiting ---
  /// Blocks taps until the result is destroyed.
  [[nodiscard]] ShieldHold RequestWaitingShield(TapShieldType type = TapShieldType::Show);
  /// Shows the shield before a slow action within one frame.
  void RequestWaitingShieldOnAction(std::function<void()> action, TapShieldType type = TapShieldType::Show);
  bool IsWaitingShieldActive() const { return shields_->IsActive(); }
  /// Lets taps through all shields until the result is destroyed. Dialogs use `BasicDialogContent::ignoresShields`.
  [[nodiscard]] std::shared_ptr<void> LetTapsThroughShields() { return shields_->LetTapsThrough(); }

  /// The progress of downloads for screens, from 0 to 1.
  float ScreenDownloadingProgress() const;
  /// Releases bundles that were downloaded for screens. Screens that are still loading will not open.
  virtual void ClearCache();
  /// Called when the player wants to quit.
  virtual void ApplicationQuitRequested() {}

 protected:
  /// Returns true if the back key was handled.
  virtual bool OnBackButtonClicked();
  /// Ignores taps for a moment, so that a double tap does not affect the next screen.
  void HoldTapsBack() { shields_->HoldTapsBack(); }

 private:
  void RemoveCurrentScreen();
  void RemoveCurrentDialog(bool showsQueued);
  void Place(ScreenController& screen);
  void Forget(ScreenController& screen);  ///< removes it from its stack and destroys it
  /// Updates divider and canvas for the open screens.
  void Arrange();

  engine::Ref<engine::Canvas> RootCanvas_;
  engine::Ref<engine::SceneObject> directorParent_;
  engine::Ref<engine::SceneObject> dialogDivider_;
  engine::Ref<WaitingShields> shields_;
  engine::Canvas::Mode initialCanvasRenderMode_ = engine::Canvas::Mode::Camera;
  ScreenStack<ScreenController> screenStack_;
  ScreenStack<ScreenDialogController> dialogStack_;
  std::unique_ptr<ScreenCache> screenCache_;
  engine::StepHold backKey_;
};

}  // namespace corvane
