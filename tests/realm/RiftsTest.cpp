#include "protocol/item.h"
#include "protocol/worldmap.h"
#include "realm/RealmTest.h"
#include "support/Weekday.h"

namespace corvane::realm {
namespace {

class RiftsTest : public RealmTest {
 protected:
  using Regions = std::vector<QxWorldMap_ServerExploreRegion>;

  Regions Rifts(RawClient& client) {
    QxWorldMap_LoginDataRequest world;
    return client.Ask<QxWorldMap_LoginDataResponse>(world)->loginData.map.regions;
  }
  /// Sends a request about the region and returns its answer.
  template <class Request>
  auto Ask(RawClient& client, const QxGukey& region) {
    Request ask;
    ask.regionID = region;
    return client.Ask<typename Request::Response>(ask);
  }
  QxWorldMap_ExploreRegionRequest Team(const QxGukey& region, std::size_t airship = 0) {
    QxWorldMap_ExploreRegionRequest ask;
    ask.regionID = region;
    realm.WithPlayers([&](Players& players) {
      ask.heroParticipantIDs = players.OfDevice("device").teams[0].heroes;
      ask.airshipID = players.OfDevice("device").account.airships.at(airship).uniqueID;
    });
    return ask;
  }
};

TEST_F(RiftsTest, ExploringTakesTimePaysOnceAndMakesRoomForAnother) {
  RawClient client = Player();
  const Regions rifts = Rifts(client);
  ASSERT_EQ(rifts.size(), 1);
  const QxGukey rift = rifts[0].regionID;
  EXPECT_FALSE(Ask<QxWorldMap_ClaimExploreRewardsRequest>(client, rift)->success);
  auto team = Team(rift);
  const auto explorers = team.heroParticipantIDs;
  ASSERT_TRUE(client.Ask(team)->success);
  EXPECT_TRUE(client.Ask(team)->success) << "a lost answer can be requested again";
  team.heroParticipantIDs.pop_back();
  EXPECT_FALSE(client.Ask(team)->success) << "the rift is being explored";

  Clock::Skip(TimeSpan::FromMinutes(11));
  ASSERT_TRUE(client.Await<QxWorldMap_RegionExploredMessage>());
  const auto found = Ask<QxWorldMap_ClaimExploreRewardsRequest>(client, rift);
  ASSERT_TRUE(found->success);
  EXPECT_EQ(found->rewards.heroXpUpdatedHeroIDs, explorers);
  EXPECT_EQ(found->rewards.equipmentRewards.size(), 1);
  EXPECT_EQ(found->nodeRewards.size(), 3);
  const auto pieces = [&] {
    return realm.WithPlayers([](Players& all) { return all.OfDevice("device").equipment.size(); });
  };
  const std::size_t before = pieces();
  EXPECT_EQ(Ask<QxWorldMap_ClaimExploreRewardsRequest>(client, rift)->rewards, found->rewards)
      << "a lost answer can be requested again";
  EXPECT_EQ(pieces(), before);

  Clock::Skip(TimeSpan::FromMinutes(2));
  ASSERT_TRUE(client.Await<QxWorldMap_RemoveRegionMessage>());
  const auto next = client.Await<QxWorldMap_AddRegionMessage>();
  ASSERT_TRUE(next);
  EXPECT_NE(next->region.regionKey, rifts[0].regionKey);
  EXPECT_EQ(client.Ask(team)->failReasonStr, "worldmap_rift_has_gone");
}

TEST_F(RiftsTest, LongExplorationsBringMore) {
  RawClient client = Player();
  realm.WithPlayers([](Players& players) { players.OfDevice("device").account.accountXp = 1'000'000; });
  const Regions rifts = Rifts(client);
  const auto explore = [&](std::size_t index, const char* kind) {
    realm.WithPlayers([&](Players& players) { players.OfDevice("device").map.regions.at(index).regionKey = kind; });
    auto team = Team(rifts.at(index).regionID);
    EXPECT_TRUE(client.Ask(team)->success);
    Clock::Skip(TimeSpan::FromHours(8));
    EXPECT_TRUE(client.Await<QxWorldMap_RegionExploredMessage>());
    return Ask<QxWorldMap_ClaimExploreRewardsRequest>(client, team.regionID);
  };
  const auto tenMinutes = explore(0, "region_rift_fire"), eightHours = explore(1, "region_rift_dark");
  EXPECT_EQ(eightHours->rewards.heroXPReward, 5 * tenMinutes->rewards.heroXPReward);
  EXPECT_EQ(eightHours->rewards.equipmentRewards.at(0).stars, 5);
  EXPECT_EQ(eightHours->nodeRewards.at(0).heroRewards.size(), 1) << "more wisps would only fill the barracks";
  EXPECT_EQ(eightHours->nodeRewards.at(1).currencyAwarded.at(0).currencyAmount, 5);
}

TEST_F(RiftsTest, RecalledHeroesAreFreeAndHurryingCostsGems) {
  RawClient client = Player();
  realm.WithPlayers([](Players& players) { players.OfDevice("device").account.accountXp = 1'000'000; });
  const Regions rifts = Rifts(client);
  ASSERT_GT(rifts.size(), 2);
  auto first = Team(rifts[0].regionID), second = Team(rifts[1].regionID, 1);
  ASSERT_TRUE(client.Ask(first)->success);
  EXPECT_FALSE(client.Ask(second)->success) << "the same heroes";
  EXPECT_TRUE(Ask<QxWorldMap_CancelExploreRegionRequest>(client, rifts[0].regionID)->success);
  ASSERT_TRUE(client.Ask(second)->success);

  const auto gems = [&] {
    return realm.WithPlayers([](Players& players) { return players.OfDevice("device").Balance("hard_currency"); });
  };
  const auto before = gems();
  EXPECT_TRUE(Ask<QxWorldMap_PurchaseSpeedUpExploreRequest>(client, rifts[1].regionID)->success);
  EXPECT_LT(gems(), before);
  EXPECT_FALSE(Ask<QxWorldMap_PurchaseSpeedUpExploreRequest>(client, rifts[1].regionID)->success);
  EXPECT_TRUE(Ask<QxWorldMap_ClaimExploreRewardsRequest>(client, rifts[1].regionID)->success);
}

TEST_F(RiftsTest, ARiftStaysWhereItWasPlaced) {
  RawClient client = Player();
  QxWorldMap_PlaceRegionsRequest place;
  place.regionIDs = {Rifts(client)[0].regionID, {7, 7}};
  place.locations = {3, 4};
  EXPECT_EQ(client.Ask<QxWorldMap_PlaceRegionsResponse>(place)->placed, (std::vector<std::int8_t>{1, 0}));
  place.locations = {5, 4};
  EXPECT_EQ(client.Ask<QxWorldMap_PlaceRegionsResponse>(place)->placed, (std::vector<std::int8_t>{0, 0}));
  EXPECT_EQ(Rifts(client)[0].worldMapLocation, 3);
  place.locations.clear();
  EXPECT_FALSE(client.Ask(place)->success);
}

TEST_F(RiftsTest, HurryingCostsLessOnTailwindDay) {
  RawClient client = Player();
  realm.WithPlayers([](Players& players) { players.OfDevice("device").Earn("hard_currency", 500); });
  const auto priceOn = [&](DayOfWeek day) {
    SkipTo(day);
    const QxGukey rift = Rifts(client).at(0).regionID;
    auto team = Team(rift);
    EXPECT_TRUE(client.Ask(team)->success);
    const auto gems = [&] {
      return realm.WithPlayers([&](Players& players) {
        realm::Player& player = players.OfDevice("device");
        player.map.regions.at(0).explorationTask.endTime = Now() + TimeSpan::FromHours(2);
        return player.Balance("hard_currency");
      });
    };
    const std::int64_t before = gems();
    EXPECT_TRUE(Ask<QxWorldMap_PurchaseSpeedUpExploreRequest>(client, rift)->success);
    const std::int64_t price = before - gems();
    Ask<QxWorldMap_ClaimExploreRewardsRequest>(client, rift);  // makes room for another rift
    return price;
  };
  const std::int64_t usual = priceOn(DayOfWeek::Monday), onSale = priceOn(DayOfWeek::Saturday);
  EXPECT_GT(onSale, 0);
  EXPECT_LT(onSale, usual);
}

}  // namespace
}  // namespace corvane::realm
