/*
 * Takes the player from a chosen floor or an invitation to a running co-op battle, and starts
 * raids as well. AttemptToCreateCoopGame and JoinFromInvite check the energy and pass their
 * request to EnterLobby, which waits for the server, loads the mission and opens the lobby screen.
 * The lobby's result goes to BeginBattle, which hands the server's task to the region. BeginRaid
 * takes a shorter path without a room. EnterLobby and the listener for version mismatches share
 * the waiting shield in `connecting`.
 */
#include "features/coop/CoopGame.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "features/chat/events.h"
#include "features/coop/MissionLaunch2VBossScreenController.h"
#include "features/coop/QxCoopTask.h"
#include "features/coop/events.h"
#include "features/launch/LaunchCurrency.h"
#include "features/notifications/NotificationsManager.h"
#include "features/worldmap/nodes/NodeLaunch.h"
#include "features/worldmap/regions/CoopRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

namespace {

constexpr const char* energy = "coop_dungeon_energy";

/// Set while a room is being created or joined.
std::optional<ShieldHold> connecting;

/// Leaves the room, so that the partner does not wait, and tells the player the reason.
void GiveUpBattle(const std::string& reason) {
  CommsManager::Instance().SendServerMessage(QxMultiplayer_LeaveCurrentMultiplayerSessionRequest());
  TellPlayer("refusal_title", reason);
}

}  // namespace

void CoopGame::Start(const LoginAccountData&) {
  for (const Region& region : account_.Get<WorldMap>().GetCoopRegions())
    if (const auto& task = region->coopTask(); task && task->GetCoopState() == QxCoop_CoopState::PreComputing)
      account_.Get<ClientNotificationsManager>().AddNotif(std::make_shared<CoopBattleUnderWay>(task));
}

void CoopGame::LocalPlayerDidLogin() {
  WhileLoggedIn(EventManager::Listen<CoopInvitationAccepted>(
      [](const CoopInvitationAccepted& invitation) { JoinFromInvite(invitation.leader); }));
  WhileLoggedIn(CommsManager::Instance().AddServerMessageListener<QxMultiplayer_VersionMismatchMessage>(
      [](const QxMultiplayer_VersionMismatchMessage&) {
        // Releasing the shield here is also a signal: if the pending request then ends without a
        // response, EnterLobby finds `connecting` empty and shows no second error.
        connecting.reset();
        BasicDialogPresenter::PresentDefaultBasicCloseDialog(
            {.title = "coop_dungeon_sync_wrong_version_title", .message = "coop_dungeon_sync_wrong_version_msg"});
      }));
  WhileLoggedIn(CommsManager::Instance().AddServerMessageListener<QxCoop_ReportReplayCompletedResponse>(
      [](const QxCoop_ReportReplayCompletedResponse& message) {
        const auto& map = LocalPlayer().Get<WorldMap>();
        // The region may have closed before this message arrives, and the update is then dropped.
        if (const auto region = map.GetActiveRegionForID<CoopRegion>(message.coopTask.regionID))
          region->UpdateCoopTask(message.coopTask);
      }));
}

bool CoopGame::CheckForReplay() {
  for (const Region& region : LocalPlayer().Get<WorldMap>().GetCoopRegions()) {
    const auto task = region->coopTask();
    // Stops at the first task that has something to show, so at most one is opened even if several
    // regions have tasks.
    if (task && task->ShowHowItStands()) return true;
  }
  return false;
}

bool CoopGame::CheckForGuild() {
  if (LocalPlayer().Get<AccountGuild>().HasGuild()) return true;
  BasicDialogPresenter::PresentDefaultBasicCloseDialog(
      {.title = "coop_dungeon_need_guild_title", .message = "coop_dungeon_need_guild_msg", .onConfirmed = [] {
         // The open dialogs have to go first, or the guild search would be stacked on top of them
         // and removed with them.
         ScreenDirector::Director().PopAllDialogs();
         ScreenDirector::Director().PushDialogWithKey("GuildSearch");
       }});
  return false;
}

bool CoopGame::CheckValidScreen() {
  constexpr std::string_view allowed[] = {"WorldMap", "Outpost", "GuildMain"};
  const ScreenController* screen = ScreenDirector::Director().CurrentScreen();
  if (screen && std::ranges::count(allowed, screen->ScreenKey()) > 0) return true;
  BasicDialogPresenter::PresentDefaultBasicCloseDialog(
      {.title = "refusal_title", .message = "coop_dungeon_cannot_enter_from_this_screen_msg"});
  return false;
}

