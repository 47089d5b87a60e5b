/*
 * Hooks the co-op dungeon into the client through one call, `RegisterCoop`: a raid reminder,
 * templates for screens and components, a HUD row, two notification handlers and example screens.
 * The reminder, handlers and examples are passed on as functions, and they look up the player's
 * regions and tasks when they run, not during registration. Several examples are filled with a
 * made-up raid from `ExampleTask`, or with the first mission of the first co-op region from
 * `DungeonMission`.
 */
#include "account/ClientAccountData.h"
#include "battle/flow/MissionXML.h"
#include "battle/units/Character.h"
#include "battleview/replays/CoopReplayVisualizer.h"
#include "engine/Templates.h"
#include "features/coop/CoopBattleCompleteDialog.h"
#include "features/coop/CoopDifficultySelectDialog.h"
#include "features/coop/CoopDungeonEventButtonController.h"
#include "features/coop/CoopDungeonInvitesView.h"
#include "features/coop/CoopGame.h"
#include "features/coop/CoopRaidScreenController.h"
#include "features/coop/CoopRegionCell.h"
#include "features/coop/CoopRegionController.h"
#include "features/coop/CoopRegionsView.h"
#include "features/coop/MissionLaunch2VBossScreenController.h"
#include "features/coop/MissionLaunchCoopAsyncScreenController.h"
#include "features/coop/events.h"
#include "features/hud/HudRows.h"
#include "features/notifications/NotificationsHandler.h"
#include "features/rewards/ExampleRewards.h"
#include "features/worldmap/regions/CoopRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/TextTools.h"
#include "gamedata/Definitions.h"
#include "net/ClientTime.h"
#include "protocol/hero.h"
#include "services/LocalNotificationsManager.h"
#include "ui/screens/Examples.h"

