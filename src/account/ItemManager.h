#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace corvane {

class QxItem_ItemDefinition;

/// Rewards, offers and drops name what they give by a key: of a currency, hero, piece of equipment, jewel or
/// consumable. This tells what a key stands for and how it is shown. An unknown key has neither name nor picture.
struct ItemManager {
  static bool IsCurrencyItem(std::string_view itemKey);
  static bool IsCurrencyFragmentItem(std::string_view itemKey);  ///< parts of a hero, shown as the hero
  static bool IsHeroItem(std::string_view itemKey);
  static bool IsEquipmentItem(std::string_view itemKey);
  static bool IsJewelItem(std::string_view itemKey);
  static bool IsConsumableItem(std::string_view itemKey);
  // Sold without saying which piece or jewel it will be.
  static bool IsStoreEquipmentItem(std::string_view itemKey);
  static bool IsStoreJewelItem(std::string_view itemKey);

  static std::string GetItemAssetBundleName(std::string_view itemKey);
  static std::string GetItemAssetName(std::string_view itemKey);
  /// Of a hero by nature; 0 for all else.
  static std::int32_t GetItemStarLevel(std::string_view itemKey);
  /// Without a number of stars it has those of its nature.
  static std::string GetItemLocalizedName(std::string_view itemKey, std::int32_t starLevel = -1,
                                          std::int32_t quantity = 1);
  /// What wearing the whole set of a piece gives; empty for all else.
  static std::string GetSetBonus(std::string_view itemKey);

  /// Under which rewards list an airship.
  static constexpr const char* GetAirshipItemName() { return "airshipItem"; }
  /// The key that is set; empty when none is.
  static std::string GetKeyForItemDefinition(const QxItem_ItemDefinition& item);
};

}  // namespace corvane
