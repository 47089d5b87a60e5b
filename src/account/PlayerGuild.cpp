#include "account/PlayerGuild.h"

#include <algorithm>

namespace corvane {

QxGuildMembership* PlayerGuild::FindMember(std::string_view playerID) {
  const auto found = std::ranges::find(members, playerID, &QxGuildMembership::playerID);
  return found == members.end() ? nullptr : &*found;
}

bool PlayerGuild::IsOfficer(std::string_view playerID) const {
  const QxGuildMembership* member = FindMember(playerID);
  return member && (member->grade == convertToString(QxGuild_Grade::officer) ||
                    member->grade == convertToString(QxGuild_Grade::owner));
}

QxGuild_UpdateGuildRequest PlayerGuild::Settings() const {
  QxGuild_UpdateGuildRequest settings;
  settings.motto = motto;
  settings.announcement = announcement;
  settings.open = open;
  settings.emblemID = emblemID;
  settings.guildXP = xp;
  return settings;
}

}  // namespace corvane
