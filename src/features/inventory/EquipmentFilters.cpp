#include "features/inventory/EquipmentFilters.h"

#include "battle/units/EnhancementBonus.h"
#include "engine/ui/Text.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "protocol/EnumNames.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;

namespace {
IFilterableEquipmentCollection* EquipmentOf(const engine::Ref<engine::SceneObject>& list) {
  return list ? list->Get<IFilterableEquipmentCollection>() : nullptr;
}
}  // namespace

void SetTypeButton::Bind(engine::Binding& bind) {
  AbstractFilterButton::Bind(bind);
  bind("_targetEquipmentScrollView", targetEquipmentScrollView_, Need::Optional);
  bind.Value("setType", setType, QxEquipment_SetType::Unknown, NamesOf(setType));
}

void SetTypeButton::OnStarted() {
  AllowsDeactivationOnClick = false;
  AbstractFilterButton::OnStarted();
}

void SetTypeButton::SetOwner(EquipmentSetPanel& owner) { owner_ = &owner; }

void SetTypeButton::OnClicked() {
  if (owner_) owner_->SetActiveType(setType, Active());
}

void SetTypeButton::OnActivated() {
  if (auto* list = EquipmentOf(targetEquipmentScrollView_)) list->SetEnabledSetType(setType);
}

void EquipmentSetPanel::Bind(engine::Binding& bind) {
  bind("panelText", panelText_, Need::Optional);
  bind("setTypeButtons", setTypeButtons_);
}

void EquipmentSetPanel::OnStarted() {
  for (const auto& button : setTypeButtons_) button->SetOwner(*this);
}

void EquipmentSetPanel::SetActiveType(QxEquipment_SetType setType, bool active) {
  if (!active) return;
  for (const auto& button : setTypeButtons_) button->SetActive(button->setType == setType);
  const Row set = GameData::Current().equipmentSetData.Find(std::string(convertToString(setType)));
  SafeSetActive(panelText_, static_cast<bool>(set));
  if (!set) return;
  NullSafeSetText(panelText_, Localized(set.Get<std::string>("title")) + "  " +
                                  Localized("equipment_set_count_desc", {set.GetOr("equipmentCountRequired", 2)}) +
                                  ' ' + EnhancementBonus::DescriptionOf(setType));
}

void EquipmentRarityFilterButton::Bind(engine::Binding& bind) {
  AbstractFilterButton::Bind(bind);
  bind("_targetEquipmentScrollView", targetEquipmentScrollView_, Need::Optional);
  bind.Value("Rarity", rarity_, QxEquipment_Rarity::Normal, NamesOf(rarity_));
}

void EquipmentRarityFilterButton::OnActivated() {
  if (auto* list = EquipmentOf(targetEquipmentScrollView_)) list->EnableRarity(rarity_);
}

void EquipmentRarityFilterButton::OnDeactivated() {
  if (auto* list = EquipmentOf(targetEquipmentScrollView_)) list->DisableRarity(rarity_);
}

}  // namespace corvane
