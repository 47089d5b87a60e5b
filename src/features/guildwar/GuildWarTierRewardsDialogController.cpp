#include "features/guildwar/GuildWarTierRewardsDialogController.h"

#include "engine/ui/Text.h"
#include "features/rewards/RewardItemVis.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "gamedata/RewardTexts.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

constexpr int places = 3;

std::vector<RewardItem> GuildWarRewardsOfPlace(std::string_view tier, std::int32_t place) {
  const Row row = GameData::Current().guildWarCompletionRewards.Find(tier);
  if (!row || place == 0) return {};
  auto rewards = getRewardItemPairsFromString(row.GetOr("place" + std::to_string(place) + "Rewards", ""));
  rewards.push_back(GetGuildWarPlacementRewardsForTierAndPlace(tier, place));
  std::erase_if(rewards, [](const RewardItem& reward) { return reward.quantity == 0; });
  return rewards;
}

void GuildWarTierRewardCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("tierTitleText", tierTitleText_, engine::Need::Optional);
  bind("rewardItemsDataSource", rewardItemsDataSource_);
}

void GuildWarTierRewardCell::ConfigureForTierAndPlace(const std::string& tier, std::int32_t place) {
  SetSelectable(false);
  NullSafeSetTextFromLoc(tierTitleText_, "guildwar_rewardtier_title",
                         {Localized("guildwar_tiername_" + tier), Localized("placeprefix_" + std::to_string(place))});
  rewardItemsDataSource_->SetRewards(GuildWarRewardsOfPlace(tier, place));
}

void GuildWarTierRewardsDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind.List("rewardsScrollView", rewardsScrollView_).Cells<GuildWarTierRewardCell>(this);
}

int GuildWarTierRewardsDialogController::NumberOfCellsInTable() {
  return places * static_cast<int>(GameData::Current().guildWarCompletionRewards.Size());
}

void GuildWarTierRewardsDialogController::ConfigureCellForIndex(GuildWarTierRewardCell& cell, int index) {
  const Rows& tiers = GameData::Current().guildWarCompletionRewards;
  const Row tier = tiers[tiers.Size() - 1 - static_cast<std::size_t>(index / places)];
  cell.ConfigureForTierAndPlace(tier.GetOr("warTierID", ""), index % places + 1);
}

}  // namespace corvane
