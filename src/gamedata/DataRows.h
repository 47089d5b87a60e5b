#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/Table.h"
#include "gamedata/FloatyTextType.h"
#include "protocol/item.h"

namespace corvane {

// Small records, each made of a row of the table that it is named after. Fields are called as their columns, and cells
// that are empty or cannot be read leave the defaults.

struct CurrencyData {
  CurrencyData() = default;
  explicit CurrencyData(const Row& row);

  std::string TitlePluralKey;    // titlePlural
  std::string TitleSingularKey;  // titleSingular
  std::string Hint;              // a localisation key
  std::string Icon;
  std::string IconString;
  FloatyTextType FloatyType = FloatyTextType::Reward;  // floatyRewardType: off, special, or else normal
  std::string InlineSpriteString;                      // the tag of its sprite within texts
  QxItem_InventoryType InventoryType = QxItem_InventoryType::Unknown;
  std::string AvatarIcon;
  std::string AvatarBundle;
  std::int32_t Sort = 0;
  std::string ContextualStoreShopKey;  // the shop that is offered to who lacks it
  std::string DisplayCategory;
};

/// What may drop somewhere, in lines of icons with their titles.
struct ItemDropData {
  struct DropInfo {
    std::string titleA, titleB;  // rowStringA_1, rowStringB_1 and so on
    std::string items;           // rowItems_1: the first empty one ends the list
  };

  ItemDropData() = default;
  explicit ItemDropData(const Row& row);

  std::vector<DropInfo> drops;
};

struct LeaderboardData {
  LeaderboardData() = default;
  explicit LeaderboardData(const Row& row);

  std::string LeaderboardID;
  bool AppendGuildToLeaderboardID = false;
  std::string KeyType;
  std::string LeaderboardType;
  std::string ThresholdValue;
  std::string RewardTableID;
  std::string CurrencyWatches;
};

/// A loot table that stands in for another one for a time.
struct DynamicLootTableData {
  DynamicLootTableData() = default;
  explicit DynamicLootTableData(const Row& row);

  std::string Timespan;
  std::string HeroGroupDisplay;  // hero_group_display
};

}  // namespace corvane
