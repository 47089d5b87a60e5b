#include "realm/game/GuildWars.h"

#include "protocol/guild.h"
#include "protocol/mission.h"
#include "protocol/performance.h"
#include "realm/RealmTest.h"
#include "realm/game/Vouchers.h"
#include "realm/game/WarTimetable.h"
#include "realm/game/WarWounds.h"

namespace corvane::realm {
namespace {

class GuildWarsTest : public RealmTest {
 protected:
  using Wars = GuildWars<FirstWar>;
  using War = GuildWar<FirstWar>;

  static Wars& WarsOf(Players& players) { return *std::get<std::shared_ptr<Wars>>(players.wars); }
  static realm::Player& Member(Players& players, const char* guild, const char* device = "device") {
    realm::Player& player = players.OfDevice(device);
    players.guilds.Join(player, *players.guilds.Find(guild), QxGuild_Grade::member);
    player.Of<Vouchers>().clear();  // gifts for new players
    return player;
  }
  static void SkipMinutes(std::int32_t minutes) { Clock::Skip(TimeSpan::FromMinutes(minutes)); }
  /// Lists the contents of all letters.
  static std::string Letters(realm::Player& player) {
    std::string letters;
    for (const Voucher& voucher : player.Of<Vouchers>())
      letters += std::to_string(voucher.contents.quantity) + ' ' + voucher.contents.key + ", ";
    return letters;
  }
};

TEST_F(GuildWarsTest, TheEndOfTheFightCountsEverythingOnceAndSendsTheRewards) {
  realm.WithPlayers([](Players& players) {
    realm::Player& player = Member(players, "Lamplighters");
    Wars& wars = WarsOf(players);
    War& war = wars.Of(player);
    QxGuildWar_Node_UnclaimedBanners& banners = war.territories[4].nodes[0].unclaimedBanners.emplace_back();
    banners.playerID = player.id;
    banners.banners = 5000;
    war.counted = war.FightEnd();  // nobody earns more
    war.ArtifactPointsOf(player) = 250;
    player.Of<WarNotices<FirstWar>>().events.emplace_back().timestamp = Now();
    SkipMinutes(WarTimetable::prepMinutes + WarTimetable::battleMinutes);
    for (int i = 0; i < 2; ++i) {
      const auto state = wars.StateOf<QxGuildWar_RefreshStateResponse>(player);
      EXPECT_EQ(state.war.guilds.front().score, 5000);
      EXPECT_EQ(Letters(player), "10 guild_currency, 1000 soft_currency, 2 artifact_core, ");
    }
    EXPECT_THROW(wars.Of(Member(players, "Paper Boats", "late")), Refusal) << "nothing is left to fight for";
    SkipMinutes(WarTimetable::postMinutes + WarTimetable::pauseMinutes);
    EXPECT_TRUE(wars.StateOf<QxGuildWar_RefreshStateResponse>(player).events.empty()) << "the next war has begun";
  });
}

TEST_F(GuildWarsTest, MembersWhoAreTooLateForAWarGetTheNextOneWhenItBegins) {
  RawClient client = Player();
  realm.WithPlayers([](Players& players) { Member(players, "Lamplighters"); });
  QxGuildWar_GetStateRequest first;
  QxGuildWar2_GetStateRequest second;
  SkipMinutes(WarTimetable::prepMinutes + WarTimetable::battleMinutes - 8);
  for (QxServerRequest* ask : {static_cast<QxServerRequest*>(&first), static_cast<QxServerRequest*>(&second)})
    for (int i = 0; i < 2; ++i) EXPECT_EQ(client.Ask(*ask)->failReasonStr, "guildwar_not_active_message");
  SkipMinutes(8 + WarTimetable::postMinutes + WarTimetable::pauseMinutes);
  for (int i = 0; i < 2; ++i) realm.WithPlayers([](Players&) {});  // the second call waits for the timers
  client.Send(QxPerformance_PingRequest());
  int firstWars = 0, secondWars = 0;
  for (auto message = client.Next(); message && !dynamic_cast<QxServerResponse*>(message.get());
       message = client.Next()) {
    firstWars += dynamic_cast<const QxGuildWar_RefreshStateMessage*>(message.get()) != nullptr;
    secondWars += dynamic_cast<const QxGuildWar2_RefreshStateMessage*>(message.get()) != nullptr;
  }
  EXPECT_EQ(firstWars, 1);
  EXPECT_EQ(secondWars, 1);
}

TEST_F(GuildWarsTest, RivalsFightWhileTheComputerSleeps) {
  realm.WithPlayers([](Players& players) {
    realm::Player& player = Member(players, "Lamplighters");
    const War& war = WarsOf(players).Of(player);
    SkipMinutes(WarTimetable::prepMinutes + WarTimetable::battleMinutes);
    WarsOf(players).Of(player);
    EXPECT_GT(war.guilds.back().score, 0) << "the player's guild would win a draw";
  });
}

TEST_F(GuildWarsTest, AWarThatCannotBeFoughtBlocksNoOther) {
  realm.WithPlayers([](Players& players) {
    realm::Player& player = Member(players, "Lamplighters");
    War& war = WarsOf(players).Of(player);
    war.warMapID = "removed";  // by an update
    const QxGukey first = war.activityID;
    const std::string deeds = first.ToString() + "-guildwar-attacks-successful";
    players.scores.Add(deeds, "somebody", 1);
    SkipMinutes(WarTimetable::prepMinutes + WarTimetable::battleMinutes + WarTimetable::postMinutes +
                WarTimetable::pauseMinutes);
    EXPECT_NE(WarsOf(players).Of(player).activityID, first);
    EXPECT_TRUE(players.scores.Ranks(deeds, {}).empty()) << "deeds are only shown until the next war";
  });
}

TEST_F(GuildWarsTest, SeveralWarsSendNoMoreLettersThanOne) {
  realm.WithPlayers([](Players& players) {
    realm::Player& player = Member(players, "Lamplighters");
    Wars& wars = WarsOf(players);
    for (const char* letters : {"10 guild_currency, 1000 soft_currency, ", "20 guild_currency, 2000 soft_currency, "}) {
      wars.Of(player).GuildOf(player).score = 5000;
      SkipMinutes(WarTimetable::prepMinutes + WarTimetable::battleMinutes);
      wars.Of(player);
      EXPECT_EQ(Letters(player), letters);
      SkipMinutes(WarTimetable::postMinutes + WarTimetable::pauseMinutes);
    }
    const std::string amount = player.Of<Vouchers>().back().record.serializedItemJSON;
    EXPECT_NE(amount.find("2000"), std::string::npos) << "what the player sees: " << amount;
  });
}

TEST_F(GuildWarsTest, PlayersOfDifferentGuildsFightSeparateWarsAndRivalsAreRewardedOnce) {
  realm.WithPlayers([](Players& players) {
    const realm::Player* rival = *std::ranges::find(
        players.Inhabitants(), players.guilds.Find("Salt and Smoke")->guildID, &realm::Player::guild);
    realm::Player &one = Member(players, "Lamplighters"), &other = Member(players, "Paper Boats", "other");
    Wars& wars = WarsOf(players);
    const War &first = wars.Of(one), &second = wars.Of(other);
    EXPECT_EQ(std::ranges::count(first.guilds, other.guild, &QxGuildWar_GuildInfo::guildID), 0);
    EXPECT_EQ(std::ranges::count(second.guilds, one.guild, &QxGuildWar_GuildInfo::guildID), 0);
    ASSERT_EQ(std::ranges::count(second.guilds, rival->guild, &QxGuildWar_GuildInfo::guildID), 1);
    SkipMinutes(WarTimetable::prepMinutes + WarTimetable::battleMinutes);
    wars.Of(one);
    const std::string letters = Letters(*players.Find(rival->id));
    EXPECT_EQ(std::ranges::count(letters, 'g'), 1) << letters;
  });
}

TEST_F(GuildWarsTest, BannersCountTwiceInTheLastHalfHour) {
  realm.WithPlayers([](Players& players) {
    realm::Player& player = Member(players, "Lamplighters");
    Wars& wars = WarsOf(players);
    War& war = wars.Of(player);
    for (const auto& [minutes, banners] : {std::pair(89, 3), {2, 6}}) {
      SkipMinutes(minutes);
      const std::int32_t before = war.GuildOf(player).score;
      wars.Conquer(player, war, war.Territory("2").nodes.front());
      EXPECT_EQ(war.GuildOf(player).score - before, banners) << minutes;
    }
  });
}

TEST_F(GuildWarsTest, GuildMatesAttack) {
  realm.WithPlayers([](Players& players) { WarsOf(players).Of(Member(players, "Lamplighters")); });
  const auto attacks = [this] {
    return realm.WithPlayers([](Players& players) {
      const War& war = WarsOf(players).All().front();
      const auto board =
          war.activityID.ToString() + '-' + std::string(QxGuildWar_Definitions::GUILDWAR_LEADERBOARD_ATTACKS);
      return std::ranges::count_if(players.scores.Ranks(board, Scores::PeriodOf(board, Now())), [&](const auto& rank) {
        return players.Find(rank.entityID)->guild == war.guilds.front().guildID;
      });
    });
  };
  for (int i = 0; i < 240 && attacks() == 0; ++i) Clock::Skip(TimeSpan::FromSeconds(30));
  EXPECT_GT(attacks(), 0);
}

TEST_F(GuildWarsTest, GuardsKeepTheirWounds) {
  realm.WithPlayers([](Players& players) {
    realm::Player& player = Member(players, "Lamplighters");
    GuildWar<SecondWar>& war = std::get<1>(players.wars)->Of(player);
    QxGuildWar2_Node& post = war.Territory("2").nodes[0];
    QxGuildWar2_BattleResultsRequest lost;
    lost.enemyCharacterDamage = {0.25f, 1, 0};
    for (int i = 0; i < 2; ++i) TakeWounds(war, post, player, lost);
    ASSERT_EQ(post.controllingTeamDamageData.size(), 3u);
    EXPECT_FLOAT_EQ(HealthOf(post.controllingTeamDamageData[0]), 0.5f);
    EXPECT_FLOAT_EQ(HealthOf(post.controllingTeamDamageData[1]), 0);
  });
}

TEST_F(GuildWarsTest, ClientsLearnAtLoginWhichHeroesAreBusy) {
  RawClient client = Player();
  const QxGukey hero = realm.WithPlayers([](Players& players) {
    realm::Player& player = Member(players, "Lamplighters");
    QxGuildWar_Node& node = WarsOf(players).Of(player).territories.front().nodes.back();
    node.controllingPlayerID = player.id;
    node.controllingTeamIDs = {player.heroes.front().uniqueID};
    std::get<std::shared_ptr<GuildWars<SecondWar>>>(players.wars)->Of(player);
    return node.controllingTeamIDs.front();
  });
  QxGuildWar_GetStateRequest ask;
  ask.requestId = 1;
  client.Send(ask);
  std::string received;
  while (const auto message = client.Next()) {
    if (dynamic_cast<QxGuildWar2_RefreshStateMessage*>(message.get())) received += "second war, ";
    if (dynamic_cast<QxGuildWar_RefreshStateResponse*>(message.get())) received += "first war, ";
    const auto* busy = dynamic_cast<QxGuildWar_RefreshOccupiedIDsMessage*>(message.get());
    if (busy && busy->ids == std::vector{hero}) received += "heroes";
    if (busy) break;
  }
  EXPECT_EQ(received, "second war, first war, heroes");
}

TEST_F(GuildWarsTest, FormerMembersHaveTheirHeroesBackEvenInARivalGuild) {
  RawClient client = Player();
  QxGuild_RemoveGuildMembersRequest leave;
  const auto isBusy = [&](auto kind) {
    return realm.WithPlayers([&](Players& players) {
      realm::Player& player = players.OfDevice("device");
      return std::get<std::shared_ptr<GuildWars<decltype(kind)>>>(players.wars)
          ->Of(player)
          .AnyBusy({player.heroes[0].uniqueID, player.heroes[1].uniqueID}, "");
    });
  };
  realm.WithPlayers([&](Players& players) {
    realm::Player& player = Member(players, "Lamplighters");
    leave.playerIDs = {player.id.ToString()};
    const auto defend = [&](auto& wars) {
      auto& node = wars.Of(player).territories.front().nodes.back();
      node.controllingPlayerID = player.id;
      node.controllingTeamIDs = {player.heroes[0].uniqueID};
    };
    std::apply([&](const auto&... wars) { (defend(*wars), ...); }, players.wars);
    auto& deployed = std::get<1>(players.wars)->Of(player).territories[1].deployedAirships.emplace_back();
    deployed.playerID = player.id;
    deployed.participantIDs = {player.heroes[1].uniqueID};
  });
  EXPECT_TRUE(isBusy(FirstWar()) && isBusy(SecondWar()));
  ASSERT_TRUE(client.Ask(leave)->success);
  realm.WithPlayers([](Players& players) {
    Member(players, players.guilds.Find(WarsOf(players).All().front().guilds[1].guildID)->name.c_str());
  });
  EXPECT_FALSE(isBusy(FirstWar()) || isBusy(SecondWar()));
}

TEST_F(GuildWarsTest, TheRatingOfTheGuildDecidesItsTier) {
  const struct {
    const char *guild, *tier;
    std::int32_t rating;
  } cases[] = {{"Lamplighters", "war_tier_4", 9000}, {"Paper Boats", "war_tier_2", 1499}};
  realm.WithPlayers([&](Players& players) {
    for (const auto& its : cases) {
      realm::Player& player = Member(players, its.guild, its.guild);
      players.scores.Set(std::string(QxLeaderboard_Definitions::GLOBAL_GUILD_WAR_RATING_LEADERBOARD_ID),
                         player.guild.ToString(), its.rating);
      EXPECT_EQ(WarsOf(players).Of(player).warTierID, its.tier);
    }
  });
}

TEST_F(GuildWarsTest, RivalsLandEvenIfThePlayerHasLeftTheGuild) {
  const auto flights = [this] {
    return realm.WithPlayers([](Players& players) {
      return std::get<std::shared_ptr<GuildWars<SecondWar>>>(players.wars)->All().front().deployingAirships;
    });
  };
  const auto goOn = [this] {
    Clock::Skip(TimeSpan::FromSeconds(30));
    for (int i = 0; i < 2; ++i) realm.WithPlayers([](Players&) {});  // the second call waits for the timers
  };
  realm.WithPlayers([](Players& players) {
    realm::Player& player = players.OfDevice("device");
    players.guilds.Join(player, *players.guilds.Find("Lamplighters"), QxGuild_Grade::member);
    std::get<std::shared_ptr<GuildWars<SecondWar>>>(players.wars)->Of(player);
  });
  for (int i = 0; i < 60 && flights().empty(); ++i) goOn();
  ASSERT_FALSE(flights().empty());
  const QxGukey airship = flights().front().airshipID;
  realm.WithPlayers([](Players& players) { players.guilds.Leave(players.OfDevice("device")); });
  for (int i = 0; i < 7; ++i) goOn();
  EXPECT_EQ(std::ranges::count(flights(), airship, &QxGuildWar2_DeployingAirshipTask::airshipID), 0);
}

TEST_F(GuildWarsTest, AFortHelpsDefenders) {
  realm.WithPlayers([](Players& players) {
    for (realm::Player* rival : players.Inhabitants())
      for (QxItem_HeroItem& hero : rival->heroes) hero.xp = 250;
    realm::Player& player = Member(players, "Lamplighters");
    player.heroes.front().xp = 900;  // four attackers are a little stronger
    for (QxGuildWar_Territory& territory : WarsOf(players).Of(player).territories) {
      territory.fortBuilt = true;
      for (QxGuildWar_Node& node : territory.nodes) {
        node.controllingGuildID = player.guild;
        node.controllingPlayerID = player.id;
        node.controllingTeamIDs = {player.heroes.front().uniqueID};
      }
    }
  });
  const auto attacks = [this] {
    return realm.WithPlayers(
        [](Players& players) { return players.OfDevice("device").Of<WarNotices<FirstWar>>().events; });
  };
  for (int i = 0; i < 240 && attacks().empty(); ++i) Clock::Skip(TimeSpan::FromSeconds(30));
  ASSERT_FALSE(attacks().empty());
  EXPECT_TRUE(attacks().front().defenseSuccess);
}

TEST_F(GuildWarsTest, SlowerMembersLearnWhatTheirGuildHasAlready) {
  RawClient client = Player();
  QxGuildWar_BuildFortRequest fort;
  realm.WithPlayers([&](Players& players) {
    realm::Player& player = Member(players, "Lamplighters");
    fort.territoryID = WarsOf(players).Of(player).territories.front().territoryID;
    WarsOf(players).Seize(player, fort.territoryID);
    player.currencies["guild_war_energy"] = 2;
    player.Earn("hard_currency", 100);
  });
  SkipMinutes(WarTimetable::prepMinutes);
  QxGuildWar_BuyBoosterRequest boost;
  boost.boostID = "damage";
  const std::pair<QxServerRequest*, const char*> cases[] = {{&fort, "guildwar_error_fort"},
                                                            {&boost, "guildwar_error_boosted"}};
  for (const auto& [ask, reason] : cases) {
    EXPECT_EQ(client.Ask(*ask)->failReasonStr, "");
    EXPECT_EQ(client.Ask(*ask)->failReasonStr, reason);
  }
}

TEST_F(GuildWarsTest, VictoriesOfFormerMembersTakeNothing) {
  RawClient client = Player();
  QxGuildWar_BeginMissionRequest begin;
  const auto attacked = [&](Players& players) -> QxGuildWar_Node& {
    return WarsOf(players).All().front().Territory("2").nodes.front();
  };
  realm.WithPlayers([&](Players& players) {
    realm::Player& player = Member(players, "Lamplighters");
    WarsOf(players).Of(player);
    player.currencies["guild_war_energy"] = 1;
    begin.characterIDs = {player.heroes.front().uniqueID};
    begin.nodeID = attacked(players).nodeID;
    begin.nodeVersionNumber = attacked(players).versionNumber;
  });
  SkipMinutes(WarTimetable::prepMinutes);
  const auto begun = client.Ask<QxGuildWar_BeginMissionResponse>(begin);
  ASSERT_TRUE(begun->success) << begun->failReasonStr;
  // The player joins a rival of the same war.
  realm.WithPlayers([](Players& players) {
    Member(players, players.guilds.Find(WarsOf(players).All().front().guilds[1].guildID)->name.c_str());
  });
  QxMission_MissionResultsRequest results;
  results.ticket = begun->missionInfo.ticket.ticket;
  results.result = QxMission_MissionResult::Victory;
  EXPECT_EQ(client.Ask<QxMission_MissionResultsResponse>(results)->failReasonStr, "guild_kicked_message");
  EXPECT_TRUE(realm.WithPlayers([&](Players& players) { return attacked(players).controllingGuildID.IsEmpty(); }));
}

}  // namespace
}  // namespace corvane::realm
