#include "account/ClientAccountData.h"
#include "account/items/Equipment.h"
#include "app/Tour.h"
#include "battle/units/Character.h"
#include "features/festivals/EventActions.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "features/worldmap/board/SpawnedRegion.h"
#include "features/worldmap/board/WorldMapBoard.h"
#include "features/worldmap/regions/ExploreRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/rifts/Exploration.h"
#include "features/worldmap/rifts/RiftExploreDialogController.h"
#include "features/worldmap/rifts/RiftSummonScreenDialogController.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "realm/answers/Regions.h"
#include "support/LogLines.h"
#include "ui/heroes/RewardWindowCharacterPanel.h"
#include "ui/screens/KeptBoard.h"

namespace corvane {
namespace {

/// A player whose level allows several rifts.
constexpr const char* traveller = R"({
  "accountXp": 42000, "currencies": {"hard_currency": 500, "region_rift_light": 1},
  "storyRegions": [{"key": "story_1", "highestNode": 8}],
  "heroes": [{"key": "knight_fire"}, {"key": "pistoleer_water"}, {"key": "reedbow_nature"}]
})";

class RiftJourney : public testing::Test {
 protected:
  void SetUp() override { ASSERT_TRUE(game.SeesMap()) << log.Text(); }

  static const std::vector<std::shared_ptr<ExploreRegion>>& Rifts() {
    return LocalPlayer().Get<WorldMap>().GetExploreRegions();
  }
  /// Taps the rift, which shows its panel.
  void Open(const std::shared_ptr<ExploreRegion>& rift) {
    SpawnedRegion* place = nullptr;
    ASSERT_TRUE(game.Until([&] {
      const auto* board = WorldMapBoard::Kept().Get<WorldMapBoard>();
      return (place = board ? board->ExploreControllerForID(rift->regionID) : nullptr) != nullptr;
    })) << log.Text();
    place->onButtonClicked();
    game.driver.RunFor(1);
    ASSERT_TRUE(Panel().Object().ActiveSelf());
  }
  RiftExploreDialogController& Panel() {
    return *ScreenDirector::Director().CurrentScreen()->Object().GetInChildren<RiftExploreDialogController>();
  }
  CharacterChooserScrollViewController* Chooser() {
    return game.Front().GetInChildren<CharacterChooserScrollViewController>();
  }
  /// Sends the player's first hero there.
  void Explore(const std::shared_ptr<ExploreRegion>& rift) {
    Open(rift);
    ASSERT_TRUE(game.Tap("exploreButton"));
    ASSERT_TRUE(game.Until([&] { return Chooser() != nullptr; })) << log.Text();
    game.driver.RunFor(1);
    Chooser()->SelectCharacter(LocalPlayer().getAllHeroes().at(0), true);
    game.driver.RunFor(0.5);
    ASSERT_TRUE(game.Tap("confirmButton"));
    ASSERT_TRUE(game.Until([&] { return rift->IsExploring(); })) << log.Text();
    game.driver.RunFor(1);
  }
  bool Closes() {
    return game.Until([&] { return !Panel().Object().ActiveSelf(); });
  }

  LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = traveller}};
  Game game{realm.LaunchRoot()};
};

