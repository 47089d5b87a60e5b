/*
 * Declares a label and the pressable target that refers to it and holds the name to show.
 */
#pragma once

#include <string>

#include "ui/controls/PressAndReleaseTrigger.h"

namespace engine {
class Text;
}

namespace corvane {

/// The label of a GenericTooltipTapTarget.
class GenericTooltipControl : public PressAndReleaseTrigger {
 public:
  void Bind(engine::Binding& bind) override;
  void SetData(const std::string& nameString);

 private:
  engine::Ref<engine::Text> title_;
};

/// Shows its label while it is pressed.
class GenericTooltipTapTarget : public PressAndReleaseTrigger {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  // Hides the label even if the target is disabled during a press, without relying on a release.
  void OnDisabled() override { Show(false); }
  // A label that is already shown keeps its old name until the next press.
  void setName(std::string name) { itemName_ = std::move(name); }

 private:
  void Show(bool shown);
  engine::Ref<GenericTooltipControl> tooltip_;
  std::string itemName_;
};

}  // namespace corvane
