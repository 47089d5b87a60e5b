#pragma once

#include <string>
#include <vector>

#include "ui/screens/ScreenController.h"

namespace engine {
class Slider;
class Text;
}  // namespace engine

namespace corvane {

class GuildContributeController;
class LeaderboardScrollViewDataSource;
class RewardItemPanel;
class RewardStageList;
class TabButtonGroup;

/// "GuildContributeScreen": contributions of members, which raise the guild's level. Other tabs show the rewards of
/// each level and the members who contributed most.
class ViewGuildContributionScreenController : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

 private:
  void OnGuildInfoChanged();
  void ShowNextRewards(std::int32_t level);
  void LoadMembers();
  void ShowOwnRank();
  void Contribute(const std::string& offerID);
  void RefreshButtons();

  engine::Ref<engine::Text> guildNameText_, guildLevelText_, guildXpText_, nextLevelRewardsText_;
  engine::Ref<engine::Slider> guildXpSlider_;
  std::vector<engine::Ref<RewardItemPanel>> rewardPanels_;
  engine::Ref<GuildContributeController> contributeFree_, contributeGold_, contributeHonor_, contributeGems_;
  engine::Ref<TabButtonGroup> tabGroup_;
  engine::Ref<RewardStageList> levels_;
  engine::Ref<LeaderboardScrollViewDataSource> membersDataSource_;
  engine::Ref<engine::Text> playerXPText_, playerRankText_;
  bool contributionInProgress_ = false;
  bool openedLevelsTabBefore_ = false;
};

}  // namespace corvane
