#pragma once

#include <memory>
#include <vector>

#include "protocol/equipment.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Text;
class Toggle;
}  // namespace engine

namespace corvane {

class AccountCurrencyData;
class Character;
class Equipment;
class EquipmentVis;
class ProposedJewelCell;

/// Asks what to upgrade, and shows it in "AutoUpgradeEquipmentAndJewelsConfirmDialog"; who can pay for nothing is led
/// to the store.
void ShowAutoUpgradeEquipment(const std::shared_ptr<Character>& hero);
/// Whether the player can pay for the next step of anything that the hero wears.
bool CanAffordAnUpgrade(const Character& hero);

/// A piece that could be better, with its jewels.
class AutoUpgradeEquipmentAndJewelsItemCell : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  using Upgrades = std::vector<QxEquipment_AutoUpgradeInfo>;
  void SetData(std::shared_ptr<Equipment> piece, const QxEquipment_AutoUpgradeInfo& upgrade, Upgrades jewels);

  /// What the player wants of it; the price is added up.
  void AddChosen(Upgrades& pieces, Upgrades& jewels, AccountCurrencyData& price) const;
  engine::Callbacks<> onChanged;

 private:
  engine::Ref<EquipmentVis> equipmentVis_;
  engine::Ref<engine::Toggle> upgradeButton_;
  engine::Ref<engine::Text> upgradeButtonText_;
  std::vector<engine::Ref<ProposedJewelCell>> jewelCells_;
  std::shared_ptr<Equipment> piece_;
  QxEquipment_AutoUpgradeInfo upgrade_;
  Upgrades jewels_;
  std::vector<bool> chosen_;
  bool isChosen_ = false;
};

/// "AutoUpgradeEquipmentAndJewelsConfirmDialog"
class AutoUpgradeEquipmentAndJewelsConfirmDialogController : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  using Upgrades = std::vector<QxEquipment_AutoUpgradeInfo>;
  void SetData(const Upgrades& pieces, const Upgrades& jewels);

 private:
  void Refresh();
  void OnConfirmButtonClicked();

  std::vector<engine::Ref<AutoUpgradeEquipmentAndJewelsItemCell>> cells_;
  engine::Ref<engine::Button> confirmButton_;
  engine::Ref<engine::Text> priceText_;
};

}  // namespace corvane
