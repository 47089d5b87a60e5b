/*
 * Plays through a raid from sending the airship to collecting its rewards, by tapping buttons in a
 * running game that talks to a test realm. The fixture sends the raid in SetUp, so each test
 * begins with the raid dialog open and the battles still ahead. From there a test lets time pass
 * with the driver, taps on, and checks dialogs, currencies and `region->raidTask()`, which is
 * empty once the raid is gone. What another device does is written into the realm's own record and
 * reaches the game by a refresh of the map.
 */
#include "account/ClientAccountData.h"
#include "battleview/replays/ReplayManager.h"
#include "engine/ui/Button.h"
#include "features/notifications/NotificationsManager.h"
#include "features/raids/QxTask.h"
#include "features/raids/RaidScreenController.h"
#include "features/raids/events.h"
#include "features/store/StoreOfferCell.h"
#include "features/vouchers/VoucherClaims.h"
#include "features/vouchers/VoucherManager.h"
#include "features/worldmap/board/WorldPlane.h"
#include "features/worldmap/board/events.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/story/StoryRegionView.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "journeys/Game.h"
#include "protocol/equipment.h"
#include "protocol/reward.h"
#include "protocol/voucher.h"
#include "realm/Realm.h"
#include "realm/game/NewItems.h"
#include "support/LogLines.h"
#include "ui/CameraService.h"

namespace corvane {
namespace {

/// A player who has sent the only airship on a raid of three battles.
class RaidJourney : public testing::Test {
 protected:
  void SetUp() override {
    ASSERT_TRUE(game.SeesMap()) << log.Text();
    game.driver.RunFor(1);
    // SendRaid reads `region` in its last check, so it must be set first.
    region = LocalPlayer().Get<WorldMap>().GetStoryRegionForKey("story_1");
    // The strings are endings of cell names: "-0" taps CharacterChooserScrollViewContentCell-0.
    // Five cells make the full team of the five heroes in `newPlayer`.
    SendRaid({"-0", "-1", "-2", "-3", "-4"});
  }

