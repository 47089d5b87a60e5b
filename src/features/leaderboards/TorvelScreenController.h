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

/// Guilds with similar ratings.
struct GuildLeague {
  std::string nameKey;
  std::int32_t minRating = 0, maxRating = 0;   ///< inclusive
  std::vector<QxLeaderboardRank> guilds = {};  ///< best first
};
/// Distributes guilds to leagues. `ranks` must start with the best guild, `leagues` with the lowest league. A guild
/// without a matching league ends the distribution.
void FillLeagues(std::vector<GuildLeague>& leagues, const std::vector<QxLeaderboardRank>& ranks);

/// A league with its best guilds. If the player's guild is not among them, it takes the last place.
class TorvelLeaderboardLeagueContentCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void SetLeague(const GuildLeague& league);
  /// `rank` is the rank inside the league.
  void ShowMyGuild(std::int32_t rank, std::int32_t score);

 private:
  engine::Ref<engine::Text> leagueName_, leagueScoreRange_;
  std::vector<engine::Ref<engine::Text>> rankLabels_;
  std::vector<engine::Ref<GuildInfoVis>> guildInfos_;
  std::vector<engine::Ref<engine::SceneObject>> guildIndicator_;
};

/// "Torvel": the leagues of guilds by their rating from wars.
class TorvelScreenController : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;

 private:
  engine::Routine Load();
  void ShowLeagues(const std::vector<GuildLeague>& leagues);

  engine::Ref<TorvelLeaderboardLeagueContentCell> masterTopThreeGuilds_;
  std::vector<engine::Ref<TorvelLeaderboardLeagueContentCell>> leagueCells_;  // lowest first
  engine::Ref<engine::SceneObject> loader_;
};

}  // namespace corvane
