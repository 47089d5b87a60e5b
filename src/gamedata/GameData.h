#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "foundation/Json.h"
#include "foundation/Table.h"

namespace corvane {

/// The game's static definitions: one immutable object, built aside, checked, and swapped in when complete. Whoever
/// works with it over several frames holds a share; whoever looks something up calls `Current()`.
class GameData {
 public:
  using Share = std::shared_ptr<const GameData>;

  /// Throws NullError before the first load.
  static const GameData& Current();
  static Share CurrentShare();
  static void SetCurrent(Share data);

  /// The game's tunables.
  const JsonObject& Defs() const;
};

}  // namespace corvane
