#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "gamedata/RewardTexts.h"
#include "ui/lists/ScrollViewContentCell.h"

namespace engine {
class Text;
}

namespace corvane {

class GuildInfoVis;
class PlayerInfoPanel;
class QxLeaderboardRank;
class RewardItemVis;

/// A row of any leaderboard: rank, player or guild, points and rewards.
class GenericEventLeaderboardContentCell : public ScrollViewContentCell {
 public:
  using Rewards = std::vector<RewardItem>;

  void Bind(engine::Binding& bind) override;

  /// `displayStringID` is the text key for the points.
  void configureForPlayer(const QxLeaderboardRank& rank, std::string_view displayStringID, const Rewards& rewards = {});
  /// Negative `wins` are not shown.
  void configureForGuild(const QxLeaderboardRank& rank, std::int32_t wins, std::string_view displayStringID,
                         const Rewards& rewards = {});
  void configureRewards(const Rewards& rewards);

  engine::Ref<engine::Text> rankText, pointsText;

 private:
  void Show(const QxLeaderboardRank& rank, std::string_view displayStringID, const Rewards& rewards, bool isPlayer);

  engine::Ref<PlayerInfoPanel> playerInfoPanel_;
  engine::Ref<GuildInfoVis> guildInfoPanel_;
  engine::Ref<engine::SceneObject> highlightFrame_;
  std::vector<engine::Ref<RewardItemVis>> rewardPanels_;
  std::string entityID_;  // player or guild that is shown
};

}  // namespace corvane
