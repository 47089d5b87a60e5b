#include "gamedata/DataRows.h"

namespace corvane {
namespace {

FloatyTextType FloatyTypeOf(std::string_view text) {
  if (text == "off") return FloatyTextType::Normal;
  return text == "special" ? FloatyTextType::RewardSpecial : FloatyTextType::Reward;
}

QxItem_InventoryType InventoryTypeOf(const std::string& text) {
  try {
    return convertToEnum<QxItem_InventoryType>(text);
  } catch (const ArgumentError&) {
    return QxItem_InventoryType::Unknown;
  }
}

}  // namespace

CurrencyData::CurrencyData(const Row& row) {
  row.Read("titlePlural", TitlePluralKey);
  row.Read("titleSingular", TitleSingularKey);
  row.Read("hint", Hint);
  row.Read("icon", Icon);
  row.Read("iconString", IconString);
  FloatyType = FloatyTypeOf(row.GetOr("floatyRewardType", ""));
  row.Read("inlineSpriteString", InlineSpriteString);
  InventoryType = InventoryTypeOf(row.GetOr("inventoryType", "Unknown"));
  row.Read("avatarIcon", AvatarIcon);
  row.Read("avatarBundle", AvatarBundle);
  row.Read("sort", Sort);
  row.Read("contextualStoreShopKey", ContextualStoreShopKey);
  row.Read("displayCategory", DisplayCategory);
}

ItemDropData::ItemDropData(const Row& row) {
  for (int i = 1; row.Has("rowItems_" + std::to_string(i)); ++i) {
    const std::string number = std::to_string(i);
    drops.push_back({row.GetOr("rowStringA_" + number, ""), row.GetOr("rowStringB_" + number, ""),
                     row.GetOr("rowItems_" + number, "")});
  }
}

LeaderboardData::LeaderboardData(const Row& row) {
  row.Read("leaderboardID", LeaderboardID);
  row.Read("appendGuildToLeaderboardID", AppendGuildToLeaderboardID);
  row.Read("keyType", KeyType);
  row.Read("leaderboardType", LeaderboardType);
  row.Read("thresholdValue", ThresholdValue);
  row.Read("rewardTableID", RewardTableID);
  row.Read("currencyWatches", CurrencyWatches);
}

DynamicLootTableData::DynamicLootTableData(const Row& row) {
  row.Read("timespan", Timespan);
  row.Read("hero_group_display", HeroGroupDisplay);
}

}  // namespace corvane
