/*
 * Puts the player's name in place of each %p, turns < in it into <lt>, leaves %p and $1 inside it
 * alone, and keeps the text unchanged without an account.
 */
#include "account/PersonalText.h"

#include "account/Player.h"

namespace corvane {
namespace {

TEST_F(PlayerTest, TextsCanContainAnyPlayerName) {
  LoginAccountData login;
  login.account.accountName = "$1 <%p";
  LogIn(std::move(login));
  EXPECT_EQ(getPersonalizedLocalizedString("%p, wait! %p?"), "$1 <lt>%p, wait! $1 <lt>%p?");
  session->account = nullptr;
  EXPECT_EQ(getPersonalizedLocalizedString("Wait, %p!"), "Wait, %p!");
}

}  // namespace
}  // namespace corvane
