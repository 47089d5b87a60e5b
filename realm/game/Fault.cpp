#include "realm/game/Fault.h"

#include "foundation/EnumTable.h"
#include "foundation/Errors.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "protocol/MessageClass.h"

namespace corvane::realm {
namespace {

constexpr std::pair<Fault::Kind, std::string_view> kinds[] = {
    {Fault::Kind::Refuse, "refuse"}, {Fault::Kind::Delay, "delay"},   {Fault::Kind::Drop, "drop"},
    {Fault::Kind::Garble, "garble"}, {Fault::Kind::HangUp, "hangup"}, {Fault::Kind::Twice, "twice"},
    {Fault::Kind::Push, "push"}};

template <class T>
T Known(std::optional<T> number, std::string_view text) {
  if (!number) throw FormatError("\"" + std::string(text) + "\" is not a number.");
  return *number;
}

/// Finds a class by its name without namespace, among those that this side can receive.
const MessageClass* ClassNamed(std::string_view name, const MessageClass* (*registry)(std::uint16_t typeId)) {
  for (std::uint32_t id = 1; id <= 0xFFFF; ++id) {
    const MessageClass* known = registry(static_cast<std::uint16_t>(id));
    if (known && known->qualifiedName.substr(known->qualifiedName.rfind('.') + 1) == name) return known;
  }
  throw FormatError("Unknown message class \"" + std::string(name) + "\" for this direction.");
}

}  // namespace

Fault Fault::Parse(std::string_view text) {
  const std::vector<std::string_view> parts = SplitAll(text, ':');
  const std::string_view kind = parts[0].substr(0, parts[0].find('='));
  const std::string_view value = kind.size() < parts[0].size() ? parts[0].substr(kind.size() + 1) : "";
  const auto known = FindEnum(kind, kinds);
  if (!known)
    throw FormatError("\"" + std::string(kind) +
                      "\" is not a fault: refuse, delay, drop, garble, hangup, twice or push.");
  Fault fault{.kind = *known};
  if (fault.kind == Kind::Delay)
    fault.seconds = Known(ParseDouble(value), value);
  else if (fault.kind == Kind::Push)
    fault.push = ClassNamed(value, &MessageRegistry::ForClient);
  else if (!value.empty())
    fault.reason = value;
  if (parts.size() > 1 && !parts[1].empty()) fault.request = ClassNamed(parts[1], &MessageRegistry::ForRealm);
  if (parts.size() > 2) fault.times = Known(ParseInteger<int>(parts[2]), parts[2]);
  return fault;
}

}  // namespace corvane::realm