TEST_F(RiftJourney, AnExploredRiftGivesRewardsAndMakesRoomForAnother) {
  const auto first = Rifts().at(0), second = Rifts().at(1);
  const auto hero = LocalPlayer().getAllHeroes().at(0);
  realm.Disturb(realm::Fault::Parse("hangup:QxWorldMap_ExploreRegionRequest"));  // must go unnoticed
  Explore(first);
  SavePictures("rift-exploring");
  ASSERT_TRUE(game.SeesMap()) << "the launch screen has closed";

  // Heroes who are exploring cannot go elsewhere.
  ASSERT_TRUE(game.Tap("closeRift"));
  game.driver.RunFor(2);
  SavePictures("rift-map");
  Open(second);
  ASSERT_TRUE(game.Tap("exploreButton"));
  ASSERT_TRUE(game.Until([&] { return Chooser() != nullptr; }));
  game.driver.RunFor(1);
  Chooser()->SelectCharacter(hero, true);
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("DialogMessage"), hero->LocalizedName() + " is exploring " + first->RegionTitle() + '.');
  ASSERT_TRUE(game.Tap("CancelButton"));
  game.driver.RunFor(1);
  EXPECT_TRUE(Chooser()->SelectedCharacterIDs().empty());
  ASSERT_TRUE(game.Tap("backButton"));
  ASSERT_TRUE(game.SeesMap());
  game.driver.RunFor(1);

  const auto gems = [] { return LocalPlayer().currency.getCurrency("hard_currency"); };
  ASSERT_TRUE(game.Tap("closeRift"));
  Open(first);
  ASSERT_TRUE(game.Tap("speedUpButton"));
  ASSERT_TRUE(game.SeesDialog());
  game.driver.RunFor(1);
  const auto before = gems();
  ASSERT_TRUE(game.Tap("ConfirmButton"));
  ASSERT_TRUE(game.Until([&] { return !first->IsExploring(); })) << log.Text();
  EXPECT_LT(gems(), before);

  game.driver.RunFor(1);
  const std::size_t pieces = LocalPlayer().getAllEquipment().size();
  const auto xp = hero->XP;
  ASSERT_TRUE(game.Tap("claimRewardsButton"));
  ASSERT_TRUE(game.Until([&] { return LocalPlayer().getAllEquipment().size() > pieces; })) << log.Text();
  game.driver.RunFor(1);
  EXPECT_GT(hero->XP, xp);
  int shown = 0;
  Panel().Object().ForEachInChildren<RewardWindowCharacterPanel>(
      [&](const auto& panel) { shown += panel.Object().ActiveInTree(); });
  EXPECT_EQ(shown, 1) << "each explorer is shown once";
  ASSERT_TRUE(game.Tap("markSellAllButton"));
  realm.Disturb(realm::Fault::Parse("hangup=done:QxItem_SellItemsRequest"));
  realm.WithPlayers([](realm::Players& players) {
    auto& player = *players.Find(LocalPlayer().KesplayerGukey());
    player.equipment.back().stars = 6;
    player.Changed(player.equipment.back());
  });
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("sellRewardsButton"));
  ASSERT_TRUE(game.SeesDialog()) << "the found piece is rare\n" << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("ConfirmButton"));
  ASSERT_TRUE(game.Until([&] { return LocalPlayer().getAllEquipment().size() == pieces; })) << log.Text();
  ASSERT_TRUE(game.SeesDialog("BasicDialog") && game.Tap("ConfirmButton")) << "the answer was lost";
  game.driver.RunFor(1);
  game.Tap("sellRewardsButton");
  ASSERT_TRUE(Closes()) << "nothing is left to sell";
  EXPECT_EQ(LocalPlayer().getAllEquipment().size(), pieces) << "the found piece is sold";

  const std::size_t places = Rifts().size();
  ASSERT_TRUE(game.Until([&] { return std::ranges::count(Rifts(), first) == 0; })) << "the explored rift disappears";
  EXPECT_TRUE(game.Until([&] { return Rifts().size() == places; })) << "another rift appears";
}

TEST_F(RiftJourney, ABellCallsOneMoreRift) {
  const std::size_t before = Rifts().size();
  ASSERT_TRUE(game.Until([&] { return game.Front().Find("HudRiftSummon") != nullptr; })) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("HudRiftSummon"));
  const auto bell = [&] { return game.Front().GetInChildren<RiftSummonCell>(); };
  ASSERT_TRUE(game.SeesDialog() && game.Until([&] { return bell() != nullptr; })) << log.Text();
  game.driver.RunFor(1);
  SavePictures("rift-summon");
  ASSERT_TRUE(engine::Touch::ClickOn(bell()->Object()));
  ASSERT_TRUE(game.Until([&] { return Rifts().size() > before; })) << log.Text();
  EXPECT_EQ(Rifts().back()->regionKey, "region_rift_light");
  EXPECT_EQ(LocalPlayer().currency.getCurrency("region_rift_light"), 0);

  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("ConfirmButton"));
  EXPECT_TRUE(game.Until([&] {
    const auto* board = WorldMapBoard::Kept().Get<WorldMapBoard>();
    return board && board->ExploreControllerForID(Rifts().back()->regionID);
  })) << "the rift appears on the map";
  EXPECT_FALSE(ScreenDirector::Director().CurrentDialog()) << "there are no bells left";
}

TEST_F(RiftJourney, ACalledRiftMayComeAlthoughTheAnswerIsLost) {
  for (const char* fault : {"hangup=done", "garble"}) {
    SCOPED_TRACE(fault);
    realm.WithPlayers([](realm::Players& players) {
      realm::Player& player = *players.Find(LocalPlayer().KesplayerGukey());
      if (player.Balance("region_rift_light") < 1) player.Earn("region_rift_light", 1);
    });
    const std::size_t before = Rifts().size();
    ASSERT_TRUE(game.Until([&] { return game.Front().Find("HudRiftSummon") != nullptr; })) << log.Text();
    game.driver.RunFor(1);
    ASSERT_TRUE(game.Tap("HudRiftSummon"));
    ASSERT_TRUE(game.SeesDialog("RiftSummon")) << log.Text();
    realm.Disturb(realm::Fault::Parse(fault + std::string(":QxWorldMap_SpendRiftScrollRequest")));
    ASSERT_TRUE(game.Tap("RiftSummonCell-0"));
    ASSERT_TRUE(game.SeesDialog("BasicDialog")) << log.Text();
    EXPECT_NE(game.Reads("DialogTitleText"), "Nothing answered");
    EXPECT_TRUE(game.Until([&] { return Rifts().size() > before; })) << log.Text();
    ASSERT_TRUE(game.Tap("ConfirmButton"));
    game.driver.RunFor(1);
    EXPECT_FALSE(ScreenDirector::Director().CurrentDialog()) << "there are no bells left";
  }
}

