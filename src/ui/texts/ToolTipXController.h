#pragma once

#include <string>

#include "ui/controls/LongPressEventTrigger.h"
#include "ui/controls/PressAndReleaseTrigger.h"

namespace corvane {

/// Shows a tooltip while its object is pressed.
class ToolTipXController : public PressAndReleaseTrigger {
 public:
  void OnCreated() override;
  void OnDisabled() override;

  void Request(std::string title, std::string desc);
  const std::string& Title() const { return title_; }
  const std::string& Desc() const { return desc_; }

 protected:
  virtual void AddListeners();
  void OnPress();
  void OnRelease();

 private:
  std::string title_, desc_;
  bool shown_ = false;
};

/// Shows the tooltip only after a long press.
class ToolTipXControllerLongPress : public ToolTipXController {
 public:
  void Bind(engine::Binding& bind) override;

 protected:
  void AddListeners() override;

 private:
  engine::Ref<LongPressEventTrigger> longPress_;
  std::string hint_;  // text key for icons without another text
};

/// For widgets that set the texts of the tooltip on their object.
class IToolTipXInjectable {
 public:
  virtual ~IToolTipXInjectable() = default;
  virtual void InjectTTX(ToolTipXController& controller) = 0;
};

/// Does nothing if the controller is null. With `needsLocalization`, the texts are localisation keys.
void SafeRequest(const engine::Ref<ToolTipXController>& controller, std::string title, std::string desc = {},
                 bool needsLocalization = false);

}  // namespace corvane
