#pragma once

#include "account/items/EquipmentStat.h"
#include "account/items/InventoryItem.h"

namespace corvane {

class JsonObject;

/// A jewel, which can be set into a piece of equipment. Its type decides which sockets it fits. Jewels of type Ability
/// give an ability instead of a stat.
class Jewel final : public InventoryItem {
 public:
  explicit Jewel(const QxItem_JewelItem& record);
  /// Creates a jewel from its shape in rewards and offers, such as "diamond". Other texts give a power jewel.
  static std::shared_ptr<Jewel> FromJewelKey(std::string_view jewelKey, std::int32_t stars);
  static std::shared_ptr<Jewel> fromInventoryItem(const QxItem_JewelItem& record);

  /// Updates the values from the server. Type and stat never change.
  void update(const QxItem_JewelItem& record);

  // The format of recorded battles.
  static std::shared_ptr<Jewel> FactoryFromJson(const JsonObject& json);
  JsonObject ToJson() const;

  QxGukey equippedEquipmentID;  ///< the equipment that contains it, or empty
  const QxEquipment_JewelType jewelType;
  std::int32_t stars = 1;
  std::int32_t level = 1;
  EquipmentStat primaryStat;
  std::string abilityKey;

  /// Shapes have the same numbers as types.
  QxEquipment_JewelShape GetShape() const { return static_cast<QxEquipment_JewelShape>(jewelType); }
  bool IsEquipped() const { return !equippedEquipmentID.IsEmpty(); }
  bool IsMaxLevel() const;
  void Grow();  ///< updates the values that depend on stars and level
  std::int32_t Rank() const { return stars < 7 ? 1 : stars - 5; }
  std::int32_t getPowerScore() const;
  void AddStats(StatSums& sums) const { primaryStat.AddStats(sums); }

  // --- prices; the player's perks reduce those for upgrading and removing ---
  AccountCurrencyData getSellPrice() const override;
  std::string_view GetUpgradeCurrency() const;
  std::int32_t GetUpgradePrice() const { return UpgradePriceTo(level + 1); }
  std::int32_t UpgradePriceTo(std::int32_t targetLevel) const;
  std::int32_t UnequipPrice() const;
  std::string GetUpgradeCostString() const;

  std::string name() const;
  /// Returns a text such as "Armour 120", or the description of its ability.
  std::string GetLocalizedStatAndAmountText() const;

  /// Returns the stat of a jewel type, or None for Ability.
  static StatType statTypeFromJewelType(QxEquipment_JewelType type);
  static QxEquipment_JewelType jewelTypeFromPrimaryStat(QxEquipment_StatType type);
};

}  // namespace corvane
