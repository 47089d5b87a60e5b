#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "protocol/corvaneraids.h"
#include "realm/game/Now.h"
#include "realm/game/PlainJson.h"

namespace corvane::realm {

class Player;
class Players;

/// The bosses that a guild hunts, one after another.
struct Hunt {
  std::vector<QxCorvaneRaid_RaidBoss> bosses;
  DateTime began;  ///< against the boss that is next; unset: not yet
  DateTime opens;  ///< the pause after the last one is over
  Fleeting<bool> awaitsNeighbour;

  /// The first that lives; the last one when all have fallen.
  QxCorvaneRaid_RaidBoss& Current();
};

/// What a player has of hunts.
struct Hunter {
  std::vector<QxItem_RaidBountyItem> bounties;
  std::vector<QxCorvaneRaid_RaidTask> tasks;
  std::vector<std::string> completed;                   ///< bosses that bring no more points
  DateTime nextWarrant;                                 ///< when another one is free
  std::vector<QxCorvaneRaid_OnBossKillMessage> untold;  ///< bosses that fell while the player was away
};

/// Every guild's.
class Hunts {
 public:
  explicit Hunts(Players& players);

  /// Once all bosses have fallen and the pause is over, the first floor begins anew. Throws Refusal for who has no
  /// guild.
  Hunt& Of(const Player& player);
  /// Where the player stands. Once a day there is a free warrant.
  QxCorvaneRaid_PlayerStateMessage StateOf(Player& player);
  static std::int32_t MaxBounties(const Player& player);

  /// The blow counts for the guild and, with its points, for the player. All who are there hear of it, and neighbours
  /// come, too. What comes of a boss that falls by it follows a moment later.
  void Strike(Player& player, std::int64_t damage, std::int32_t points);

  /// Begins anew: with every boss, or only with the one that is next.
  void Reset(Player& player, bool all);
  /// To the guild's players who are there.
  void TellState(const Player& player);

 private:
  std::vector<std::shared_ptr<Player>> MembersWith(const Player& player) const;
  void AwaitNeighbour(Player& player);
  void End(const Player& player, const QxCorvaneRaid_RaidBoss& fallen, DateTime began);
  void BeginAnew(const Player& player, Hunt& hunt);
  void SeedTimesOfOthers(const Player& player);

  Players& players_;
  std::map<std::string, Hunt>& hunts_;  // by guild
};

}  // namespace corvane::realm
