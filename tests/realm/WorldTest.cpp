#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "protocol/MessageJson.h"
#include "protocol/building.h"
#include "protocol/corvaneraids.h"
#include "protocol/friends.h"
#include "protocol/guild.h"
#include "protocol/ignorelist.h"
#include "protocol/mission.h"
#include "protocol/pathoftheancients.h"
#include "protocol/quest.h"
#include "protocol/store.h"
#include "protocol/systemmessage.h"
#include "protocol/timedrewards.h"
#include "protocol/worldmap.h"
#include "realm/RealmTest.h"
#include "realm/game/GuildWars.h"
#include "realm/game/Vouchers.h"
#include "support/LogLines.h"

namespace corvane::realm {
namespace {

class WorldTest : public testing::Test {
 protected:
  WorldTest() { Open(); }

  void Open() {
    realm.emplace(Realm::Options{.newPlayer = *engine::Files::Read("realm/players/experienced.json"), .world = file});
    client.emplace(PlayerAt(*realm, "device"));
  }
  void Close() {
    client.reset();
    realm.reset();
  }

  template <class Action>
  auto With(Action action) {
    return realm->WithPlayers([&](Players& players) { return action(players.OfDevice("device")); });
  }
  template <class Request>
  auto Ask(Request ask = {}) {
    auto answer = client->Ask<typename Request::Response>(ask);
    EXPECT_TRUE(answer && answer->success) << ask.QualifiedName() << ": " << (answer ? answer->failReasonStr : "");
    answer->requestId = 0;
    return answer;
  }
  /// Returns the answers to these requests, by the request's name.
  template <class... Requests>
  std::map<std::string_view, std::string> Answers() {
    return {{Requests().QualifiedName(), WriteRecord(*Ask<Requests>()).ToJson()}...};
  }
  auto State() {
    return Answers<QxAccount_GetMyPerksRequest, QxBuilding_BuildingLoginDataRequest, QxCorvaneRaid_PlayerStateRequest,
                   QxFriends_ListFriendsRequest, QxFriends_ListInvitationsRequest,
                   QxFriendsReferral_ListReferralsRequest, QxGuild_GetMyGuildInfoRequest,
                   QxHero_GetHeroCollectionRequest, QxHero_GetPlayerHeroRatingsRequest, QxHero_HeroLoginDataRequest,
                   QxIgnoreList_GetIgnoreListRequest, QxPathOfTheAncients_StateRequest, QxQuest_LoginDataRequest,
                   QxTimedRewards_GetActiveGroupsRequest, QxWorldMap_LoginDataRequest>();
  }

  void WinBattle() {
    QxMission_BeginStoryMissionRequest begin;
    begin.regionKey = "story_1";
    begin.nodeKey = "story_1_1";
    begin.characterIDs = Team();
    QxMission_MissionResultsRequest results;
    results.ticket = Ask(begin)->missionInfo.ticket.ticket;
    results.result = QxMission_MissionResult::Victory;
    Ask(results);
  }
  QxGukey Explore() {
    QxWorldMap_ExploreRegionRequest explore;
    explore.regionID = Ask<QxWorldMap_LoginDataRequest>()->loginData.map.regions.at(0).regionID;
    explore.heroParticipantIDs = Team();
    explore.airshipID = With([](Player& player) { return player.account.airships.at(0).uniqueID; });
    Ask(explore);
    return explore.regionID;
  }
  /// Returns the guilds that hold the territories of both wars.
  std::vector<QxGukey> Holders() {
    return realm->WithPlayers([](Players& players) {
      std::vector<QxGukey> holders;
      const auto add = [&](auto& wars) {
        for (const auto& territory : wars->Of(players.OfDevice("device")).territories)
          holders.push_back(territory.controllingGuildID);
      };
      std::apply([&](auto&... wars) { (add(wars), ...); }, players.wars);
      return holders;
    });
  }
  /// Takes every territory of both wars.
  void Conquer() {
    realm->WithPlayers([](Players& players) {
      Player& player = players.OfDevice("device");
      const auto seize = [&](auto& wars) {
        for (const auto& territory : wars->Of(player).territories) wars->Seize(player, territory.territoryID);
      };
      std::apply([&](auto&... wars) { (seize(wars), ...); }, players.wars);
    });
  }
  std::int64_t Balance(const char* currency) {
    return With([&](const Player& player) { return player.Balance(currency); });
  }
  std::vector<QxGukey> Team() {
    return With([](Player& player) { return player.teams.at(0).heroes; });
  }