// --- battles with a partner: room, lobby and one battle ---

template <class Request>
void CoopGame::EnterLobby(Request request, std::function<void(const std::string&)> onRefused,
                          std::function<void()> onEntered) {
  // The hold is kept outside the request, which gets no shield of its own, so that the listener
  // for version mismatches can release it before the request has ended.
  connecting = ScreenDirector::Director().RequestWaitingShield();
  CommsManager::Instance().Request(
      std::move(request), {.shield = TapShieldType::None},
      [onRefused, onEntered](ResponseResult, const QxMultiplayer_MultiplayerSessionReadyResponse* response) {
        // Moving the hold into a local variable clears `connecting` on every path below, while the
        // shield itself lasts until this callback returns.
        const auto shield = std::exchange(connecting, std::nullopt);
        if (response && !response->success) return onRefused(response->failReasonStr);
        if (!response) {
          // Without a shield, the player was already told that the versions differ.
          if (shield) TellPlayer("label_error", "coop_dungeon_err_no_resp_from_mp_server");
          return;
        }
        // The state of the room is copied into the callback, since the mission may finish loading
        // after the response is gone.
        NodeLaunch::LoadMission(response->state.missionXML, [room = response->state, onEntered](const auto& mission) {
          // The server already counts the player as a member of the room here, so a mission that
          // cannot be loaded means leaving the room, not just showing an error.
          if (!mission) return GiveUpBattle("coop_dungeon_err_cant_find_node");
          ScreenDirector::Director().PushScreenWithKey(
              "MissionLaunchCoop2VBoss", [=](MissionLaunch2VBossScreenController& lobby) {
                lobby.Enter(room, mission, [](bool success, const CoopLaunchScreenResult& launch) {
                  if (success) return BeginBattle(launch);
                  Logger::Error("Could not launch the battle of a lobby: " + launch.confirmFailReasonStr);
                  CorvaneDialogPresenter::PresentBasicConnectionErrorDialog(
                      Localized("coop_dungeon_err_fail_mission_launch", {launch.confirmFailReasonStr}));
                });
              });
          if (onEntered) onEntered();
        });
      });
}

QxMultiplayer_StartMultiplayerRequest CoopGame::RoomFor(const CoopRegion& region, const DailyNodeData& floor) {
  QxMultiplayer_StartMultiplayerRequest request;
  request.gameType = QxMultiplayer_GameTypes::COOP_2VBOSS;
  request.missionXML = floor.missionFileName;
  // The room carries its floor as keys. BeginBattle reads regionKey and nodeKey back from the
  // lobby's result, so the names must match there. The chat key is random, so two rooms for the
  // same floor do not share it.
  request.metaData =
      JsonObject{
          {"regionKey", region.regionKey}, {"nodeKey", floor.nodeKey}, {"chatRoomKey", QxGukey::NewRandom().ToString()}}
          .ToJson();
  return request;
}

void CoopGame::AttemptToCreateCoopGame(const Region& region, std::int32_t floor) {
  const auto node = region->GetNodeDataAtIndex(floor);
  if (!node || !region->IsNodePlayable(node->nodeKey)) return;
  CheckCurrencyAndGo(energy, region->CurrencyCostForNodeKey(node->nodeKey), [request = RoomFor(*region, *node), floor] {
    EnterLobby(
        request,
        [](const std::string& reason) {
          // This one reason is the stem of two text keys, for a title and a message. Other reasons
          // are shown as they come, under the general title.
          const std::string disabled = "multiplayer_err_disabled_by_dynamic_config";
          if (reason != disabled) return TellPlayer("refusal_title", reason);
          TellPlayer(disabled + "_title", disabled + "_msg");
        },
        [floor] { EventManager::Fire(CoopNews(CoopNews::Kind::Invitation, floor + 1)); });
  });
}

