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

/// "GuildTempleRewards": the guild's common rewards for temples, and the leaderboards of contributions.
class ViewGuildTempleLeaderboardDialog : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

 private:
  /// A leaderboard in one period, with the texts for the player's own points and rank.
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

/// The guild's progress to its next reward and the time left to get it. Hidden for players without a guild.
class GuildConquestStatusPanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override { Load(); }

 private:
  void Load();
  void SetUpGuildContributionPanel(const LeaderboardDataSource& board);

  engine::Ref<engine::Slider> rewardSlider_;
  engine::Ref<engine::Text> rewardText_, leaderboardTimeoutText_;
};

}  // namespace corvane
