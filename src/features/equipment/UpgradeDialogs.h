#pragma once

#include <memory>
#include <string>

#include "ui/screens/BasicDialogController.h"

namespace corvane {

class Equipment;
class EquipmentVis;
class Jewel;
class JewelVis;

/// Shows the next level of an item and its price. Stays open for further upgrades. Opens the store if the player cannot
/// pay.
class ItemUpgradeDialog : public BasicDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void DialogDidConfirm() override;

 protected:
  virtual void Upgrade() = 0;
  virtual void Refresh() = 0;
  /// `Item` is Equipment or Jewel.
  template <class Item>
  void ShowPrice(const Item& item);

 private:
  engine::Ref<engine::Text> confirmButtonDisabledText_, undeadConfirmButtonText_;
  engine::Ref<engine::Button> undeadConfirmButton_;
  std::string currency_;  ///< currency of the price; empty until an item is shown
};

/// "EquipmentUpgradeDialog": upgrades a piece of equipment.
class EquipmentUpgradeDialog final : public ItemUpgradeDialog {
 public:
  void Bind(engine::Binding& bind) override;
  void SetItem(std::shared_ptr<Equipment> forItem);

 private:
  void Upgrade() override;
  void Refresh() override;
  engine::Ref<EquipmentVis> equipmentVis_;
  std::shared_ptr<Equipment> item_;
};

/// "JewelUpgradeDialog": upgrades a jewel.
class JewelUpgradeDialog final : public ItemUpgradeDialog {
 public:
  void Bind(engine::Binding& bind) override;
  void SetJewel(std::shared_ptr<Jewel> forJewel);

 private:
  void Upgrade() override;
  void Refresh() override;
  engine::Ref<JewelVis> jewelVis_;
  std::shared_ptr<Jewel> jewel_;
};

}  // namespace corvane
