#pragma once

#include <vector>

#include "protocol/copy.h"
#include "realm/game/Now.h"

namespace corvane::realm {

/// The schedule of guild wars. The first one starts with the world. The others follow with a pause between them.
struct WarTimetable {
  static constexpr std::int32_t prepMinutes = 1, battleMinutes = 120, postMinutes = 5, pauseMinutes = 10;

  explicit WarTimetable(DateTime firstWar);
  DateTime StartAt(DateTime time) const;  ///< start of the current or last war
  static DateTime EndOf(DateTime start);
  /// Returns the current or last war and the next ones, as clients get them.
  std::vector<QxGuildWarScheduleData> Ahead() const;

 private:
  DateTime first_;
};

}  // namespace corvane::realm