  /// The game chooses the previous team again, so `heroes` can be empty later.
  void SendRaid(std::initializer_list<const char*> heroes) {
    // A failed ASSERT leaves only this function. In SetUp that is enough, because googletest then
    // skips the test body, but a test that calls SendRaid has to check for fatal failures itself.
    ASSERT_TRUE(game.TapOnMap("story_1")) << log.Text();
    game.driver.RunFor(1);
    game.Front().Find("storyRegionView")->Get<StoryRegionView>()->PlayMission("story_1_1");
    game.driver.RunFor(1);
    for (const char* hero : heroes)
      ASSERT_TRUE(game.Tap((std::string("CharacterChooserScrollViewContentCell") + hero).c_str())) << log.Text();
    // Lost connections must go unnoticed.
    realm.Disturb(realm::Fault::Parse("hangup:QxWorldMap_RaidRegionRequest"));
    // Both faults are set before the taps that lead to these requests. Set later, they could miss
    // them.
    realm.Disturb(realm::Fault::Parse("hangup=done:QxWorldMap_RaidCompletePrecomputeRequest"));
    ASSERT_TRUE(game.Tap("raidAllButton")) << log.Text();
    game.driver.RunFor(1);
    // The amount is confirmed as the dialog offers it. The energy check in the first test relies
    // on this being three battles.
    ASSERT_TRUE(ScreenDirector::Director().IsDialogActive("RaidAmount")) << log.Text();
    ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
    ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsDialogActive("Raid"); })) << log.Text();
    ASSERT_TRUE(region->raidTask());
    game.driver.RunFor(1);
  }

  /// Changes the raid on the server, as another device can.
  void ChangeRaid(const std::function<void(QxWorldMap_RaidTask& raid)>& change) {
    // Only the realm's record changes here. The game still holds the old raid until the refresh
    // below is answered, which is why time has to pass before a caller checks anything. Region 0
    // is story_1, the only one in `newPlayer`.
    realm.WithPlayers([&](realm::Players& players) {
      change(players.Find(LocalPlayer().KesplayerGukey())->map.storyRegions.at(0).raidTask);
    });
    LocalPlayer().Get<WorldMap>().RefreshWorldmapSilently();
    game.driver.RunFor(2);
  }

  /// Stops the raid after a battle that was won with a legendary helm, and tries to sell everything.
  void AskToSellLegendaryHelm() {
    // The helm replaces whatever equipment the first battle would have brought. It has to be in
    // place before that battle ends, so the change comes before the 90 seconds.
    ChangeRaid([](QxWorldMap_RaidTask& raid) {
      raid.segments.front().rewards.equipmentRewards = {
          realm::NewEquipment(GameData::Current(), "power_helm", 1, 1, QxEquipment_Rarity::Legendary)};
    });
    game.driver.RunFor(90);  // one battle is over, the second is under way
    // The order matters: stopping makes the rewards available, selling marks them, and only
    // claiming raises the question. The raid still exists while the question is open.
    for (const char* button : {"stopRaidBtn", "sellAllBtn", "claimRewardsBtn"}) {
      ASSERT_TRUE(game.Tap(button)) << button << '\n' << log.Text();
      game.driver.RunFor(2);
    }
    ASSERT_TRUE(ScreenDirector::Director().IsDialogActive("BasicDialog")) << log.Text();
    EXPECT_NE(game.Reads("DialogMessage").find("legendary"), std::string::npos);
  }

  // Members are built from top to bottom and destroyed in reverse. The log is there before realm
  // and game start, `game` can take its launch root from `realm`, and the game is gone before the
  // realm it talks to.
  const LogLines log;
  // With a single airship, one raid leaves none free, and the tests on free airships depend on
  // that. The 60 energy and the limit of 3 allow the raid of three battles that SendRaid confirms.
  realm::Realm realm{{.content = Game::Content(), .newPlayer = R"({
    "airships": 1, "guild": {"name": "Lamplighters"}, "currencies": {"energy": 60, "hard_currency": 400}, "perks": {"MaxEnergy": 60, "RaidAmountLimit": 3},
    "storyRegions": [{"key": "story_1", "highestNode": 3}],
    "heroes": [{"key": "knight_fire", "stars": 5, "level": 50}, {"key": "pistoleer_fire"}, {"key": "pistoleer_water"},
               {"key": "reedbow_nature"}, {"key": "lampwright_water"}]})"}};
  Game game{realm.LaunchRoot()};
  // Tests ask it for raidTask() anew in each check and don't keep the result, because the task is
  // replaced or dropped when the raid changes.
  std::shared_ptr<StoryRegion> region;
};

TEST_F(RaidJourney, HeroesFightOnWhileThePlayerDoesOtherThings) {
  EXPECT_EQ(region->raidTask()->raidState(), QxWorldMap_RaidState::Active);
  // Each battle costs 4, so 60 - 12 = 48 is left. A price taken twice because of the lost
  // connection would leave 36.
  EXPECT_EQ(LocalPlayer().currency.getCurrency("energy"), 60 - 3 * 4);
  // An empty ID means that no airship is free.
  EXPECT_TRUE(LocalPlayer().firstAvailableAirshipID(BusyContext::RiftExploreMission).IsEmpty());

  game.driver.RunFor(90);  // one battle is over, the second is under way
  // Read before the raid is stopped, so the later difference is what this raid paid.
  const std::int64_t gold = LocalPlayer().currency.getCurrency("soft_currency");
  ASSERT_TRUE(game.Tap("stopRaidBtn")) << log.Text();
  game.driver.RunFor(2);
  ASSERT_TRUE(game.Tap("claimRewardsBtn")) << log.Text();
  EXPECT_FALSE(game.Tap("claimRewardsBtn")) << "a second tap must not collect again";
  ASSERT_TRUE(game.Until([] { return !ScreenDirector::Director().IsDialogActive("Raid"); })) << log.Text();
  // The reward depends on the day the test runs, so the same calendar is asked: 300 on a weekend,
  // otherwise 150. Only the finished battle pays; the one cut short adds nothing.
  const int victory = IsTimespanPresent("weekend", false) ? 300 : 150;
  EXPECT_EQ(LocalPlayer().currency.getCurrency("soft_currency"), gold + victory);
  EXPECT_FALSE(region->raidTask());
  ScreenDirector::Director().PopAllDialogs();  // a quest was completed, too
  EXPECT_FALSE(game.Front().Find("storyRegionView")->ActiveInTree()) << "the raid has taken its place";
}

