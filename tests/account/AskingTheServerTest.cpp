#include "ServerTest.h"
#include "account/GlobalDataCache.h"
#include "account/LeaderboardDataSource.h"
#include "account/PlayerGuild.h"
#include "protocol/leaderboard.h"
#include "session/Dialogs.h"

namespace corvane {
namespace {

class AskingTheServerTest : public ServerTest {
 protected:
  AskingTheServerTest() { GlobalDataCache::ClearCache(); }

  static std::string ID(std::uint64_t number) { return Key(number).ToString(); }
  static QxAccount_PlayerSummary Summary(std::uint64_t id, std::string name) {
    QxAccount_PlayerSummary summary;
    summary.playerID = ID(id);
    summary.accountName = std::move(name);
    return summary;
  }
  static QxGuild Guild(std::initializer_list<std::pair<std::uint64_t, const char*>> members) {
    QxGuild guild;
    guild.guildID = Key(100);
    guild.name = "Lanterns";
    for (const auto& [id, grade] : members) {
      QxGuildMembership& member = guild.members.emplace_back();
      member.playerID = ID(id);
      member.grade = grade;
    }
    return guild;
  }
};

TEST_F(AskingTheServerTest, PlayersAskedForTogetherAreFetchedTogether) {
  std::string told;
  const auto tell = [&told](bool success, const auto& results) {
    told += success ? '(' : '!';
    for (const auto* summary : results) told += summary ? summary->accountName : "-";
    told += success ? ")" : "";
  };
  GlobalDataCache::getPlayerData({ID(2)}, tell, TapShieldType::None);
  driver.Step();
  GlobalDataCache::getPlayerData({ID(2), ID(3), ID(4)}, tell, TapShieldType::None);
  GlobalDataCache::getPlayerData({"", std::string(32, '0')}, tell, TapShieldType::None);
  EXPECT_EQ(told, "!");
  Steps(8);
  QxAccount_GetPlayerSummaryResponse response;
  response.summaries = {Summary(3, "Cyd"), Summary(2, "Bo")};
  EXPECT_EQ(Answer<QxAccount_GetPlayerSummaryRequest>(response).playerIDs.size(), 3u);
  StepUntil([&] { return told.size() > 6; });
  EXPECT_EQ(told, "!(Bo)(BoCyd-)");

  GlobalDataCache::getPlayerData({ID(3)}, tell, TapShieldType::None);  // known by now
  EXPECT_EQ(told, "!(Bo)(BoCyd-)(Cyd)");
}

TEST_F(AskingTheServerTest, AGuildIsAskedForOnce) {
  int told = 0;
  for (int i = 0; i < 3; ++i)
    GlobalDataCache::getGuildData(
        {ID(100)},
        [&](bool success, const auto& guilds) { told += success && guilds[0] && guilds[0]->name == "Lanterns"; },
        TapShieldType::None);
  driver.Step();
  QxGuild_GetGuildSummaryResponse response;
  response.guilds = {Guild({})};
  Answer<QxGuild_GetGuildSummaryRequest>(response);
  StepUntil([&] { return told == 3; });
  EXPECT_EQ(CommsManager::Instance().TotalInProgressRequests(), 0u);
}

TEST_F(AskingTheServerTest, TheGuildIsWhatTheServerSays) {
  struct Shown final : Dialogs {
    void PresentMessage(const std::string& title, const std::string&) override { titles += title; }
    std::string titles;
  };
  const auto shown = std::make_shared<Shown>();
  Dialogs::SetCurrent(shown);
  account().LocalPlayerDidLogin();

  std::string told;
  const auto say = [&](const QxGuild& guild, bool success = true) {
    driver.Step();
    QxGuild_GetMyGuildInfoResponse response;
    response.guild = guild;
    Answer<QxGuild_GetMyGuildInfoRequest>(response, success);
  };
  const auto reload = [&](const QxGuild& guild, bool success = true) {
    const std::size_t before = told.size();
    account().reloadGuildInformation([&](bool answered) { told += answered ? 'y' : 'n'; });
    say(guild, success);
    StepUntil([&] { return told.size() > before; });
  };
  reload(Guild({{1, "member"}, {2, "owner"}}));
  EXPECT_EQ(account().guildGrade(), "member");
  EXPECT_EQ(account().guildLeaderGukey(), ID(2));
  EXPECT_FALSE(account().HasGuildOfficerPriviledges());
  reload({}, false);  // a refusal is no news
  EXPECT_TRUE(account().HasGuild());

  for (const char* grade : {"officer", "owner"}) {
    Push(QxGuild_GuildGradeChangedMessage());
    say(Guild({{1, grade}}));
    StepUntil([&] { return account().guildGrade() == grade; });
  }
  EXPECT_EQ(shown->titles, "guild_promoted_owner_title");

  reload({});
  EXPECT_FALSE(account().HasGuild());
  EXPECT_EQ(account().guildGrade(), "");
  EXPECT_EQ(told, "yny");
  Dialogs::SetCurrent(nullptr);
}

TEST_F(AskingTheServerTest, ABoardIsLoadedOnceForAllWhoAsk) {
  std::string told;
  const auto tell = [&](LeaderboardDataSource& board, bool success) {
    told += (success ? 'y' : 'n') + std::to_string(board.top100ranks().size());
  };
  LeaderboardDataSource& board = account().getLeaderboardData("global_arena");
  EXPECT_EQ(&account().getLeaderboardData("global_arena"), &board);
  EXPECT_NE(&account().getLeaderboardData("global_arena", -1), &board);
  board.loadTopRanksWithCallback(tell);
  board.loadTopRanksWithCallback(tell);
  EXPECT_EQ(told, "");
  driver.Step();
  QxLeaderboard_GetRankResponse ranks;
  ranks.ranks.emplace_back().entityID = ID(2);
  Answer<QxLeaderboard_GetRankRequest>(ranks);
  for (const std::size_t asked : {0, 1})
    StepUntil([&] { return CommsManager::Instance().TotalInProgressRequests() == asked; });
  QxAccount_GetPlayerSummaryResponse players;
  players.summaries = {Summary(2, "Bo")};
  Answer<QxAccount_GetPlayerSummaryRequest>(players);
  StepUntil([&] { return told.size() == 4; });
  EXPECT_EQ(told, "y1y1");
  board.loadTopRanksWithCallback(tell);  // fresh
  Steps(3);
  EXPECT_EQ(told, "y1y1y1");
  board.loadTopRanksWithCallback(tell, true);
  driver.Step();
  Answer<QxLeaderboard_GetRankRequest>(ranks, false);
  StepUntil([&] { return told.size() == 8; });
  EXPECT_EQ(told, "y1y1y1n1");
}

TEST_F(AskingTheServerTest, HeroesInReserveComeWhenTheyAreWanted) {
  int told = 0;
  account().forceReserveBarracksLoaded([&] { ++told; });
  driver.Step();
  QxHero_BatchUpdateMessage batch;
  batch.heros = {Hero(10), Hero(11)};
  batch.heros[0].isActive = false;
  peer.Send(batch);
  Answer<QxHero_LoadReserveBarracksRequest>(QxHero_LoadReserveBarracksResponse());
  StepUntil([&] { return told == 1; });
  EXPECT_EQ(account().getAllInactiveHeroes().size(), 1u);
  EXPECT_TRUE(account().getAllHeroes().empty());
  account().forceReserveBarracksLoaded([&] { ++told; });
  EXPECT_EQ(told, 2);
}

}  // namespace
}  // namespace corvane
