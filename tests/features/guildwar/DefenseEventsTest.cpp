/*
 * Checks the list of recent defense events, which DefenseEvents merges, shortens and stores in the
 * preferences, from where a new instance reads it back.
 */
#include "features/guildwar/DefenseEvents.h"

#include <gtest/gtest.h>

#include "engine/files/Preferences.h"
#include "support/LogLines.h"
#include "support/SmallGameData.h"
#include "support/TestPlayer.h"

namespace corvane {
namespace {

struct DefenseEventsTest : testing::Test {
  // Both ends are included. Events differ just in the second half of the message and attacker IDs,
  // so overlapping ranges produce true duplicates.
  static std::vector<QxGuildWar_DefenseEvent> Events(std::uint64_t first, std::uint64_t last) {
    std::vector<QxGuildWar_DefenseEvent> events;
    for (; first <= last; ++first) {
      QxGuildWar_DefenseEvent& event = events.emplace_back();
      event.messageID = {7, first};
      event.attackerAccountID = {8, first};
      event.attackerHeroIDs = {{9, 1}, {9, 2}};
      event.nodeID = "5_2";
      event.defenseSuccess = true;
      event.timestamp = DateTime::FromDate(2026, 3, 4);
    }
    return events;
  }
  static std::string Stored() {
    return engine::Preferences::GetString(DefenseEvents::MOST_RECENT_DEFENSE_EVENTS_PREFS_KEY);
  }

  // Members are built in this order and destroyed in reverse, so the driver exists before the
  // player and outlives it.
  const LogLines log;
  const engine::Driver driver{{.offScreen = true}};
  const TestPlayer player;
};

TEST_F(DefenseEventsTest, KeepsTheLastTenWithoutDuplicates) {
  DefenseEvents events(*player);
  events.Add(Events(1, 8));
  // Events 5 to 8 come twice and are kept once, which leaves 1 to 12. The last ten of these begin
  // with 3.
  events.Add(Events(5, 12));
  ASSERT_EQ(events.Recent().size(), 10u);
  EXPECT_EQ(events.Recent().front().messageID.c1, 3u);

  const DefenseEvents later(*player);
  EXPECT_EQ(later.Recent(), events.Recent());
}

TEST_F(DefenseEventsTest, SkipsInvalidEvents) {
  DefenseEvents events(*player);
  events.Add(Events(1, 1));
  std::string text = Stored();
  // The text is inserted before the closing bracket of the stored array, adding a number and an
  // object with a malformed ID. Both are skipped while the valid event survives.
  text.insert(text.size() - 1, R"(, 5, {"messageID": "short"})");
  engine::Preferences::SetString(DefenseEvents::MOST_RECENT_DEFENSE_EVENTS_PREFS_KEY, text);
  EXPECT_EQ(DefenseEvents(*player).Recent().size(), 1u);
  engine::Preferences::SetString(DefenseEvents::MOST_RECENT_DEFENSE_EVENTS_PREFS_KEY, "{}");
  EXPECT_TRUE(DefenseEvents(*player).Recent().empty());
}

}  // namespace
}  // namespace corvane
