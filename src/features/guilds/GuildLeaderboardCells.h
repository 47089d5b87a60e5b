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

/// A place on a board. The player's own, or their guild's, stands out.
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
  /// Nobody shows for one of whom nothing is known.
  void SetInfo(const QxAccount_PlayerSummary* player, std::int32_t rank, std::int32_t score);

 private:
  engine::Ref<PlayerInfoPanel> playerInfoPanel_;
};

class GuildLeaderboardGuildContentCell : public RankContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  /// True when it is the player's own.
  bool SetInfo(const QxGuild_Summary* guild, std::int32_t rank, std::int32_t score);

 private:
  engine::Ref<GuildInfoVis> guildInfoVis_;
};

}  // namespace corvane
