#pragma once

#include <map>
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

class Character;
class Equipment;
class EquipmentVis;
class Jewel;
class JewelVis;

// What the server would change about a hero's equipment. The player decides piece by piece.

/// Asks what the hero should wear, and shows it in "AutoEquip".
void ShowAutoEquip(const std::shared_ptr<Character>& hero);
/// Asks what to upgrade, and shows it in "AutoUpgradeEquipmentAndJewelsConfirmDialog"; who can pay for nothing is led
/// to the store.
void ShowAutoUpgradeEquipment(const std::shared_ptr<Character>& hero);
/// Whether the player can pay for the next step of anything that the hero wears.
bool CanAffordAnUpgrade(const Character& hero);

/// A jewel that is proposed, and whether the player wants it.
class ProposedJewelCell : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void Show(const std::shared_ptr<Jewel>& jewel, bool chosen, const std::string& label);
  engine::Callbacks<bool> onChosen;

 private:
  engine::Ref<JewelVis> jewelVis_;
  engine::Ref<engine::Toggle> chooseButton_;
  engine::Ref<engine::Text> chooseButtonText_;
};

/// A piece that the hero could wear, beside the one in whose place it would go.
class AutoEquipConfirmItemCell : public engine::Component {
 public:
  enum class Action : std::int32_t { Unknown, Cancel, Swap, Delete, Equip };

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetData(std::shared_ptr<Equipment> worn, std::shared_ptr<Equipment> proposed,
               std::vector<std::shared_ptr<Jewel>> jewels);

  /// The hero no longer wears what stood in the way.
  void TakenOff();

  const std::shared_ptr<Equipment>& Worn() const { return worn_; }
  const std::shared_ptr<Equipment>& Proposed() const { return proposed_; }
  Action GetAction() const { return action_; }
  /// Those that go into the proposed piece, by their sockets; none when the hero won't wear it.
  std::map<std::int32_t, QxGukey> ChosenJewels() const;
  engine::Callbacks<> onChanged;

 private:
  void Choose(Action action);
  void ShowAction();

  engine::Ref<EquipmentVis> currentVis_, equipmentVis_;
  engine::Ref<engine::Toggle> swapButton_, deleteButton_, equipButton_;
  engine::Ref<engine::Text> swapButtonText_, equippedText_;
  std::vector<engine::Ref<ProposedJewelCell>> jewelCells_;
  std::shared_ptr<Equipment> worn_, proposed_;
  std::vector<std::shared_ptr<Jewel>> jewels_;
  std::vector<bool> chosen_;
  Action action_ = Action::Cancel;
};

/// "AutoEquip"
class AutoEquipConfirmDialogController : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetData(std::shared_ptr<Character> hero, const std::vector<QxEquipment_AutoEquipInfo>& proposed);

 private:
  using Action = AutoEquipConfirmItemCell::Action;
  void Refresh();
  std::int64_t Price() const;
  void OnConfirmButtonClicked();
  void TakeOffFirst();
  void DoEquip();

  std::vector<engine::Ref<AutoEquipConfirmItemCell>> cells_;
  engine::Ref<engine::Button> confirmButton_, undeadConfirmButton_;
  engine::Ref<engine::Text> priceText_, undeadPriceText_;
  std::shared_ptr<Character> hero_;
};

/// A piece that could be better, with its jewels.
class AutoUpgradeEquipmentAndJewelsItemCell : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  using Upgrades = std::vector<QxEquipment_AutoUpgradeInfo>;
  void SetData(std::shared_ptr<Equipment> piece, const QxEquipment_AutoUpgradeInfo& upgrade, Upgrades jewels);

  /// What the player wants of it; the price is added up.
  void AddChosen(Upgrades& pieces, Upgrades& jewels, class AccountCurrencyData& price) const;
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
