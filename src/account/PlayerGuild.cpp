#include "account/PlayerGuild.h"

#include <algorithm>

namespace corvane {

QxGuildMembership* PlayerGuild::FindMember(std::string_view playerID) {
  const auto found = std::ranges::find(members, playerID, &QxGuildMembership::playerID);
  return found == members.end() ? nullptr : &*found;
}

}  // namespace corvane