namespace corvane {
namespace {

/// Returns a raid with three runs and half of their battles fought. It also has a result, as if it were a battle.
std::shared_ptr<QxCoopTask> ExampleTask() {
  QxCoop_CoopTask task;
  task.isNull = false;
  task.coopState = QxCoop_CoopState::Raid;
  task.result = QxMission_MissionResult::Victory;
  task.rewards = ExampleRewards();
  // Without a co-op region, the task keeps its default region and node. With one, the region must
  // have at least one node, since `front()` needs an element.
  const auto& regions = LocalPlayer().Get<WorldMap>().GetCoopRegions();
  if (!regions.empty()) {
    task.regionID = regions.front()->regionID;
    task.nodeKey = regions.front()->NodesData().front()->nodeKey;
  }
  // The reference is used until the heroes are filled in. No second team may be added before that,
  // as it could move the first one.
  QxMultiplayer_Team& ally = task.teams.emplace_back();
  ally.ownerGukey = LocalPlayer().KesplayerGukey();
  for (const auto& hero : LocalPlayer().getAllHeroes()) {
    // Stops at five heroes; a smaller roster simply gives a smaller team. The IDs and the team's
    // heroes are added in step, so both lists name the same heroes in the same order.
    if (task.participantIDs.size() == 5) break;
    task.participantIDs.push_back(hero->uniqueID);
    ally.heroes.emplace_back().hero.heroKey = hero->BaseXMLName;
    ally.heroes.back().hero.uniqueID = hero->uniqueID;
    ally.heroes.back().type = QxItem_InventoryType::Hero;
  }
  // The runs have 4, 5 and 4 battles of two minutes each, 26 minutes in total. Since the raid
  // began 12 minutes ago, six of its 13 battles are over: the whole first run, which ended four
  // minutes ago, and two battles of the second, which ends in six minutes. The third run ends 14
  // minutes from now.
  DateTime time = ClientTime::CurrentTime() - TimeSpan::FromMinutes(12);
  task.beginDate = time;
  for (int run = 0; run < 3; ++run) {
    QxCoop_RaidSummary& summary = task.raidSegments.emplace_back();
    summary.beginDate = time;
    // The third run has not begun yet, so it stays without rewards.
    if (run < 2) summary.rewards = ExampleRewards();
    for (int floor = 0; floor < 4 + run % 2; ++floor) {
      QxCoop_BattleSummary& battle = summary.battles.emplace_back();
      battle.result = floor == 3 ? QxMission_MissionResult::Defeat : QxMission_MissionResult::Victory;
      battle.beginDate = time;
      // Also moves `time` on to the end of this battle, where the next battle, or the next run,
      // begins.
      battle.endDate = time = time + TimeSpan::FromMinutes(2);
    }
    // Overwritten after each run, so the task ends up with the end of its last run.
    task.endDate = summary.endDate = time;
  }
  return std::make_shared<QxCoopTask>(task);
}

/// Returns an empty map if there is no co-op dungeon.
std::map<std::shared_ptr<const MissionXML>, std::shared_ptr<CoopRegion>> DungeonMission() {
  // The map holds at most one pair. Callers loop over it, so without a dungeon they do nothing and
  // need no check of their own.
  const auto& regions = LocalPlayer().Get<WorldMap>().GetCoopRegions();
  if (regions.empty()) return {};
  return {{Definitions::Load<MissionXML>(regions.front()->NodesData().front()->missionFileName), regions.front()}};
}

// Sets a reminder for the time at which the raid ends. Regions without a task, and tasks that are
// not viewable raids, are skipped.
void RemindOfRaids(const Reminders& remind) {
  for (const auto& region : LocalPlayer().Get<WorldMap>().GetCoopRegions())
    if (const auto& task = region->coopTask(); task && task->IsRaid())
      remind.At(task->record().endDate, "notif_coop_raid_complete");
}

}  // namespace

void RegisterCoop() {
  LocalNotificationsManager::Add({"asyncCoopComplete", RemindOfRaids, true});
  using engine::Templates;
  Templates::Components<CoopDungeonEventButtonController, CoopDungeonInvitesView, CoopRegionBillboard,
                        CoopRegionController, CoopRewardItemVis>();
  // Both keys open the same view, so a change to the class affects both screens.
  for (const char* key : {"TempleCoop2vBoss_new", "TempleCoop2vBoss"}) Templates::Register<CoopRegionsView>(key);
  Templates::Register<MissionLaunchCoopAsyncScreenController>("MissionLaunchCoopAsync");
  Templates::Register<MissionLaunch2VBossScreenController>("MissionLaunchCoop2VBoss");
  Templates::Register<CoopRaidScreenController>("CoopRaid");
  Templates::Register<CoopDifficultySelectDialog>("CoopDifficultySelectDialog");
  Templates::Register<CoopBattleCompleteDialog>("CoopSyncResultsDialog");
  Templates::Register<CoopReplayVisualizer>("CoopReplay");
  Templates::Register<RewardInfoPopUpDialogController>("CoopRewardInfo");
  for (const char* key : {"CoopHelp", "CoopDungeonInvites"}) Templates::Register<BasicDialogController>(key);

  FeatureManager::Add<CoopGame>();
  HudRows::Add({.column = HudRow::Column::Right,
                .order = 10,
                .icon = "CoopDungeonEventButtonController",
                .keys = CoopDungeonEventButtonController::EventKeys});
  NotificationsHandler::On<CoopBattleUnderWay>([](const auto& notif) {
    // The region may be gone, or may have another task by the time this is shown. The loading
    // dialog opens only if the region still holds this very task.
    const auto region = notif->CoopTask->Region();
    if (region && region->coopTask() == notif->CoopTask) notif->CoopTask->ShowLoadingDialog();
  });
  // Needs no region: the notification shares ownership of the task, so the result can be shown
  // even after the region has released it.
  NotificationsHandler::On<CoopReplayCompleteEvent>([](const auto& notif) { notif->CoopTask->ShowResultDialog(); });

  // The parameter type of each function names the screen that the example fills.
  Examples::Add(
      [](CoopRaidScreenController& dialog) { dialog.Initialize(ExampleTask(), ViewRaidsEvent::StartAction::None); });
  Examples::Add([](MissionLaunchCoopAsyncScreenController& screen) {
    for (const auto& [mission, region] : DungeonMission()) screen.Init(region, mission, nullptr);
  });
  Examples::Add([](MissionLaunch2VBossScreenController& lobby) {
    QxMultiplayer_State room;
    room.leaderGukey = LocalPlayer().KesplayerGukey();
    // The task is a temporary that may be destroyed at the end of this statement, so the teams are
    // copied out of it. Their one team belongs to the local player, who is also set as the leader
    // above.
    room.teams = ExampleTask()->record().teams;
    for (const auto& [mission, region] : DungeonMission())
      lobby.Enter(room, mission, [](bool, const CoopLaunchScreenResult&) {});
  });
  Examples::Add([](RewardInfoPopUpDialogController& dialog) {
    const auto dungeon = CoopRegion::TryGetCurrentCoopDungeonData();
    // The key is compared because the controller's class alone does not say which screen it runs.
    // The item is the part of the column before the first '|': "a|b" gives "a".
    if (dungeon && dialog.ScreenKey() == "CoopRewardInfo")
      dialog.SetInfo(std::string(Split(dungeon->row.GetOr("item1", ""), '|').front()), -1, 1);
  });
  Examples::Add([](CoopBattleCompleteDialog& dialog) { dialog.Show(ExampleTask(), nullptr); });
  Examples::Add([](CoopDifficultySelectDialog& dialog) {
    dialog.Init(CoopDifficultySelectDialog::Type::CreateRoom, 5, 2, nullptr);
  });
}

}  // namespace corvane
