#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "features/quests/QuestManager.h"
#include "features/rewards/TimedRewards.h"
#include "features/tutorial/TutorialGameCommands.h"
#include "features/tutorial/TutorialManager.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "protocol/inventory.h"
#include "protocol/worldmap.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/CorvaneDialogPresenter.h"

namespace corvane {

using Outcome = TutorialCommandBase::Outcome;

void TutorialCommand_StartTimedRewardGroup::Describe(Fields& f) { f("groupid", groupID); }
Outcome TutorialCommand_StartTimedRewardGroup::Execute(TutorialInstance& run) const {
  MainHudTimedRewardsController::StartRewardGroup(
      groupID,
      Bound(run.held.get(),
            [held = run.held.get(), group = groupID](bool success, const std::string& reason) {
              if (success) return held->Release();
              Logger::Error("failed to start reward group in tutorial", Logger::LocalAndRemote,
                            {{"error", reason}, {"groupID", group}});
              CorvaneDialogPresenter::PresentBasicConnectionErrorDialog();
            }),
      false);
  return Outcome::Blocks;
}

void TutorialCommand_SpawnRifts::Describe(Fields& f) { f("regionids", regionIDs); }
Outcome TutorialCommand_SpawnRifts::Execute(TutorialInstance& run) const {
  QxWorldMap_TutorialSpawnRiftsRequest request;
  request.regionIDs = regionIDs;
  const auto take = [held = run.held.get()](ResponseResult, const QxWorldMap_TutorialSpawnRiftsResponse* response) {
    if (response && response->success) return held->Release();
    if (response)
      Logger::Error("The server refused to create a tutorial's rifts", Logger::LocalAndRemote,
                    {{"error", response->failReasonStr}});
    CorvaneDialogPresenter::PresentBasicConnectionErrorDialog();
  };
  AskAcrossReconnects(*run.held, std::move(request), {}, take);
  return Outcome::Blocks;
}

void TutorialCommand_RequestInventoryChange::Describe(Fields& f) {
  f("sequenceid", sequenceID);
  f("uniqueid", uniqueID);
}

namespace {

void OnInventoryAnswer(TutorialHeld& held, const QxInventory_TutorialInventoryChangeResponse* response) {
  if (!response) return CorvaneDialogPresenter::PresentBasicConnectionErrorDialog();
  if (response->success) {
    TutorialManager::RemoveFromAccount(response->removedHeroes, response->removedEquipment);
    return held.Unblock(false);
  }
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "missionend_cant_send_results",
       .message = "connection_error_please_try_again",
       .onConfirmed = Bound(&held, [&held] { held.Unblock(true); }),
       .onCancelled = [] { Session::Current().ForceLogout("The server refused a tutorial's inventory change"); },
       .showsCancelButton = true,
       .confirmButtonTitle = "missionend_reattmpt_results_confirm",
       .cancelButtonTitle = "connection_error_logout"});
}

}  // namespace

Outcome TutorialCommand_RequestInventoryChange::Execute(TutorialInstance& run) const {
  QxInventory_TutorialInventoryChangeRequest request;
  request.uniqueIDs = uniqueID;
  if (uniqueID.empty())
    for (const std::string& text : sequenceID)
      if (const auto number = ParseInteger<std::int32_t>(text)) request.sequentialIDs.push_back(*number);
  const auto take = [held = run.held.get()](ResponseResult, const auto* response) {
    OnInventoryAnswer(*held, response);
  };
  AskAcrossReconnects(*run.held, std::move(request), {}, take);
  return Outcome::Blocks;
}

// --- quests counted by the client ---

Outcome TutorialCommand_TutorialQuestCheckpoint::Execute(TutorialInstance& run) const {
  const bool isSent = LocalPlayer().Get<QuestManager>().SyncLocalClientSideQuestStateToServer(
      Bound(run.held.get(), [held = run.held.get()](bool wasError) { held->Unblock(wasError); }));
  return isSent ? Outcome::Blocks : Outcome::Done;
}

void TutorialCommand_CompleteClientQuest::Describe(Fields& f) { f("questkey", questKey); }
Outcome TutorialCommand_CompleteClientQuest::Execute(TutorialInstance&) const {
  if (!questKey.empty()) LocalPlayer().Get<QuestManager>().SetClientQuestComplete(questKey);
  return Outcome::Done;
}

void TutorialCommand_ReportTelemetry::Describe(Fields& f) { f("event", event); }
Outcome TutorialCommand_ReportTelemetry::Execute(TutorialInstance& run) const {
  TutorialManager::ReportTutorial(run, event);
  return Outcome::Done;
}

}  // namespace corvane
