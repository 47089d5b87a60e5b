#pragma once

#include <string_view>

#include "protocol/guild.h"

namespace corvane {

/// The player's own guild: the server's record, which screens may change in place after a successful edit.
struct PlayerGuild : QxGuild {
  PlayerGuild() = default;
  explicit PlayerGuild(QxGuild record) : QxGuild(std::move(record)) {}

  /// Null for somebody who is no member. Valid until the members change.
  QxGuildMembership* FindMember(std::string_view playerID);
  const QxGuildMembership* FindMember(std::string_view playerID) const {
    return const_cast<PlayerGuild*>(this)->FindMember(playerID);
  }
  /// Who may speak and decide for the guild.
  bool IsOfficer(std::string_view playerID) const;
  /// What stays as it is when only something else is to change.
  QxGuild_UpdateGuildRequest Settings() const;
};

}  // namespace corvane
