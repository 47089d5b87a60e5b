#pragma once

#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Text;
}

namespace corvane {

class RewardItemsDataSource;
struct RewardItem;

/// What a guild and its members win by their place, from 1, in a war of that tier. Nothing for who took no part.
std::vector<RewardItem> GuildWarRewardsOfPlace(std::string_view tier, std::int32_t place);

class GuildWarTierRewardCell final : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void ConfigureForTierAndPlace(const std::string& tier, std::int32_t place);

 private:
  engine::Ref<engine::Text> tierTitleText_;
  engine::Ref<RewardItemsDataSource> rewardItemsDataSource_;
};

/// "GuildWarTierRewards": the rewards of all tiers, the highest first.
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
