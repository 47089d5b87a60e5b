#pragma once

#include <string_view>

#include "protocol/guild.h"

namespace corvane {

/// The player's guild. Screens may change it after a successful edit.
struct PlayerGuild : QxGuild {
  PlayerGuild() = default;
  explicit PlayerGuild(QxGuild record) : QxGuild(std::move(record)) {}

  /// Returns null if the player is not a member. Valid until the members change.
  QxGuildMembership* FindMember(std::string_view playerID);
  const QxGuildMembership* FindMember(std::string_view playerID) const {
    return const_cast<PlayerGuild*>(this)->FindMember(playerID);
  }
  /// True for members who manage the guild.
  bool IsOfficer(std::string_view playerID) const;
  /// Returns a request with the current settings, in which the caller changes some.
  QxGuild_UpdateGuildRequest Settings() const;
};

}  // namespace corvane
