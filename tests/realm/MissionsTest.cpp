#include "protocol/mission.h"

#include "protocol/debug.h"
#include "protocol/guild.h"
#include "protocol/pathoftheancients.h"
#include "protocol/pvp.h"
#include "protocol/raid.h"
#include "protocol/worldmap.h"
#include "realm/RealmTest.h"
#include "realm/answers/Arena.h"
#include "realm/game/GuildWars.h"
#include "realm/game/QuestLog.h"
#include "realm/game/Tickets.h"
#include "realm/game/Vouchers.h"
#include "realm/game/WarTimetable.h"
#include "support/Weekday.h"

namespace corvane::realm {
namespace {

class MissionsTest : public RealmTest {
 protected:
  QxMission_BeginStoryMissionRequest Node(const std::string& region, int node) {
    QxMission_BeginStoryMissionRequest ask;
    ask.regionKey = region;
    ask.nodeKey = region + '_' + std::to_string(node);
    ask.characterIDs = realm.WithPlayers([](Players& players) { return players.OfDevice("device").teams[0].heroes; });
    return ask;
  }
  /// Asks for battles against the first node of the story, which the player must have won.
  QxWorldMap_RaidRegionRequest Raid(int battles) {
    QxWorldMap_RaidRegionRequest ask;
    ask.regionID =
        realm.WithPlayers([](Players& players) { return players.OfDevice("device").map.storyRegions.at(0).regionID; });
    ask.nodeKey = "story_1_1";
    ask.raidAmount = battles;
    ask.heroParticipantIDs = Node("story_1", 1).characterIDs;
    return ask;
  }
  /// Reports that all battles of the raid were won. Returns the raid with its rewards.
  QxWorldMap_RaidTask WinRaid(RawClient& client, const QxWorldMap_RaidRegionRequest& raid) {
    QxWorldMap_RaidCompletePrecomputeRequest ask;
    ask.regionID = raid.regionID;
    ask.results.resize(static_cast<std::size_t>(raid.raidAmount));
    for (auto& result : ask.results) result.result = QxMission_MissionResult::Victory;
    return client.Ask<QxWorldMap_RaidCompletePrecomputeResponse>(ask)->raidTask;
  }
  std::unique_ptr<QxMission_MissionResultsResponse> Fight(RawClient& client, const std::string& region, int node,
                                                          QxMission_MissionResult result) {
    auto ask = Node(region, node);
    const auto begun = client.Ask<QxMission_BeginStoryMissionResponse>(ask);
    EXPECT_TRUE(begun->success) << region << ' ' << node;
    EXPECT_NE(begun->missionInfo.missionXMLString.find("<mission>"), std::string::npos);
    QxMission_MissionResultsRequest results;
    results.ticket = begun->missionInfo.ticket.ticket;
    results.result = result;
    auto answer = client.Ask<QxMission_MissionResultsResponse>(results);
    const std::int64_t gold = Balance("soft_currency");
    const auto again = client.Ask<QxMission_MissionResultsResponse>(results);
    EXPECT_TRUE(again->success) << "sending a result again must succeed";
    EXPECT_EQ(again->rewards, answer->rewards);
    EXPECT_EQ(Balance("soft_currency"), gold) << "a ticket counts once";
    return answer;
  }
  std::int64_t Balance(const char* currency) {
    return realm.WithPlayers([&](Players& players) { return players.OfDevice("device").Balance(currency); });
  }
};

TEST_F(MissionsTest, WinningANodeCostsEnergyGivesRewardsAndOpensTheNext) {
  RawClient client = Player();
  auto first = Node("story_1", 1), second = Node("story_1", 2);
  EXPECT_EQ(client.Ask<QxMission_BeginStoryMissionResponse>(second)->failReasonCode,
            QxMission_FailReasonCode::WorldMapNodeNotFound);
  EXPECT_TRUE(Fight(client, "story_1", 1, QxMission_MissionResult::Defeat)->rewards.currencyAwarded.empty());
  EXPECT_EQ(Balance("energy"), 56);

  const std::int64_t gold = Balance("soft_currency");
  const auto won = Fight(client, "story_1", 1, QxMission_MissionResult::Victory);
  EXPECT_TRUE(won->isFirstComplete);
  EXPECT_GT(Balance("soft_currency"), gold);
  ASSERT_EQ(won->rewards.heroXpUpdatedHeroes.size(), 5);
  EXPECT_GT(won->rewards.heroXpUpdatedHeroes[0].xp, 0);
  EXPECT_FALSE(Fight(client, "story_1", 1, QxMission_MissionResult::Victory)->isFirstComplete);

  realm.WithPlayers(
      [](Players& players) { players.OfDevice("device").Pay("energy", players.OfDevice("device").Balance("energy")); });
  EXPECT_EQ(client.Ask<QxMission_BeginStoryMissionResponse>(first)->failReasonCode,
            QxMission_FailReasonCode::NotEnoughEnergy);
  EXPECT_TRUE(client.Ask<QxMission_BeginStoryMissionResponse>(second)->success) << "new players must win this one";
}

TEST_F(MissionsTest, BeginningABattleTwiceCostsEnergyOnce) {
  RawClient client = Player();
  auto ask = Node("story_1", 1);
  ask.allyIDs = {realm.WithPlayers([](Players& players) { return players.Inhabitants()[0]->heroes[0].uniqueID; })};
  ask.characterIDs.back() = ask.allyIDs[0];
  for (int i = 0; i < 2; ++i) EXPECT_TRUE(client.Ask<QxMission_BeginStoryMissionResponse>(ask)->success);
  Fight(client, "story_1", 1, QxMission_MissionResult::Defeat);
  EXPECT_EQ(Balance("energy"), 56);
  Fight(client, "story_1", 1, QxMission_MissionResult::Defeat);
  EXPECT_EQ(Balance("energy"), 52);
  EXPECT_TRUE(client.Ask<QxMission_BeginStoryMissionResponse>(ask)->success);
  Clock::Skip(TimeSpan::FromDays(7));
  EXPECT_EQ(realm.WithPlayers([](Players& players) { return OpenTicket(players.OfDevice("device"), "story_1_1"); }), "")
      << "an unfinished battle does not make one free weeks later";
}

/// Attacks the first node that can be reached.
template <class War>
bool AttacksInWar(Realm& realm, auto ask, const auto& begins) {
  const auto nodes = realm.WithPlayers([](Players& players) {
    Player& player = players.OfDevice("device");
    if (player.guild.IsEmpty()) players.guilds.Join(player, players.guilds.Found("Kettles"), QxGuild_Grade::owner);
    std::vector<std::pair<std::string, std::int32_t>> all;
    for (auto& territory : std::get<std::shared_ptr<GuildWars<War>>>(players.wars)->Of(player).territories)
      for (auto& node : territory.nodes) {
        node.controllingGuildID = {};  // the player can also attack posts at home
        all.emplace_back(node.nodeID, node.versionNumber);
      }
    return all;
  });
  return std::ranges::any_of(nodes, [&](const auto& node) {
    std::tie(ask.nodeID, ask.nodeVersionNumber) = node;
    return begins(ask);
  });
}

TEST_F(MissionsTest, ClientsThatLostTheAnswerToAStartPayOnce) {
  SkipTo(DayOfWeek::Monday);
  RawClient client = Player();
  realm.WithPlayers([](Players& players) {
    players.began = Now() - TimeSpan::FromMinutes(WarTimetable::prepMinutes + 1);
    for (const char* currency : {"hero_event_energy", "guild_war_energy"})
      players.OfDevice("device").currencies[currency] = 5;
  });
  const auto begins = [&, team = Node("story_1", 1).characterIDs](auto ask) {
    ask.characterIDs = team;
    return client.Ask(ask)->success;
  };
  const struct {
    const char *name, *currency;
    std::function<bool()> begin;
  } battles[] = {
      {"duel", "arena_energy",
       [&] {
         QxPVP_GetArenaOpponentRequest opponent;
         client.Ask(opponent);
         return begins(QxMission_BeginArenaBattleRequest());
       }},
      {"old path", "energy",
       [&] {
         QxMission_BeginPathOfTheAncientsBattleRequest ask;
         ask.nodeID = "phase1|node1";
         return begins(ask);
       }},
      {"hero rift", "hero_event_energy",
       [&] {
         QxWorldMap_LoginDataRequest world;
         QxMission_BeginHeroEventNodeMissionRequest ask;
         ask.regionID = client.Ask<QxWorldMap_LoginDataResponse>(world)->loginData.map.heroEventRegions.at(0).regionID;
         ask.nodeKey = "hero_event_1_1";
         return begins(ask);
       }},
      {"war", "guild_war_energy",
       [&] { return AttacksInWar<FirstWar>(realm, QxGuildWar_BeginMissionRequest(), begins); }},
      {"airship war", "guild_war_energy",
       [&] { return AttacksInWar<SecondWar>(realm, QxGuildWar2_BeginMissionRequest(), begins); }},
  };
  for (const auto& [name, currency, begin] : battles) {
    const std::int64_t before = Balance(currency);
    ASSERT_TRUE(begin()) << name;
    const std::int64_t after = Balance(currency);
    EXPECT_LT(after, before) << name;
    EXPECT_TRUE(begin()) << name;
    EXPECT_EQ(Balance(currency), after) << name;
  }
}

TEST_F(MissionsTest, AVictoryOnTheOldPathCountsAfterItsWeek) {
  SkipTo(DayOfWeek::Sunday);
  RawClient client = Player();
  QxMission_BeginPathOfTheAncientsBattleRequest ask;
  ask.nodeID = "phase1|node1";
  ask.characterIDs = Node("story_1", 1).characterIDs;
  QxMission_PathOfTheAncientsBattleResultsRequest results;
  const auto begin = [&] {
    results.ticket = client.Ask<QxMission_BeginPathOfTheAncientsBattleResponse>(ask)->missionInfo.ticket.ticket;
    results.result = QxMission_MissionResult::Victory;
  };
  begin();
  EXPECT_TRUE(client.Ask(results)->success);
  ask.nodeID = "phase2|node1";
  begin();
  SkipTo(DayOfWeek::Monday);
  const auto won = client.Ask<QxMission_MissionResultsResponse>(results);
  EXPECT_TRUE(won->success);
  EXPECT_FALSE(won->rewards.heroXpUpdatedHeroes.empty());
}

TEST_F(MissionsTest, RaidsGiveWhatTheyShowAndCountForQuests) {
  RawClient client = Player();
  Fight(client, "story_1", 1, QxMission_MissionResult::Victory);
  QxWorldMap_RaidRegionRequest ask = Raid(2);
  const auto oil = [&] {
    return realm.WithPlayers(
        [](Players& players) { return players.OfDevice("device").Of<QuestLog>().quests["daily_oil"].count; });
  };
  const auto xp = [&] {
    return realm.WithPlayers([](Players& players) { return players.OfDevice("device").heroes.at(0).xp; });
  };
  realm.WithPlayers([](Players& players) {
    BeginBoost(players.OfDevice("device"), QxAccount_PerkType::MissionXPIncrease, 60, 0.5f);
  });
  ASSERT_TRUE(client.Ask(ask)->success);
  const std::int32_t oilBefore = oil();
  const std::int64_t xpBefore = xp();
  const QxWorldMap_RaidTask raid = WinRaid(client, ask);
  std::int64_t shownXp = 0;
  std::size_t pieces = 0;
  for (const auto& segment : raid.segments) {
    shownXp += segment.rewards.heroXPReward;
    for (const auto& piece : segment.rewards.equipmentRewards)
      pieces += piece.type == QxItem_InventoryType::Equipment;  // clients drop items without a type
  }
  EXPECT_EQ(pieces, 1u);
  Clock::Skip(TimeSpan::FromMinutes(3));
  QxWorldMap_RaidRegionEndConfirmedRequest collect;
  collect.regionID = ask.regionID;
  ASSERT_TRUE(client.Ask(collect)->success);
  EXPECT_EQ(xp() - xpBefore, shownXp);
  EXPECT_EQ(oil() - oilBefore, 8);
}

TEST_F(MissionsTest, RaidsBringTheirRewardsEvenIfAHeroIsGone) {
  RawClient client = Player();
  Fight(client, "story_1", 1, QxMission_MissionResult::Victory);
  QxWorldMap_RaidRegionRequest ask = Raid(2);
  ASSERT_TRUE(client.Ask(ask)->success);
  const QxWorldMap_RaidTask raid = WinRaid(client, ask);
  const auto xp = [&] {
    return realm.WithPlayers(
        [&](Players& players) { return players.OfDevice("device").Hero(ask.heroParticipantIDs.back()).xp; });
  };
  const std::int64_t before = xp();
  realm.WithPlayers([&](Players& players) {
    std::erase_if(players.OfDevice("device").heroes,  // as if a damaged world was read without the hero
                  [&](const auto& hero) { return hero.uniqueID == ask.heroParticipantIDs.front(); });
  });
  Clock::Skip(TimeSpan::FromMinutes(3));
  QxWorldMap_RaidRegionEndConfirmedRequest collect;
  collect.regionID = ask.regionID;
  EXPECT_TRUE(client.Ask(collect)->success);
  EXPECT_EQ(xp() - before, 2 * raid.segments.at(0).rewards.heroXPReward);
}

TEST_F(MissionsTest, TheEndOfADifficultyOpensTheNextRegion) {
  RawClient client = Player();
  realm.WithPlayers([](Players& players) { players.OfDevice("device").Earn("energy", 500); });
  for (int node = 1; node <= 8; ++node)
    EXPECT_TRUE(Fight(client, "story_1", node, QxMission_MissionResult::Victory)->isFirstComplete) << node;
  QxWorldMap_LoginDataRequest world;
  const auto map = client.Ask<QxWorldMap_LoginDataResponse>(world)->loginData.map;
  ASSERT_EQ(map.storyRegions.size(), 2);
  EXPECT_EQ(map.storyRegions[0].completedDifficulties, std::vector<std::string>{"story_diff01"});
  EXPECT_EQ(map.storyRegions[0].highestNode, 8);
  EXPECT_EQ(map.storyRegions[1].regionKey, "story_2");
  EXPECT_TRUE(Fight(client, "story_2", 1, QxMission_MissionResult::Victory)->isFirstComplete);
  EXPECT_TRUE(Fight(client, "story_1", 9, QxMission_MissionResult::Victory)->isFirstComplete);
}

TEST_F(MissionsTest, NewRegionsHaveNoRaid) {
  RawClient client = Player();
  Fight(client, "story_1", 1, QxMission_MissionResult::Victory);
  QxWorldMap_RaidRegionRequest raid = Raid(1);
  ASSERT_TRUE(client.Ask(raid)->success);
  QxDebug_UnlockAllStoryRegionsRequest unlock;
  const auto story = client.Ask<QxDebug_UnlockAllStoryRegionsResponse>(unlock)->storyRegions;
  ASSERT_GT(story.size(), 1u);
  for (const auto& region : story) EXPECT_EQ(region.raidTask.isNull, &region != &story[0]) << region.regionKey;
  EXPECT_EQ(story.back().lastUsedTeam, raid.heroParticipantIDs);
}

TEST_F(MissionsTest, BattlesBringTwiceTheMarksAtWeekends) {
  RawClient client = Player();
  const auto marksOn = [&](DayOfWeek day) {
    SkipTo(day);
    const std::int64_t before = Balance("soft_currency");
    Fight(client, "story_1", 1, QxMission_MissionResult::Victory);
    return Balance("soft_currency") - before;
  };
  const std::int64_t marks = marksOn(DayOfWeek::Friday);
  EXPECT_EQ(marksOn(DayOfWeek::Saturday), 2 * marks);
  EXPECT_EQ(marksOn(DayOfWeek::Monday), marks);
}

TEST_F(MissionsTest, EveryOtherVictoryDropsSomethingAndEveryEighthDropIsRare) {
  RawClient client = Player();
  realm.WithPlayers([](Players& players) { players.OfDevice("device").Earn("energy", 500); });
  std::size_t often = 0, seldom = 0, withSockets = 0;
  for (int victory = 0; victory < 32; ++victory) {
    const auto rewards = Fight(client, "story_1", 1, QxMission_MissionResult::Victory)->rewards;
    often += rewards.equipmentRewards.size();
    for (const auto& piece : rewards.equipmentRewards) withSockets += !piece.jewelSlots.empty();
    seldom += rewards.heroRewards.size() + std::ranges::count_if(rewards.currencyAwarded, [](const auto& pair) {
                return pair.currencyKey == "basic_scroll" || pair.currencyKey == "essence_fire_small";
              });
  }
  EXPECT_EQ(often, 14);
  EXPECT_EQ(seldom, 2);
  EXPECT_GT(withSockets, 0);
  EXPECT_LT(withSockets, often);
}

TEST_F(MissionsTest, StoppingARaidGivesBackThePriceOfItsRemainingBattles) {
  RawClient client = Player();
  Fight(client, "story_1", 1, QxMission_MissionResult::Victory);
  const std::int64_t energy = Balance("energy");
  QxWorldMap_RaidRegionRequest ask = Raid(1);
  QxWorldMap_StopRaidRegionRequest stop;
  stop.regionID = ask.regionID;
  const auto begun = client.Ask<QxWorldMap_RaidRegionResponse>(ask);
  ASSERT_TRUE(begun->success) << begun->failReasonStr;
  EXPECT_LT(Balance("energy"), energy);
  EXPECT_TRUE(client.Ask<QxWorldMap_StopRaidRegionResponse>(stop)->success);
  EXPECT_EQ(Balance("energy"), energy);
}

TEST_F(MissionsTest, ArenaOpponentsNamedByTheClientAreChecked) {
  RawClient client = Player();
  QxWorldMap_RaidRegionRequest ask;
  ask.nodeKey = "arena";
  ask.raidAmount = 1;
  QxAccount_PlayerSummary& opponent = ask.opponents.emplace_back().player;
  const std::int32_t trophies = realm.WithPlayers([&](Players& players) {
    realm::Player& player = players.OfDevice("device");
    OpenArena(player);
    player.Earn("arena_energy", 1);
    ask.regionID = player.map.arenaRegion.regionID;
    ask.heroParticipantIDs = {player.heroes.front().uniqueID};
    opponent = players.Inhabitants().front()->Summary();
    return std::exchange(opponent.trophyCount, 1'000'000);
  });
  const std::string known = std::exchange(opponent.playerID, "nobody");
  EXPECT_FALSE(client.Ask(ask)->success);
  opponent.playerID = known;
  const auto begun = client.Ask<QxWorldMap_RaidRegionResponse>(ask);
  ASSERT_TRUE(begun->success) << begun->failReasonStr;
  EXPECT_EQ(begun->raidTask.opponents.at(0).player.trophyCount, trophies);
}

}  // namespace
}  // namespace corvane::realm
