#pragma once

#include <string>

#include "ui/controls/LongPressEventTrigger.h"
#include "ui/controls/PressAndReleaseTrigger.h"

namespace corvane {

/// Gives its object a tooltip, which shows while a finger rests on it.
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

/// The same after a long press.
class ToolTipXControllerLongPress : public ToolTipXController {
 public:
  void Bind(engine::Binding& bind) override;

 protected:
  void AddListeners() override;

 private:
  engine::Ref<LongPressEventTrigger> longPress_;
  std::string hint_;  // key of a text, for icons that say nothing else
};

/// For widgets: they get the tooltip of the object that they sit on, and give it its texts whenever they are filled.
class IToolTipXInjectable {
 public:
  virtual ~IToolTipXInjectable() = default;
  virtual void InjectTTX(ToolTipXController& controller) = 0;
};

/// Nothing happens without a controller. Texts that need localisation are keys.
void SafeRequest(const engine::Ref<ToolTipXController>& controller, std::string title, std::string desc = {},
                 bool needsLocalization = false);

}  // namespace corvane
