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

/// Requests suggestions for upgrades and shows them in "AutoUpgradeEquipmentAndJewelsConfirmDialog". Opens the store if
/// the player cannot afford any upgrade.
void ShowAutoUpgradeEquipment(const std::shared_ptr<Character>& hero);
/// Returns true if the player can afford the next level of any piece or jewel that the hero wears.
bool CanAffordAnUpgrade(const Character& hero);

/// A piece of equipment that can be upgraded, with its jewels.
class AutoUpgradeEquipmentAndJewelsItemCell : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  using Upgrades = std::vector<QxEquipment_AutoUpgradeInfo>;
  void SetData(std::shared_ptr<Equipment> piece, const QxEquipment_AutoUpgradeInfo& upgrade, Upgrades jewels);

  /// Appends the chosen upgrades and adds their price.
  void AddChosen(Upgrades& pieces, Upgrades& jewels, AccountCurrencyData& price) const;
  engine::Callbacks<> onChanged;

 private:
  engine::Ref<EquipmentVis> equipmentVis_;
  engine::Ref<engine::Toggle> upgradeButton_;
  engine::Ref<engine::Text> upgradeButtonText_, gainText_;
  std::vector<engine::Ref<ProposedJewelCell>> jewelCells_;
  std::shared_ptr<Equipment> piece_;
  QxEquipment_AutoUpgradeInfo upgrade_;
  Upgrades jewels_;
  std::vector<bool> chosen_;
  bool isChosen_ = false;
};

/// "AutoUpgradeEquipmentAndJewelsConfirmDialog": suggested upgrades for a hero's equipment.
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
