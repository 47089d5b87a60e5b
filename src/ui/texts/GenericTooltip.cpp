/*
 * Shows a label with a name while its target is pressed. OnCreated hides the label and connects
 * press and release to Show, which does nothing without a label.
 */
#include "ui/texts/GenericTooltip.h"

#include "engine/ui/Text.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void GenericTooltipControl::Bind(engine::Binding& bind) {
  PressAndReleaseTrigger::Bind(bind);
  bind("title", title_, engine::Need::Optional);
}

void GenericTooltipControl::SetData(const std::string& nameString) { NullSafeSetText(title_, nameString); }

void GenericTooltipTapTarget::Bind(engine::Binding& bind) {
  PressAndReleaseTrigger::Bind(bind);
  bind("tooltip", tooltip_, engine::Need::Optional);
  bind.Value("itemName", itemName_);
}

void GenericTooltipTapTarget::OnCreated() {
  Show(false);
  onPress.Add([this] { Show(true); });
  onRelease.Add([this] { Show(false); });
}

void GenericTooltipTapTarget::Show(bool shown) {
  if (!tooltip_) return;
  tooltip_->Object().SetActive(shown);
  // Filled anew at each press, because itemName_ can change in between.
  if (shown) tooltip_->SetData(itemName_);
}

}  // namespace corvane
