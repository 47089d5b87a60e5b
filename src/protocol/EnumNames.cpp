/*
 * Finds the name of an enum value, or the value of a name, by searching the member table.
 */
#include "protocol/EnumNames.h"

namespace corvane {

std::string_view EnumNames::Find(std::uint8_t value) const {
  // Avoids the search when a member's position equals its value.
  if (value < members.size() && members[value].value == value) return members[value].name;
  for (const Member& member : members)
    if (member.value == value) return member.name;
  return {};
}

std::optional<std::uint8_t> EnumNames::Find(std::string_view name) const {
  for (const Member& member : members)
    if (member.name == name) return member.value;
  return std::nullopt;
}

}  // namespace corvane