  const engine::TemporaryFolder folder;
  const std::filesystem::path file = folder / "realm.json";
  std::optional<Realm> realm;
  std::optional<RawClient> client;
};

TEST_F(WorldTest, IsTheSameWhenItOpensAgain) {
  WinBattle();
  Explore();
  Ask<QxFriends_GiftAllRequest>();
  QxStore_PurchaseOfferRequest buy;
  buy.offerID = "mystical_scroll_weekly";
  buy.transactionType = QxItem_TransactionType::StoreOffer;
  Ask(buy);
  QxGuild_DoContributionRequest contribute;
  contribute.contributionOfferID = "guild_xp_contribution_free";
  Ask(contribute);
  QxIgnoreList_AddIgnoreRequest ignore;
  ignore.targetGukey = {1, 2};
  Ask(ignore);
  QxHero_ReportHeroRatingRequest rate;
  rate.key = "knight_fire";
  Ask(rate);
  QxCorvaneRaid_SummonBountyCoreRequest bounty;
  bounty.offerId = "free_bounty_summon";
  Ask<QxCorvaneRaid_PlayerStateRequest>();  // brings a free warrant
  Ask(bounty);

  Conquer();

  State();  // some news is only sent once
  const auto before = State();
  const auto holders = Holders();
  Close();
  Open();
  const auto after = State();
  for (const auto& [request, answer] : before) EXPECT_EQ(after.at(request), answer) << request;
  EXPECT_EQ(Holders(), holders);
}

TEST_F(WorldTest, GoesOnWhileItIsClosed) {
  Ask<QxAccount_CurrencyLoginDataRequest>();  // starts the regeneration of energy
  WinBattle();
  QxWorldMap_ClaimExploreRewardsRequest claim;
  claim.regionID = Explore();
  Conquer();
  const auto energy = Balance("energy");
  const auto daily = [&] { return Ask<QxQuest_LoginDataRequest>()->status.dailyQuestCounts.dailyQuestsCompletedCount; };
  EXPECT_GT(daily(), 0);
  Close();
  Clock::Skip(TimeSpan::FromDays(1));
  Open();
  Ask(claim);
  Ask<QxAccount_CurrencyLoginDataRequest>();
  EXPECT_GT(Balance("energy"), energy);
  EXPECT_TRUE(With([](Player& player) {
    const auto isReward = [](const Voucher& its) { return its.contents.key == "guild_currency"; };
    return std::ranges::any_of(player.Of<Vouchers>(), isReward);
  })) << "the war has ended";
  EXPECT_EQ(daily(), 0);
}

TEST_F(WorldTest, IsSavedWhileItIsOpen) {
  WinBattle();
  const std::int64_t marks = Balance("soft_currency");
  Clock::Skip(TimeSpan::FromSeconds(10));
  for (int i = 0; i < 500 && !std::filesystem::exists(file); ++i)
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  const std::string saved = engine::Files::Read(file).value();
  With([](Player& player) { player.Earn("soft_currency", 1); });
  Close();
  engine::Files::Write(file, saved);  // as after a crash
  Open();
  EXPECT_EQ(Balance("soft_currency"), marks);
}

TEST_F(WorldTest, TellsPlayersThatItIsInUseOrBroken) {
  const auto announcement = [](Realm& realm) {
    return std::string(realm.WithPlayers([](Players& players) { return players.announcement.english; }));
  };
  {
    Realm second({.world = file});
    EXPECT_NE(announcement(second).find("another window"), std::string::npos);
    second.WithPlayers([](Players& players) { players.OfDevice("device").Earn("soft_currency", 1'000'000'000); });
  }
  {
    Realm unsaved({.world = "/proc/realm.json"});  // nobody can create files there
    EXPECT_NE(announcement(unsaved).find("cannot write"), std::string::npos);
  }
  const std::int64_t marks = Balance("soft_currency");
  Close();
  Open();
  EXPECT_EQ(Balance("soft_currency"), marks);
  EXPECT_EQ(announcement(*realm).find("not saved"), std::string::npos);

  Close();
  const LogLines log;
  const std::string half = engine::Files::Read(file)->substr(0, 1000);
  engine::Files::Write(file, half);
  Open();
  EXPECT_NE(announcement(*realm).find("could not be read"), std::string::npos);
  EXPECT_EQ(engine::Files::Read(file.string() + ".broken"), half);
  EXPECT_TRUE(realm->HasTrouble());

  Close();
  engine::Files::Write(file, "{}");
  Open();
  EXPECT_EQ(engine::Files::Read(file.string() + ".broken"), "{}");
  EXPECT_EQ(engine::Files::Read(file.string() + ".broken2"), half) << "the first broken file is kept";
}

TEST_F(WorldTest, OpensWithoutWhatItCannotRead) {
  const std::int64_t marks = Balance("soft_currency");
  Conquer();
  Close();
  JsonObject world = JsonObject::Parse(engine::Files::Read(file).value());
  world.GetArray("players").Add(7);
  for (const auto& [name, feature] : world.GetObject("features"))
    if (name.starts_with("AllWars"))
      for (const JsonValue& war : feature.AsObject()->GetArray("wars")) war.AsObject()->Put("war", "unknown");
  engine::Files::Write(file, world.ToJson());
  const LogLines log;
  Open();
  EXPECT_EQ(Balance("soft_currency"), marks);
  EXPECT_FALSE(Holders().empty()) << "a new war begins";
}

}  // namespace
}  // namespace corvane::realm
