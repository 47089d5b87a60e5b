#pragma once

#include <list>
#include <string_view>
#include <vector>

#include "protocol/guild.h"

namespace corvane {
class GameData;
}

namespace corvane::realm {

class Player;

/// The realm's guilds with their members and requests to join. References to a guild stay valid while it exists.
class Guilds {
 public:
  QxGuild& Found(std::string_view name);
  /// Returns null if the guild does not exist.
  QxGuild* Find(const QxGukey& id);
  QxGuild* Find(std::string_view name);
  /// Returns the player's guild. Throws Refusal if there is none.
  QxGuild& Of(const Player& player);
  /// The player leaves the previous guild and withdraws all other requests.
  void Join(Player& player, QxGuild& guild, QxGuild_Grade grade);
  /// The guild is deleted with its last member.
  void Leave(Player& player);

  /// Open requests to join, for all guilds.
  std::vector<QxGuildRequest> requests;

  auto begin() const { return guilds_.begin(); }
  auto end() const { return guilds_.end(); }

  void Keep(const auto& keep) { keep("guilds", guilds_), keep("founded", founded_), keep("requests", requests); }

 private:
  std::list<QxGuild> guilds_;
  std::uint64_t founded_ = 0;  // includes deleted guilds, so that IDs are never reused
};

/// News that a member missed while offline. They are sent once.
struct MissedGuildNews {
  bool hasRisen = false;
  QxGuild_MembershipChangedStatus membership = QxGuild_MembershipChangedStatus::Unchanged;
};

/// Limits how far the player can ascend the stats of heroes: by the guild's level, or to 0 without a guild. A limit in
/// the player's own table remains.
void LimitAscension(Player& player, const QxGuild* guild);

/// Returns null if the player is not a member.
QxGuildMembership* MembershipOf(QxGuild& guild, std::string_view playerID);
bool HasGrade(const QxGuild& guild, const Player& player, QxGuild_Grade grade);
/// Levels start at 1. Some increase the maximum number of members.
std::int32_t LevelOf(const GameData& data, const QxGuild& guild);
std::int32_t RoomIn(const GameData& data, const QxGuild& guild);

}  // namespace corvane::realm
