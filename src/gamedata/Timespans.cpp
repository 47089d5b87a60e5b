/*
 * Keeps the timespans by id and tells when they start, end and run. SetTimeSpan parses both
 * boundaries once, and GetTimeSpanData later turns them into four dates around a given moment. The
 * queries below compare those dates and mostly return Never if no date fits. The definitions are
 * shared without a lock and must be set before a query can find them.
 */
#include "gamedata/Timespans.h"

#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "protocol/copy.h"

namespace corvane {
namespace {

constexpr TimeSpan Week = TimeSpan::FromDays(7);

struct Definition {
  TimeSpanBoundary start, end;
};

// Created on first use, so the order of static initialisation doesn't matter. The transparent
// comparison allows searching by string_view without building a string.
std::map<std::string, Definition, std::less<>>& Definitions() {
  static std::map<std::string, Definition, std::less<>> definitions;
  return definitions;
}

// Both limits are included.
std::optional<int> Number(std::string_view text, int lowest, int highest) {
  const auto number = ParseInteger<int>(text);
  return number && *number >= lowest && *number <= highest ? number : std::nullopt;
}

// Names must match exactly, including case. Unknown ones are logged and count as Sunday, the zero
// offset.
TimeSpan WeekdayNamed(std::string_view name) {
  constexpr std::string_view names[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};
  const auto found = std::ranges::find(names, name);
  if (found != std::end(names)) return TimeSpan::FromDays(found - names);
  Logger::Error("invalid timespan day of week: " + std::string(name), Logger::LocalAndRemote);
  return {};
}

}  // namespace

std::optional<TimeSpan> ParseDuration(std::string_view text) {
  auto parts = SplitAll(Trim(text), ':');
  std::string_view dayPart = "0";
  if (parts.size() == 1) {
    // A number without colons means days: "3" moves to the day part and leaves 0 hours.
    dayPart = std::exchange(parts[0], "0");
  } else if (const std::size_t point = parts[0].find('.'); point != text.npos) {
    // "2.12:00:00" gives 2 days and leaves 12 as the hours.
    dayPart = parts[0].substr(0, point);
    parts[0].remove_prefix(point + 1);
  }
  if (parts.size() > 3) return std::nullopt;
  // Parts that were left out, such as the seconds in "12:30", become zero.
  parts.resize(3, "0");
  const auto days = Number(dayPart, 0, 10'000'000), hours = Number(parts[0], 0, 23), minutes = Number(parts[1], 0, 59);
  const auto seconds = ParseDouble(parts[2]);
  // The range of the seconds is tested in the positive and then negated, so that NaN is refused
  // too. Hours end at 23, so longer durations need the day part.
  if (!days || !hours || !minutes || !seconds || !(*seconds >= 0 && *seconds < 60)) return std::nullopt;
  return TimeSpan::FromDays(*days) + TimeSpan::FromMinutes(*hours * 60 + *minutes) +
         TimeSpan{static_cast<std::int64_t>(*seconds * TimeSpan::TicksPerSecond)};
}

TimeSpanBoundary::TimeSpanBoundary(std::string text) {
  // Quotes and spaces may occur anywhere in the text.
  std::erase_if(text, [](char c) { return c == '"' || c == ' '; });
  const auto parts = SplitAll(text, '-');
  if (parts.size() != 2 && parts.size() != 3) return;
  const auto hour = Number(parts[1], 0, 23);
  const auto minute = parts.size() == 3 ? Number(parts[2], 0, 59) : 0;
  // Returning early keeps the default date in 1970 and no time of the week.
  if (!hour || !minute) return;

  const std::string_view day = parts[0];
  // Eight characters starting with 2 are a date, anything else is taken as a weekday. Friday-18 is
  // stored as 5 days and 1080 minutes after Sunday midnight.
  if (!day.starts_with('2') || day.size() != 8) {
    sinceSunday_ = WeekdayNamed(day) + TimeSpan::FromMinutes(*hour * 60 + *minute);
  } else if (const auto date = ParseInteger<int>(day)) {
    try {
      // 20190704 splits into 2019, 7 and 4.
      date_ = DateTime::FromDate(*date / 10000, *date / 100 % 100, *date % 100, *hour, *minute);
    } catch (const OverflowError&) {  // the date does not exist, so it stays in 1970
    }
  }
}

DateTime TimeSpanBoundary::Last(DateTime time) const {
  if (!sinceSunday_) return date_;
  const DateTime sunday = time.Date() - TimeSpan::FromDays(static_cast<int>(time.Weekday()));
  const DateTime thisWeek = sunday + *sinceSunday_;
  // On a Wednesday, Friday-18 still lies ahead, so last week's is returned. At exactly Friday
  // 18:00 this week's counts as the last.
  return thisWeek > time ? thisWeek - Week : thisWeek;
}

// A fixed date is returned even if it has passed, so callers must compare it with the time
// themselves.
DateTime TimeSpanBoundary::Next(DateTime time) const { return sinceSunday_ ? Last(time) + Week : date_; }

void SetTimeSpan(const QxTimeSpanData& definition) {
  // Erasing comes first, so a definition that lacks a boundary removes the timespan.
  Definitions().erase(definition.key);
  if (!definition.startTime.empty() && !definition.endTime.empty())
    Definitions().emplace(definition.key,
                          Definition{TimeSpanBoundary(definition.startTime), TimeSpanBoundary(definition.endTime)});
}

std::optional<TimeSpanData> GetTimeSpanData(std::string_view id, DateTime time) {
  const auto found = Definitions().find(id);
  if (found == Definitions().end()) return std::nullopt;
  const auto& [start, end] = found->second;
  TimeSpanData data{start.Last(time), end.Last(time), start.Next(time), end.Next(time)};
  // For Friday-18 to Monday-6 on a Saturday, the last start was yesterday but the last end was
  // five days ago. Adding a week gives the coming Monday.
  if (data.end < data.start) data.end = data.end + Week;  // the timespan is running and ends next week
  return data;
}

bool IsTimeWithinTimespan(DateTime time, std::string_view id) {
  const auto data = GetTimeSpanData(id, time);
  return data && data->start <= time && time <= data->end;
}

bool AreAnyTimesWithinTimespan(std::string_view ids, bool emptyIsOK) {
  if (ids.empty()) return emptyIsOK;
  // The clock is read once, so all ids are judged at the same moment.
  const DateTime now = ClientTime::CurrentTime();
  return std::ranges::any_of(Split(Trim(ids), ','), [now](auto id) { return IsTimeWithinTimespan(now, id); });
}

bool IsTimespanPresent(std::string_view id, bool emptyIsOK) {
  return id.empty() ? emptyIsOK : IsTimeWithinTimespan(ClientTime::CurrentTime(), id);
}

bool IsTimespanFromGameDefPresent(std::string_view gameDef, bool emptyIsOK) {
  // A missing setting counts as an empty id, for which emptyIsOK decides.
  return IsTimespanPresent(GameData::Current().gameDefs.GetOr(gameDef, ""), emptyIsOK);
}

DateTime GetCurrentTimespanStart(DateTime time, std::string_view id) {
  const auto data = GetTimeSpanData(id, time);
  // The end is not checked, so this may be the start of a period that is already over.
  return data && data->start <= time ? data->start : Never;
}

DateTime GetCurrentTimespanEnd(DateTime time, std::string_view id) {
  const auto data = GetTimeSpanData(id, time);
  // Both boundaries are excluded here, whereas IsTimeWithinTimespan includes them.
  return data && data->start < time && time < data->end ? data->end : Never;
}

DateTime GetNextTimespanStart(DateTime time, std::string_view id) {
  const auto data = GetTimeSpanData(id, time);
  // Only a fixed date can fail this test, because a weekly start always lies ahead.
  return data && data->nextStart > time ? data->nextStart : Never;
}

DateTime GetNextTimespanEnd(DateTime time, std::string_view id) {
  const auto data = GetTimeSpanData(id, time);
  return data && data->nextEnd > time ? data->nextEnd : Never;
}

DateTime ParseTimespanString(DateTime time, const std::string& text) {
  const DateTime next = text.empty() ? Never : TimeSpanBoundary(text).Next(time);
  // Past dates and unreadable texts, which parse to 1970, both end up as Never.
  return next > time ? next : Never;
}

DateTime GetPrevStartDateForTimespan(std::string_view id) {
  const auto data = GetTimeSpanData(id);
  return data ? data->start : Never;
}

DateTime GetNextStartDateForTimespan(std::string_view id) {
  const auto data = GetTimeSpanData(id);
  return data ? data->nextStart : Never;
}

bool IsAfterOrAtEarliestTimespanStart(std::string_view id) {
  // Between two fixed dates the next start is the only one, so this becomes true at the start and
  // stays true after the end.
  return GetNextStartDateForTimespan(id) <= ClientTime::CurrentTime();
}

bool IsEventWithinEventDisplayLimitTimespan(std::string_view id, std::string_view limit) {
  const auto longest = ParseDuration(limit);
  const DateTime now = ClientTime::CurrentTime();
  // An unreadable limit doesn't restrict anything. With 2.12:00:00 the event shows once its start
  // is less than 60 hours away.
  return !longest || GetNextTimespanStart(now, id) - now < *longest;
}

bool IsEventWithinEventDisplayLimitTimespan(std::string_view id, const Row& row) {
  return IsEventWithinEventDisplayLimitTimespan(id, row.GetOr("nextEventDisplayLimitTimespan", ""));
}

}  // namespace corvane
