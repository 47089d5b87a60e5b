#include "features/arena/ArenaFights.h"

#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "battle/flow/MissionInfo.h"
#include "features/launch/MissionLaunchScreenController.h"
#include "features/launch/PvpMission.h"
#include "features/worldmap/nodes/NodeRaid.h"
#include "features/worldmap/regions/ArenaRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "net/CommsManager.h"
#include "protocol/mission.h"
#include "protocol/raid.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

void TellNoAnswer() { CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("errormessage_serverfailedrespond"); }

// --- battles ---

/// Repeats the request if its answer is lost, because the server may have taken the price. It does not take it twice.
engine::Routine Fight(ArenaLaunchScreenResult launch, std::string description) {
  QxMission_BeginArenaBattleRequest request;
  request.characterIDs = launch.selectedHeroIDs;
  request.airshipID = launch.selectedAirshipID;
  const engine::Ref launchScreen(ScreenDirector::Director().CurrentScreen());
  const auto reply = co_await AskAcrossReconnects(std::move(request));
  if (!reply) co_return TellNoAnswer();
  if (!reply->success) {
    Logger::Error("RiftNodeController got a failed QxMission_BeginNodeMissionResponse", Logger::LocalAndRemote,
                  {{"failReasonStr", reply->failReasonStr}});
    co_return TellPlayer("Error", reply->failReasonStr);
  }
  launch.fakeMissionInfo->SetTicketID(reply->missionInfo.ticket.ticket);
  ShowPvpBattle(launch.fakeMissionInfo, description, launch.lastStageAttackOrder, launchScreen);
}

// --- raids ---

/// Returns the screens to close when a raid begins, so that the player returns to the map.
std::vector<engine::Ref<ScreenController>> ScreensToLeave() {
  std::vector<engine::Ref<ScreenController>> screens;
  for (ScreenController* screen : ScreenDirector::Director().ScreensOnStack())
    if (screen->ScreenKey() == "MissionLaunch" || screen->ScreenKey() == "Arena") screens.emplace_back(screen);
  return screens;
}

engine::Routine Send(std::shared_ptr<ArenaRegion> arena, QxWorldMap_RaidArenaRequest request) {
  const auto reply = co_await AskAcrossReconnects(std::move(request));
  if (!reply) co_return TellNoAnswer();
  if (!reply->success) {
    Logger::Error("ArenaScreenController got a failed QxWorldMap_RaidRegionResponse", Logger::LocalAndRemote,
                  {{"failReasonStr", reply->failReasonStr}});
    co_return TellPlayer("worldmap_error", reply->failReasonStr);
  }
  arena->BeginRaid(reply->raidTask);
  NodeRaid::ShowStart(arena->raidTask(), ScreensToLeave());
}

void BeginRaid(const ArenaLaunchScreenResult& launch, std::vector<QxPVP_ArenaOpponent> opponents) {
  const auto arena = LocalPlayer().Get<WorldMap>().GetArenaRegion();
  if (!arena) return;
  QxWorldMap_RaidArenaRequest request;
  request.regionID = arena->regionID;
  request.nodeKey = "arena";
  request.heroParticipantIDs = launch.selectedHeroIDs;
  request.airshipID = launch.selectedAirshipID;
  request.raidAmount = launch.raidAmount;
  request.opponents = std::move(opponents);
  engine::Run(Send(arena, std::move(request)), &LocalPlayer().Get<WorldMap>());
}

engine::Routine Raid(ArenaLaunchScreenResult launch) {
  QxPVP_GetArenaOpponentsRequest request;
  request.count = launch.raidAmount + 2;
  const auto reply = co_await AskAcrossReconnects(std::move(request));
  if (!reply || !reply->success) co_return TellPlayer("error", "arena_panel_timeout");
  BeginRaid(launch, ArenaFights::BeginningWith(*launch.opponent, reply->opponents));
}

// --- opponent and team ---

