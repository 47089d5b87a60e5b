#pragma once

#include <vector>

#include "account/items/EquipmentStat.h"
#include "account/items/InventoryItem.h"

namespace corvane {

class Jewel;
class JsonObject;

/// A piece of equipment that a hero wears in a slot, with sockets for jewels. Artifacts have their own key. Crowns use
/// the crown slot and can add an ability.
class Equipment final : public InventoryItem {
 public:
  struct JewelSlot {
    QxEquipment_JewelType slotType;  ///< type of jewel that fits
    std::shared_ptr<Jewel> jewel;    ///< null if empty
  };
  /// Finds a jewel by key. Returns null if it is unknown.
  using FindJewel = std::function<std::shared_ptr<Jewel>(const QxGukey&)>;

  /// Without `findJewel` the sockets stay empty.
  explicit Equipment(const QxItem_EquipmentItem& record, const FindJewel& findJewel = nullptr);
  /// Creates a piece from its key in rewards, offers and the equipment table.
  static std::shared_ptr<Equipment> FromEquipmentKey(const std::string& equipmentKey, std::int32_t stars);
  /// Creates a piece of the player with the player's jewels.
  static std::shared_ptr<Equipment> fromInventoryItem(const QxItem_EquipmentItem& record);

  /// Updates wearer, stars, level and jewels. Other values never change.
  void update(const QxItem_EquipmentItem& record, const FindJewel& findJewel);

  // The format of recorded battles, which includes jewels.
  static std::shared_ptr<Equipment> FactoryFromJson(const JsonObject& json);
  JsonObject ToJson() const;

  QxGukey equippedHeroID;  ///< the hero who wears it; empty if nobody does
  const std::string equipmentKey;
  const std::string artifactKey;  ///< empty for ordinary equipment
  const std::string abilityKey;
  const QxEquipment_SetType setType;
  const QxEquipment_SlotType slot;
  const QxEquipment_Rarity rarity;
  std::int32_t stars = 1;
  std::int32_t level = 1;
  EquipmentStat primaryStat;
  std::vector<JewelSlot> jewelSlots;

  bool IsCrown() const { return slot == QxEquipment_SlotType::crown; }
  bool IsArtifact() const { return !artifactKey.empty(); }
  bool IsEquipped() const { return !equippedHeroID.IsEmpty(); }
  bool IsMaxLevel() const;
  void Grow();                ///< updates the values that depend on stars and level
  bool GivesAbility() const;  ///< from the piece itself or from a jewel
  std::int32_t Rank() const { return stars < 7 ? 1 : stars - 5; }
  /// These include its jewels.
  std::int32_t getPowerScore() const;
  void AddStats(StatSums& sums) const;

  // --- prices; the player's perks reduce those for upgrading and removing ---
  AccountCurrencyData getSellPrice() const override;
  std::string_view GetUpgradeCurrency() const;
  std::int32_t GetUpgradePrice() const { return UpgradePriceTo(level + 1); }
  std::int32_t UpgradePriceTo(std::int32_t targetLevel) const;
  std::int32_t UnequipPrice() const;
  std::string GetUpgradeCostString() const;

  // --- texts and art ---
  std::string name() const;
  std::string GetNameWithoutLevel() const;
  /// Describes the bonus of the complete set.
  std::string setBonusDesc() const;
  std::string GetImageName() const;
  /// Returns the only archetype that can wear it, or an empty text.
  std::string GetRequiredArchetype() const;

 private:
  std::string LevelKey() const;
  std::int32_t StatValue() const;
};

}  // namespace corvane
