#include <sys/resource.h>

#include <csignal>

#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "protocol/MessageJson.h"
#include "protocol/building.h"
#include "protocol/corvaneraids.h"
#include "protocol/equipment.h"
#include "protocol/friends.h"
#include "protocol/guild.h"
#include "protocol/ignorelist.h"
#include "protocol/inapppurchases.h"
#include "protocol/mission.h"
#include "protocol/pathoftheancients.h"
#include "protocol/quest.h"
#include "protocol/store.h"
#include "protocol/systemmessage.h"
#include "protocol/timedrewards.h"
#include "protocol/worldmap.h"
#include "realm/RealmTest.h"
#include "realm/answers/Regions.h"
#include "realm/game/GuildWars.h"
#include "realm/game/QuestLog.h"
#include "realm/game/Vouchers.h"
#include "realm/game/WarTimetable.h"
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
  static bool Announces(std::string_view text, Realm& realm) {
    return realm.WithPlayers([&](Players& players) {
      return std::string_view(players.announcement.english).find(text) != std::string_view::npos;
    });
  }
  static bool Soon(const auto& happens) {
    for (int i = 0; i < 500 && !happens(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    return happens();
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

TEST_F(WorldTest, GuildWarsGoOnWhileItIsClosed) {
  const auto before = Holders();
  Close();
  Clock::Skip(TimeSpan::FromHours(1));
  Open();
  const auto after = Holders();
  const auto half = static_cast<std::ptrdiff_t>(before.size()) / 2;
  EXPECT_FALSE(std::equal(before.begin(), before.begin() + half, after.begin())) << "first war";
  EXPECT_FALSE(std::equal(before.begin() + half, before.end(), after.begin() + half)) << "second war";
}

TEST_F(WorldTest, FinishedDailyQuestsOfAPlayerFileCount) {
  const auto isComplete = [&] {
    return std::ranges::count(Ask<QxQuest_LoginDataRequest>()->status.completedInstances, "daily_all") == 1;
  };
  With([](Player& player) {
    Score(player, QxQuest_ObjectiveType::HeroSummon, "basic");
    Score(player, QxQuest_ObjectiveType::HeroFuse, "", 3);
  });
  EXPECT_FALSE(isComplete());
  With([](Player& player) { Score(player, QxQuest_ObjectiveType::SendFriendGift, ""); });
  EXPECT_TRUE(isComplete()) << "two of five come from the file";
}

TEST_F(WorldTest, CountsNoBannersWhenItOpens) {
  const auto scores = [&] {
    return realm->WithPlayers([](Players& players) {
      std::vector<std::int32_t> all;
      auto& wars = *std::get<std::shared_ptr<GuildWars<FirstWar>>>(players.wars);
      for (const auto& guild : wars.Of(players.OfDevice("device")).guilds) all.push_back(guild.score);
      return all;
    });
  };
  Clock::Skip(TimeSpan::FromMinutes(WarTimetable::prepMinutes));
  const auto before = scores();
  Close();
  Open();
  EXPECT_EQ(scores(), before);
}

TEST_F(WorldTest, DefendersKeepMinesOfEarlierVersions) {
  Ask<QxWorldMap_LoginDataRequest>();  // brings the mine
  QxWorldMap_UpdateMineDefendersRequest defend;
  With([&](Player& player) {
    QxWorldMap_ServerMineNode& node = player.Of<Mine>().node;
    node.mineState = QxWorldMap_ServerMineNodeState::MineNodeStateOwnedByPlayer;
    defend.nodeID = node.nodeID;
    defend.airshipID = player.account.airships.at(0).uniqueID;
  });
  defend.defenders = Team();
  Close();
  JsonObject world = JsonObject::Parse(engine::Files::Read(file).value());
  for (const JsonValue& player : world.GetArray("players"))
    if (JsonObject& features = player.AsObject()->GetObject("features"); features.Has("Mine"))
      features.GetObject("Mine").Remove("attack");  // they planned no attacks
  engine::Files::Write(file, world.ToJson());
  Open();
  Ask(defend);
  Clock::Skip(TimeSpan::FromHours(3));
  Ask<QxWorldMap_LoginDataRequest>();
  EXPECT_EQ(With([](Player& player) { return player.Of<Mine>().node.mineState; }),
            QxWorldMap_ServerMineNodeState::MineNodeStateOwnedByPlayer);
}

TEST_F(WorldTest, KeepsPurchasesOfEarlierVersionsInTheInbox) {
  using Kept = std::map<std::string, DateTime>;
  With([](Player& player) {
    player.Of<Vouchers>().clear();
    const auto send = [&](const char* offer, int days) {  // purchases expired after a month, like other letters
      SendVoucher(player, {"soft_currency", 5}, "voucher_subject_store", offer);
      player.Of<Vouchers>().back().record.expirationTime = Now() + TimeSpan::FromDays(days);
    };
    send("purchase", 30);
    send("expired purchase", -1);
    send("", 30);
  });
  const auto kept = [&] {
    Ask<QxVoucher_VoucherDataRequest>();
    return With([](Player& player) {
      Kept all;
      for (const Voucher& its : player.Of<Vouchers>())
        if (its.record.subjectStringID == "voucher_subject_store")
          all[its.record.offerDisplayID] = its.record.expirationTime;
      return all;
    });
  };
  Close();
  Clock::Skip(TimeSpan::FromDays(40));
  Open();
  const Kept first = kept();
  ASSERT_EQ(first.size(), 2u);
  for (const auto& [offer, end] : first) EXPECT_GT(end, Now() + TimeSpan::FromDays(365)) << offer;
  Clock::Skip(TimeSpan::FromDays(1));
  EXPECT_EQ(kept(), first) << "they do not get more time at each login";
}

TEST_F(WorldTest, GivesPlayersTheCurrentBonusesOfTheirLevels) {
  const auto most = [&] {
    return With([](const Player& player) { return player.Perk(QxAccount_PerkType::MaxEnergy); });
  };
  const double before = most();
  With([](Player& player) {
    for (QxAccount_Perk& perk : player.perks)
      for (QxAccount_PerkMod& mod : perk.mods)
        if (mod.source == "level_2") mod.data = 1;
  });
  EXPECT_NE(most(), before);
  Close();
  Open();
  EXPECT_EQ(most(), before);
}

TEST_F(WorldTest, IsSavedWhileItIsOpen) {
  WinBattle();
  const std::int64_t marks = Balance("soft_currency");
  const auto before = engine::Files::Read(file);
  Clock::Skip(TimeSpan::FromSeconds(10));
  EXPECT_TRUE(Soon([&] { return engine::Files::Read(file) != before; }));
  const std::string saved = engine::Files::Read(file).value();
  With([](Player& player) { player.Earn("soft_currency", 1); });
  Close();
  engine::Files::Write(file, saved);  // as after a crash
  Open();
  EXPECT_EQ(Balance("soft_currency"), marks);
}

TEST_F(WorldTest, HasAPurchaseBeforeTheDeviceForgetsIt) {
  QxInAppPurchases_ProcessPurchaseWithReceiptMessage buy;
  buy.productID = "game.corvane.starglass_500";
  buy.receipt = buy.productID + '|';
  Ask(buy);
  const std::string saved = engine::Files::Read(file).value();
  Close();
  engine::Files::Write(file, saved);  // as after a crash
  Open();
  EXPECT_EQ(Ask<QxInAppPurchases_LoadTransactionHistoryRequest>()->histories.size(), 1u);
}

TEST_F(WorldTest, TellsPlayersThatItIsInUseOrBroken) {
  {
    Realm second({.world = file});
    EXPECT_TRUE(Announces("another window", second));
    second.WithPlayers([](Players& players) { players.OfDevice("device").Earn("soft_currency", 1'000'000'000); });
  }
  {
    Realm unsaved({.world = "/proc/realm.json"});  // nobody can create files there
    EXPECT_TRUE(Announces("cannot write", unsaved));
  }
  const std::int64_t marks = Balance("soft_currency");
  Close();
  Open();
  EXPECT_EQ(Balance("soft_currency"), marks);
  EXPECT_FALSE(Announces("not saved", *realm));

  Close();
  const LogLines log;
  const std::string half = engine::Files::Read(file)->substr(0, 1000);
  engine::Files::Write(file, half);
  Open();
  EXPECT_TRUE(Announces("could not be read", *realm));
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
  const LogLines log;
  for (const char* part : {"war", "end"}) {
    Conquer();
    Close();
    JsonObject world = JsonObject::Parse(engine::Files::Read(file).value());
    world.GetArray("players").Add(7);
    for (const auto& [name, feature] : world.GetObject("features"))
      if (name.starts_with("AllWars"))
        for (const JsonValue& war : feature.AsObject()->GetArray("wars")) war.AsObject()->Put(part, "unknown");
    engine::Files::Write(file, world.ToJson());
    Open();
    EXPECT_EQ(Balance("soft_currency"), marks);
    EXPECT_FALSE(Holders().empty()) << "a new war begins";
  }
}

TEST_F(WorldTest, LetsPlayersInWithoutItemsThatItCannotRead) {
  With([](Player& player) {
    player.equipment.at(1).jewelSlots = {{}};
    player.equipment[1].jewelSlots[0].jewelID = player.jewels.at(0).uniqueID;
    player.jewels[0].equippedEquipmentID = player.equipment[1].uniqueID;
  });
  Close();
  JsonObject world = JsonObject::Parse(engine::Files::Read(file).value());
  for (const JsonValue& player : world.GetArray("players")) {
    if (player.AsObject()->Get<std::string>("identity") != "device") continue;
    player.AsObject()->GetArray("heroes").At(0).AsObject()->Put("stars", "many");
    player.AsObject()->GetArray("equipment").At(1).AsObject()->Put("stars", "many");
  }
  const std::string damaged = world.ToJson();
  engine::Files::Write(file, damaged);
  const LogLines log;
  Open();
  Ask<QxEquipment_EquipmentLoginDataRequest>();
  Ask<QxEquipment_JewelLoginDataRequest>();
  With([](const Player& player) {
    EXPECT_TRUE(player.equipment.at(0).equippedHeroID.IsEmpty());
    EXPECT_TRUE(player.jewels.at(0).equippedEquipmentID.IsEmpty());
  });
  EXPECT_EQ(engine::Files::Read(file.string() + ".broken"), damaged);
  EXPECT_TRUE(Announces("part of your saved game", *realm));
}

/// No file of this process can grow beyond a megabyte.
class FullDisk {
 public:
  FullDisk() {
    getrlimit(RLIMIT_FSIZE, &before_);
    const rlimit size{1'000'000, before_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &size);
  }
  ~FullDisk() {
    setrlimit(RLIMIT_FSIZE, &before_);
    std::signal(SIGXFSZ, action_);
  }

 private:
  rlimit before_{};
  void (*const action_)(int) = std::signal(SIGXFSZ, SIG_IGN);
};

TEST_F(WorldTest, TellsPlayersAboutAFullDisk) {
  const LogLines log;
  const auto grow = [&] {
    With([](Player& player) { player.email += std::string(1'000'000, 'x'); });
    Clock::Skip(TimeSpan::FromSeconds(10));
  };
  {
    const FullDisk full;
    grow();
    EXPECT_TRUE(Soon([&] { return Announces("cannot write", *realm); }));
    EXPECT_TRUE(client->Await<QxSystemMessage_UpdateMessage>());
  }
  grow();
  EXPECT_TRUE(Soon([&] { return Announces("Everything is saved", *realm); }));
  Close();
  const FullDisk full;
  Open();
  EXPECT_TRUE(Announces("cannot write", *realm));
}

TEST(WorldFileTest, TellsOfALossAfterTheDiskWasFull) {
  const LogLines log;
  const engine::TemporaryFolder folder;
  const std::filesystem::path path = folder.Path() / "realm.json";
  engine::Files::Write(path, "broken");
  WorldFile file(path);
  file.Read();
  const auto tells = [&](const char* words) {
    return std::string(file.Trouble()->english).find(words) != std::string::npos;
  };
  JsonObject world;
  world.Put("email", std::string(2'000'000, 'x'));
  {
    const FullDisk full;
    EXPECT_THROW(file.Write(world), Error);
    EXPECT_TRUE(tells("cannot write"));
  }
  file.Write(world);
  EXPECT_TRUE(tells("could not be read"));
}

TEST_F(WorldTest, GoesOnIfTheClockWasAheadAndIsCorrected) {
  const auto now = [&] { return With([](const Player&) { return Now(); }); };
  Close();
  JsonObject world = JsonObject::Parse(engine::Files::Read(file).value());
  const DateTime ahead = Clock::UtcNow() + TimeSpan::FromDays(3);
  world.Put("written", ahead.ticks);
  engine::Files::Write(file, world.ToJson());
  Open();
  EXPECT_GT(now(), ahead - TimeSpan::FromSeconds(1));
  Close();
  Open();
  EXPECT_GT(now(), ahead - TimeSpan::FromSeconds(1));
}

}  // namespace
}  // namespace corvane::realm