void Launch(const QxPVP_ArenaOpponent& opponent, std::int32_t refreshCost, bool isRaid,
            MissionLaunchScreenController& screen, std::vector<QxGukey> initialIDs) {
  const std::string description =
      Localized("arena_panel_mission_desc", {LocalPlayer().AccountName(), opponent.player.accountName});
  const auto arena = LocalPlayer().Get<WorldMap>().GetArenaRegion();
  MissionLaunchSetup setup;
  setup.type = MissionType::Arena;
  setup.context = BusyContext::ArenaRaid;
  setup.needsAirship = false;
  setup.isRaidable = isRaid;
  setup.initialIDs = initialIDs.empty() && arena ? arena->lastUsedTeam() : std::move(initialIDs);
  const auto onResult = [isRaid, description](const ArenaLaunchScreenResult& launch) {
    if (launch.confirmed) return void(engine::Run(isRaid ? Raid(launch) : Fight(launch, description), &LocalPlayer()));
    if (launch.confirmFailReasonStr.empty()) return;
    Logger::Error(
        isRaid ? "RiftNodeController got a failed mission launch" : "ArenaScreenController got a failed mission launch",
        Logger::LocalAndRemote, {{"confirmFailReasonStr", launch.confirmFailReasonStr}});
    TellPlayer("error", launch.confirmFailReasonStr);
  };
  screen.InitializeFromArenaTeam(std::move(setup), {.opponentID = opponent.player.playerID,
                                                    .team = opponent.team,
                                                    .refreshCost = refreshCost,
                                                    .raidOpponent = opponent,
                                                    .onResult = onResult});
}

/// Shows the opponent on the launch screen, which may already be open.
void Meet(const QxPVP_ArenaOpponent& opponent, std::int32_t refreshCost, bool isRaid) {
  GlobalDataCache::addPlayerSummary(opponent.player);
  ScreenDirector& director = ScreenDirector::Director();
  if (auto* screen = dynamic_cast<MissionLaunchScreenController*>(director.CurrentScreen()))
    return Launch(opponent, refreshCost, isRaid, *screen, screen->currentTeam());
  director.PushScreenWithKey("MissionLaunch", [=](MissionLaunchScreenController& screen) {
    Launch(opponent, refreshCost, isRaid, screen, {});
  });
}

template <class Response>
void Take(const Reply<Response>& reply, bool isRaid) {
  if (!reply->success) return TellFailure(reply.result, reply.response.get());
  QxPVP_ArenaOpponent opponent;
  opponent.player = reply->opponent;
  opponent.team = reply->team;
  Meet(opponent, reply->refreshCost, isRaid);
}

engine::Routine MeetCurrent(bool isRaid) {
  QxPVP_GetArenaOpponentRequest request;
  const engine::Ref screen(ScreenDirector::Director().CurrentScreen());
  const auto reply = co_await AskAcrossReconnects(std::move(request));
  if (screen != ScreenDirector::Director().CurrentScreen()) co_return;  // a battle or raid may have begun
  if (!reply) co_return TellPlayer("Error", "arena_failed_to_get_opponent");
  Take(reply, isRaid);
}

engine::Routine MeetAnother(bool isRaid) {
  QxPVP_RefreshArenaOpponentRequest request;
  const RequestOptions options{.isRepeated = true};  // the screen asks for its opponent after each reconnect
  const auto reply = co_await CommsManager::Instance().Request(std::move(request), options);
  if (reply) co_return Take(reply, isRaid);
  if (reply.result == ResponseResult::CANCELLED) co_return;
  TellFailure(reply.result, nullptr);
  co_await MeetCurrent(isRaid);  // the server may have chosen another opponent, who is already paid for
}

}  // namespace

void ArenaFights::ShowMissionLaunch(bool isRaid) { engine::Run(MeetCurrent(isRaid), &LocalPlayer()); }

void ArenaFights::AskForAnother(bool isRaid) { engine::Run(MeetAnother(isRaid), &LocalPlayer()); }

std::vector<QxPVP_ArenaOpponent> ArenaFights::BeginningWith(const QxPVP_ArenaOpponent& chosen,
                                                            std::vector<QxPVP_ArenaOpponent> opponents) {
  if (opponents.empty()) return {chosen};
  if (opponents.front().player.playerID == chosen.player.playerID) return opponents;
  opponents.push_back(std::exchange(opponents.front(), chosen));
  return opponents;
}

}  // namespace corvane
