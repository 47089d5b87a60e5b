#pragma once

#include <algorithm>
#include <list>
#include <string>
#include <vector>

#include "protocol/pvp.h"
#include "realm/game/GuildWar.h"
#include "realm/game/Players.h"

namespace corvane {
class GameData;
}

namespace corvane::realm {

/// Events of a war that a player has not seen yet.
template <class Kind>
struct WarNotices {
  std::vector<QxGuildWar_DefenseEvent> events;
  Fleeting<DateTime> awaited;  ///< start of the next war, if the player gets it then
};

/// All guild wars of one kind.
template <class Kind>
class GuildWars {
 public:
  using War = GuildWar<Kind>;
  using Territory = typename Kind::Territory;
  using Node = typename Kind::Node;

  explicit GuildWars(Players& players);

  std::list<War>& All() { return wars_; }
  /// Begins the guild's war if it has none. Throws Refusal if the player has no guild, between wars, and if it is too
  /// late for the guild to join the fight. Members then get the next war when it begins, because clients ask only once.
  War& Of(Player& player);
  /// Returns null if the guild has no war. The guild can also be a simulated rival in the wars of other guilds.
  War* WarOf(const QxGukey& guild) const;
  /// Returns the state of the whole war as an answer or a push.
  template <class State>
  State StateOf(Player& player);

  /// Gives the node to the player's guild. The team stays to defend it.
  void Conquer(Player& player, War& war, Node& node, const WarTeam& team = {}, DateTime when = Now());
  /// For testers: restarts the player's war, or gives a territory to the player's guild.
  void Rebuild(Player& player);
  void Seize(Player& player, const std::string& territoryID);
  /// Collects the banners that the player has earned in the territory.
  void Claim(const Player& player, War& war, Territory& territory);
  /// Frees the player's heroes and airships, and collects the banners. Call it before the player leaves the guild.
  void Recall(Player& player);
  /// Costs energy. The guild must hold every node of the territory.
  void BuildFort(Player& player, const std::string& territoryID);
  void PayEnergy(const War& war, Player& player, std::int32_t amount) const;
  /// Costs the points for a free artifact core.
  QxReward_RewardDefinition ClaimArtifactCore(Player& player);
  /// Returns the heroes as opponents, whoever owns them.
  QxPVP_FullTeam HeroesOf(const std::vector<QxGukey>& ids) const;
  /// Counts a deed of the player on the war's leaderboards.
  void Count(const War& war, const Player& player, std::string_view deed, std::int32_t times = 1) const;
  /// Sends the territory and the busy heroes to all participants.
  void Tell(const War& war, Territory& territory) const;
  /// Sends the whole state to all participants.
  void TellAll(const War& war);
  /// Sends the state of the guild's current war, if any.
  void TellWarOf(const QxGukey& guild);
  /// Calls `action` for all participants who are online.
  template <class Action>
  void ForAllAt(const War& war, Action action) const;

 private:
  War& Begin(const Player& player, DateTime start);
  [[noreturn]] void RefuseUntilNext(Player& player, DateTime lastStart);
  void GoOn(Player& player, const QxGukey& warID);
  void FightUntilNow(Player& player, War& war);
  void Fight(Player& player, War& war, DateTime when);
  void EndFight(Player& player, War& war);
  void RewardPlaces(const GameData& data, const War& war) const;
  void AttackOfRivals(Player& player, War& war, DateTime when);
  void Attack(Player& attacker, War& war, Node& node, DateTime when);
  std::vector<Player*> InhabitantsOf(const QxGukey& guild) const;

  Players& players_;
  std::list<War>& wars_;
};

template <class Kind>
template <class Action>
void GuildWars<Kind>::ForAllAt(const War& war, Action action) const {
  for (const auto& [device, player] : players_)
    if (player->Online() && WarOf(player->guild) == &war) action(*player);
}

}  // namespace corvane::realm