TEST_F(RaidJourney, PlayersStayIfTheServerRefusesToStopARaid) {
  // The refusal must leave the raid as it was. The player reads a message, and afterwards the raid
  // dialog can be used again.
  realm.Disturb({.request = &QxWorldMap_StopRaidRegionRequest::Class, .reason = "label_error"});
  ASSERT_TRUE(game.Tap("stopRaidBtn")) << log.Text();
  ASSERT_TRUE(game.SeesDialog("BasicDialog")) << log.Text();
  EXPECT_EQ(game.Reads("DialogTitleText"), "That did not work");
  ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
  game.driver.RunFor(1);
  // Only the tap itself is checked, which shows that the button has become usable again.
  EXPECT_TRUE(game.Tap("stopRaidBtn")) << "the raid goes on" << log.Text();
}

TEST_F(RaidJourney, RefusedBattlesEndARaidAndGiveItsPriceBack) {
  // No battle is over yet, so there is nothing to collect and the raid disappears without a tap on
  // claimRewardsBtn.
  ASSERT_TRUE(game.Tap("stopRaidBtn")) << log.Text();
  ASSERT_TRUE(game.Until([&] { return !region->raidTask(); })) << log.Text();
  game.driver.RunFor(2);
  // Read after the first raid has been settled, so that only the second raid can change it.
  const auto energy = LocalPlayer().currency.getCurrency("energy");
  // The first raid's request may still be repeated, because its answer was lost.
  realm.Disturb({.request = &QxWorldMap_RaidCompletePrecomputeRequest::Class, .times = 2, .reason = "label_error"});
  // SendRaid is no help here, because it asserts that a raid is running at the end, while this one
  // is refused. No heroes are tapped, since the previous team is chosen again.
  game.Front().Find("storyRegionView")->Get<StoryRegionView>()->PlayMission("story_1_1");
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("raidAllButton")) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
  ASSERT_TRUE(game.SeesDialog("BasicDialogClose")) << log.Text();
  EXPECT_EQ(game.Reads("DialogTitleText"), "Raid stopped");
  EXPECT_FALSE(region->raidTask());
  // The whole price must be back, so the balance is compared with the exact value from before the
  // raid.
  EXPECT_EQ(LocalPlayer().currency.getCurrency("energy"), energy);
}

