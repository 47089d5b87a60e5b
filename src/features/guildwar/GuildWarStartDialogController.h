#pragma once

#include "features/guildwar/AnyWar.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

class GuildInfoVis;
class RewardItemsDataSource;

/// "GuildWarStart": the guilds, rewards and remaining time of a war of any kind.
class GuildWarStartDialogController final : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnStep() override;
  void SetWar(const AnyWar& war, const std::string& tier);

 private:
  void ShowTier(const std::string& tier);
  void ShowRating();

  engine::Ref<engine::Image> currentRankImage_;
  engine::Ref<engine::Text> currentRankNameText_, currentRankAmountText_, endsInText_;
  std::vector<engine::Ref<GuildInfoVis>> guildInfos_;
  std::vector<engine::Ref<RewardItemsDataSource>> rewardItemsDataSources_;  // one for each place, from the first
  DateTime end_;
  double nextRefresh_ = 0;
};

}  // namespace corvane
