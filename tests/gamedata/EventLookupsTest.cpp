/*
 * Checks which events count as current or upcoming, using event tables whose rows refer to time
 * spans by key.
 */
#include "gamedata/EventLookups.h"

#include <gtest/gtest.h>

#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "protocol/copy.h"
#include "support/SmallGameData.h"

namespace corvane {
namespace {

TEST(EventLookups, FindCurrentAndFutureEvents) {
  for (const auto& [key, start, end] : {std::tuple{"now", "20200101-00", "29990101-00"},
                                        {"soon", "29000101-00", "29000201-00"},
                                        {"later", "29500101-00", "29500201-00"},
                                        {"past", "20200101-00", "20200201-00"}}) {
    QxTimeSpanData definition;
    definition.key = key;
    definition.startTime = start;
    definition.endTime = end;
    SetTimeSpan(definition);
  }
  // Rows a and f are running, e and b are still to come, c is over and d has no time span.
  const std::string table = "key,activeTimespan,notifTextID\na,now,x\nb,later,\nc,past,\nd,,\ne,soon,y\nf,now,";
  GameData::SetCurrent(SmallGameData({{"events", table}, {"hero_events", table}}));
  EXPECT_EQ(GetCurrentHeroEventData().Key(), "a");

  std::string events;
  for (const EventDataRecord& event : GetEventsDataSortedByStartTime())
    events += event.eventID + event.notifTextID + ' ';
  // Upcoming events come first, the nearer start (2900) before the later (2950). The running a and
  // f follow in table order, while c and d are left out.
  EXPECT_EQ(events, "ey b ax f ");

  GameData::SetCurrent(SmallGameData());
  EXPECT_FALSE(GetCurrentHeroEventData());
}

}  // namespace
}  // namespace corvane
