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

/// What a player has not yet seen of a war.
template <class Kind>
struct WarNotices {
  std::vector<QxGuildWar_DefenseEvent> events;
};

/// Every guild's wars of one kind.
template <class Kind>
class GuildWars {
 public:
  using War = GuildWar<Kind>;
  using Territory = typename Kind::Territory;
  using Node = typename Kind::Node;

  explicit GuildWars(Players& players);

  std::list<War>& All() { return wars_; }
  /// Throws Refusal for who has no guild, and between the wars.
  War& Of(Player& player);
  /// The whole war, as answer or unasked.
  template <class State>
  State StateOf(Player& player);

  /// The node belongs to the player's guild now. The team stays there to defend it.
  void Conquer(Player& player, War& war, Node& node, const WarTeam& team = {});
  /// For testers: the player's war begins anew, or the player's guild holds the territory at once.
  void Rebuild(Player& player);
  void Seize(Player& player, const std::string& territoryID);
  /// Who is there collects the banners of the own nodes; for all others they count at once.
  void Claim(const Player& player, War& war, Territory& territory) const;
  /// For energy, where the guild holds every node.
  void BuildFort(Player& player, const std::string& territoryID);
  void PayEnergy(const War& war, Player& player, std::int32_t amount) const;
  /// For points.
  QxReward_RewardDefinition ClaimArtifactCore(Player& player);
  /// As opponents, whoever they belong to.
  QxPVP_FullTeam HeroesOf(const std::vector<QxGukey>& ids) const;
  /// What the player did in the war, for its boards.
  void Count(const War& war, const Player& player, std::string_view deed, std::int32_t times = 1) const;
  /// To all who take part: the territory, and who is busy.
  void Tell(const War& war, Territory& territory) const;
  /// To all who take part: everything.
  void TellAll(const War& war);
  /// Whoever takes part and is there.
  template <class Action>
  void ForAllAt(const War& war, Action action) const;

 private:
  War& Begin(const Player& player, DateTime start);
  void GoOn(Player& player, const QxGukey& warID);
  void RewardPlaces(const GameData& data, const War& war) const;
  void AttackOfRivals(Player& player, War& war);
  void Attack(Player& attacker, War& war, Node& node);
  std::vector<Player*> InhabitantsOf(const QxGukey& guild) const;

  Players& players_;
  std::list<War>& wars_;
};

template <class Kind>
template <class Action>
void GuildWars<Kind>::ForAllAt(const War& war, Action action) const {
  for (const auto& [device, player] : players_)
    if (player->Online() && std::ranges::count(war.guilds, player->guild, &QxGuildWar_GuildInfo::guildID) > 0)
      action(*player);
}

}  // namespace corvane::realm
