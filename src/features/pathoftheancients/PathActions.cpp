#include "features/pathoftheancients/PathActions.h"

#include "account/ClientAccountData.h"
#include "battle/flow/MissionXML.h"
#include "features/launch/LastUsedTeamManager.h"
#include "features/pathoftheancients/PathOfTheAncientsData.h"
#include "features/worldmap/nodes/NodeBattle.h"
#include "features/worldmap/nodes/NodeLaunch.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "foundation/TypeName.h"
#include "gamedata/RewardTexts.h"
#include "net/CommsManager.h"
#include "protocol/account.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

/// Returns the price in energy. Any other price is an error, which is logged.
std::optional<std::int32_t> CostOf(const PathNode& node) {
  const std::string& text = node.CostForRank[PathNode::ColumnForRank(Path().GetCurrentRank())];
  const auto items = getItemPairsFromString(text);
  if (items.size() != 1 || items.front().currencyKey != "energy") {
    Logger::Error("invalid cost string '" + text + "' for node id '" + node.GlobalID() + "'", Logger::LocalAndRemote);
    return std::nullopt;
  }
  const float saved = LocalPlayer().perkManager.getPerkData(QxAccount_PerkType::POTACostReduce);
  return saved >= 1 ? 0 : TruncateToInt32(static_cast<float>(items.front().quantity) * (1 - saved));
}

void Begin(const PathNode& node, const std::string& team, const MissionLaunchScreenResult& launch) {
  LastUsedTeamManager::SetLastUsedTeam(team, launch.selectedHeroIDs, true);
  QxMission_BeginPathOfTheAncientsBattleRequest request;
  request.nodeID = node.GlobalID();
  request.characterIDs = launch.selectedHeroIDs;
  request.airshipID = launch.selectedAirshipID;
  NodeBattle{
      .launch = launch,
      .destination = LoadingDestination::POTA,
      .missionType = MissionType::PathOfTheAncients,
      .description = Localized("missiondesc_pota", {LocalPlayer().AccountName(), Localized(node.NodeTitleStringID)}),
      .refusedTitle = "pota_mission_launch_error_title",
      .refusedMessage = "pota_mission_launch_error_message",
      .nodeLevel = node.NodeLevelForRank[PathNode::ColumnForRank(Path().GetCurrentRank())],
      .healthFractions = Path().HealthFractions()}
      .Begin(std::move(request));
}

/// Sends a request and reloads the path on success. Errors are shown to the player.
template <class Request>
void Ask(Request request, const char* errorTitle, const char* errorMessage) {
  CommsManager::Instance().Request(std::move(request), {}, [=](ResponseResult, const auto* response) {
    if (!response) return CorvaneDialogPresenter::PresentBasicConnectionErrorDialog();
    if (response->success) return Path().RequestState(TapShieldType::Show);
    Logger::Error("PathOfTheAncientsScreenController got a failed " + ClassName(typeid(*response)),
                  Logger::LocalAndRemote, {{"failReasonStr", response->failReasonStr}});
    TellPlayer(errorTitle, errorMessage);
  });
}

}  // namespace

void PathActions::Fight(const PathNode& node) {
  const auto cost = CostOf(node);
  if (!cost) return;
  const std::string file = node.NodeMissionFilename;
  const std::string team = "pota-" + Path().GetCurrentPathID() + " |" + file;
  MissionLaunchSetup setup;
  setup.type = MissionType::PathOfTheAncients;
  setup.context = BusyContext::PathOfTheAncients;
  setup.title = Localized(node.NodeTitleStringID);
  setup.missionHelpKey = file;
  setup.nodeLevel = node.NodeLevelForRank[PathNode::ColumnForRank(Path().GetCurrentRank())];
  setup.enemyRankModifier = Path().GetCurrentRank();
  setup.currencyCost = *cost;
  setup.initialIDs = LastUsedTeamManager::GetLastUsedTeam(team, true);
  setup.characterHealthFractions = Path().HealthFractions();
  setup.characterHealthBarsEnabled = node.PhaseType == QxPathOfTheAncients_PhaseType::survival;
  setup.onResult = [node, team](const MissionLaunchScreenResult& launch) { Begin(node, team, launch); };
  NodeLaunch::LoadMission(file, [setup](const std::shared_ptr<const MissionXML>& mission) mutable {
    if (!mission) return TellPlayer("worldmap_error", "missionload_failed");
    setup.mission = mission;
    ScreenDirector::Director().PushScreenWithKey("MissionLaunch",
                                                 [setup](MissionLaunchScreen& screen) { screen.Initialize(setup); });
  });
}

void PathActions::FallBack() {
  const auto fallBack = [] {
    Ask(QxPathOfTheAncients_LoadFromCheckpointRequest(), "pota_reset_checkpoint_error_title",
        "pota_reset_checkpoint_error_message");
  };
  BasicDialogPresenter::PresentDefaultBasicDialog({.title = "pota_reset_checkpoint_confirm_title",
                                                   .message = "pota_reset_checkpoint_confirm_message",
                                                   .onConfirmed = fallBack,
                                                   .showsCancelButton = true});
}

void PathActions::BeginNextRank() {
  const std::int32_t rank = Path().GetCurrentRank() + 1;
  const auto begin = [] {
    Ask(QxPathOfTheAncients_ResetRequest(), "pota_reset_error_title", "pota_reset_error_message");
  };
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = Localized("pota_reset_confirm_title", {rank}),
       .message = Localized("pota_reset_confirm_message", {rank}),
       .onConfirmed = begin,
       .showsCancelButton = true,
       .confirmButtonTitle = Localized("pota_reset_confirm_button_confirm", {rank}),
       .cancelButtonTitle = "pota_reset_confirm_button_cancel"});
}

}  // namespace corvane
