#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "features/quests/QuestManager.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "net/CommsManager.h"
#include "protocol/quest.h"
#include "session/Dialogs.h"
#include "ui/screens/BasicDialogPresenter.h"

namespace corvane {
namespace {

using State = QuestInstanceState;
using Objective = QxQuest_ObjectiveType;

/// Checks whether an entry of a quest's arguments matches the player's action. Some entries have a second part after a
/// colon.
bool Matches(Objective objective, std::string_view item, std::string_view argument0, std::string_view argument1) {
  if (item.empty() || argument0.empty()) return false;
  const auto parts = SplitAll(item, ':');
  switch (objective) {
    case Objective::OnObjectEnabled:  // object, and optionally its screen
      return EqualsIgnoringCase(parts[0], argument0) &&
             (parts.size() == 1 || (!argument1.empty() && EqualsIgnoringCase(parts[1], argument1)));
    case Objective::StartMissionStage: {  // mission, and optionally its stage (default: the first)
      const auto stage = parts.size() == 2 ? ParseInteger<std::int32_t>(parts[1]) : 1;
      return stage && parts[0] == argument0 && ParseInteger<std::int32_t>(argument1) == stage;
    }
    default:
      return item == argument0;
  }
}

}  // namespace

void QuestManager::OnScreenEntered(const std::string& screenKey) {
  CheckAndScoreLocalObjective(Objective::EnterScreen, screenKey);
  if (!account_.firstAvailableAirshipID(BusyContext::RiftExploreMission).IsEmpty())
    CheckAndScoreLocalObjective(Objective::EnterScreenWithAirship, screenKey);
}

void QuestManager::CheckAndScoreLocalObjective(Objective objective, std::string_view argument0,
                                               std::string_view argument1) {
  Quests done;
  for (const auto& [key, quest] : questInstances_) {
    const QuestInfo& info = quest->questInfo;
    if (!info.IsClientQuest() || info.questObjectiveType != objective || !info.isLive || !quest->IsActive() ||
        !info.IsActiveForTimespan())
      continue;
    if (!info.AnyArgumentCounts() && std::ranges::none_of(info.questArgumentsSplit, [&](const std::string& item) {
          return Matches(objective, item, argument0, argument1);
        }))
      continue;
    const std::int32_t count = quest->objectiveCount + 1;
    Change(*quest, count < info.questQuantity ? quest->state : State::ClientSideCompleted, count);
    if (!quest->IsActive()) done.push_back(quest);
  }
  for (const Quest& quest : done) PlayTutorialOnComplete(*quest);
  if (std::ranges::any_of(done, [](const Quest& quest) { return quest->questInfo.syncClientState; }))
    SyncLocalClientSideQuestStateToServer();
}

void QuestManager::SetClientQuestComplete(std::string_view key) {
  const Quest quest = GetQuestInstanceForKey(key);
  if (quest && quest->questInfo.IsClientQuest()) Change(*quest, State::ClientSideCompleted);
}

bool QuestManager::SyncLocalClientSideQuestStateToServer(std::function<void(bool wasError)> onAnswer) {
  QxQuest_ClientSideQuestCompletedRequest request;
  const Quests sent = GetQuestsWithStateCached(State::ClientSideCompleted);
  for (const Quest& quest : sent) {
    Change(*quest, State::Rewarded);
    request.questKeys.push_back(quest->questInfo.questKey);
  }
  if (sent.empty()) return false;
  const auto send = [](QuestManager& self, QxQuest_ClientSideQuestCompletedRequest request, Quests sent,
                       std::function<void(bool wasError)> onAnswer) -> engine::Routine {
    const auto reply = co_await AskAcrossReconnects(std::move(request));
    if (!reply) co_return Dialogs::Current().PresentBasicConnectionErrorDialog("");
    if (!reply->success) {
      Logger::Log("  fail reason: " + reply->failReasonStr);
      co_return self.OnClientQuestsRefused(sent, onAnswer);
    }
    if (onAnswer) onAnswer(false);
    CommsManager::Instance().ReceiveForwardedServerMessage(reply->status);
  };
  engine::Run(send(*this, std::move(request), sent, std::move(onAnswer)), this);
  return true;
}

void QuestManager::OnClientQuestsRefused(const Quests& sent, std::function<void(bool wasError)> onAnswer) {
  for (const Quest& quest : sent) Change(*quest, State::ClientSideCompleted);  // so that they can be sent again
  BasicDialogContent question{.title = "missionend_cant_send_results",
                              .message = "connection_error_please_try_again",
                              .onConfirmed = Bound(this,
                                                   [this, onAnswer] {
                                                     if (onAnswer)
                                                       onAnswer(true);
                                                     else
                                                       SyncLocalClientSideQuestStateToServer();
                                                   }),
                              .showsCancelButton = true,
                              .confirmButtonTitle = "missionend_reattmpt_results_confirm"};
  if (onAnswer) {  // a lesson cannot continue without the answer
    question.onCancelled = [] { Session::Current().ForceLogout("The server refused finished quests"); };
    question.cancelButtonTitle = "connection_error_logout";
  }
  BasicDialogPresenter::PresentDefaultBasicDialog(std::move(question));
}

}  // namespace corvane
