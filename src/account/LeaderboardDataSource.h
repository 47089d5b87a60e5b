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

/// A leaderboard in one period. It has three parts, which are loaded separately: the top ranks, the ranks around the
/// player or guild, and the numbers. Data is reused for 30 seconds, and simultaneous requests share one answer. Before
/// ranks are reported, `GlobalDataCache` contains their players or guilds.
///
///   LocalPlayer().getLeaderboardData("global_arena").loadTopRanksWithCallback(Bound(this, [this](auto& board, bool
///   success) { ... }));
class LeaderboardDataSource final : public Tracked {
 public:
  explicit LeaderboardDataSource(std::string leaderboardID, std::int32_t periodOffset = 0);
  ~LeaderboardDataSource();

  /// Called exactly once, after `load...` has returned.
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
  /// The rank of the player or guild. 0 or less if it has none.
  std::int32_t entityRank = 0;
  std::int32_t entityScore = 0;
  std::int32_t total = -1;  ///< sum of all scores; -1 if unknown
  std::int32_t size = 0;    ///< number of entries
  DateTime startDate, endDate;

  /// True if it ranks guilds instead of players.
  bool IsGuildEntityLeaderboard() const;
  /// True if the lowest score is the best, for example for times.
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

/// Returns the id of a leaderboard that belongs to a player or guild.
std::string FormatLeaderboardID(std::string_view entityID, std::string_view suffix);
/// Returns the id for the current guild conquest. With `raw` only the suffix, which also identifies the rewards.
std::string FormatLeaderboardIDForGuildConquest(std::string_view guildID, bool raw);

}  // namespace corvane
