#pragma once

#include <vector>

#include "protocol/equipment.h"
#include "ui/controls/FilterButton.h"

namespace engine {
class Text;
}

namespace corvane {

class EquipmentSetPanel;

/// A list of equipment that can be filtered by set and by rarity.
class IFilterableEquipmentCollection {
 public:
  virtual ~IFilterableEquipmentCollection() = default;
  virtual void SetEnabledSetType(QxEquipment_SetType set) = 0;  ///< shows only this set; `Unknown` shows all
  virtual void EnableRarity(QxEquipment_Rarity rarity) = 0;
  virtual void DisableRarity(QxEquipment_Rarity rarity) = 0;
};

/// Shows only the items of one set. One button of a panel is always active.
class SetTypeButton : public AbstractFilterButton {
 public:
  void Bind(engine::Binding& bind) override;
  void OnStarted() override;
  void SetOwner(EquipmentSetPanel& owner);
  QxEquipment_SetType setType{};

 protected:
  void OnClicked() override;
  void OnActivated() override;
  void OnDeactivated() override {}

 private:
  engine::Ref<engine::SceneObject> targetEquipmentScrollView_;
  engine::Ref<EquipmentSetPanel> owner_;
};

/// Shows the items of a rarity. Several of these buttons can be active.
class EquipmentRarityFilterButton : public AbstractFilterButton {
 public:
  void Bind(engine::Binding& bind) override;

 protected:
  void OnClicked() override {}
  void OnActivated() override;
  void OnDeactivated() override;

 private:
  engine::Ref<engine::SceneObject> targetEquipmentScrollView_;
  QxEquipment_Rarity rarity_{};
};

/// Buttons for all sets, and the bonus of the selected one.
class EquipmentSetPanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnStarted() override;
  void SetActiveType(QxEquipment_SetType setType, bool active);

 private:
  engine::Ref<engine::Text> panelText_;
  std::vector<engine::Ref<SetTypeButton>> setTypeButtons_;
};

}  // namespace corvane
