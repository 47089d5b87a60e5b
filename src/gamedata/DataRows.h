#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/Table.h"
#include "gamedata/FloatyTextType.h"
#include "protocol/item.h"

namespace corvane {

// Small records, each made from a row of the table with its name. Fields have the names of their columns, or the name
// in the comment. Empty and invalid cells leave the defaults.

struct CurrencyData {
  CurrencyData() = default;
  explicit CurrencyData(const Row& row);

  std::string TitlePluralKey;    // titlePlural
  std::string TitleSingularKey;  // titleSingular
  std::string Hint;              // a localisation key
  std::string Icon;
  std::string IconString;
  FloatyTextType FloatyType = FloatyTextType::Reward;  // floatyRewardType: off is Normal, special is RewardSpecial
  std::string InlineSpriteString;                      // name of its sprite inside texts
  QxItem_InventoryType InventoryType = QxItem_InventoryType::Unknown;
  std::string AvatarIcon;
  std::string AvatarBundle;
  std::int32_t Sort = 0;
  std::string ContextualStoreShopKey;  // the shop offered to players who have too little
  std::string DisplayCategory;
};

/// The loot shown for a place, in rows of icons with titles.
struct ItemDropData {
  struct DropInfo {
    std::string titleA, titleB;  // columns rowStringA_1, rowStringB_1 and so on
    std::string items;           // column rowItems_1 and so on; the first empty one ends the list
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

/// A loot table that temporarily replaces another one.
struct DynamicLootTableData {
  DynamicLootTableData() = default;
  explicit DynamicLootTableData(const Row& row);

  std::string Timespan;
  std::string HeroGroupDisplay;  // hero_group_display
};

}  // namespace corvane
