#pragma once

#include <list>
#include <memory>
#include <string>
#include <vector>

#include "protocol/copy.h"
#include "protocol/guildwar.h"
#include "realm/game/Now.h"

namespace corvane {
class GameData;
}

namespace corvane::realm {

class Player;
class Players;

/// When the guilds fight: again and again from the realm's first minute on, with a pause between.
struct WarTimetable {
  static constexpr std::int32_t prepMinutes = 1, battleMinutes = 120, postMinutes = 5, pauseMinutes = 10;

  explicit WarTimetable(DateTime firstWar);
  DateTime StartAt(DateTime time) const;  ///< of the war that runs, or was the last one
  DateTime EndOf(DateTime start) const;
  /// The wars to come, as clients learn of them.
  std::vector<QxGuildWarScheduleData> Ahead() const;

 private:
  DateTime first_;
};

/// What a player has not yet seen of the war.
struct WarNotices {
  std::vector<QxGuildWar_DefenseEvent> events;
};

/// A guild that somebody plays in fights against two others of the realm, whose members attack now and then.
struct GuildWar : QxGuildWar_War {
  DateTime start, end;

  bool IsFoughtNow() const;
  QxGuildWar_Territory& Territory(const std::string& id);
  /// Throws Refusal when there is no such node, or it has changed since.
  QxGuildWar_Node& Node(const std::string& id, std::int32_t version);
  QxGuildWar_GuildInfo& GuildOf(const Player& player);
  /// The player's, towards a free artifact core.
  std::int32_t& ArtifactPointsOf(const Player& player);
};

/// Every guild's.
class GuildWars {
 public:
  explicit GuildWars(Players& players) : players_(players) {}

  /// Throws Refusal for who has no guild, and between the wars.
  GuildWar& Of(Player& player);
  /// The whole war, as answer or unasked.
  template <class State>
  State StateOf(Player& player);

  /// From its home, and from what lies next to what it holds.
  bool CanAttack(const Player& player, GuildWar& war, const QxGukey& guild, const std::string& territory) const;
  /// Whether heroes and airships defend something already, but for that node.
  bool AnyBusy(const GuildWar& war, const std::vector<QxGukey>& ids, const std::string& butAt) const;

  /// The node belongs to the player's guild now. Inhabitants stay there to defend it, players choose who does.
  void Conquer(Player& player, GuildWar& war, QxGuildWar_Node& node);
  /// For testers: the player's war begins anew.
  void Rebuild(Player& player);
  /// Who is there collects the banners of the own nodes; for all others they count at once.
  void Claim(const Player& player, GuildWar& war, QxGuildWar_Territory& territory) const;
  /// What the player did in the war, for its boards.
  void Count(const GuildWar& war, const Player& player, std::string_view deed, std::int32_t times = 1) const;
  /// To all who take part: the territory, and who is busy.
  void Tell(const GuildWar& war, const QxGuildWar_Territory& territory) const;
  /// To all who take part: everything.
  void TellAll(const GuildWar& war);

 private:
  GuildWar& Begin(const Player& player, DateTime start);
  void GoOn(Player& player, const QxGukey& warID);
  void RewardPlaces(const GameData& data, const GuildWar& war) const;
  void AttackOfRivals(Player& player, GuildWar& war);
  std::vector<Player*> InhabitantsOf(const QxGukey& guild) const;
  template <class Action>
  void ForAllAt(const GuildWar& war, Action action) const;

  Players& players_;
  std::list<GuildWar> wars_;
};

}  // namespace corvane::realm
