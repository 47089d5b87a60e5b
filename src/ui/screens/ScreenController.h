#pragma once

#include <deque>
#include <functional>
#include <string>

#include "engine/Binding.h"
#include "engine/Callbacks.h"
#include "engine/scene/Component.h"

namespace corvane {

class ScreenDialogController;
class ScreenDirector;

/// Base of all screens. The director calls the hooks in a fixed order. A new screen begins and appears. When another
/// one covers it, it disappears, and it appears again afterwards. Before it is destroyed, it disappears and ends.
/// Errors in hooks are logged and do not stop the navigation.
///
///   class BarracksScreenController : public ScreenController {
///    public:
///     void Bind(engine::Binding& bind) override;   // calls ScreenController::Bind first
///     void BeginScreen() override;
///   };
///   Templates::Register<BarracksScreenController>("Barracks");
class ScreenController : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

  /// The key under which it was opened.
  const std::string& ScreenKey() const { return screenKey_; }
  bool IsRootScreen() const;
  /// Shows a loaded dialog when this screen comes to the top or its last dialog closes. Shows one queued dialog at a
  /// time.
  void QueueDialog(ScreenDialogController& dialog);

  /// Called after `BeginScreen`.
  engine::Callbacks<> onBeginScreenEvent;

  // --- hooks ---
  /// Called once when it is pushed, before its first step, and again if a screen is inserted below it.
  virtual void BeginScreen() {}
  /// Called before it is destroyed.
  virtual void EndScreen() {}
  /// Called whenever it comes to the top.
  virtual void ScreenDidAppear() {}
  virtual void ScreenWillDisappear() {}
  /// Called when the first dialog opens over this screen, and when the last one closes.
  virtual void ScreenDidPresentDialog() {}
  virtual void ScreenDidHideDialog() {}
  /// Returns true if it has handled the back key. The default closes the screen, or asks whether to quit at the root
  /// screen, and returns false.
  virtual bool OnBackButtonClicked();
  /// Opens a view inside the screen.
  virtual void NavigateToSubscene(const std::string& /*subsceneID*/, const std::string& /*extraData*/,
                                  std::function<void()> /*onDone*/) {}
  /// True if it must be in front of everything that cameras draw.
  virtual bool RequiresCanvasOverlay() const { return false; }

 protected:
  static ScreenDirector& Director();

 private:
  friend class ScreenDirector;
  friend class CorvaneScreenDirector;
  friend class ScreenCache;

  // Called by the director.
  void Begin();
  void Appear(std::string_view ifItFails = "Exception in ScreenDidAppear: ");
  void Disappear();
  void PresentDialog();
  void HideDialog(bool showsQueued = true);
  void End();
  void Call(void (ScreenController::*hook)(), std::string_view ifItFails);
  void ShowQueuedDialog();

  std::string screenKey_;
  std::deque<engine::Ref<ScreenDialogController>> dialogQueue_;
};

}  // namespace corvane
