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

/// Base of every screen. The director calls the hooks in a fixed order: pushed, it begins and appears; covered, it
/// disappears; uncovered, it appears again; popped, it disappears and ends. An error that a hook throws is logged, and
/// the navigation goes on.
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

  /// What it was opened by.
  const std::string& ScreenKey() const { return screenKey_; }
  bool IsRootScreen() const;
  /// Shows a loaded dialog when this screen next comes to the top, or next loses its last dialog: one each time.
  void QueueDialog(ScreenDialogController& dialog);

  /// Called after `BeginScreen`.
  engine::Callbacks<> onBeginScreenEvent;

  // --- hooks ---
  /// Once when it is pushed, before its first step; and again when a screen is put in beneath it.
  virtual void BeginScreen() {}
  /// Before it is destroyed.
  virtual void EndScreen() {}
  /// Each time it comes to the top.
  virtual void ScreenDidAppear() {}
  virtual void ScreenWillDisappear() {}
  /// The first dialog opened over this screen; its last one closed.
  virtual void ScreenDidPresentDialog() {}
  virtual void ScreenDidHideDialog() {}
  /// True when it dealt with the back key. This one leaves the screen; the root screen asks to quit.
  virtual bool OnBackButtonClicked();
  /// Opens a view inside the screen, for those that have any.
  virtual void NavigateToSubscene(const std::string& /*subsceneID*/, const std::string& /*extraData*/,
                                  std::function<void()> /*onDone*/) {}
  /// It must lie in front of everything that cameras draw.
  virtual bool RequiresCanvasOverlay() const { return false; }

 protected:
  static ScreenDirector& Director();

 private:
  friend class ScreenDirector;
  friend class CorvaneScreenDirector;
  friend class ScreenCache;

  // What the director calls.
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

/// A screen without behaviour of its own.
class EmptyScreenController final : public ScreenController {};

}  // namespace corvane