void CoopGame::JoinFromInvite(const QxGukey& leader, bool fromAnyScreen) {
  // The checks run from left to right and stop at the first refusal. CheckForReplay comes last
  // because it opens what it finds, and a raid or result on display takes precedence over joining.
  if (!CoopRegion::CheckForStoryUnlock(true) || (!fromAnyScreen && !CheckValidScreen()) || CheckForReplay()) return;
  if (leader == LocalPlayer().KesplayerGukey())
    return BasicDialogPresenter::PresentDefaultBasicCloseDialog(
        {.title = "coop_dungeon_err_leader_has_left_title", .message = "coop_dungeon_err_leader_has_left_desc"});
  // Just the leader is known here, not the floor, so the price is one general setting instead of
  // the cost of a certain node.
  const std::int32_t cost = GameData::Current().gameDefs.GetOr("coop_dungeon_energy_cost", 0);
  CheckCurrencyAndGo(energy, cost, [leader] {
    QxMultiplayer_JoinMultiplayerWithLeaderRequest request;
    request.leaderGukey = leader;
    EnterLobby(
        std::move(request), [](const std::string& reason) { TellPlayer("refusal_title", reason); }, nullptr);
  });
}

void CoopGame::BeginBattle(const CoopLaunchScreenResult& launch) {
  const std::string regionKey = launch.metaData.GetOr("regionKey", ""), nodeKey = launch.metaData.GetOr("nodeKey", "");
  const Region region = LocalPlayer().Get<WorldMap>().GetCoopRegionForKey(regionKey);
  // A key that is absent from the metadata arrives as an empty string and is caught here too. The
  // player is still in a room with a partner, so GiveUpBattle has to leave it as well as give the
  // reason.
  if (!region || !region->GetNodeDataForKey(nodeKey)) {
    Logger::Error(region ? "No node for Coop Battle" : "No region for Coop Battle", Logger::LocalAndRemote,
                  {{"regionKey", regionKey}, {"nodeKey", nodeKey}});
    return GiveUpBattle(region ? "coop_dungeon_err_cant_find_node" : "coop_dungeon_err_cant_find_region");
  }
  QxCoop_BeginCoopRequest request;
  request.regionID = region->regionID;
  request.nodeKey = nodeKey;
  request.airshipID = launch.selectedAirshipID;
  request.characterIDs = launch.selectedHeroIDs;
  request.leaderID = launch.leaderKey;
  request.teams = launch.allyTeams;
  Ask(std::move(request), {}, [region](const QxCoop_BeginCoopResponse* response) {
    if (!response) return;
    // Success without a task counts as a refusal. BeginCoopMission has to come before the loading
    // dialog, because the next line uses the region's task without a check.
    if (response->success && !response->coopTask.isNull) {
      region->BeginCoopMission(response->coopTask);
      return region->coopTask()->ShowLoadingDialog();
    }
    Logger::Error("The server refused a co-op battle", Logger::LocalAndRemote,
                  {{"failReasonStr", response->failReasonStr}});
    GiveUpBattle(response->failReasonStr);
  });
}

// --- raids with an ally's team ---

void CoopGame::BeginRaid(const Region& region, const CoopLaunchScreenResult& launch) {
  // A raid needs an ally. If there are several teams, the first one is sent.
  if (launch.allyTeams.empty()) return;
  QxCoop_BeginRaidRequest request;
  request.regionID = region->regionID;
  request.airshipID = launch.selectedAirshipID;
  request.participants = launch.selectedHeroIDs;
  request.ally = launch.allyTeams.front();
  request.count = launch.raidCount;
  for (const auto& order : launch.attackOrders) request.attackOrders.emplace_back().attackOrder = order;
  Ask(std::move(request), {}, [id = region->regionID](const QxCoop_BeginRaidResponse* response) {
    if (!response) return;
    // Looks the region up again by its ID, since it may have closed while the request was under
    // way.
    const auto region = LocalPlayer().Get<WorldMap>().GetActiveRegionForID<CoopRegion>(id);
    if (region && response->success && !response->coopTask.isNull) {
      // The region must have the new task before its tasks are started and before coopTask() is
      // used below.
      region->UpdateCoopTask(response->coopTask);
      region->StartTasks();
      return region->coopTask()->ShowLoadingDialog();
    }
    Logger::Error("CoopRegionsView got a failed QxCoop_BeginRaidResponse", Logger::LocalAndRemote,
                  {{"failReasonStr", response->failReasonStr}});
    TellPlayer("refusal_title", response->failReasonStr);
  });
}

}  // namespace corvane
