#include "features/inventory/JewelTypePanel.h"

#include "engine/ui/Text.h"
#include "protocol/equipment.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void JewelTypeButton::Bind(engine::Binding& bind) {
  AbstractFilterButton::Bind(bind);
  bind("_targetJewelScrollView", targetJewelScrollView_, engine::Need::Optional);
  bind.Value("jewelType", jewelType, QxEquipment_JewelShape::triangle, QxEquipment_JewelShape_Names);
}

void JewelTypeButton::OnStarted() {
  AllowsDeactivationOnClick = false;
  AbstractFilterButton::OnStarted();
}

void JewelTypeButton::SetOwner(JewelTypePanel& owner) {
  owner_ = &owner;
  OnClicked();
}

void JewelTypeButton::OnClicked() {
  if (owner_) owner_->SetActiveType(jewelType, Active());
}

void JewelTypeButton::OnActivated() {
  auto* jewels = targetJewelScrollView_ ? targetJewelScrollView_->Get<IFilterableJewelCollection>() : nullptr;
  if (jewels) jewels->SetEnabledJewelShape(jewelType);
}

void JewelTypePanel::Bind(engine::Binding& bind) {
  bind("panelText", panelText_, engine::Need::Optional);
  bind("jewelTypeButtons", jewelTypeButtons_);
}

void JewelTypePanel::OnStarted() {
  for (const auto& button : jewelTypeButtons_) button->SetOwner(*this);
}

void JewelTypePanel::SetActiveType(QxEquipment_JewelShape shapeType, bool active) {
  if (!active) return;
  for (const auto& button : jewelTypeButtons_) button->SetActive(button->jewelType == shapeType);
  SafeSetActive(panelText_, true);
  NullSafeSetTextFromLoc(panelText_, "jewel_shape_displayname_" + std::string(convertToString(shapeType)));
}

}  // namespace corvane
