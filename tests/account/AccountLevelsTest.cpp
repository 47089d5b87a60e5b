/*
 * Checks levels and progress derived from experience, first with the level tables alone and then
 * through account update messages. Both tests use the small tables set in the constructor, so the
 * thresholds below refer to those.
 */
#include "account/AccountLevels.h"

#include "Player.h"

namespace corvane {
namespace {

class AccountLevelsTest : public PlayerTest {
 protected:
  AccountLevelsTest() {
    GameData::SetCurrent(SmallGameData({{"player_account", "level,xpRequired,maxTeams\n1,0,1\n2,100,2\n3,250,"},
                                        {"vip_levels", "level,xpRequired\n1,50\n2,150"},
                                        {"corvaneraid_vip_levels", "level,xpRequired\n1,\n"}}));
  }
};

TEST_F(AccountLevelsTest, FollowFromExperience) {
  const struct {
    const LevelTrack& track;
    std::int64_t xp;
    std::int32_t level;
    // Account progress counts from the start of the level, (175 - 100) / (250 - 100) = 0.5, but
    // VIP progress counts from zero, 100 / 150. At the top level it is 1.
    float percent;
  } cases[] = {
      {AccountLevels, 99, 1, 0.99f}, {AccountLevels, 100, 2, 0},      {AccountLevels, 175, 2, 0.5f},
      {AccountLevels, 10000, 3, 1},  {VIPLevels, 49, 0, 49 / 50.0f},  {VIPLevels, 100, 1, 100 / 150.0f},
      {VIPLevels, 150, 2, 1},        {CorvaneRaidVIPLevels, 1, 0, 0},
  };
  for (const auto& its : cases) {
    EXPECT_EQ(its.track.LevelForXP(its.xp), its.level) << its.xp;
    EXPECT_NEAR(its.track.PercentTowardsNextLevel(its.xp), its.percent, 1e-6) << its.xp;
  }
  EXPECT_EQ(AirshipForLevel(2), 2);
  // Level 3 has an empty maxTeams and level 4 has no row; both give 0.
  EXPECT_EQ(AirshipForLevel(3), 0);
  EXPECT_EQ(AirshipForLevel(4), 0);
}

TEST_F(AccountLevelsTest, UpdatesChangeNameAndExperience) {
  account().LocalPlayerDidLogin();
  int told = 0;
  const Subscription listener = EventManager::Listen<ClientAccountData::Updated>([&](const auto&) { ++told; });
  QxAccount_AccountUpdateMessage update;
  update.accountName = "Rowan";
  update.accountXp = (std::int64_t{1} << 32) + 120;  // only the lower 32 bits count
  Push(update);
  // An empty name leaves the old one in place.
  update.accountName = "";
  update.accountVIPXp = 60;
  Push(update);
  EXPECT_EQ(account().AccountName(), "Rowan");
  EXPECT_EQ(account().AccountLevel(), 2);
  // The lower bits hold 120, and level 3 needs 250, which leaves 130.
  EXPECT_EQ(account().RemainingXPToNextLevel(), 130);
  EXPECT_EQ(account().AccountVIPLevel(), 1);
  EXPECT_EQ(told, 2);
  EXPECT_EQ(LastKnownClientCachedAccountLevel(), 2);
}

}  // namespace
}  // namespace corvane
