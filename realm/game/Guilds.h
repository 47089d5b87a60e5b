#pragma once

#include <string_view>
#include <vector>

#include "protocol/guild.h"

namespace corvane::realm {

class Player;

/// The realm's guilds and who belongs to them.
class Guilds {
 public:
  QxGuild& Found(std::string_view name);
  /// Null when there is none.
  QxGuild* Find(const QxGukey& id);
  QxGuild* Find(std::string_view name);
  /// The player leaves the guild before.
  void Join(Player& player, QxGuild& guild, QxGuild_Grade grade);
  /// With the last one goes the guild.
  void Leave(Player& player);

  auto begin() const { return guilds_.begin(); }
  auto end() const { return guilds_.end(); }

 private:
  std::vector<QxGuild> guilds_;
  std::uint64_t founded_ = 0;  // those that are no more, too: nobody gets the id of another
};

}  // namespace corvane::realm
