#pragma once

#include <cstdint>

#include "ui/lists/ScrollViewContentCell.h"

namespace engine {
class Text;
}

namespace corvane {

class GuildInfoVis;
class PlayerInfoPanel;
class QxAccount_PlayerSummary;
class QxGuild_Summary;

/// A rank on a leaderboard. Highlights the player or the player's guild.
class RankContentCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

 protected:
  void ShowRank(std::int32_t rank, std::int32_t score, bool isOwn);

 private:
  engine::Ref<engine::Text> scoreText_, rankText_;
  engine::Ref<engine::SceneObject> highlightFrame_;
};

class GuildLeaderboardContentCell : public RankContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  /// `player` is null if unknown.
  void SetInfo(const QxAccount_PlayerSummary* player, std::int32_t rank, std::int32_t score);

 private:
  engine::Ref<PlayerInfoPanel> playerInfoPanel_;
};

class GuildLeaderboardGuildContentCell : public RankContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  /// Returns true for the player's own guild.
  bool SetInfo(const QxGuild_Summary* guild, std::int32_t rank, std::int32_t score);

 private:
  engine::Ref<GuildInfoVis> guildInfoVis_;
};

}  // namespace corvane
