#pragma once

#include <vector>

#include "ui/heroes/ItemVis.h"

namespace corvane {

class Character;
class Equipment;
class JewelVis;

/// A piece of equipment with its sockets. The template decides whether it is an icon, a list cell or a complete card.
class EquipmentVis : public ItemVis {
 public:
  void Bind(engine::Binding& bind) override;

  /// Null shows an empty slot.
  virtual void setEquipment(std::shared_ptr<Equipment> piece);
  /// Also remembers the hero who wears it or could wear it.
  void setEquipment(std::shared_ptr<Character> hero, std::shared_ptr<Equipment> piece);
  const std::shared_ptr<Equipment>& GetEquipment() const { return equipment_; }
  const std::shared_ptr<Character>& GetCharacter() const { return hero_; }

 protected:
  /// Shows a picture in the empty slot.
  void ShowPlaceholder(const std::string& sprite);

 private:
  void ShowRarity(std::size_t rarity);
  void ShowSockets();

  engine::Ref<engine::Image> equipmentImage_;
  std::vector<engine::Ref<engine::Image>> equipmentRarityImages_;  // the first one is also used for empty slots
  std::vector<engine::Ref<JewelVis>> jewels_;
  engine::Ref<engine::Text> setBonusText_, abilityNameText_;
  std::shared_ptr<Equipment> equipment_;
  std::shared_ptr<Character> hero_;
};

/// An artifact with its possible wearers and its ability.
class ArtifactVis : public EquipmentVis {
 public:
  using EquipmentVis::setEquipment;
  void Bind(engine::Binding& bind) override;
  void setEquipment(std::shared_ptr<Equipment> piece) override;
  void SetAbility(std::string_view heroKey);

 private:
  engine::Ref<engine::Image> characterImage_, skillImage_;
  engine::Ref<engine::Text> characterText_, skillNameText_, skillDescriptionText_;
};

}  // namespace corvane
