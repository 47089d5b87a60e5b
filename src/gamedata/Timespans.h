#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "foundation/Table.h"
#include "foundation/TimeTools.h"
#include "net/ClientTime.h"

namespace corvane {

class QxTimeSpanData;

// Almost every timed feature names the period in which it is open by the id of a timespan. The server defines them at
// login, by two dates or by two times of the week. Main thread only.

/// The answer where there is no such time.
constexpr DateTime Never = TimeTools::DEFAULT_TIME;

/// One end of a timespan: 20190704-18-30 or Friday-18, in UTC. What cannot be read lies in 1970.
class TimeSpanBoundary {
 public:
  explicit TimeSpanBoundary(std::string text);
  /// A time of the week comes round again: the last one up to that time, and the first one after it.
  DateTime Last(DateTime time) const;
  DateTime Next(DateTime time) const;

 private:
  DateTime date_ = TimeTools::javaStartDate;
  std::optional<TimeSpan> sinceSunday_;
};

/// A timespan as it stands at one moment.
struct TimeSpanData {
  DateTime start, end;          ///< the period that runs, or else the last one
  DateTime nextStart, nextEnd;  ///< of a timespan between two dates the same
};

/// As tables write them: a number of days, hours:minutes[:seconds], or both with a point between them. Nothing for any
/// other text.
std::optional<TimeSpan> ParseDuration(std::string_view text);

/// Takes the place of an earlier definition.
void SetTimeSpan(const QxTimeSpanData& definition);

/// Nothing for an id without a definition.
std::optional<TimeSpanData> GetTimeSpanData(std::string_view id, DateTime time = ClientTime::CurrentTime());

bool IsTimeWithinTimespan(DateTime time, std::string_view id);
/// Whether any of several ids, between commas, holds now.
bool AreAnyTimesWithinTimespan(std::string_view ids, bool emptyIsOK);
bool IsTimespanPresent(std::string_view id, bool emptyIsOK);
/// The same of the timespan that a tunable names.
bool IsTimespanFromGameDefPresent(std::string_view gameDef, bool emptyIsOK);

DateTime GetCurrentTimespanStart(DateTime time, std::string_view id);
/// Never when the time does not lie between start and end.
DateTime GetCurrentTimespanEnd(DateTime time, std::string_view id);
DateTime GetNextTimespanStart(DateTime time, std::string_view id);
DateTime GetNextTimespanEnd(DateTime time, std::string_view id);
/// The next time that a text such as Friday-18 names.
DateTime ParseTimespanString(DateTime time, const std::string& text);

// Seen from now; for a timespan between two dates this is its start, whether it is to come or past.
DateTime GetPrevStartDateForTimespan(std::string_view id);
DateTime GetNextStartDateForTimespan(std::string_view id);
bool IsAfterOrAtEarliestTimespanStart(std::string_view id);

/// Whether the timespan begins so soon that its event may be announced. The limit is a duration: 2.12:00:00 is two and
/// a half days. Without one it may always be.
bool IsEventWithinEventDisplayLimitTimespan(std::string_view id, std::string_view limit);
/// The same with the limit that stands in the event's row.
bool IsEventWithinEventDisplayLimitTimespan(std::string_view id, const Row& row);

}  // namespace corvane
