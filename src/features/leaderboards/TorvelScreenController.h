#pragma once

#include <string>
#include <vector>

#include "protocol/leaderboard.h"
#include "ui/lists/ScrollViewContentCell.h"
#include "ui/screens/ScreenController.h"

namespace engine {
class Text;
}

namespace corvane {

class GuildInfoVis;

/// Guilds whose ratings lie close together.
struct GuildLeague {
  std::string nameKey;
  std::int32_t minRating = 0, maxRating = 0;   ///< both belong to it
  std::vector<QxLeaderboardRank> guilds = {};  ///< the best first
};
/// Gives the guilds of a board, the best first, to the leagues, the lowest first. Who fits into none stays out, with
/// all who come behind.
void FillLeagues(std::vector<GuildLeague>& leagues, const std::vector<QxLeaderboardRank>& ranks);

/// A league with its best guilds. The last place is kept for the player's own, where that is not among them.
class TorvelLeaderboardLeagueContentCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void SetLeague(const GuildLeague& league);
  /// By its rank inside the league.
  void ShowMyGuild(std::int32_t rank, std::int32_t score);

 private:
  engine::Ref<engine::Text> leagueName_, leagueScoreRange_;
  std::vector<engine::Ref<engine::Text>> rankLabels_;
  std::vector<engine::Ref<GuildInfoVis>> guildInfos_;
  std::vector<engine::Ref<engine::SceneObject>> guildIndicator_;
};

/// "Torvel": the leagues in which guilds stand after their wars.
class TorvelScreenController : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;

 private:
  engine::Routine Load();
  void ShowLeagues(const std::vector<GuildLeague>& leagues);

  engine::Ref<TorvelLeaderboardLeagueContentCell> masterTopThreeGuilds_;
  std::vector<engine::Ref<TorvelLeaderboardLeagueContentCell>> leagueCells_;  // the lowest first
  engine::Ref<engine::SceneObject> loader_;
};

}  // namespace corvane
