/*
 * Puts condition texts to HasMetAllConditions for a player without experience and compares the
 * answer and the log with a table. Commas part the conditions, spaces part a name from its
 * arguments, and empty parts ask for nothing. A condition that is merely unmet leaves no log line,
 * while an unknown name, a wrong number of arguments or a bad number is unmet and reported.
 */
#include "account/ConditionsChecker.h"

#include "Player.h"

namespace corvane {
namespace {

using ConditionsCheckerTest = PlayerTest;

TEST_F(ConditionsCheckerTest, EveryConditionMustHold) {
  LoginAccountData login;
  login.account.accountXp = 0;
  login.testGroups = {"Lanterns_B"};
  LogIn(std::move(login));
  // The predicate compares with lower case, although the case below writes Rowan, so arguments
  // must arrive already lowered.
  constexpr ConditionsChecker::Condition more[] = {
      {"is_named", "IsNamed", 1, [](const ConditionsChecker::Arguments& args) { return args[0] == "rowan"; }}};
  ConditionsChecker::Add(more);
  const struct {
    const char* conditions;
    bool met;
    const char* report = nullptr;
  } cases[] = {{"", true},
               {",,", true},
               {", ,", true},
               {"min_account_level 1,  MAX_ACCOUNT_LEVEL   1", true},
               {"min_account_level 2", false},
               {"max_account_level 0, min_account_level 1", false},
               {"is_not_in_corvane,is_in_test_group lanterns_b", true},
               {"is_in_corvane", false},
               {"is_in_test_group lanterns", false},
               {"is_named Rowan", true},
               {"is_not_in_corvane, no_such_thing 1", false, "Trying to validate condition that doesn't exist"},
               {"min_account_level", false, "Validating condition argument count mismatch"},
               {"min_account_level 1 1", false, "Validating condition argument count mismatch"},
               {"max_vip_level some", false, "Validating condition argument is not an int"}};
  for (const auto& its : cases) {
    const LogLines reports;
    EXPECT_EQ(ConditionsChecker::HasMetAllConditions(its.conditions), its.met) << its.conditions;
    EXPECT_EQ(reports.Text().empty(), its.report == nullptr) << its.conditions << reports.Text();
    if (its.report) {
      EXPECT_TRUE(reports.Contain(its.report)) << its.conditions;
    }
  }
  // Without a session even level 1 is unmet, but an empty text still holds.
  Session::SetCurrent(nullptr);
  EXPECT_FALSE(ConditionsChecker::HasMetAllConditions("min_account_level 1"));
  EXPECT_TRUE(ConditionsChecker::HasMetAllConditions(""));
}

}  // namespace
}  // namespace corvane