TEST_F(RaidJourney, TheMapShowsARaidThatWasJustSent) {
  // The raid from SetUp has to go first, because the only airship is needed again once the camera
  // stands where the test wants it.
  ASSERT_TRUE(game.Tap("stopRaidBtn")) << log.Text();
  ASSERT_TRUE(game.Until([&] { return !region->raidTask(); })) << log.Text();
  game.driver.RunFor(2);
  // The references to the island and its parts are used across two camera moves and a new raid, so
  // the test relies on the board keeping these objects.
  engine::SceneObject& island = *WorldMapBoard::Kept().Get()->Find("story_1");
  const engine::Vec2 place = WorldPlane::PositionOf(island);
  // The island is near the left edge of the display, where the sign of a raid lies under the buttons.
  EventManager::Fire(CameraMoveToMessage({place.x + 370, place.y}, 0));
  game.driver.RunFor(1);
  // Queues another dialog at the very moment the raid begins. The subscription is a named local
  // because it must live on while SendRaid runs.
  const Subscription question = EventManager::Listen<RaidBeganMessage>(
      [](const auto&) { LocalPlayer().Get<ClientNotificationsManager>().AddNotif(std::make_shared<RateGameEvent>()); });
  // The wrapper ends the test if an ASSERT inside SendRaid fails; without it the test would go on
  // with no raid.
  ASSERT_NO_FATAL_FAILURE(SendRaid({}));
  EXPECT_EQ(ScreenDirector::Director().DialogsOnStack().size(), 1u) << "other dialogs wait for the map";
  const engine::SceneObject& panel = *island.Find("progressContainer");
  // A result of zero or less means that the areas of the buttons don't reach into the panel.
  EXPECT_LE(ButtonAreas().Reached(panel), 0);
  const engine::SceneObject& airship = *island.Find("airshipOverlay");
  EXPECT_TRUE(airship.ActiveInTree());

  // Before, the camera stood 370 to the right of the island, which put the island left of the
  // centre. Now it stands 230 to the left, so the island lies on the right and the panel has to
  // make room on the other side.
  EventManager::Fire(CameraMoveToMessage({place.x - 230, place.y}, 0));
  game.driver.RunFor(1);
  EXPECT_LE(ButtonAreas().Reached(panel), 0);
  EXPECT_FALSE(airship.ActiveInTree()) << "near the right edge, the airship would cover the panel";
}

TEST_F(RaidJourney, FinishedBattlesCanBeInspected) {
  EXPECT_FALSE(game.Tap("showBattleDetailsButton")) << "the battle is not over yet";
  // Long enough for the first of the three battles to end, which is what makes its details
  // available.
  game.driver.RunFor(90);
  ASSERT_TRUE(game.Tap("showBattleDetailsButton")) << log.Text();
  ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsDialogActive("CombatStats"); })) << log.Text();
  // The statistics lie over the raid dialog and have to close before replayButton below them can
  // be tapped.
  ScreenDirector::Director().CurrentDialog()->CloseDialog();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("replayButton")) << log.Text();
  EXPECT_TRUE(game.Until([] { return ScreenDirector::Director().IsScreenActive("Replay"); })) << log.Text();
}

TEST_F(RaidJourney, TheAirshipIsListedHurriedHomeAndFreeAgain) {
  const auto sees = [this](const char* dialog) { return game.SeesDialog(dialog); };
  // Closing the raid dialog doesn't end the raid, so the airship is still away when the list
  // opens.
  ScreenDirector::Director().PopAllDialogs();
  game.driver.RunFor(2);
  // None free out of one owned.
  EXPECT_EQ(game.Front().Find("HudAirships")->Find("labelText")->Get<engine::Text>()->GetText(), "0/1");
  ASSERT_TRUE(game.Tap("HudAirships")) << log.Text();
  ASSERT_TRUE(sees("OutOfAirships")) << log.Text();
  EXPECT_EQ(game.Reads("DialogTitleText"), "Your airships");
  EXPECT_TRUE(game.Front().Find("hero4")->ActiveInTree()) << "the whole team is shown";
  ASSERT_TRUE(game.Tap("speedUpBut")) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
  // Paying ends all remaining battles at once, so the raid dialog opens with its results and needs
  // no stop before claiming.
  ASSERT_TRUE(sees("Raid")) << log.Text();
  ASSERT_TRUE(game.Tap("averageCombatStatsBtn")) << log.Text();
  ASSERT_TRUE(sees("CombatStats")) << log.Text();
  ScreenDirector::Director().CurrentDialog()->CloseDialog();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("claimRewardsBtn")) << log.Text();
  EXPECT_TRUE(game.Until([&] { return !region->raidTask(); })) << log.Text();
  EXPECT_FALSE(LocalPlayer().firstAvailableAirshipID(BusyContext::RiftExploreMission).IsEmpty());
}

