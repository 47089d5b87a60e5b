#include "gamedata/Timespans.h"

#include <gtest/gtest.h>

#include "foundation/Culture.h"
#include "protocol/copy.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

std::string Text(DateTime time) {
  return time == Never ? "never" : Culture::Invariant().Format("{0:yyyyMMdd-HH-mm}", {time});
}

/// Defines a timespan and returns its id.
std::string Define(const std::string& start, const std::string& end) {
  QxTimeSpanData definition;
  definition.key = "test";
  definition.startTime = start;
  definition.endTime = end;
  SetTimeSpan(definition);
  return definition.key;
}

// A Wednesday, 6 January 2021.
const DateTime wednesday = DateTime::FromDate(2021, 1, 6, 12);

TEST(Timespans, ReadsDatesAndWeekdays) {
  const LogLines log;
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"20240131-23-59", "20240131-23-59", "20240131-23-59"},
      {"\"20240131 - 7\"", "20240131-07-00", "20240131-07-00"},
      {"Monday-10", "20210104-10-00", "20210111-10-00"},
      {"Friday-18-30", "20210101-18-30", "20210108-18-30"},
      {"Wednesday-12", "20210106-12-00", "20210113-12-00"},
      {"Wednesday-12-01", "20201230-12-01", "20210106-12-01"},
      // unknown day: Sunday
      {"monday-10", "20210103-10-00", "20210110-10-00"},
      {"19991231-10", "20210103-10-00", "20210110-10-00"},
      // invalid
      {"20240131-24", "19700101-00-00", "19700101-00-00"},
      {"20240131-10-60", "19700101-00-00", "19700101-00-00"},
      {"20240131", "19700101-00-00", "19700101-00-00"},
      {"20210230-10", "19700101-00-00", "19700101-00-00"},
      {"Monday-ab", "19700101-00-00", "19700101-00-00"},
  };
  for (const auto& [text, last, next] : cases) {
    EXPECT_EQ(Text(TimeSpanBoundary(text).Last(wednesday)), last) << text;
    EXPECT_EQ(Text(TimeSpanBoundary(text).Next(wednesday)), next) << text;
  }
  EXPECT_TRUE(log.Contain("invalid timespan day of week: monday"));
}

TEST(Timespans, FindsCurrentAndNextBoundaries) {
  struct Case {
    const char *start, *end;
    DateTime time;
    bool within;
    const char *currentStart, *currentEnd, *nextStart, *nextEnd;
  };
  const DateTime saturday = DateTime::FromDate(2021, 1, 9, 12), monday = DateTime::FromDate(2021, 1, 11, 6);
  const Case cases[] = {
      // over the weekend: before, during, at its last moment, a week later
      {"Friday-18", "Monday-06", wednesday, false, "20210101-18-00", "never", "20210108-18-00", "20210111-06-00"},
      {"Friday-18", "Monday-06", saturday, true, "20210108-18-00", "20210111-06-00", "20210115-18-00",
       "20210111-06-00"},
      {"Friday-18", "Monday-06", monday, true, "20210108-18-00", "never", "20210115-18-00", "20210118-06-00"},
      {"Friday-18", "Monday-06", saturday + TimeSpan::FromDays(7), true, "20210115-18-00", "20210118-06-00",
       "20210122-18-00", "20210118-06-00"},
      // between dates: in the future, running, at its first moment, over
      {"20210107-00", "20210108-00", wednesday, false, "never", "never", "20210107-00-00", "20210108-00-00"},
      {"20210105-00", "20210108-00", wednesday, true, "20210105-00-00", "20210108-00-00", "never", "20210108-00-00"},
      {"20210106-12", "20210108-00", wednesday, true, "20210106-12-00", "never", "never", "20210108-00-00"},
      {"20210101-00", "20210102-00", wednesday, false, "20210101-00-00", "never", "never", "never"},
  };
  for (const Case& c : cases) {
    const std::string id = Define(c.start, c.end), what = id + ' ' + c.start + " at " + Text(c.time);
    EXPECT_EQ(IsTimeWithinTimespan(c.time, id), c.within) << what;
    EXPECT_EQ(Text(GetCurrentTimespanStart(c.time, id)), c.currentStart) << what;
    EXPECT_EQ(Text(GetCurrentTimespanEnd(c.time, id)), c.currentEnd) << what;
    EXPECT_EQ(Text(GetNextTimespanStart(c.time, id)), c.nextStart) << what;
    EXPECT_EQ(Text(GetNextTimespanEnd(c.time, id)), c.nextEnd) << what;
  }
  EXPECT_EQ(ParseTimespanString(wednesday, ""), Never);
  EXPECT_EQ(ParseTimespanString(wednesday, "20210101-00"), Never);
  EXPECT_EQ(Text(ParseTimespanString(wednesday, "Monday-10")), "20210111-10-00");
}

TEST(Timespans, ATimespanWithoutAnEndNeverRuns) {
  const std::string id = Define("20210105-00", "");
  EXPECT_FALSE(GetTimeSpanData(id));
  EXPECT_FALSE(IsTimeWithinTimespan(wednesday, id));
  EXPECT_EQ(GetNextTimespanEnd(wednesday, id), Never);
  EXPECT_EQ(GetPrevStartDateForTimespan(id), Never);
  EXPECT_FALSE(IsAfterOrAtEarliestTimespanStart(id));
}

TEST(Timespans, SeveralIdsCanBeGiven) {
  const std::string id = Define("20200101-00", "29991231-23");
  EXPECT_TRUE(IsAfterOrAtEarliestTimespanStart(id));
  for (const auto& [ids, emptyIsOK, any] : {std::tuple{"", true, true},
                                            {"", false, false},
                                            {"test", false, true},
                                            {" other,,test ", false, true},
                                            {"other, test", false, false},
                                            {"other", true, false}})
    EXPECT_EQ(AreAnyTimesWithinTimespan(ids, emptyIsOK), any) << ids;
  EXPECT_TRUE(IsTimespanPresent(id, false));
  EXPECT_FALSE(IsTimespanPresent("", false));
}

TEST(Timespans, AnEventIsAnnouncedWithinItsDisplayLimit) {
  const DateTime start = ClientTime::CurrentTime() + TimeSpan::FromHours(36);
  const std::string id = Define(Text(start), "29991231-23");
  for (const auto& [limit, announced] : {std::pair{"", true},
                                         {"soon", true},
                                         {"2.5", true},
                                         {"2", true},
                                         {"1", false},
                                         {"1.12:01", true},
                                         {"1.11:30:00", false},
                                         {"23:59:59.5", false},
                                         {"24:00", true}})
    EXPECT_EQ(IsEventWithinEventDisplayLimitTimespan(id, limit), announced) << limit;
  EXPECT_FALSE(IsEventWithinEventDisplayLimitTimespan("other", "2.00:00:00"));
}

}  // namespace
}  // namespace corvane
