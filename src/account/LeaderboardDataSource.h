#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Routine.h"
#include "foundation/DateTime.h"
#include "foundation/Tracked.h"

namespace corvane {

class QxLeaderboardRank;

/// One board of the server in one period. Its three parts are loaded by themselves: the top, the places around the
/// player or the player's guild, and the figures. What was loaded within 30 seconds is given again, and who asks while
/// a part is on its way shares its answer. When ranks are reported, `GlobalDataCache` knows who stands there.
///
///   LocalPlayer().getLeaderboardData("global_arena").loadTopRanksWithCallback(Bound(this, [this](auto& board, bool
///   success) { ... }));
class LeaderboardDataSource final : public Tracked {
 public:
  explicit LeaderboardDataSource(std::string leaderboardID, std::int32_t periodOffset = 0);
  ~LeaderboardDataSource();

  /// Called once, and never before `load...` has returned.
  using LoadedCallback = std::function<void(LeaderboardDataSource& source, bool success)>;
  void loadTopRanksWithCallback(LoadedCallback callback, bool forceReload = false) {
    Load(Top, std::move(callback), forceReload);
  }
  void loadRanksWithCallback(LoadedCallback callback, bool forceReload = false) {
    Load(Focused, std::move(callback), forceReload);
  }
  void loadStatsWithCallback(LoadedCallback callback, bool forceReload = false) {
    Load(Stats, std::move(callback), forceReload);
  }

  const std::vector<QxLeaderboardRank>& top100ranks() const { return top_; }
  const std::vector<QxLeaderboardRank>& entityFocusedRanks() const { return focused_; }
  /// The place of the player or the guild; 0 or less for none.
  std::int32_t entityRank = 0;
  std::int32_t entityScore = 0;
  std::int32_t total = -1;  ///< the sum of all scores; -1 while it is not known
  std::int32_t size = 0;    ///< how many stand on it
  DateTime startDate, endDate;

  /// Whether guilds stand on it, not players.
  bool IsGuildEntityLeaderboard() const;
  /// Whether the lowest is the best, as with times.
  bool IsReversed() const;

 private:
  enum Part { Top, Focused, Stats };
  struct Loading {
    double since = -1'000'000;
    bool isUnderWay = false;
    std::vector<LoadedCallback> waiting;
  };
  void Load(Part part, LoadedCallback callback, bool forceReload);
  engine::Routine Fetch(Part part);
  engine::Routine Report(Part part, bool success);
  engine::RoutineOf<bool> FetchRanks(Part part);
  engine::RoutineOf<bool> FetchStats();

  const std::string leaderboardID_;
  const std::int32_t periodOffset_;
  std::array<Loading, 3> loadings_;
  std::vector<QxLeaderboardRank> top_, focused_;
};

/// The id of a board that belongs to a player or a guild.
std::string FormatLeaderboardID(std::string_view entityID, std::string_view suffix);
/// Of the guild's part in the conquest that runs now, or only its suffix, which names the rewards.
std::string FormatLeaderboardIDForGuildConquest(std::string_view guildID, bool raw);

}  // namespace corvane
