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

/// The bosses that a guild fights one after another.
struct Hunt {
  std::vector<QxCorvaneRaid_RaidBoss> bosses;
  DateTime began;  ///< start of the fight against the current boss; unset before the first attack
  DateTime opens;  ///< end of the pause after a defeated boss
  Fleeting<bool> awaitsNeighbour;

  /// Returns the first living boss, or the last one if all are defeated.
  QxCorvaneRaid_RaidBoss& Current();
};

/// A player's data for the boss raids.
struct Hunter {
  std::vector<QxItem_RaidBountyItem> bounties;
  std::vector<QxCorvaneRaid_RaidTask> tasks;
  std::vector<std::string> completed;                   ///< bosses that give no more points
  DateTime nextWarrant;                                 ///< time of the next free warrant
  std::vector<QxCorvaneRaid_OnBossKillMessage> untold;  ///< bosses that were defeated while the player was offline
};

/// The boss raids of all guilds.
class Hunts {
 public:
  explicit Hunts(Players& players);

  /// Returns the raid of the player's guild. It restarts with the first boss after all are defeated and the pause is
  /// over. Throws Refusal if the player has no guild.
  Hunt& Of(const Player& player);
  /// Returns the player's state. Adds the free warrant of the day if it is due.
  QxCorvaneRaid_PlayerStateMessage StateOf(Player& player);
  static std::int32_t MaxBounties(const Player& player);

  /// Counts damage for the guild and points for the player, and informs all members who are online. Other members
  /// attack, too. If the boss dies, the consequences follow a moment later.
  void Strike(Player& player, std::int64_t damage, std::int32_t points);

  /// Restarts the raid with all bosses, or only the current boss.
  void Reset(Player& player, bool all);
  /// Sends the state to all members who are online.
  void TellState(const Player& player);

 private:
  std::vector<std::shared_ptr<Player>> MembersWith(const Player& player) const;
  void AwaitNeighbour(Player& player);
  void End(const Player& player, const QxCorvaneRaid_RaidBoss& fallen, std::int32_t taken);
  void BeginAnew(const Player& player, Hunt& hunt);
  void SeedTimesOfOthers(const Player& player);

  Players& players_;
  std::map<std::string, Hunt>& hunts_;  // by guild
};

}  // namespace corvane::realm
