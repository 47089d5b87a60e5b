#pragma once

#include <vector>

#include "protocol/copy.h"
#include "realm/game/Now.h"

namespace corvane::realm {

/// When the guilds fight: again and again from the realm's first minute on, with a pause between.
struct WarTimetable {
  static constexpr std::int32_t prepMinutes = 1, battleMinutes = 120, postMinutes = 5, pauseMinutes = 10;

  explicit WarTimetable(DateTime firstWar);
  DateTime StartAt(DateTime time) const;  ///< of the war that runs, or was the last one
  static DateTime EndOf(DateTime start);
  /// The wars to come, as clients learn of them.
  std::vector<QxGuildWarScheduleData> Ahead() const;

 private:
  DateTime first_;
};

}  // namespace corvane::realm
