#pragma once

#include <vector>

#include "protocol/equipment.h"
#include "ui/controls/PanelBase.h"
#include "ui/heroes/EquipmentVis.h"

namespace engine {
class Button;
}

namespace corvane {

class LeaderAbilityTabControl;

/// One place of a hero's equipment. An empty one shows what belongs there, and whether the player has it.
class EquipmentPanelItem : public EquipmentVis {
 public:
  using EquipmentVis::setEquipment;
  void Bind(engine::Binding& bind) override;
  void setEquipment(std::shared_ptr<Equipment> piece) override;

  QxEquipment_SlotType slot = QxEquipment_SlotType::chest;
  engine::Button& Button() const;

 private:
  bool HasAnythingFor(const Character& hero) const;

  engine::Ref<engine::SceneObject> availableItemsIndicator_;
};

/// What a hero wears, and what that gives. For the player's own heroes it leads to the screen that changes it.
class EquipmentPanel : public PanelBase {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void setCharacter(std::shared_ptr<Character> hero) override;
  bool CanDisplayHero(const Character& hero) const override;

 private:
  void GoToInventory(QxEquipment_SlotType slot) const;

  bool isForShow_ = false;  ///< where nobody can be dressed, as in a battle
  std::vector<engine::Ref<EquipmentPanelItem>> equipment_;
  engine::Ref<engine::Text> setText_;
  engine::Ref<engine::Button> inventoryButton_, autoEquipButton_, autoUpgradeButton_, undeadAutoUpgradeButton_;
  engine::Ref<LeaderAbilityTabControl> leaderAbilityPanel_, nonLeaderAbilityPanel_;
};

}  // namespace corvane
