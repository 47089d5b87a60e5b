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

/// The realm's guilds, who belongs to them, and who would like to. Records stay in their place while the guild exists.
class Guilds {
 public:
  QxGuild& Found(std::string_view name);
  /// Null when there is none.
  QxGuild* Find(const QxGukey& id);
  QxGuild* Find(std::string_view name);
  /// The player's own; throws Refusal when there is none.
  QxGuild& Of(const Player& player);
  /// The player leaves the guild before, and asks for no other any more.
  void Join(Player& player, QxGuild& guild, QxGuild_Grade grade);
  /// With the last one goes the guild.
  void Leave(Player& player);

  /// Who asks to be taken in, by any guild.
  std::vector<QxGuildRequest> requests;

  auto begin() const { return guilds_.begin(); }
  auto end() const { return guilds_.end(); }

  void Keep(const auto& keep) { keep("guilds", guilds_), keep("founded", founded_), keep("requests", requests); }

 private:
  std::list<QxGuild> guilds_;
  std::uint64_t founded_ = 0;  // those that are no more, too: nobody gets the id of another
};

/// What happened to the guild and its member while the player was away. Told once.
struct MissedGuildNews {
  bool hasRisen = false;
  QxGuild_MembershipChangedStatus membership = QxGuild_MembershipChangedStatus::Unchanged;
};

/// Sets how far the player's heroes can ascend their stats: as far as the guild's level, or not at all without a guild.
/// A limit from the player's own table stays.
void LimitAscension(Player& player, const QxGuild* guild);

/// Null for who is no member.
QxGuildMembership* MembershipOf(QxGuild& guild, std::string_view playerID);
bool HasGrade(const QxGuild& guild, const Player& player, QxGuild_Grade grade);
/// Levels count from 1. Some make room for more members.
std::int32_t LevelOf(const GameData& data, const QxGuild& guild);
std::int32_t RoomIn(const GameData& data, const QxGuild& guild);

}  // namespace corvane::realm