TEST_F(RaidJourney, OffersToFinishARaidStayTrueWhileThePlayerDecides) {
  ScreenDirector::Director().PopAllDialogs();
  std::int32_t price = 21;
  int bought = 0;
  // The price is passed as a function, so the offer can ask for it again when the player confirms.
  // Both lambdas refer to locals, which have to outlive the offer.
  QxTask::OfferSpeedUp([&] { return std::optional(price); }, [&] { ++bought; });
  // In the first round the dialog says 21 and the price rises to 30 before the tap, so confirming
  // buys nothing and asks again. In the second round 30 is shown and still holds, so the tap buys
  // once. The check for 0 at the start of that round proves that the first tap bought nothing.
  for (const char* offer : {"21 Starglass", "30 Starglass"}) {
    ASSERT_TRUE(game.SeesDialog("BasicDialog")) << log.Text();
    EXPECT_NE(game.Reads("DialogMessage").find(offer), std::string::npos) << game.Reads("DialogMessage");
    EXPECT_EQ(bought, 0);
    price = 30;  // the sale ends
    ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
  }
  EXPECT_EQ(bought, 1);

  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("HudAirships")) << log.Text();
  ASSERT_TRUE(game.SeesDialog("OutOfAirships")) << log.Text();
  ASSERT_TRUE(game.Tap("speedUpBut")) << log.Text();
  ASSERT_TRUE(game.SeesDialog("BasicDialog")) << log.Text();
  // All battles end while the question is still open. It has to close by itself, or the button in
  // the list below could not be tapped.
  game.driver.RunFor(200);
  ASSERT_TRUE(region->raidTask()->IsComplete());
  EXPECT_TRUE(game.Tap("completeBut")) << "the heroes are back, so nothing is left to ask" << log.Text();
}

TEST_F(RaidJourney, AnAirshipCalledBackIsNoLongerInTheAir) {
  game.driver.RunFor(90);  // one battle is over, the second is under way
  ASSERT_TRUE(game.Tap("stopRaidBtn")) << log.Text();
  game.driver.RunFor(2);
  // The stopped raid is closed without collecting, so it stays in the list with its rewards
  // waiting.
  ScreenDirector::Director().PopAllDialogs();
  game.driver.RunFor(2);
  ASSERT_TRUE(game.Tap("HudAirships")) << log.Text();
  ASSERT_TRUE(game.SeesDialog("OutOfAirships")) << log.Text();
  // Nothing is left to hurry, so the list offers only to complete the raid.
  EXPECT_FALSE(game.Tap("speedUpBut"));
  ASSERT_TRUE(game.Tap("completeBut")) << log.Text();
  ASSERT_TRUE(game.SeesDialog("Raid")) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("claimRewardsBtn")) << log.Text();
  ASSERT_TRUE(game.Until([&] { return !region->raidTask(); })) << log.Text();
  game.Tap("averageCombatStatsBtn");  // still visible for a moment, and must do no harm
}

TEST_F(RaidJourney, ARaidStoppedFromTheListIsCollectedWithOneTap) {
  game.driver.RunFor(90);  // one battle is over, the second is under way
  ScreenDirector::Director().PopAllDialogs();
  game.driver.RunFor(2);
  ASSERT_TRUE(game.Tap("HudAirships")) << log.Text();
  ASSERT_TRUE(game.SeesDialog("OutOfAirships")) << log.Text();
  // This stops the raid from the list and leads straight to the raid dialog with its results,
  // where claiming is the only tap left.
  ASSERT_TRUE(game.Tap("stopBut")) << log.Text();
  ASSERT_TRUE(game.SeesDialog("Raid")) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("claimRewardsBtn")) << log.Text();
  ASSERT_TRUE(game.Until([&] { return !region->raidTask(); })) << log.Text();
  // Gives the dialog time to close, and would also reveal one that opens again after the task is
  // gone.
  game.driver.RunFor(1);
  EXPECT_FALSE(ScreenDirector::Director().IsDialogActive("Raid"));
}

