#pragma once

#include "account/items/EquipmentStat.h"
#include "account/items/InventoryItem.h"

namespace corvane {

class JsonObject;

/// A jewel, set into a piece of equipment or loose. Its type decides which sockets take it. Those of the type Ability
/// give an ability in place of a stat.
class Jewel final : public InventoryItem {
 public:
  explicit Jewel(const QxItem_JewelItem& record);
  /// As rewards and offers name it: by its shape, such as "diamond". Any other text gives a jewel of power.
  static std::shared_ptr<Jewel> FromJewelKey(std::string_view jewelKey, std::int32_t stars);
  static std::shared_ptr<Jewel> fromInventoryItem(const QxItem_JewelItem& record);

  /// Takes over what the server says now. Its type and stat never change.
  void update(const QxItem_JewelItem& record);

  // The form within recorded battles.
  static std::shared_ptr<Jewel> FactoryFromJson(const JsonObject& json);
  JsonObject ToJson() const;

  QxGukey equippedEquipmentID;  ///< the piece that it is set in; empty when it is loose
  const QxEquipment_JewelType jewelType;
  std::int32_t stars = 1;
  std::int32_t level = 1;
  EquipmentStat primaryStat;
  std::string abilityKey;

  /// Shapes and types have the same numbers.
  QxEquipment_JewelShape GetShape() const { return static_cast<QxEquipment_JewelShape>(jewelType); }
  bool IsEquipped() const { return !equippedEquipmentID.IsEmpty(); }
  bool IsMaxLevel() const;
  std::int32_t Rank() const { return stars < 7 ? 1 : stars - 5; }
  std::int32_t getPowerScore() const;
  void AddStats(StatSums& sums) const { primaryStat.AddStats(sums); }

  // --- prices; perks of the player lower them ---
  AccountCurrencyData getSellPrice() const override;
  std::string_view GetUpgradeCurrency() const;
  std::int32_t GetUpgradePrice() const { return UpgradePriceTo(level + 1); }
  std::int32_t UpgradePriceTo(std::int32_t targetLevel) const;
  std::int32_t UnequipPrice() const;
  std::string GetUpgradeCostString() const;

  std::string name() const;
  /// "Armour 120", or what its ability does.
  std::string GetLocalizedStatAndAmountText() const;

  /// The stat that stands for a type; none for abilities.
  static StatType statTypeFromJewelType(QxEquipment_JewelType type);
  static QxEquipment_JewelType jewelTypeFromPrimaryStat(QxEquipment_StatType type);

 private:
  void Grow();  ///< works out what stars and level decide
};

}  // namespace corvane
