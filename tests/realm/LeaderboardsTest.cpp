#include "protocol/guild.h"
#include "protocol/leaderboard.h"
#include "protocol/quest.h"
#include "realm/RealmTest.h"
#include "realm/game/Vouchers.h"

namespace corvane::realm {
namespace {

struct LeaderboardsTest : RealmTest {
  std::unique_ptr<QxLeaderboard_GetRankResponse> Ask(const std::string& board, const std::string& entity = "",
                                                     std::int32_t limit = 150, std::int32_t period = 0) {
    QxLeaderboard_GetRankRequest ask;
    ask.leaderboardID = board;
    ask.entityID = entity;
    ask.limit = limit;
    ask.leaderboardTimestamp = -1;
    ask.periodOffset = period;
    return client.Ask<QxLeaderboard_GetRankResponse>(ask);
  }
  std::int32_t Total(const std::string& board) {
    QxLeaderboard_GetStatsRequest ask;
    ask.leaderboardID = board;
    return client.Ask<QxLeaderboard_GetStatsResponse>(ask)->stats.total;
  }
  RawClient client = Player();
};

TEST_F(LeaderboardsTest, ShowTheBestOrThoseAroundAPlayer) {
  const std::string board = "test";
  realm.WithPlayers([&](Players& players) {
    for (int i = 0; i < 9; ++i) players.scores.Add(board, std::to_string(i), 10 * i);
    players.scores.Add(board, "4", 1);
  });
  const auto ranks = [&](const auto& answer) {
    std::string text;
    for (const QxLeaderboardRank& rank : answer->ranks)
      text += std::to_string(rank.rank) + "." + rank.entityID + "=" + std::to_string(rank.score) + " ";
    return text;
  };
  EXPECT_EQ(ranks(Ask(board, "", 2)), "1.8=80 2.7=70 ");
  EXPECT_EQ(ranks(Ask(board, "4", 3)), "4.5=50 5.4=41 6.3=30 ");
  EXPECT_EQ(ranks(Ask(board, "8", 3)), "1.8=80 2.7=70 3.6=60 ");
  EXPECT_EQ(ranks(Ask(board, "0", 3)), "7.2=20 8.1=10 9.0=0 ");
  EXPECT_EQ(Ask(board, "0", 9)->ranks.size(), 9u);
  EXPECT_EQ(Ask(board, "4")->entityRank.rank, 5);
  EXPECT_EQ(Ask(board, "nobody")->entityRank.rank, 0);
  EXPECT_EQ(Total(board), 361);
}

TEST_F(LeaderboardsTest, RestartEveryWeekAndKeepTheLastWeek) {
  const std::string board = "test";
  realm.WithPlayers([&](Players& players) { players.scores.Add(board, "somebody", 7, Now() - TimeSpan::FromDays(7)); });
  EXPECT_TRUE(Ask(board)->ranks.empty());
  EXPECT_EQ(Ask(board, "somebody", 150, -1)->entityRank.score, 7);
}

TEST_F(LeaderboardsTest, DeedsOfAWarThatLastsPastSundayAreKept) {
  const std::string board = "war-guildwar-attacks-successful";
  realm.WithPlayers([&](Players& players) { players.scores.Add(board, "somebody", 7, Now() - TimeSpan::FromDays(7)); });
  EXPECT_EQ(Ask(board, "somebody")->entityRank.score, 7);
}

TEST_F(LeaderboardsTest, GuildsScoreTheSumOfTheirMembers) {
  const auto guild = realm.WithPlayers([](Players& players) { return *players.guilds.Find("Lamplighters"); });
  EXPECT_EQ(Total(ExperienceBoard(guild)), guild.xp);
  const std::string id = guild.guildID.ToString();
  const std::int32_t points = Total(id + "-guild-leaderboard-temple-progression");
  EXPECT_EQ(Ask("global_guild_leaderboard_conquest", id)->entityRank.score, points);
  EXPECT_GT(Ask("global_guild_leaderboard_conquest", id, 150, -1)->entityRank.score, 0);
}

TEST_F(LeaderboardsTest, ConquestCountsOnceAndEachStageRewardsTheGuild) {
  const auto vouchers = [&] {
    return realm.WithPlayers([](Players& players) { return players.OfDevice("device").Of<Vouchers>().size(); });
  };
  const std::string board = realm.WithPlayers([](Players& players) {
    QxGuild& guild = *players.guilds.Find("Lamplighters");
    players.guilds.Join(players.OfDevice("device"), guild, QxGuild_Grade::member);
    return guild.guildID.ToString() + "-guild-leaderboard-temple-progression";
  });
  constexpr std::int32_t lastStage = 2000;
  QxGuild_CheatGuildConquestPointsRequest cheat;
  cheat.amount = lastStage - 1 - Total(board);
  ASSERT_GT(cheat.amount, 0);
  client.Ask(cheat);
  const std::size_t had = vouchers();
  cheat.amount = 1;
  client.Ask(cheat);
  EXPECT_EQ(Total(board), lastStage);
  EXPECT_EQ(vouchers(), had + 2) << "guild marks and a lantern";
}

TEST_F(LeaderboardsTest, ConquestStagesReachedByMatesRewardThePlayerToo) {
  realm.WithPlayers([](Players& players) {
    class Player& player = players.OfDevice("device");
    players.guilds.Join(player, *players.guilds.Find("Lamplighters"), QxGuild_Grade::member);
    const std::size_t had = player.Of<Vouchers>().size();
    ScoreConquest(players, *players.Inhabitants().front(), 2000, Now() - TimeSpan::FromDays(7));
    EXPECT_EQ(player.Of<Vouchers>().size(), had) << "last week is over";
    ScoreConquest(players, *players.Inhabitants().front(), 2000);
    EXPECT_GT(player.Of<Vouchers>().size(), had);
  });
}

TEST_F(LeaderboardsTest, ForgetDissolvedGuilds) {
  const std::string ratings(QxLeaderboard_Definitions::GLOBAL_GUILD_WAR_RATING_LEADERBOARD_ID);
  const std::string guild = realm.WithPlayers([](Players& players) {
    QxGuild& its = players.guilds.Found("Tin Kettles");
    players.guilds.Join(players.OfDevice("device"), its, QxGuild_Grade::owner);
    return its.guildID.ToString();
  });
  EXPECT_EQ(Ask(ratings, guild)->entityRank.entityID, guild);
  realm.WithPlayers([](Players& players) { players.guilds.Leave(players.OfDevice("device")); });
  EXPECT_EQ(Ask(ratings, guild)->entityRank.entityID, "");
}

TEST_F(LeaderboardsTest, RewardThePlacesOfAWeekOnce) {
  const std::string arena(QxLeaderboard_Definitions::ARENA_GLOBAL_LEADERBOARD_ID);
  const auto vouchers = [&] {
    return realm.WithPlayers([](Players& players) { return players.OfDevice("device").Of<Vouchers>().size(); });
  };
  const auto trophies = [&](std::int32_t period) {
    std::map<std::string, std::int32_t> all;
    const auto answer = Ask(arena, "", 150, period);
    for (const QxLeaderboardRank& rank : answer->ranks) all[rank.entityID] = rank.score;
    return all;
  };
  realm.WithPlayers([&](Players& players) { players.OfDevice("device").Earn("trophy", 9000); });
  const auto before = trophies(0);
  const std::size_t had = vouchers();
  Clock::Skip(TimeSpan::FromDays(7));
  const auto after = trophies(0);
  EXPECT_EQ(vouchers(), had + 2) << "gems and lanterns for the first place";
  EXPECT_FALSE(
      after.contains(realm.WithPlayers([](Players& players) { return players.OfDevice("device").id; }).ToString()));
  EXPECT_EQ(after.size(), before.size() - 1);
  EXPECT_NE(after, before) << "the others have better and worse weeks";
  for (const auto& [id, score] : after) EXPECT_EQ(trophies(-1).at(id), before.at(id));
  Clock::Skip(TimeSpan::FromDays(14));
  trophies(0);
  EXPECT_EQ(vouchers(), had + 2);
}

TEST_F(LeaderboardsTest, RewardPlayersWhoStayOnlineAtTheEndOfTheWeek) {
  realm.WithPlayers([](Players& players) { players.OfDevice("device").Earn("trophy", 9000); });
  QxQuest_QuestInstancesRequest quests;  // as at each login
  client.Ask(quests);
  Clock::Skip(TimeSpan::FromDays(7));
  const auto letter = client.Await<QxVoucher_UpdateMessage>();
  ASSERT_TRUE(letter);
  EXPECT_EQ(letter->voucher.subjectStringID, "board_place_rewards");
}

TEST_F(LeaderboardsTest, RewardPlayersWhoWereAwayForMonthsAtTheirNextLogin) {
  realm.WithPlayers([](Players& players) { players.OfDevice("device").Earn("trophy", 9000); });
  QxQuest_QuestInstancesRequest quests;  // as at each login
  QxVoucher_VoucherDataRequest letters;
  client.Ask(quests);
  client.Ask(letters);
  realm.HangUp();
  for (int weeks = 0; weeks < 9; ++weeks) {
    Clock::Skip(TimeSpan::FromDays(7));
    for (int i = 0; i < 2; ++i) realm.WithPlayers([](Players&) {});  // the second call waits for the timers
  }
  client = Player();
  client.Send(letters);
  const auto letter = client.Await<QxVoucher_UpdateMessage>();
  ASSERT_TRUE(letter);
  EXPECT_EQ(letter->voucher.subjectStringID, "board_place_rewards");
  EXPECT_GT(letter->voucher.expirationTime, Clock::UtcNow());
}

}  // namespace
}  // namespace corvane::realm
