#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "foundation/Table.h"
#include "foundation/TimeTools.h"
#include "net/ClientTime.h"

namespace corvane {

class QxTimeSpanData;

// Most timed features refer to their period by the id of a timespan. The server sends the timespans at login. Each has
// two dates or two times of the week. Main thread only.

/// Returned if there is no such time.
constexpr DateTime Never = TimeTools::DEFAULT_TIME;

/// A boundary of a timespan in UTC, such as 20190704-18-30 or Friday-18. Invalid text gives a date in 1970.
class TimeSpanBoundary {
 public:
  explicit TimeSpanBoundary(std::string text);
  /// Times of the week repeat: these return the last one up to `time` and the first one after it.
  DateTime Last(DateTime time) const;
  DateTime Next(DateTime time) const;

 private:
  DateTime date_ = TimeTools::javaStartDate;
  std::optional<TimeSpan> sinceSunday_;
};

/// A timespan at a certain moment.
struct TimeSpanData {
  DateTime start, end;          ///< the current period, or the last one
  DateTime nextStart, nextEnd;  ///< the same for timespans between two dates
};

/// Reads the format of tables: days, hours:minutes[:seconds], or both with a point between them. Returns nothing for
/// other texts.
std::optional<TimeSpan> ParseDuration(std::string_view text);

/// Replaces an earlier definition.
void SetTimeSpan(const QxTimeSpanData& definition);

/// Returns nothing for unknown ids.
std::optional<TimeSpanData> GetTimeSpanData(std::string_view id, DateTime time = ClientTime::CurrentTime());

bool IsTimeWithinTimespan(DateTime time, std::string_view id);
/// True if any of these timespans is running. Ids are separated by commas.
bool AreAnyTimesWithinTimespan(std::string_view ids, bool emptyIsOK);
bool IsTimespanPresent(std::string_view id, bool emptyIsOK);
/// Checks the timespan that a setting names.
bool IsTimespanFromGameDefPresent(std::string_view gameDef, bool emptyIsOK);

DateTime GetCurrentTimespanStart(DateTime time, std::string_view id);
/// Returns `Never` if the timespan is not running at this time.
DateTime GetCurrentTimespanEnd(DateTime time, std::string_view id);
DateTime GetNextTimespanStart(DateTime time, std::string_view id);
DateTime GetNextTimespanEnd(DateTime time, std::string_view id);
/// Returns the next date for a text such as Friday-18.
DateTime ParseTimespanString(DateTime time, const std::string& text);

// Relative to now. A timespan between two dates has only one start, in the past or future.
DateTime GetPrevStartDateForTimespan(std::string_view id);
DateTime GetNextStartDateForTimespan(std::string_view id);
bool IsAfterOrAtEarliestTimespanStart(std::string_view id);

/// Checks whether the event may already be announced. The limit is a duration before its start: 2.12:00:00 is two and a
/// half days. An empty limit always allows it.
bool IsEventWithinEventDisplayLimitTimespan(std::string_view id, std::string_view limit);
/// Uses the limit in the event's row.
bool IsEventWithinEventDisplayLimitTimespan(std::string_view id, const Row& row);

}  // namespace corvane
