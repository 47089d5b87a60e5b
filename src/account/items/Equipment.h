#pragma once

#include <vector>

#include "account/items/EquipmentStat.h"
#include "account/items/InventoryItem.h"

namespace corvane {

class Jewel;
class JsonObject;

/// A piece of equipment, which a hero wears in one of its slots and which has sockets for jewels. Artifacts have a key
/// of their own; crowns, which are worn in the crown slot, may give an ability.
class Equipment final : public InventoryItem {
 public:
  struct JewelSlot {
    QxEquipment_JewelType slotType;  ///< of the jewels that it takes
    std::shared_ptr<Jewel> jewel;    ///< null while it is empty
  };
  /// Finds the jewel of a socket by its key; null for one that is not known.
  using FindJewel = std::function<std::shared_ptr<Jewel>(const QxGukey&)>;

  /// Without a way to find jewels its sockets stay empty.
  explicit Equipment(const QxItem_EquipmentItem& record, const FindJewel& findJewel = nullptr);
  /// As rewards and offers name it: a key of the table of equipment.
  static std::shared_ptr<Equipment> FromEquipmentKey(const std::string& equipmentKey, std::int32_t stars);
  /// A piece of the player's, with the player's jewels.
  static std::shared_ptr<Equipment> fromInventoryItem(const QxItem_EquipmentItem& record);

  /// Takes over what the server says now: wearer, stars, level and jewels. The rest never changes.
  void update(const QxItem_EquipmentItem& record, const FindJewel& findJewel);

  // The form within recorded battles, jewels included.
  static std::shared_ptr<Equipment> FactoryFromJson(const JsonObject& json);
  JsonObject ToJson() const;

  QxGukey equippedHeroID;  ///< who wears it; empty for nobody
  const std::string equipmentKey;
  const std::string artifactKey;  ///< empty for ordinary pieces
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
  bool GivesAbility() const;  ///< by itself or by a jewel
  std::int32_t Rank() const { return stars < 7 ? 1 : stars - 5; }
  /// With its jewels, as what follows.
  std::int32_t getPowerScore() const;
  void AddStats(StatSums& sums) const;

  // --- prices; perks of the player lower them ---
  AccountCurrencyData getSellPrice() const override;
  std::string_view GetUpgradeCurrency() const;
  std::int32_t GetUpgradePrice() const { return UpgradePriceTo(level + 1); }
  std::int32_t UpgradePriceTo(std::int32_t targetLevel) const;
  std::int32_t UnequipPrice() const;
  std::string GetUpgradeCostString() const;

  // --- texts and art ---
  std::string name() const;
  std::string GetNameWithoutLevel() const;
  /// What wearing the whole set gives.
  std::string setBonusDesc() const;
  std::string GetImageName() const;
  /// The family of heroes that alone can wear it; empty for all.
  std::string GetRequiredArchetype() const;

 private:
  void Grow();  ///< works out what stars and level decide
  std::string LevelKey() const;
  std::int32_t StatValue() const;
};

}  // namespace corvane
