#include "features/coop/CoopBattleCompleteDialog.h"

#include "battleview/hud/CombatStatsController.h"
#include "battleview/replays/CoopReplayVisualizer.h"
#include "battleview/replays/ReplayManager.h"
#include "engine/ui/Text.h"
#include "features/coop/QxCoopTask.h"
#include "features/worldmap/regions/CoopRegion.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void CoopBattleCompleteDialog::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ItemRewardDialog::Bind(bind);
  bind("victoryTMP", victoryTMP_, Optional);
  bind("victoryFlare", victoryFlare_, Optional);
  bind("defeatTMP", defeatTMP_, Optional);
  bind("defeatFlare", defeatFlare_, Optional);
  bind("rewardsLabel", rewardsLabel_, Optional);
  bind("missionNameLabel", missionNameLabel_, Optional);
  bind("completeButtonLabel", completeButtonLabel_, Optional);
  bind.Action("OnCombatStatsButtonClick", [this] {
    if (task_) CombatStatsController::OnCombatStatsButtonClick(task_->record().damageSummary, task_->GetAllyTeam());
  });
  bind.Action("OnViewReplayButtonClick", [this] { PlayReplay(); });
  bind.Action("OnDoneButtonClick", [this] { Collect(); });
}

void CoopBattleCompleteDialog::OnCreated() {
  CancelOnDialogDividerClick = false;
  sellOnConfirm = false;  // the request to collect the rewards also contains the items to sell
}

void CoopBattleCompleteDialog::Show(std::shared_ptr<QxCoopTask> task, std::function<void()> onCollected) {
  task_ = std::move(task);
  onCollected_ = std::move(onCollected);
  const QxCoop_CoopTask& record = task_->record();
  show(record.rewards, ItemRewardDialogStyle::NeverFloaty, true);
  const bool isWon = record.result == QxMission_MissionResult::Victory;
  for (const auto& part : {victoryTMP_, victoryFlare_, rewardsLabel_}) SafeSetActive(part, isWon);
  for (const auto& part : {defeatTMP_, defeatFlare_}) SafeSetActive(part, !isWon);
  NullSafeSetTextFromLoc(completeButtonLabel_,
                         isWon ? "itemRewardsDialog_button" : "label_coop_defeat_complete_button");
  const auto region = task_->Region();
  const bool isKnown = region && region->GetNodeDataForKey(record.nodeKey);
  SafeSetActive(missionNameLabel_, isKnown);
  if (isKnown) NullSafeSetTextFromLoc(missionNameLabel_, NodeTypeData::Of(record.nodeKey).TitleKey);
}

void CoopBattleCompleteDialog::PlayReplay() const {
  if (!task_ || !QxGukey::IsGukey(task_->record().replayID)) return;
  const QxGukey id(task_->record().replayID);
  auto& replays = Services::Get<ReplayManager>();
  if (replays.HasEntryForUniqueID(id))
    if (auto replay = replays.Load(id)) return CoopReplayVisualizer::PlayCoopReplay(std::move(replay), task_);
  const ShieldHold waiting = ScreenDirector::Director().RequestWaitingShield();
  replays.DownloadReplay(id, [task = task_, waiting](std::shared_ptr<ReplayData> replay) {
    if (!replay) return TellPlayer("label_error", "replays_failedtoload");
    CoopReplayVisualizer::PlayCoopReplay(std::move(replay), task);
  });
}

void CoopBattleCompleteDialog::Collect() {
  if (!task_) return DialogDidConfirm();
  task_->CompleteTask(GetSellInfo());
  const auto then = std::exchange(onCollected_, nullptr);
  DialogDidConfirm();
  if (then) then();
}

}  // namespace corvane