TEST_F(RaidJourney, ARaidCollectedOnAnotherDeviceIsOverHereToo) {
  const std::vector<QxGukey> crew = region->raidTask()->GetParticipants();
  // This is a copy, so the running raid isn't touched. The later begin date and the smaller crew
  // make it a different raid in the same region.
  auto next = region->raidTask()->qxRaidTask();
  next.beginDate = next.beginDate + TimeSpan::FromMinutes(5);
  next.participantIDs = {crew.front(), crew.back()};  // a hero and the airship
  ChangeRaid([&](QxWorldMap_RaidTask& raid) { raid = next; });
  ASSERT_TRUE(region->raidTask()) << log.Text();
  EXPECT_EQ(region->raidTask()->GetParticipants(), next.participantIDs);
  EXPECT_FALSE(ScreenDirector::Director().CurrentDialog()) << "it showed the first raid";

  // The list is opened before the raid disappears, because it must update while it is on display.
  ScreenDirector::Director().PushDialogWithKey("OutOfAirships");
  ASSERT_TRUE(game.SeesDialog("OutOfAirships")) << log.Text();
  EXPECT_TRUE(game.Front().Find("stopBut")->ActiveInTree());
  // An empty record stands for a region without a raid.
  ChangeRaid([](QxWorldMap_RaidTask& raid) { raid = {}; });
  EXPECT_FALSE(region->raidTask());
  EXPECT_FALSE(game.Front().Find("stopBut")->ActiveInTree()) << "the airship is back";
  EXPECT_TRUE(ScreenDirector::Director().IsScreenActive("WorldMap"));
}

TEST_F(RaidJourney, AnotherAirshipCanBeBoughtWhenAllAreAway) {
  ScreenDirector::Director().PopAllDialogs();
  game.driver.RunFor(2);
  ASSERT_TRUE(game.Tap("HudAirships")) << log.Text();
  ASSERT_TRUE(game.SeesDialog());
  game.driver.RunFor(1);
  engine::SceneObject* oneMore = nullptr;  // in the row after the airships
  // Looks through the buttons for an active one of this name; if there are several, the last one
  // visited is taken. The pointer stays null if none is active, and the ASSERT below stops before
  // the click.
  game.Front().ForEachInChildren<engine::Button>([&](engine::Button& button) {
    if (button.Object().Name() == "buyAirshipBut" && button.Object().ActiveInTree()) oneMore = &button.Object();
  });
  ASSERT_TRUE(oneMore && engine::Touch::ClickOn(*oneMore)) << log.Text();
  ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsScreenActive("Store"); })) << log.Text();
  game.driver.RunFor(1);
  StoreOfferCell* airship = nullptr;
  game.Front().ForEachInChildren<StoreOfferCell>([&](StoreOfferCell& cell) {
    if (cell.Object().ActiveInTree() && cell.Offer().offerID == "airship_1") airship = &cell;
  });
  ASSERT_TRUE(airship);
  ASSERT_TRUE(engine::Touch::ClickOn(airship->Object()));
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("offerPurchaseButton")) << log.Text();
  // A bought airship arrives as a voucher, recognised by its icon. Null means that there is none,
  // so the same lambda serves to wait for its arrival and for its removal.
  const auto find = [] {
    const auto& letters = LocalPlayer().Get<VoucherManager>().GetOrderedVouchers();
    const auto its = std::ranges::find(letters, "airshipItem", [](const auto& letter) { return letter->iconName; });
    return its == letters.end() ? nullptr : *its;
  };
  ASSERT_TRUE(game.Until([&] { return find() != nullptr; })) << log.Text();
  ScreenDirector::Director().PopAllDialogs();
  // Buying alone frees nothing: the first airship is still on its raid and the new one can't be
  // used until its voucher is claimed.
  EXPECT_TRUE(LocalPlayer().firstAvailableAirshipID(BusyContext::RiftExploreMission).IsEmpty());
  ClaimVoucher(find());
  ASSERT_TRUE(game.Until([&] { return !find(); })) << log.Text();
  EXPECT_FALSE(LocalPlayer().firstAvailableAirshipID(BusyContext::RiftExploreMission).IsEmpty());
}