// The list of airships waits for one of the two callbacks, so one must always be called.
TEST_F(RiftJourney, HeroesStayIfCallingThemBackIsCancelledOrRefused) {
  const auto rift = Rifts().at(0);
  Explore(rift);
  std::string told;
  const auto stop = [&](const char* button) {
    Exploration::StopExplore(
        rift, [&] { told += "stopped "; }, [&] { told += "stays "; });
    ASSERT_TRUE(game.SeesDialog());
    game.driver.RunFor(1);
    const std::size_t before = told.size();
    ASSERT_TRUE(game.Tap(button));
    ASSERT_TRUE(game.Until([&] { return told.size() > before; })) << log.Text();
  };
  stop("CancelButton");
  realm.Disturb({.request = &QxWorldMap_CancelExploreRegionRequest::Class, .reason = "label_error"});
  stop("ConfirmButton");
  EXPECT_TRUE(rift->IsExploring());
  ASSERT_TRUE(game.SeesDialog()) << "the player is told";
  ScreenDirector::Director().PopAllDialogs();
  stop("ConfirmButton");
  EXPECT_EQ(told, "stays stays stopped ");
  EXPECT_TRUE(rift->CanBeExplored());

  ASSERT_TRUE(Panel().Object().ActiveSelf());
  PerformAction("worldmap|region|story_1");
  EXPECT_TRUE(Closes()) << "it covers the island";
}

TEST_F(RiftJourney, ThePanelFollowsChangesOfItsRift) {
  const auto rift = Rifts().at(0);
  Explore(rift);
  const auto change = [&](auto edit) {
    realm.WithPlayers([&](realm::Players& players) {
      realm::Player& player = *players.Find(LocalPlayer().KesplayerGukey());
      edit(player.map.regions);
      SendMap(player);  // as after a lost connection
    });
    game.driver.RunFor(1);
  };
  Exploration::StopExplore(rift);
  change([](auto& rifts) { rifts.at(0).regionState = QxWorldMap_ServerRegionState::RiftRegionStateExplored; });
  ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
  game.driver.RunFor(1);
  ASSERT_FALSE(ScreenDirector::Director().CurrentDialog()) << "the heroes came back by themselves";
  EXPECT_TRUE(game.Front().Find("claimRewardsButton")->ActiveInTree());
  change([](auto& rifts) { rifts.erase(rifts.begin()); });
  EXPECT_FALSE(Panel().Object().ActiveSelf()) << "the rift is gone";

  realm.Disturb({.request = &QxWorldMap_ExploreRegionRequest::Class, .reason = "label_error"});
  Open(Rifts().at(0));
  ASSERT_TRUE(game.Tap("exploreButton") && game.SeesScreen("MissionLaunch")) << log.Text();
  Chooser()->SelectCharacter(LocalPlayer().getAllHeroes().at(0), true);
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("confirmButton") && game.SeesDialog()) << log.Text();
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("DialogMessage"), "Please try again.") << "the server gave no reason";
  ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(ScreenDirector::Director().IsScreenActive("MissionLaunch")) << "a refusal is not a lost connection";

  change([](auto& rifts) { rifts.erase(rifts.begin()); });
  ASSERT_TRUE(game.Tap("confirmButton") && game.SeesDialog("BasicDialog")) << log.Text();
  EXPECT_EQ(game.Reads("DialogMessage"), "This island has drifted away.");
  EXPECT_TRUE(ScreenDirector::Director().IsScreenActive("WorldMap"));
}

/// Rifts appear between the fixed places.
TEST_F(RiftJourney, IslandsOfTheMapDoNotOverlap) {
  std::vector<std::pair<std::string, engine::Vec2>> islands;
  engine::SceneObject& board = *WorldMapBoard::Kept().Get();
  std::vector<engine::SceneObject*> groups;
  for (const char* name : {"places", "storyRegionsParentContainer", "epicRiftsZone"})
    groups.push_back(board.Find(name));
  for (engine::SceneObject* zone : board.Find("zones")->Children()) groups.push_back(zone->Find("locations"));
  for (const engine::SceneObject* group : groups)
    for (const engine::SceneObject* island : group->Children()) {
      const engine::Rect its = island->CanvasRect();
      const engine::Vec2 place{its.x + its.width / 2, its.y + its.height / 2};
      const std::string name = island->Name() + " in " + group->Name();
      for (const auto& [other, there] : islands)
        EXPECT_GT(std::hypot(place.x - there.x, place.y - there.y), 180) << name << " and " << other;
      islands.emplace_back(name, place);
    }
  EXPECT_GT(islands.size(), 20u);
}

}  // namespace
}  // namespace corvane
