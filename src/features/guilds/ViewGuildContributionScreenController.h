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
class RewardItemPanel;

/// "GuildContributeScreen": members give to their guild, which rises with it.
class ViewGuildContributionScreenController : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

 private:
  void OnGuildInfoChanged();
  void ShowNextRewards(std::int32_t level);
  void Contribute(const std::string& offerID);
  void RefreshButtons();

  engine::Ref<engine::Text> guildNameText_, guildLevelText_, guildXpText_, nextLevelRewardsText_;
  engine::Ref<engine::Slider> guildXpSlider_;
  std::vector<engine::Ref<RewardItemPanel>> rewardPanels_;
  engine::Ref<GuildContributeController> contributeFree_, contributeGold_, contributeHonor_, contributeGems_;
  bool contributionInProgress_ = false;
};

}  // namespace corvane
