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

/// A slot of a hero's equipment. An empty slot shows the kind of item, and whether the player has one that fits.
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

/// A hero's equipment and its bonuses. For the player's own heroes, it opens the screen where equipment is changed.
class EquipmentPanel : public PanelBase {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void setCharacter(std::shared_ptr<Character> hero) override;
  bool CanDisplayHero(const Character& hero) const override;

 private:
  void GoToInventory(QxEquipment_SlotType slot) const;

  bool isForShow_ = false;  ///< true where equipment cannot be changed, such as in battles
  std::vector<engine::Ref<EquipmentPanelItem>> equipment_;
  engine::Ref<engine::Text> setText_;
  engine::Ref<engine::Button> inventoryButton_, autoEquipButton_, autoUpgradeButton_, undeadAutoUpgradeButton_;
  engine::Ref<LeaderAbilityTabControl> leaderAbilityPanel_, nonLeaderAbilityPanel_;
};

}  // namespace corvane
