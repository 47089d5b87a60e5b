#pragma once

#include <vector>

#include "ui/heroes/ItemVis.h"

namespace corvane {

class Character;
class Equipment;
class JewelVis;

/// A piece of equipment with its sockets. Its template says how much of it is told: an icon, a cell, a whole card.
class EquipmentVis : public ItemVis {
 public:
  void Bind(engine::Binding& bind) override;

  /// Null shows an empty place.
  virtual void setEquipment(std::shared_ptr<Equipment> piece);
  /// The same, for a hero who wears it or might.
  void setEquipment(std::shared_ptr<Character> hero, std::shared_ptr<Equipment> piece);
  const std::shared_ptr<Equipment>& GetEquipment() const { return equipment_; }
  const std::shared_ptr<Character>& GetCharacter() const { return hero_; }

 protected:
  /// A picture of what belongs in the empty place.
  void ShowPlaceholder(const std::string& sprite);

 private:
  void ShowRarity(std::size_t rarity);
  void ShowSockets();

  engine::Ref<engine::Image> equipmentImage_;
  std::vector<engine::Ref<engine::Image>> equipmentRarityImages_;  // the first one also serves an empty place
  std::vector<engine::Ref<JewelVis>> jewels_;
  engine::Ref<engine::Text> setBonusText_, abilityNameText_;
  std::shared_ptr<Equipment> equipment_;
  std::shared_ptr<Character> hero_;
};

/// An artifact, with who can wear it and the skill that it gives them.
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
