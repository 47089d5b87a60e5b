#pragma once

#include <vector>

#include "protocol/equipment.h"
#include "ui/controls/FilterButton.h"

namespace engine {
class Text;
}

namespace corvane {

class EquipmentSetPanel;

/// A list that can be narrowed to sets and to rarities of equipment.
class IFilterableEquipmentCollection {
 public:
  virtual ~IFilterableEquipmentCollection() = default;
  virtual void SetEnabledSetType(QxEquipment_SetType set) = 0;  ///< only that one; `Unknown` shows all
  virtual void EnableRarity(QxEquipment_Rarity rarity) = 0;
  virtual void DisableRarity(QxEquipment_Rarity rarity) = 0;
};

/// Shows the pieces of one set. Of those of a panel one is always active.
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

/// Several of them can be on at once.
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

/// The sets to choose from, and what wearing the chosen one brings.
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
