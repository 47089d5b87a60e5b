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
class ProposedJewelCell;

/// Requests suggestions for the hero's equipment and shows them in the dialog "AutoEquip".
void ShowAutoEquip(const std::shared_ptr<Character>& hero);

/// A suggested piece of equipment, next to the one it would replace.
class AutoEquipConfirmItemCell : public engine::Component {
 public:
  enum class Action : std::int32_t { Unknown, Cancel, Swap, Delete, Equip };

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetData(std::shared_ptr<Equipment> worn, std::shared_ptr<Equipment> proposed,
               std::vector<std::shared_ptr<Jewel>> jewels);

  /// Called when the old piece was unequipped.
  void TakenOff() { ShowWorn(nullptr); }

  const std::shared_ptr<Equipment>& Worn() const { return worn_; }
  const std::shared_ptr<Equipment>& Proposed() const { return proposed_; }
  Action GetAction() const { return action_; }
  /// Returns the chosen jewels of the suggested piece by socket. Empty if the hero neither wears the piece nor will get
  /// it.
  std::map<std::int32_t, QxGukey> ChosenJewels() const;
  engine::Callbacks<> onChanged;

 private:
  void ShowWorn(std::shared_ptr<Equipment> worn);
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

/// "AutoEquip": suggested equipment for a hero.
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

}  // namespace corvane
