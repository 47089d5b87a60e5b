/*
 * Stores teams and attack orders, drops the copies in memory and checks what comes back from the
 * preferences, also when these are damaged.
 */
#include "features/launch/LastUsedTeamManager.h"

#include <gtest/gtest.h>

#include "engine/Driver.h"
#include "engine/files/Preferences.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

TEST(LastUsedTeamManager, RemembersTeamsOfGroupsAndOrdersOfBattles) {
  const LogLines log;
  const engine::Driver driver({.offScreen = true});
  const std::vector<QxGukey> team = {{0, 1}, {0, 2}};
  const AttackOrders order = {{2, 0}, {}, {1}};
  LastUsedTeamManager::Forget();
  LastUsedTeamManager::SetLastUsedTeam("a|b|c", team, true);
  LastUsedTeamManager::SetLastUsedAttackOrder("story|1", order);
  LastUsedTeamManager::Forget();  // simulates a restart
  // Teams ignore the last part of the key, so a|b|d finds the team of a|b|c, but only with the
  // same flag. Attack orders need the exact key.
  EXPECT_EQ(LastUsedTeamManager::GetLastUsedTeam("a|b|d", true), team);
  EXPECT_TRUE(LastUsedTeamManager::GetLastUsedTeam("a|b|d", false).empty());
  EXPECT_EQ(LastUsedTeamManager::GetLastUsedAttackOrder("story|1"), order);
  EXPECT_TRUE(LastUsedTeamManager::GetLastUsedAttackOrder("story|1|2").empty());
  LastUsedTeamManager::SetLastUsedTeam("a|b|c", {}, true);
  EXPECT_TRUE(LastUsedTeamManager::GetLastUsedTeam("a", true).empty());

  engine::Preferences::SetString("lastUsedTeamManager",
                                 R"({"lastTeam": [{"id": "t", "h": ["?"]}, 7],
          "lastOrder": [{"ao": 5}, {"id": "y"}, {"id": "x", "ao": [[1], "?", [2, "?", 3]]}]})");
  LastUsedTeamManager::Forget();
  // The "?" between the groups leaves an empty group, so the third keeps its position. Inside that
  // group the 3 after the "?" is not taken over.
  EXPECT_EQ(LastUsedTeamManager::GetLastUsedAttackOrder("x"), (AttackOrders{{1}, {}, {2}}))
      << "invalid parts are skipped";
  EXPECT_TRUE(log.Contain("id"));
}

}  // namespace
}  // namespace corvane
