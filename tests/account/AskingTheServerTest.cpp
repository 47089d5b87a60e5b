/*
 * Plays the server for requests that the account and its caches send. A test starts one or more
 * calls, steps the driver so that the request goes out, answers it, and steps on until the
 * callbacks have run. Many callbacks write short codes into a string, so that one comparison
 * covers the order, success and content of the answers. Calls served from a cache need no answer.
 */
#include "ServerTest.h"
#include "account/AccountGuild.h"
#include "account/GlobalDataCache.h"
#include "account/LeaderboardDataSource.h"
#include "account/PlayerGuild.h"
#include "account/events.h"
#include "account/items/Equipment.h"
#include "battle/units/Character.h"
#include "protocol/leaderboard.h"
#include "protocol/pvp.h"
#include "session/Dialogs.h"

namespace corvane {
namespace {

class AskingTheServerTest : public ServerTest {
 protected:
  // The cache is shared by all tests in the process, so players from an earlier one could
  // otherwise be found here and no request would go out.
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

TEST_F(AskingTheServerTest, PlayersRequestedTogetherAreLoadedTogether) {
  std::string told;
  // Writes a success as its names in brackets, with '-' for a player who was not found, and a
  // failure as '!'.
  const auto tell = [&told](bool success, const auto& results) {
    told += success ? '(' : '!';
    for (const auto* summary : results) told += summary ? summary->accountName : "-";
    told += success ? ")" : "";
  };
  GlobalDataCache::getPlayerData({ID(2)}, tell, TapShieldType::None);
  driver.Step();
  GlobalDataCache::getPlayerData({ID(2), ID(3), ID(4)}, tell, TapShieldType::None);
  // Neither an empty ID nor one of zeros can be asked for, so this call fails at once, before the
  // others are answered.
  GlobalDataCache::getPlayerData({"", std::string(32, '0')}, tell, TapShieldType::None);
  EXPECT_EQ(told, "!");
  // Requests are collected for a few steps. The two calls name players 2, 3 and 4, with 2 twice,
  // and so become a single request for three IDs.
  Steps(8);
  QxAccount_GetPlayerSummaryResponse response;
  response.summaries = {Summary(3, "Cyd"), Summary(2, "Bo")};
  EXPECT_EQ(Answer<QxAccount_GetPlayerSummaryRequest>(response).playerIDs.size(), 3u);
  // "!(Bo)" has 5 characters, so a length above 6 means that the second callback has begun to
  // write too. Results come in the order asked, not in that of the response, and player 4, missing
  // from it, is null.
  StepUntil([&] { return told.size() > 6; });
  EXPECT_EQ(told, "!(Bo)(BoCyd-)");

  GlobalDataCache::getPlayerData({ID(3)}, tell, TapShieldType::None);  // cached by now
  EXPECT_EQ(told, "!(Bo)(BoCyd-)(Cyd)");

  // Clearing the cache drops the waiting request for player 4 and the stored summary of player 2,
  // so that the next request names player 2 alone.
  GlobalDataCache::getPlayerData({ID(4)}, tell, TapShieldType::None);
  GlobalDataCache::ClearCache();
  GlobalDataCache::getPlayerData({ID(2)}, tell, TapShieldType::None);
  Steps(8);
  EXPECT_EQ(Answer<QxAccount_GetPlayerSummaryRequest>(response).playerIDs, std::vector{ID(2)}) << "after a new login";
}

TEST_F(AskingTheServerTest, AGuildIsRequestedOnce) {
  int told = 0;
  // The three calls share one request: a single answer serves them all, and none is left in
  // progress afterwards.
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

TEST_F(AskingTheServerTest, DuelTeamsAreCachedUntilCleared) {
  std::string told;
  const auto ask = [&](std::initializer_list<std::uint64_t> players) {
    std::vector<std::string> ids;
    for (const std::uint64_t player : players) ids.push_back(ID(player));
    GlobalDataCache::getPlayerDuelingTeamData(
        ids,
        [&](bool success, const auto& teams) {
          told += success ? 'y' : 'n';
          for (const auto* team : teams) told += team ? team->playerID.back() : '-';
        },
        TapShieldType::None);
  };
  const auto answer = [&](std::uint64_t player, bool success) {
    QxPVP_GetPVPTeamsResponse response;
    response.playerTeams.emplace_back().playerID = ID(player);
    const std::size_t before = told.size();
    EXPECT_EQ(Answer<QxPVP_GetPVPTeamsRequest>(response, success).playerIDs, std::vector{ID(player)});
    StepUntil([&] { return told.size() > before; });
  };
  ask({2});
  answer(2, true);
  ask({3, 2});
  answer(3, false);
  ask({2});
  GlobalDataCache::clearDuelingTeamCacheForPlayer(ID(2));
  ask({2});
  answer(2, true);
  // In order: y2 loaded, n-2 for the refused request, where player 2 still comes from the cache,
  // y2 from the cache, and y2 loaded again after the clearing.
  EXPECT_EQ(told, "y2n-2y2y2");
}

TEST_F(AskingTheServerTest, TheGuildFollowsTheServer) {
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
    account().Get<AccountGuild>().reloadGuildInformation([&](bool answered) { told += answered ? 'y' : 'n'; });
    say(guild, success);
    StepUntil([&] { return told.size() > before; });
  };
  std::string membership;
  const Subscription changes = EventManager::Listen<GuildMembershipChanged>(
      [&](const GuildMembershipChanged& event) { membership += event.added ? '+' : '-'; });
  reload(Guild({{1, "member"}, {2, "owner"}}));
  EXPECT_EQ(account().Get<AccountGuild>().guildGrade(), "member");
  EXPECT_EQ(account().Get<AccountGuild>().guildLeaderGukey(), ID(2));
  EXPECT_FALSE(account().Get<AccountGuild>().HasGuildOfficerPriviledges());
  reload({}, false);  // a refused request changes nothing
  EXPECT_TRUE(account().Get<AccountGuild>().HasGuild());

  // The message is sent without a grade; it makes the client ask for its guild again, and the new
  // grade comes with the answer. No reload callback runs here, so the loop waits for the grade
  // itself.
  for (const char* grade : {"officer", "owner"}) {
    Push(QxGuild_GuildGradeChangedMessage());
    say(Guild({{1, grade}}));
    StepUntil([&] { return account().Get<AccountGuild>().guildGrade() == grade; });
  }
  // Of the two promotions, only the one to owner presents a message.
  EXPECT_EQ(shown->titles, "guild_promoted_owner_title");

  reload({});
  EXPECT_FALSE(account().Get<AccountGuild>().HasGuild());
  EXPECT_EQ(account().Get<AccountGuild>().guildGrade(), "");
  reload({});  // nothing new
  EXPECT_EQ(told, "ynyy");
  // Joining and leaving count once each; the refused request, the new grades and the second empty
  // guild raise no event.
  EXPECT_EQ(membership, "+-");
  Dialogs::SetCurrent(nullptr);
}

TEST_F(AskingTheServerTest, ALeaderboardIsLoadedOnceForAllCallers) {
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
  // Waits for the request of the ranks to end, then for the one that loads the summaries of the
  // ranked players to begin.
  for (const std::size_t asked : {0, 1})
    StepUntil([&] { return CommsManager::Instance().TotalInProgressRequests() == asked; });
  QxAccount_GetPlayerSummaryResponse players;
  players.summaries = {Summary(2, "Bo")};
  Answer<QxAccount_GetPlayerSummaryRequest>(players);
  StepUntil([&] { return told.size() == 4; });
  EXPECT_EQ(told, "y1y1");
  board.loadTopRanksWithCallback(tell);  // still fresh
  Steps(3);
  EXPECT_EQ(told, "y1y1y1");
  // True forces a new request although the ranks are fresh. After its failure the callback gets
  // false, but the board keeps the one rank it had.
  board.loadTopRanksWithCallback(tell, true);
  driver.Step();
  Answer<QxLeaderboard_GetRankRequest>(ranks, false);
  StepUntil([&] { return told.size() == 8; });
  EXPECT_EQ(told, "y1y1y1n1");
}

TEST_F(AskingTheServerTest, HeroesInReserveAreLoadedOnDemand) {
  int told = 0;
  account().forceReserveBarracksLoaded([&] { ++told; });
  driver.Step();
  QxHero_BatchUpdateMessage batch;
  batch.heros = {Hero(10), Hero(11)};
  // Hero 10 is the one in reserve. Hero 11 is sent as active and ends up in neither list.
  batch.heros[0].isActive = false;
  // Sent before the answer, so that the heroes are in place when the callback runs.
  peer.Send(batch);
  Answer<QxHero_LoadReserveBarracksRequest>(QxHero_LoadReserveBarracksResponse());
  StepUntil([&] { return told == 1; });
  EXPECT_EQ(account().getAllInactiveHeroes().size(), 1u);
  EXPECT_TRUE(account().getAllHeroes().empty());
  account().forceReserveBarracksLoaded([&] { ++told; });
  EXPECT_EQ(told, 2);
}

TEST_F(AskingTheServerTest, EquipmentLoadedLaterHasItsJewels) {
  QxItem_HeroItem record = Hero(10);
  // The slot names a piece that the account does not have yet, which makes the equipment count as
  // not loaded.
  record.equippedSlots.emplace_back().itemID = Key(20);
  record.equippedSlots[0].slotType = QxEquipment_SlotType::helm;
  const auto hero = account().AddHero(record);
  ASSERT_FALSE(hero->HasLoadedEquipment());
  bool isLoaded = false;
  Character::LoadEquipmentIfNeeded({hero}, [&] { isLoaded = true; });
  driver.Step();

  QxEquipment_BatchUpdateMessage pieces;
  QxItem_EquipmentItem& helm = pieces.updatedEquipmentBatch.emplace_back();
  helm.type = QxItem_InventoryType::Equipment;
  helm.uniqueID = Key(20);
  helm.slotType = QxEquipment_SlotType::helm;
  // The helm arrives before its jewel and knows it by ID alone; the link to the jewel has to be
  // made later.
  helm.jewelSlots.emplace_back().jewelID = Key(30);
  peer.Send(pieces);
  QxEquipment_BatchJewelUpdateMessage jewels;
  QxItem_JewelItem& jewel = jewels.updatedJewelBatch.emplace_back();
  jewel.type = QxItem_InventoryType::Jewel;
  jewel.uniqueID = Key(30);
  peer.Send(jewels);
  Answer<QxHero_LoadBarracksEquipmentRequest>(QxHero_LoadBarracksEquipmentResponse());
  StepUntil([&] { return isLoaded; });
  const auto worn = hero->getEquipmentInSlot(QxEquipment_SlotType::helm);
  ASSERT_TRUE(worn);
  EXPECT_TRUE(worn->jewelSlots[0].jewel);
}

TEST_F(AskingTheServerTest, ANewNameShowsAtOnceAndARefusalRestoresTheOldOne) {
  std::string told;
  const auto rename = [&](const char* name, const char* nameOfServer, bool success) {
    account().RequestToUpdatePlayerName(
        name, [&](bool accepted, const std::string& reason) { told += accepted ? "yes " : reason + ' '; });
    EXPECT_EQ(account().AccountName(), name);
    const std::size_t before = told.size();
    QxAccount_UpdateAccountNameResponse response;
    // A refusal may carry the name the server holds or leave it empty; in both cases the client
    // must return to "Rowan", the last accepted name.
    response.accountName = nameOfServer;
    response.failReasonStr = success ? "" : "taken";
    Answer<QxAccount_UpdateAccountNameRequest>(response, success);
    StepUntil([&] { return told.size() > before; });
  };
  rename("Rowan", "Rowan", true);
  rename("Bo", "Rowan", false);
  EXPECT_EQ(account().AccountName(), "Rowan");
  rename("Cyd", "", false);
  EXPECT_EQ(account().AccountName(), "Rowan");
  EXPECT_EQ(told, "yes taken taken ");
}

}  // namespace
}  // namespace corvane
