#include "realm/game/Fault.h"

#include <array>
#include <charconv>
#include <utility>
#include <vector>

#include "foundation/Errors.h"
#include "protocol/MessageClass.h"

namespace corvane::realm {
namespace {

constexpr std::array<std::pair<std::string_view, Fault::Kind>, 6> kinds = {{{"refuse", Fault::Kind::Refuse},
                                                                            {"delay", Fault::Kind::Delay},
                                                                            {"drop", Fault::Kind::Drop},
                                                                            {"garble", Fault::Kind::Garble},
                                                                            {"hangup", Fault::Kind::HangUp},
                                                                            {"push", Fault::Kind::Push}}};

template <class T>
T Number(std::string_view text) {
  T number{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size())
    throw FormatError("\"" + std::string(text) + "\" is no number.");
  return number;
}

/// The class by its bare name, out of what one side may receive.
const MessageClass* ClassNamed(std::string_view name, const MessageClass* (*registry)(std::uint16_t typeId)) {
  for (std::uint32_t id = 1; id <= 0xFFFF; ++id) {
    const MessageClass* known = registry(static_cast<std::uint16_t>(id));
    if (known && known->qualifiedName.substr(known->qualifiedName.rfind('.') + 1) == name) return known;
  }
  throw FormatError("There is no class \"" + std::string(name) + "\" that travels this way.");
}

}  // namespace

Fault Fault::Parse(std::string_view text) {
  std::vector<std::string_view> parts;
  for (std::size_t colon; (colon = text.find(':')) != std::string_view::npos; text.remove_prefix(colon + 1))
    parts.push_back(text.substr(0, colon));
  parts.push_back(text);

  Fault fault;
  const std::string_view kind = parts[0].substr(0, parts[0].find('='));
  const std::string_view value = kind.size() < parts[0].size() ? parts[0].substr(kind.size() + 1) : "";
  bool known = false;
  for (const auto& [name, k] : kinds)
    if (name == kind) fault.kind = k, known = true;
  if (!known)
    throw FormatError("\"" + std::string(kind) + "\" is no fault: refuse, delay, drop, garble, hangup or push.");
  if (fault.kind == Kind::Delay)
    fault.seconds = Number<double>(value);
  else if (fault.kind == Kind::Push)
    fault.push = ClassNamed(value, &MessageRegistry::ForClient);
  else if (!value.empty())
    fault.reason = value;
  if (parts.size() > 1 && !parts[1].empty()) fault.request = ClassNamed(parts[1], &MessageRegistry::ForRealm);
  if (parts.size() > 2) fault.times = Number<int>(parts[2]);
  return fault;
}

}  // namespace corvane::realm
