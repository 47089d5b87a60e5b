#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace corvane {

class QxItem_ItemDefinition;

/// Rewards, offers and loot identify items by a key of a currency, hero, equipment, jewel or consumable. This class
/// finds the type, name and picture. Unknown keys have no name and no picture.
struct ItemManager {
  static bool IsCurrencyItem(std::string_view itemKey);
  static bool IsCurrencyFragmentItem(std::string_view itemKey);  ///< fragments of a hero are shown as the hero
  static bool IsHeroItem(std::string_view itemKey);
  static bool IsEquipmentItem(std::string_view itemKey);
  static bool IsJewelItem(std::string_view itemKey);
  static bool IsConsumableItem(std::string_view itemKey);
  // Random equipment and jewels in the store.
  static bool IsStoreEquipmentItem(std::string_view itemKey);
  static bool IsStoreJewelItem(std::string_view itemKey);

  static std::string GetItemAssetBundleName(std::string_view itemKey);
  static std::string GetItemAssetName(std::string_view itemKey);
  /// Returns the natural stars of a hero, and 0 for other items.
  static std::int32_t GetItemStarLevel(std::string_view itemKey);
  /// By default a hero has its natural stars.
  static std::string GetItemLocalizedName(std::string_view itemKey, std::int32_t starLevel = -1,
                                          std::int32_t quantity = 1);
  /// Returns the description of an equipment's set bonus, or an empty text for other items.
  static std::string GetSetBonus(std::string_view itemKey);

  /// The name of airships in lists of rewards.
  static constexpr const char* GetAirshipItemName() { return "airshipItem"; }
  /// Returns the key that is set, or an empty text.
  static std::string GetKeyForItemDefinition(const QxItem_ItemDefinition& item);
};

}  // namespace corvane
