#include "protocol/coop.h"
#include "protocol/multiplayer.h"
#include "realm/RealmTest.h"
#include "realm/answers/Dungeons.h"
#include "realm/game/NewItems.h"

namespace corvane::realm {
namespace {

using Report = QxCoop_ReportReplayCompletedRequest;

class CoopRoomsTest : public RealmTest {
 protected:
  CoopRoomsTest()
      : RealmTest({.newPlayer = R"({"guild": {"name": "Lamplighters"},
                                    "currencies": {"coop_dungeon_energy": 1, "hard_currency": 500},
                                    "dungeons": [{"key": "coop_dungeon_1", "floors": 1}],
                                    "heroes": [{"key": "knight_fire"}, {"key": "reedbow_nature"}]})"}) {}

  template <class Read>
  auto Of(const char* device, Read read) {
    return realm.WithPlayers([&](Players& players) { return read(players.OfDevice(device)); });
  }
  QxGukey IDOf(const char* device) {
    return Of(device, [](const realm::Player& player) { return player.id; });
  }
  static auto Open(RawClient& leader) {
    QxMultiplayer_StartMultiplayerRequest ask;
    ask.gameType = QxMultiplayer_GameTypes::COOP_2VBOSS;
    ask.missionXML = "mission_coop_dungeon_1";
    return leader.Ask<QxMultiplayer_MultiplayerSessionReadyResponse>(ask);
  }
  auto Join(RawClient& client, const char* leader) {
    QxMultiplayer_JoinMultiplayerWithLeaderRequest ask;
    ask.leaderGukey = IDOf(leader);
    return client.Ask<QxMultiplayer_MultiplayerSessionReadyResponse>(ask);
  }
  auto Begin(RawClient& client, const char* device) {
    QxCoop_BeginCoopRequest ask;
    ask.nodeKey = "coop_dungeon_1_2";
    Of(device, [&](const realm::Player& player) {
      ask.regionID = player.map.coopRegions.at(0).regionID;
      ask.characterIDs = {player.heroes.at(0).uniqueID};
    });
    return client.Ask<QxCoop_BeginCoopResponse>(ask);
  }
  static auto Allies(RawClient& client) {
    QxCoop_GetAsyncCoopAlliesRequest ask;
    return client.Ask<QxCoop_GetAsyncCoopAlliesResponse>(ask)->allies;
  }
  /// Returns the request of the leader for one run with this ally.
  QxCoop_BeginRaidRequest Raid(const QxCoop_Ally& ally) {
    QxCoop_BeginRaidRequest ask;
    ask.ally = ally.team;
    ask.count = 1;
    Of("leader", [&](const realm::Player& player) {
      ask.regionID = player.map.coopRegions.at(0).regionID;
      ask.participants = {player.heroes.at(0).uniqueID};
    });
    return ask;
  }
  std::int32_t asked = 0;
  std::int32_t FloorsOf(const char* device) {
    return Of(device, [](const realm::Player& player) { return player.map.coopRegions.at(0).floorsDefeated; });
  }
};

TEST_F(CoopRoomsTest, HoldTwoPlayersAndCloseWhenTheLeaderLeaves) {
  RawClient leader = Player("leader"), guest = Player("guest"), third = Player("third");
  EXPECT_FALSE(Join(guest, "leader")->success) << "no room yet";
  ASSERT_TRUE(Open(leader)->success);
  const auto joined = Join(guest, "leader");
  ASSERT_TRUE(joined->success);
  EXPECT_EQ(joined->state.teams.size(), 2u);
  EXPECT_EQ(joined->state.leaderGukey, IDOf("leader"));
  EXPECT_EQ(Join(third, "leader")->failReasonStr, "multiplayer_room_is_full");

  leader.Send(QxMultiplayer_LeaveCurrentMultiplayerSessionRequest());
  EXPECT_EQ(guest.Await<QxMultiplayer_StateMessage>()->state.teams.size(), 1u);
  EXPECT_FALSE(Join(third, "leader")->success);
}

TEST_F(CoopRoomsTest, LosePlayersWhoRestartTheGameButNotThoseWithAnUnstableLine) {
  const auto pass = [&](int seconds) {
    for (int i = 0; i < seconds; ++i) {
      Clock::Skip(TimeSpan::FromSeconds(1));
      realm.WithPlayers([](Players&) {});  // runs everything that is due
    }
  };
  RawClient leader = Player("leader"), third = Player("third");
  ASSERT_TRUE(Open(leader)->success);
  leader.Send(QxMultiplayer_ReportTeamGukeysMessage());
  std::optional<RawClient> guest(Player("guest"));
  ASSERT_TRUE(Join(*guest, "leader")->success);
  for (int i = 0; i < 8; ++i) {
    guest.emplace(Player("guest"));
    guest->Send(QxMultiplayer_ReportTeamGukeysMessage());  // as the lobby does after each login
    guest->Await<QxMultiplayer_StateMessage>();
    guest.reset();
    pass(9);
  }
  EXPECT_EQ(Join(third, "leader")->failReasonStr, "multiplayer_room_is_full");

  guest.emplace(Player("guest"));
  pass(40);
  EXPECT_TRUE(Join(third, "leader")->success);
}

TEST_F(CoopRoomsTest, StartSoonerOnceBothAreReady) {
  RawClient leader = Player("leader"), guest = Player("guest");
  Open(leader);
  Join(guest, "leader");
  const DateTime never = leader.Await<QxMultiplayer_StateMessage>()->state.gameStartTime;
  leader.Send(QxMultiplayer_ReadyMessage());
  const DateTime late = leader.Await<QxMultiplayer_StateMessage>()->state.gameStartTime;
  guest.Send(QxMultiplayer_ReadyMessage());
  const DateTime soon = leader.Await<QxMultiplayer_StateMessage>()->state.gameStartTime;
  EXPECT_GT(soon, never);
  EXPECT_LT(soon, late);
}

TEST_F(CoopRoomsTest, OnlyTheLeadersReportDecidesTheBattle) {
  RawClient leader = Player("leader"), guest = Player("guest");
  Open(leader);
  Join(guest, "leader");
  ASSERT_TRUE(Begin(leader, "leader")->success);
  ASSERT_TRUE(Begin(guest, "guest")->success);
  EXPECT_TRUE(Begin(guest, "guest")->success) << "replaces the unfinished battle without another payment";
  Report report;
  report.result = QxMission_MissionResult::Victory;
  report.leaderID = IDOf("leader");
  guest.Send(report);
  report.leaderID = IDOf("guest");
  guest.Send(report);
  QxCoop_EndCoopRequest end;
  end.leaderID = IDOf("leader");
  EXPECT_FALSE(guest.Ask(end)->success) << "the leader has not reported a result";
  EXPECT_EQ(FloorsOf("guest"), 1);

  report.leaderID = IDOf("leader");
  leader.Send(report);
  const auto told = guest.Await<QxCoop_ReportReplayCompletedResponse>();
  ASSERT_TRUE(told);
  EXPECT_EQ(told->coopTask.result, QxMission_MissionResult::Victory);
  for (const char* device : {"leader", "guest"}) EXPECT_EQ(FloorsOf(device), 2) << device;
  EXPECT_TRUE(guest.Ask(end)->success);
  const auto gold = [&] { return Of("guest", [](realm::Player& player) { return player.Balance("soft_currency"); }); };
  const auto once = gold();
  EXPECT_GT(once, 0);
  guest.Ask(end);
  EXPECT_EQ(gold(), once);
}

TEST_F(CoopRoomsTest, ASlowGuestSharesTheVictoryAfterTheLeaderHasMovedOn) {
  RawClient leader = Player("leader"), guest = Player("guest");
  Open(leader);
  Join(guest, "leader");
  ASSERT_TRUE(Begin(leader, "leader")->success);
  Report report;
  report.result = QxMission_MissionResult::Victory;
  report.leaderID = IDOf("leader");
  leader.Send(report);
  ASSERT_TRUE(Open(leader)->success);
  const auto begun = Begin(guest, "guest");
  ASSERT_TRUE(begun->success) << begun->failReasonStr;
  EXPECT_EQ(begun->coopTask.result, QxMission_MissionResult::Victory);
  EXPECT_EQ(begun->coopTask.teams.size(), 1u);
}

TEST_F(CoopRoomsTest, InhabitantsReplacePartnersAndDoNotLeaveReadyOnes) {
  RawClient client = Player("leader");
  const auto partnersAfter = [&](double seconds) {
    Clock::Skip(TimeSpan::FromSeconds(seconds));
    for (int round = 0; round < 2; ++round) realm.WithPlayers([](Players&) {});  // runs everything that is due
    QxMultiplayer_ReportTeamGukeysMessage ask;                                   // the answer describes the room
    ask.reportID.id = ++asked;
    client.Send(ask);
    while (const auto told = client.Await<QxMultiplayer_StateMessage>())
      if (told->state.reportID.id == asked + 1) return static_cast<int>(told->state.teams.size()) - 1;
    return -1;
  };
  Open(client);
  EXPECT_EQ(partnersAfter(5), 1);
  {
    RawClient guest = Player("guest");
    ASSERT_TRUE(Join(guest, "leader")->success);
    guest.Send(QxMultiplayer_LeaveCurrentMultiplayerSessionRequest());
    EXPECT_EQ(partnersAfter(0), 0);
  }
  EXPECT_EQ(partnersAfter(45), 1);

  const auto visit = [&](std::size_t mate) {
    QxMultiplayer_JoinMultiplayerWithLeaderRequest ask;
    ask.leaderGukey = realm.WithPlayers([mate](Players& players) { return players.Inhabitants()[mate]->id; });
    EXPECT_TRUE(client.Ask<QxMultiplayer_MultiplayerSessionReadyResponse>(ask)->success);
  };
  visit(0);
  EXPECT_EQ(partnersAfter(60), 1);
  client.Send(QxMultiplayer_LeaveCurrentMultiplayerSessionRequest());
  visit(0);
  EXPECT_EQ(partnersAfter(60), 1) << "the first visit does not end the second one";
  client.Send(QxMultiplayer_ReadyMessage());
  EXPECT_EQ(partnersAfter(0), 1);
  EXPECT_EQ(partnersAfter(40), 1) << "a partner who is ready stays";
}

TEST_F(CoopRoomsTest, InhabitantsPlayWithAnotherPlayerOnceTheBattleHasBegun) {
  const auto visits = [&](RawClient& client) {
    QxMultiplayer_JoinMultiplayerWithLeaderRequest ask;
    ask.leaderGukey = realm.WithPlayers([](Players& players) { return players.Inhabitants().front()->id; });
    return client.Ask<QxMultiplayer_MultiplayerSessionReadyResponse>(ask)->success;
  };
  RawClient first = Player("leader"), second = Player("guest");
  ASSERT_TRUE(visits(first));
  ASSERT_TRUE(Begin(first, "leader")->success);
  EXPECT_TRUE(visits(second));
}

TEST_F(CoopRoomsTest, ReturningAnAllyAfterAResetGivesNoExtraUse) {
  RawClient client = Player("leader");
  const auto allies = [&] { return Allies(client); };
  ASSERT_FALSE(allies().empty());
  QxCoop_BeginRaidRequest begin = Raid(allies().front());
  ASSERT_TRUE(client.Ask<QxCoop_BeginRaidResponse>(begin)->success);
  EXPECT_EQ(allies().front().uses, 1);
  QxCoop_ResetAllyUsesRequest freeAll;
  ASSERT_TRUE(client.Ask<QxCoop_ResetAllyUsesResponse>(freeAll)->success);
  QxCoop_PreComputeRaidCompleteRequest giveUp;
  giveUp.regionID = begin.regionID;
  ASSERT_TRUE(client.Ask<QxCoop_PreComputeRaidCompleteResponse>(giveUp)->success);
  EXPECT_EQ(allies().front().uses, 0);
}

TEST_F(CoopRoomsTest, AlliesLendOthersIfTheChosenHeroesAreGone) {
  RawClient client = Player("leader"), ally = Player("guest");
  const auto lentHeroes = [&] {
    for (const QxCoop_Ally& its : Allies(client))
      if (its.team.ownerGukey == IDOf("guest")) return its.team.heroes.size();
    return std::size_t{0};
  };
  EXPECT_EQ(lentHeroes(), 2u);
  const QxGukey chosen = Of("guest", [](realm::Player& player) {
    return player.Of<Lending>().lent.emplace_back(player.heroes.at(1).uniqueID);
  });
  EXPECT_EQ(lentHeroes(), 1u);
  Of("guest", [&](realm::Player& player) {
    player.Remove({chosen});
    player.Add(NewHero(player.Data(), "xpmat_fire"));
  });
  EXPECT_EQ(lentHeroes(), 1u) << "the other hero, but no wisp";
}

TEST_F(CoopRoomsTest, ResultsOfARaidCanBeSentAgainAfterALostAnswer) {
  RawClient client = Player("leader");
  QxCoop_BeginRaidRequest begin = Raid(Allies(client).at(0));
  ASSERT_TRUE(client.Ask<QxCoop_BeginRaidResponse>(begin)->success);
  QxCoop_PreComputeRaidCompleteRequest fought;
  fought.regionID = begin.regionID;
  fought.results.emplace_back().battles.emplace_back().endDate = Now();
  const auto first = client.Ask<QxCoop_PreComputeRaidCompleteResponse>(fought);
  ASSERT_TRUE(first->success) << first->failReasonStr;
  fought.results.front().battles.front().result = QxMission_MissionResult::Victory;  // the client has fought again
  const auto second = client.Ask<QxCoop_PreComputeRaidCompleteResponse>(fought);
  EXPECT_TRUE(second->success) << second->failReasonStr;
  EXPECT_EQ(second->coopTask, first->coopTask);
}

TEST_F(CoopRoomsTest, FormerMembersLendNoTeam) {
  RawClient client = Player("leader");
  QxCoop_BeginRaidRequest begin = Raid(Allies(client).at(0));
  realm.WithPlayers([&](Players& players) { players.guilds.Leave(*players.Find(begin.ally.ownerGukey)); });
  EXPECT_EQ(client.Ask(begin)->failReasonStr, "coop_dungeon_err_ally_has_left");
}

}  // namespace
}  // namespace corvane::realm
