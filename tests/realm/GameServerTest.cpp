#include "realm/game/GameServer.h"

#include "foundation/Clock.h"
#include "protocol/MessageClass.h"
#include "protocol/currency.h"
#include "protocol/friends.h"
#include "protocol/mission.h"
#include "protocol/performance.h"
#include "protocol/quest.h"
#include "realm/RealmTest.h"
#include "realm/game/QuestLog.h"
#include "realm/game/Rewards.h"
#include "support/Weekday.h"

namespace corvane::realm {
namespace {

using GameServerTest = RealmTest;

TEST_F(GameServerTest, RefusesClientsWithoutItsProtocolOrAToken) {
  RawClient stranger(realm.Address(), GamePort);
  EXPECT_EQ(Connect(stranger, "another")->statusCode, QxLogin_LoginStatus::STATUS_LOGIN_FAILED_INCOMPATIBLE_VERSION);
  EXPECT_EQ(LogIn(stranger), nullptr);  // the server has hung up

  RawClient client(realm.Address(), GamePort);
  const auto status = Connect(client, MessageRegistry::VersionFingerprint());
  EXPECT_EQ(status->statusCode, QxLogin_LoginStatus::STATUS_LOGIN_CONNECT_SUCCEEDED);
  EXPECT_EQ(status->serverHost, realm.Address());
  QxPerformance_PingRequest ping;
  EXPECT_FALSE(client.Ask(ping)->success);
  EXPECT_FALSE(LogIn(client, "")->success);
  EXPECT_TRUE(LogIn(client)->success);
  EXPECT_TRUE(client.Ask(ping)->success);
}

TEST_F(GameServerTest, LogsOutThePlayersOtherDevice) {
  RawClient first = Player();
  RawClient second = Player();
  const auto last = first.Next();
  ASSERT_NE(last, nullptr);
  EXPECT_EQ(dynamic_cast<QxLogin_ConnectStatusMessage&>(*last).statusCode,
            QxLogin_LoginStatus::STATUS_LOGGED_OUT_CONNECTED_ELSEWHERE);
  EXPECT_EQ(first.Next(), nullptr);
}

TEST_F(GameServerTest, AnswersEveryRequest) {
  RawClient client = Player();
  int answered = 0;
  for (std::uint32_t id = 1; id <= 0xFFFF; ++id) {
    const MessageClass* type = MessageRegistry::ForRealm(static_cast<std::uint16_t>(id));
    if (!type || !type->answer) continue;
    const auto request = type->make();
    const auto answer = client.Ask(dynamic_cast<QxServerRequest&>(*request));
    ASSERT_NE(answer, nullptr) << type->qualifiedName;
    EXPECT_EQ(&answer->GetClass(), type->answer) << type->qualifiedName;
    EXPECT_NE(answer->failReasonStr, "serverError") << type->qualifiedName;
    if (id == QxLogin_ConnectMessage::messageId) client = Player();
    ++answered;
  }
  EXPECT_GT(answered, 200);
}

TEST_F(GameServerTest, ProducesTheRequestedFaults) {
  RawClient client = Player();
  QxPerformance_PingRequest ping;
  realm.Disturb(Fault::Parse("refuse=soldOut:QxPerformance_PingRequest:2"));
  realm.Disturb(Fault::Parse("delay=0.05:QxPerformance_PingRequest"));
  EXPECT_EQ(client.Ask(ping)->failReasonStr, "soldOut");
  QxAccount_DateRequest date;
  EXPECT_TRUE(client.Ask(date)->success);  // the faults only affect pings
  EXPECT_EQ(client.Ask(ping)->failReasonStr, "soldOut");
  const double asked = Clock::Seconds();
  EXPECT_TRUE(client.Ask(ping)->success);
  EXPECT_GE(Clock::Seconds() - asked, 0.05);

  // Dropped and garbled answers must not damage later ones.
  for (const char* fault : {"drop", "garble"}) {
    realm.Disturb(Fault::Parse(fault));
    client.Send(ping);
    EXPECT_TRUE(client.Ask(date)->success) << fault;
  }
  realm.Disturb(Fault::Parse("push=QxLogin_HangUpMessage"));
  client.Send(ping);
  EXPECT_EQ(client.Next()->TypeId(), QxLogin_HangUpMessage::messageId);
  EXPECT_EQ(client.Next()->TypeId(), QxPerformance_PingResponse::messageId);
  realm.Disturb(Fault::Parse("hangup::-1"));
  EXPECT_EQ(client.Ask(ping), nullptr);

  for (const char* nonsense :
       {"", "explode", "delay", "delay=x", "drop:QxPerformance_PingResponse", "drop::two", "push"})
    EXPECT_THROW(Fault::Parse(nonsense), FormatError) << nonsense;
}

TEST_F(GameServerTest, AnswersAllRequestsOfTheLogin) {
  RawClient client = Player();
  QxAccount_AccountLoginDataRequest account;
  EXPECT_EQ(client.Ask<QxAccount_AccountLoginDataResponse>(account)->loginData.airships.size(), 3);
  QxWorldMap_LoginDataRequest world;
  const auto map = client.Ask<QxWorldMap_LoginDataResponse>(world)->loginData.map;
  ASSERT_EQ(map.storyRegions.size(), 1);
  EXPECT_EQ(map.storyRegions[0].currentDifficulty, "story_diff01");
  EXPECT_TRUE(map.mineRegion.isNull);
  EXPECT_FALSE(map.arenaRegion.isNull);

  // The heroes are sent before the answer.
  QxHero_HeroLoginDataRequest heroes;
  client.Send(heroes);
  const auto batch = client.Next();
  EXPECT_EQ(dynamic_cast<QxHero_BatchUpdateMessage&>(*batch).heros.size(), 7);
  EXPECT_EQ(dynamic_cast<QxHero_HeroLoginDataResponse&>(*client.Next()).teams[0].heroes.size(), 5);

  QxQuest_LoginDataRequest quests;
  const auto status = client.Ask<QxQuest_LoginDataResponse>(quests)->status;
  EXPECT_TRUE(status.introTutorialStatus.isStatusAtLogin);
  EXPECT_TRUE(std::ranges::count(status.activeInstances, "intro_battle_1", &QxQuest_QuestInstance::questKey));
  EXPECT_FALSE(std::ranges::count(status.activeInstances, "first_steps", &QxQuest_QuestInstance::questKey));

  // Friends are inhabitants with summaries, guilds and equipped heroes.
  QxFriends_ListFriendsRequest friends;
  const auto list = client.Ask<QxFriends_ListFriendsResponse>(friends);
  ASSERT_EQ(list->friends.size(), 5);
  EXPECT_EQ(list->friends[0].platformHero.equippedEquipment.size(), 6);
  QxGuild_GetGuildInfoRequest guild;
  guild.guildGukeys = {list->friends[0].accountSummary.lastGuildID};
  EXPECT_GT(client.Ask<QxGuild_GetGuildInfoResponse>(guild)->guilds.at(0).members.size(), 1);

  // The realm refuses requests for which an empty answer would look like a success.
  QxMission_BeginArenaBattleRequest battle;
  EXPECT_FALSE(client.Ask(battle)->success);
}

TEST_F(GameServerTest, FriendsSeeTheLentHeroAndFullFriendListsRefuseInvitations) {
  QxAccount_SetRepresentativeHeroRequest lend;
  QxFriends_CreateInvitationRequest invite;
  realm.WithPlayers([&](Players& players) {
    lend.heroID = players.OfDevice("device").heroes.back().uniqueID.ToString();
    invite.friendAccountGukey = players.Inhabitants().back()->id;
  });
  RawClient client = Player();
  EXPECT_TRUE(client.Ask(lend)->success);
  QxFriends_ListFriendsRequest friends;
  EXPECT_EQ(client.Ask<QxFriends_ListFriendsResponse>(friends)->localRepHero, lend.heroID);

  const auto answer = client.Ask<QxFriends_CreateInvitationResponse>(invite);
  EXPECT_FALSE(answer->success);
  EXPECT_EQ(answer->errorCode, "isFull");
  EXPECT_EQ(answer->errorAccountID, invite.friendAccountGukey.ToString());
}

TEST_F(GameServerTest, WhatWasDoneBeforeAQuestNeedNotBeDoneAgain) {
  const auto status = [this] {
    return realm.WithPlayers(
        [](Players& players) { return StatusOfQuests(players.OfDevice("device"), QuestNews::All); });
  };
  const auto countOf = [&](const char* key) -> std::string {
    const auto all = status();
    if (std::ranges::count(all.completedInstances, key) > 0) return "completed";
    const auto quest = std::ranges::find(all.activeInstances, key, &QxQuest_QuestInstance::questKey);
    return quest == all.activeInstances.end() ? "" : quest->questStatus;
  };
  realm.WithPlayers([](Players& players) {
    class Player& player = players.OfDevice("device");
    player.map.storyRegions[0].highestNode = 4;  // the fourth battle is won
    for (const char* key : {"intro_battle_2", "equip_hero"})
      player.Of<QuestLog>().quests[key].state = QuestState::Rewarded;
    for (int i = 0; i < 3; ++i) Score(player, QxQuest_ObjectiveType::NodeDefeat, "story_1_3");
  });
  EXPECT_EQ(countOf("first_steps"), "2");
  EXPECT_EQ(countOf("harbour_master"), "0");
  realm.WithPlayers([](Players& players) {
    class Player& player = players.OfDevice("device");
    player.map.storyRegions[0].highestNode = 5;
    player.map.storyRegions[0].completedDifficulties = {"story_diff01"};
    players.guilds.Join(player, *players.guilds.Find(players.guilds.begin()->guildID), QxGuild_Grade::member);
    player.Of<QuestLog>().quests["first_steps"].state = QuestState::Rewarded;
    Grant(player, {}, 42000);
  });
  EXPECT_EQ(countOf("rescue_pim"), "completed");
  EXPECT_EQ(countOf("side_guild_join"), "completed");
  EXPECT_EQ(countOf("harbour_master"), "completed");
  EXPECT_EQ(countOf("story_2_done"), "");
}

TEST_F(GameServerTest, QuestsOfEventsReturnWithTheEvent) {
  const auto isDone = [this] {
    return realm.WithPlayers([](Players& players) {
      class Player& player = players.OfDevice("device");
      Grant(player, {}, 42000);
      Score(player, QxQuest_ObjectiveType::HeroEvolve, "all");
      return player.Of<QuestLog>().quests["limited_rising_stars"].state;
    });
  };
  const auto state = [this] {
    return realm.WithPlayers([](Players& players) {
      class Player& player = players.OfDevice("device");
      BeginDay(player);
      return player.Of<QuestLog>().quests["limited_rising_stars"].state;
    });
  };
  SkipTo(DayOfWeek::Sunday);
  EXPECT_EQ(isDone(), QuestState::Completed);
  SkipTo(DayOfWeek::Monday);
  EXPECT_EQ(state(), QuestState::Completed) << "the reward can still be collected";
  SkipTo(DayOfWeek::Sunday);
  EXPECT_EQ(state(), QuestState::Open);
}

TEST_F(GameServerTest, GrantsTheBonusesOfAccountLevels) {
  realm.WithPlayers([](Players& players) {
    class Player& player = players.OfDevice("device");
    Grant(player, {}, 2810);
    ASSERT_EQ(AccountLevel(player), 10);
    EXPECT_EQ(player.Perk(QxAccount_PerkType::MaxEnergy), 70);
    EXPECT_EQ(player.Perk(QxAccount_PerkType::MaxHerosIncrease), 4);
    EXPECT_EQ(player.account.airships.size(), 4);
  });
}

TEST_F(GameServerTest, RefillsEnergyWithTime) {
  RawClient client = Player();
  QxAccount_CurrencyLoginDataRequest currencies;
  ASSERT_TRUE(client.Ask(currencies)->success);
  realm.WithPlayers([](Players& players) { players.OfDevice("device").Pay("energy", 10); });
  Clock::Skip(TimeSpan::FromMinutes(16));
  const auto now = client.Ask<QxAccount_CurrencyLoginDataResponse>(currencies);
  std::map<std::string, std::int64_t> balances;
  for (const auto& pair : now->loginData.accountCurrencyData.currencyPairs)
    balances[pair.currencyKey] = pair.currencyAmount;
  EXPECT_EQ(balances["energy"], 53);  // one in five minutes
}

TEST_F(GameServerTest, TellsFromWhenEnergyRefillsIfItWasFull) {
  RawClient client = Player();
  QxAccount_CurrencyLoginDataRequest currencies;
  ASSERT_TRUE(client.Ask(currencies)->success);
  Clock::Skip(TimeSpan::FromMinutes(16));
  QxCurrency_VerifyCurrencyRequest verify;
  client.Send(verify);
  ASSERT_TRUE(client.Ask(currencies)->success);
  const DateTime paid = Now();
  realm.WithPlayers([](Players& players) { players.OfDevice("device").Pay("energy", 10); });
  client.Send(verify);
  const auto told = client.Await<QxCurrency_UpdateEnergyTimerMessage>();
  ASSERT_TRUE(told);
  EXPECT_LT((paid - told->lastEnergyTickDate).TotalSeconds(), 60);
}

TEST_F(GameServerTest, FillsEnergyUpForGems) {
  RawClient client = Player();
  realm.WithPlayers([](Players& players) { players.OfDevice("device").Pay("energy", 21); });
  QxCurrency_RefillEnergyRequest refill;
  EXPECT_TRUE(client.Ask(refill)->success);
  EXPECT_FALSE(client.Ask(refill)->success);  // it is full
  realm.WithPlayers([](Players& players) {
    EXPECT_EQ(players.OfDevice("device").Balance("energy"), 60);
    EXPECT_EQ(players.OfDevice("device").Balance("hard_currency"), 490);  // half a gem each, 10.5 rounded to even
    players.OfDevice("device").Pay("energy", 60);
    players.OfDevice("device").Pay("hard_currency", 490);
  });
  EXPECT_EQ(client.Ask(refill)->failReasonStr, "store_insufficient_currency");
}

}  // namespace
}  // namespace corvane::realm