TEST_F(RaidJourney, TheNextRaidForgetsWhatIsSoldInThisOne) {
  // Works on a copy of the running raid. The two raids shown below exist only in this test and are
  // never sent to the realm.
  auto record = region->raidTask()->qxRaidTask();
  record.raidState = QxWorldMap_RaidState::Stopped;
  record.stoppedDate = record.segments.back().endDate;
  record.segments.front().result = QxMission_MissionResult::Victory;
  // All rewards are removed, so the helm added further down is the only thing that can be sold.
  for (auto& segment : record.segments) segment.rewards = {};
  // Must be made before the helm is added to the record, as the two raids differ only in that
  // piece.
  const auto plain = std::make_shared<QxRaidTask>(record);
  auto& helm = record.segments.front().rewards.equipmentRewards.emplace_back();
  helm = realm::NewEquipment(GameData::Current(), "power_helm");
  // Set after the assignment above, which replaces the whole piece.
  helm.type = QxItem_InventoryType::Equipment;
  ScreenDirector::Director().PopAllDialogs();
  RaidScreenController::ShowRaidsOf({std::make_shared<QxRaidTask>(record), plain});
  ASSERT_TRUE(game.SeesDialog("Raid")) << log.Text();
  // Adds up the rows that are marked for selling as equipment, so one helm gives 1.
  const auto sold = [this] {
    int rows = 0;
    game.Front().ForEachInChildren<RaidScrollViewContentCell>(
        [&](const auto& row) { rows += row.GetSell(QxItem_InventoryType::Equipment); });
    return rows;
  };
  ASSERT_TRUE(game.Tap("sellAllBtn")) << log.Text();
  EXPECT_EQ(sold(), 1);
  ASSERT_TRUE(game.Tap("rightRaid")) << log.Text();
  game.driver.RunFor(1);
  // Marks that outlived the change of raid would still give 1 here.
  EXPECT_EQ(sold(), 0);
  EXPECT_FALSE(game.Tap("sellAllBtn")) << "this raid found nothing to sell";
}

TEST_F(RaidJourney, RarePiecesAreSoldOnlyIfThePlayerConfirmsIt) {
  AskToSellLegendaryHelm();
  ASSERT_TRUE(game.Tap("CancelButton")) << log.Text();
  game.driver.RunFor(1);
  // Cancelling the question collects nothing and keeps the raid, so the player can claim again.
  ASSERT_TRUE(region->raidTask());
  ASSERT_TRUE(game.Tap("claimRewardsBtn")) << log.Text();
  game.driver.RunFor(1);
  // Counted while the question is open. A helm that was collected instead of sold would make it
  // one more afterwards.
  const auto pieces = LocalPlayer().getAllEquipment().size();
  ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
  EXPECT_TRUE(game.Until([&] { return !region->raidTask(); })) << log.Text();
  game.driver.RunFor(1);
  EXPECT_EQ(LocalPlayer().getAllEquipment().size(), pieces);
}

TEST_F(RaidJourney, TheQuestionClosesIfAnotherDeviceCollectsTheRaid) {
  AskToSellLegendaryHelm();
  // The question and the raid dialog under it must both go, since CurrentDialog() has to be null.
  ChangeRaid([](QxWorldMap_RaidTask& raid) { raid = {}; });
  EXPECT_FALSE(ScreenDirector::Director().CurrentDialog());
}

TEST_F(RaidJourney, ARaidStoppedAtOnceLeavesNoTrace) {
  // A reference to the live list, so the check after stopping sees the current entries without
  // asking again.
  const auto& replays = Services::Get<ReplayManager>().sortedEntries();
  EXPECT_EQ(replays.size(), 1u) << "the first battle was simulated in advance";
  ASSERT_TRUE(game.Tap("stopRaidBtn")) << log.Text();
  EXPECT_TRUE(game.Until([&] { return !region->raidTask(); })) << log.Text();
  // The replay of a battle that never took place for the player has to go together with the raid.
  EXPECT_TRUE(replays.empty());
  EXPECT_FALSE(LocalPlayer().firstAvailableAirshipID(BusyContext::RiftExploreMission).IsEmpty());
}

}  // namespace
}  // namespace corvane
