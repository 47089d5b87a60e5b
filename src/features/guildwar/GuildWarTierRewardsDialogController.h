#pragma once

#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Text;
}

namespace corvane {

class RewardItemsDataSource;
struct RewardItem;

/// Rewards of a guild and its members for a place, from 1, in a war of this tier. Empty for guilds that took no part.
std::vector<RewardItem> GuildWarRewardsOfPlace(std::string_view tier, std::int32_t place);

class GuildWarTierRewardCell final : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void ConfigureForTierAndPlace(const std::string& tier, std::int32_t place);

 private:
  engine::Ref<engine::Text> tierTitleText_;
  engine::Ref<RewardItemsDataSource> rewardItemsDataSource_;
};

/// "GuildWarTierRewards": the rewards of all tiers, highest first.
class GuildWarTierRewardsDialogController final : public ScreenDialogController,
                                                  public CellsOf<GuildWarTierRewardCell> {
 public:
  void Bind(engine::Binding& bind) override;

 private:
  int NumberOfCellsInTable() override;
  void ConfigureCellForIndex(GuildWarTierRewardCell& cell, int index) override;

  engine::Ref<ScrollViewContentController> rewardsScrollView_;
};

}  // namespace corvane
