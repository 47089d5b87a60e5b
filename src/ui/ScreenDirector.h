#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/Binding.h"
#include "engine/scene/Component.h"
#include "engine/ui/Canvas.h"
#include "net/TapShieldType.h"
#include "ui/LoadedCallback.h"

namespace corvane {

class ScreenCache;
class ScreenController;
class ScreenDialogController;
class WaitingShields;

using OnScreenControllerLoaded = LoadedCallback<ScreenController>;
using OnScreenDialogLoaded = LoadedCallback<ScreenDialogController>;
/// Takes the player's taps until its last copy goes.
using ShieldHold = std::shared_ptr<void>;

/// The one navigator: a stack of screens, and a stack of dialogs over the top screen. Both are opened by their keys:
///
///   director.PushScreenWithKey("Barracks");
///   director.PushDialogWithKey("HeroInfo", [hero](HeroInfoDialog& dialog) { dialog.Show(hero); });
///
/// Screens call it `Director()`, everyone else `ScreenDirector::Director()`. A key is usually opened within the call,
/// but may have to be downloaded first: callbacks that could outlive their owner are `Bound` to it.
class ScreenDirector : public engine::Component {
 public:
  /// Throws NullError before the program has made one.
  static ScreenDirector& Director();
  static bool ScreenDirectorIsInitialized();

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

  // --- in two steps: what is loaded belongs to the caller until it is pushed ---
  void LoadScreen(const std::string& screenKey, OnScreenControllerLoaded then);
  void LoadDialogScreen(const std::string& dialogKey, OnScreenDialogLoaded then,
                        TapShieldType shield = TapShieldType::Show);
  virtual void PushScreen(ScreenController& screen);
  void ReplaceCurrentScreen(ScreenController& screen);
  void PushBelowCurrentScreen(ScreenController& screen);
  void PushDialog(ScreenDialogController& dialog);

  // --- what is open; null when there is none ---
  ScreenController* CurrentScreen() const;
  ScreenDialogController* CurrentDialog() const;
  /// From the top down.
  std::vector<ScreenController*> ScreensOnStack() const;
  std::vector<ScreenDialogController*> DialogsOnStack() const;
  /// 0 is the root screen; -1 when it is not there.
  int IndexOfScreenInStack(const ScreenController& screen) const;
  bool IsScreenActive(std::string_view screenKey) const;
  bool IsDialogActive(std::string_view dialogKey) const;

  // --- while something is awaited ---
  [[nodiscard]] ShieldHold RequestWaitingShield(TapShieldType type = TapShieldType::Show, std::string message = {});
  /// For what takes long within one frame: the shield is seen first.
  void RequestWaitingShieldOnAction(std::function<void()> action, TapShieldType type = TapShieldType::Show);
  bool IsWaitingShieldActive() const;
  /// False lets taps through whatever is awaited, so that a last dialog can be answered.
  void EnableWaitShield(bool enabled);

  /// Of what is being downloaded to be shown, from 0 to 1.
  float ScreenDownloadingProgress() const;
  /// Forgets the templates that were downloaded for screens.
  virtual void ClearCache();
  /// The player wants to leave the program.
  virtual void ApplicationQuitRequested() {}
};

}  // namespace corvane
