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

/// The one navigator: a stack of screens, and a stack of dialogs over the top screen. Both are opened by their keys:
///
///   director.PushScreenWithKey("Barracks");
///   director.PushDialogWithKey("HeroInfo", [hero](HeroInfoDialog& dialog) { dialog.Show(hero); });
///
/// Screens call it `Director()`, everyone else `ScreenDirector::Director()`. A key is usually opened within the call,
/// but may have to be downloaded first: callbacks that could outlive their owner are `Bound` to it.
class ScreenDirector : public engine::Component {
 public:
  ScreenDirector();
  ~ScreenDirector() override;
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// Throws NullError before the program has made one.
  static ScreenDirector& Director();
  static bool ScreenDirectorIsInitialized();

  /// Opened as soon as the director is active.
  std::string initialScreenKey;

  // --- screens ---
  void PushScreenWithKey(const std::string& screenKey, OnScreenControllerLoaded then = {});
  void ReplaceCurrentScreenWithKey(const std::string& screenKey, OnScreenControllerLoaded then = {});
  /// Makes it the only one.
  void ReplaceRootScreenWithKey(const std::string& screenKey, OnScreenControllerLoaded then = {});
  virtual void PopScreen();

  // --- dialogs ---
  void PushDialogWithKey(const std::string& dialogKey, OnScreenDialogLoaded then = {},
                         TapShieldType shield = TapShieldType::Show);
  void PopDialog();
  void PopAllDialogs();

  /// A screen or dialog, also when others cover it.
  void Close(ScreenController& screen);

  // --- in two steps: what is loaded belongs to the caller until it is pushed ---
  void LoadScreen(const std::string& screenKey, OnScreenControllerLoaded then);
  void LoadDialogScreen(const std::string& dialogKey, OnScreenDialogLoaded then,
                        TapShieldType shield = TapShieldType::Show);
  virtual void PushScreen(ScreenController& screen);
  void ReplaceCurrentScreen(ScreenController& screen);
  void PushBelowCurrentScreen(ScreenController& screen);
  void PushDialog(ScreenDialogController& dialog);

  // --- what is open ---
  /// Null when there is none.
  ScreenController* CurrentScreen() const { return screenStack_.Top(); }
  ScreenDialogController* CurrentDialog() const { return dialogStack_.Top(); }
  /// From the top down.
  std::vector<ScreenController*> ScreensOnStack() const { return screenStack_.FromTop(); }
  std::vector<ScreenDialogController*> DialogsOnStack() const { return dialogStack_.FromTop(); }
  /// 0 is the root screen; -1 when it is not there.
  int IndexOfScreenInStack(const ScreenController& screen) const;
  bool IsScreenActive(std::string_view screenKey) const;
  bool IsDialogActive(std::string_view dialogKey) const;

  // --- while something is awaited ---
  /// Takes the player's taps for as long as the result is kept.
  [[nodiscard]] ShieldHold RequestWaitingShield(TapShieldType type = TapShieldType::Show);
  /// For what takes long within one frame: the shield is up before it begins.
  void RequestWaitingShieldOnAction(std::function<void()> action, TapShieldType type = TapShieldType::Show);
  bool IsWaitingShieldActive() const { return shields_->IsActive(); }
  /// False lets taps through whatever is awaited, so that a last dialog can be answered.
  void EnableWaitShield(bool enabled) { shields_->Enable(enabled); }

  /// Of the screens that are being downloaded, from 0 to 1.
  float ScreenDownloadingProgress() const;
  /// Gives back what was downloaded for screens.
  virtual void ClearCache();
  /// The player wants to leave the program.
  virtual void ApplicationQuitRequested() {}

 protected:
  /// Whether the back key was dealt with.
  virtual bool OnBackButtonClicked();
  /// A double tap on what opens or closes a screen must not go on to the next one.
  void HoldTapsBack() { shields_->HoldTapsBack(); }

 private:
  void RemoveCurrentScreen();
  void RemoveCurrentDialog(bool showsQueued);
  void Place(ScreenController& screen);
  void Forget(ScreenController& screen);  ///< off its stack, and destroyed
  /// Puts the divider and the canvas where the open screens want them.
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
