// Lists are complete although the server or the connection failed while they were loaded.
#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "journeys/Hands.h"
#include "support/LogLines.h"
#include "ui/lists/ScrollViewContentCell.h"

namespace corvane {
namespace {

constexpr std::pair<const char*, const char*> lists[] = {{"GuildMembersScreen", "QxAccount_GetPlayerSummaryRequest"},
                                                         {"GuildRank", "QxLeaderboard_GetRankRequest"},
                                                         {"DuelingHall", "QxPVP_GetPVPTeamsRequest"},
                                                         {"FriendsSearch", "QxFriends_SuggestFriendsRequest"},
                                                         {"GuildSearch", "QxGuild_SuggestGuildRequest"}};

TEST(ListsAtBadMoments, AreComplete) {
  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = *engine::Files::Read("realm/players/experienced.json")}};
  Game game{realm.LaunchRoot()};
  Hands player{game, realm};
  const auto countRows = [&](const std::string& list) {
    EXPECT_TRUE(player.GetsBackToTheMap()) << log.Text();
    GlobalDataCache::ClearCache();
    player.Do(list, "");
    game.driver.RunFor(1);
    EXPECT_EQ(player.Words().find("Nobody is here"), std::string::npos) << "the members are still loading";
    player.Settle();
    int rows = 0;
    game.Front().ForEachInChildren<ScrollViewContentCell>([&](auto& cell) { rows += cell.Object().ActiveInTree(); });
    return rows;
  };
  for (const auto& [list, request] : lists) {
    SCOPED_TRACE(list);
    if (list == std::string_view("GuildSearch"))  // it closes as soon as the player has a guild
      realm.WithPlayers(
          [](realm::Players& players) { players.guilds.Leave(*players.Find(LocalPlayer().KesplayerGukey())); });
    const int rows = countRows(list);
    EXPECT_GT(rows, 1);
    for (const std::string fault : {"drop:", "hangup:"}) {
      realm.Disturb(realm::Fault::Parse(fault + request));
      EXPECT_EQ(countRows(list), rows) << fault << player.Words();
      EXPECT_EQ(realm.Calm(), 0U);
    }
  }
}

}  // namespace
}  // namespace corvane
