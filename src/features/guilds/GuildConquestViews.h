#pragma once

#include <array>
#include <string>

#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Slider;
class Text;
}  // namespace engine

namespace corvane {

class LeaderboardDataSource;
class LeaderboardScrollViewDataSource;
class RewardStageList;

/// "GuildTempleRewards": what the guild wins together in the temples, and who did how much for it.
class ViewGuildTempleLeaderboardDialog : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

 private:
  /// A board in one period, and where the own points and rank on it stand.
  struct Standing {
    engine::Ref<LeaderboardScrollViewDataSource> board;
    engine::Ref<engine::Text> points, rank;
  };
  enum Which { Members, GlobalGuild, Individual, MembersBefore, GlobalGuildBefore, IndividualBefore, Count };
  void ShowStanding(Which which);
  void ShowGuildPoints();

  std::array<Standing, Count> standings_;
  engine::Ref<engine::Text> guildPointsText_;
  engine::Ref<RewardStageList> rewards_;
};

/// How far the guild is from its next reward, and for how long it can still win it. Hidden for who has no guild.
class GuildConquestStatusPanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnEnabled() override;

 private:
  void SetUpGuildContributionPanel(const LeaderboardDataSource& board);

  engine::Ref<engine::Slider> rewardSlider_;
  engine::Ref<engine::Text> rewardText_, leaderboardTimeoutText_;
};

}  // namespace corvane
