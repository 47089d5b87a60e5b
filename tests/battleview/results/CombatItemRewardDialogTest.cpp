/*
 * Checks which buttons the reward dialog offers after a victory and what its button for the next
 * battle sets in motion. The fixture logs in an account whose world map has two story regions, a
 * daily one and a hero event; Show() then opens the dialog for a region and node. Pressing the
 * button queues a PlayMissionEvent, which the last test fetches from the notifications manager.
 */
#include "battleview/results/CombatItemRewardDialog.h"

#include "account/Player.h"
#include "battle/flow/MissionInfo.h"
#include "engine/Templates.h"
#include "features/notifications/NotificationsManager.h"
#include "features/quests/QuestManager.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/regions/events.h"
#include "gamedata/RewardTexts.h"
#include "ui/Widgets.h"
#include "ui/screens/PopUpManager.h"

namespace corvane {
namespace {

class CombatItemRewardDialogTest : public PlayerTest {
 protected:
  CombatItemRewardDialogTest() {
    // The account is built from this list, so the features must be chosen before it, and LogIn
    // comes last because it needs the account.
    features = {FeatureManager::Make<ClientNotificationsManager>, FeatureManager::Make<QuestManager>,
                FeatureManager::Make<WorldMap>};
    session->account = std::make_unique<ClientAccountData>(Key(1), features);
    RegisterWidgets();
    engine::Templates::Register<CombatItemRewardDialog>("CombatItemRewardDialog");
    LoginAccountData login;
    login.worldMap.map.storyRegions = {Region<QxWorldMap_ServerStoryRegion>(10, "story_1"),
                                       Region<QxWorldMap_ServerStoryRegion>(11, "story_2")};
    login.worldMap.map.storyRegions[1].currentDifficulty = "story_diff02";
    login.worldMap.map.dailyRegions = {Region<QxWorldMap_ServerDailyRegion>(20, "region_temple_light")};
    login.worldMap.map.heroEventRegions = {Region<QxWorldMap_HeroEventRegion>(30, "hero_event_1")};
    LogIn(std::move(login));
  }

  template <class Record>
  static Record Region(std::uint64_t id, std::string key) {
    Record record;
    record.isNull = false;
    record.regionID = Key(id);
    record.regionKey = std::move(key);
    return record;
  }
  // Each call builds a new dialog, so no button state is carried over between cases. The mission
  // name is the same throughout; the region and node in the ticket make the difference.
  CombatItemRewardDialog& Show(std::uint64_t region, const std::string& node, bool isFirstComplete,
                               bool bringsLoot = true) {
    engine::SceneObject& object = engine::Templates::Build("CombatItemRewardDialog", nullptr);
    object.SetActive(true);
    auto& dialog = *object.Get<CombatItemRewardDialog>();
    dialog.BeginScreen();
    QxMission_MissionInfo permission;
    permission.missionName = "mission_story_1_1";
    permission.ticket.regionID = Key(region);
    permission.ticket.nodeKey = node;
    QxReward_RewardDefinition rewards;
    // Without loot the reward still holds currency, as after a victory that brings no items.
    if (bringsLoot) rewards.heroRewards = {Hero(50)};
    rewards.currencyAwarded = getCurrencyPairsFromString("190 soft_currency");
    dialog.show(rewards, std::make_shared<MissionInfo>(permission), isFirstComplete);
    return dialog;
  }
  static bool Offers(const CombatItemRewardDialog& dialog, const char* button) {
    // ActiveInTree also takes the parents into account, so a button in a hidden panel is not
    // offered.
    return dialog.Object().Find(button)->ActiveInTree();
  }
};

TEST_F(CombatItemRewardDialogTest, OffersTheNextBattles) {
  struct Case {
    std::uint64_t region;
    const char* node;
    bool isFirstComplete, repeat, next;
  };
  // Region 99 is not among those logged in, so neither button has a battle to lead to. Region 11
  // at story_2_16 can be repeated but has no next battle.
  const Case cases[] = {
      {99, "story_1_1", false, false, false},  // the region is gone
      {10, "", false, false, false},
      {10, "story_1_1", false, false, false},  // quests lead through the first battles
      {11, "story_2_9", true, true, true},
      {11, "story_2_16", true, true, false},  // the last node of its difficulty
      {20, "region_temple_light_1", true, true, true},
      {30, "hero_event_1_1", true, true, true},
  };
  for (const Case& its : cases) {
    const CombatItemRewardDialog& dialog = Show(its.region, its.node, its.isFirstComplete);
    EXPECT_EQ(Offers(dialog, "repeatMapButton"), its.repeat) << its.region << its.node;
    EXPECT_EQ(Offers(dialog, "nextMapButton"), its.next) << its.region << its.node;
    EXPECT_EQ(Offers(dialog, "confirm"), !its.next) << "one golden button";
  }
}

TEST_F(CombatItemRewardDialogTest, OffersTheNextBattleAfterAVictoryWithoutLoot) {
  EXPECT_TRUE(Offers(Show(11, "story_2_9", false, false), "nextMapButton"));
}

TEST_F(CombatItemRewardDialogTest, TheMapContinuesWithTheChosenNode) {
  CombatItemRewardDialog& dialog = Show(11, "story_2_9", false);
  dialog.DismissAutomatically = false;  // the test opened it without the director
  bool confirmed = false;
  dialog.onConfirmed = [&] { confirmed = true; };
  engine::Templates::CallAction(*dialog.Object().Find("nextMapButton"), "OnNextMission");
  EXPECT_TRUE(confirmed);
  EXPECT_FALSE(PopUpManager::AllowPopups());
  auto request = std::static_pointer_cast<const PlayMissionEvent>(
      account().Get<ClientNotificationsManager>().NextNotifWithType({typeid(PlayMissionEvent)}));
  ASSERT_TRUE(request);
  EXPECT_EQ(request->regionID, Key(11));
  // The node goes from 9 to 10, so its ending is counted up as a whole number, not as a single
  // digit.
  EXPECT_EQ(request->nodeKey, "story_2_10");
  // The request itself holds popups back: they stay off while it exists and are allowed once the
  // last reference is dropped. Whoever fetches it must therefore not keep it longer than needed.
  request.reset();
  EXPECT_TRUE(PopUpManager::AllowPopups());
}

}  // namespace
}  // namespace corvane
