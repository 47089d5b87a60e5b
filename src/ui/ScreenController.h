#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/Binding.h"
#include "engine/scene/Component.h"

namespace corvane {

class ScreenDialogController;

/// Base of every full screen. The director calls the hooks in a fixed order; an error that one throws is logged and the
/// navigation goes on.
class ScreenController : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

  const std::string& ScreenKey() const { return screenKey_; }

  /// The screen needs the root canvas in front of everything that cameras draw.
  virtual bool RequiresCanvasOverlay() const { return false; }

  /// On being pushed, and again when a screen beneath it was put in.
  virtual void BeginScreen() {}
  virtual void ScreenDidAppear() {}
  virtual void ScreenWillDisappear() {}
  virtual void EndScreen() {}
  virtual void ScreenDidPresentDialog() {}
  virtual void ScreenDidHideDialog() {}
  /// True when the screen dealt with the back key itself.
  virtual bool OnBackButtonClicked() { return false; }

  std::vector<std::function<void()>> onBeginScreenEvent;

 private:
  friend class ScreenDirector;
  friend class ScreenCache;
  std::string screenKey_;
};

}  // namespace corvane
