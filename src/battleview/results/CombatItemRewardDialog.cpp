#include "battleview/results/CombatItemRewardDialog.h"

#include "account/ClientAccountData.h"
#include "battle/flow/MissionInfo.h"
#include "features/notifications/NotificationsManager.h"
#include "features/quests/QuestManager.h"
#include "features/worldmap/regions/DailyRegion.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/regions/events.h"
#include "ui/RunningTutorials.h"
#include "ui/controls/SafeSetActive.h"

namespace corvane {
namespace {

/// In this region and difficulty, the tutorial leads the player.
constexpr std::string_view firstRegion = "story_1", firstDifficulty = "story_diff01";
constexpr std::string_view endOfFirstSteps = "main_b_complete_05_stnd";

bool HasDone(std::string_view questKey) {
  const auto quest = LocalPlayer().Get<QuestManager>().GetQuestInstanceForKey(questKey);
  return quest && (quest->state == QuestInstanceState::Completed || quest->state == QuestInstanceState::Rewarded);
}

/// Returns an empty key after the last node.
std::string NextNodeKey(const BaseRiftRegion& region, const std::string& nodeKey) {
  if (const auto* story = dynamic_cast<const StoryRegion*>(&region)) {
    const StoryRegion::Node next = story->NextNode(nodeKey);
    return next ? next->nodeKey : "";
  }
  const auto* daily = dynamic_cast<const DailyRegion*>(&region);
  return daily && daily->HasNextNode(nodeKey) ? daily->NextNode(nodeKey) : "";
}

}  // namespace

void CombatItemRewardDialog::Bind(engine::Binding& bind) {
  ItemRewardDialog::Bind(bind);
  bind("repeatMapButton", repeatMapButton_);
  bind("nextMapButton", nextMapButton_);
  bind("confirm", confirm_, engine::Need::Optional);
  bind("collectButton", collectButton_, engine::Need::Optional);
  bind.Action("OnRepeatMission", [this] { OnRepeatMission(); });
  bind.Action("OnNextMission", [this] { OnNextMission(); });
}

void CombatItemRewardDialog::BeginScreen() {
  ItemRewardDialog::BeginScreen();
  SafeSetActive(repeatMapButton_, false);
  SafeSetActive(nextMapButton_, false);
}

void CombatItemRewardDialog::show(const QxReward_RewardDefinition& rewards, std::shared_ptr<MissionInfo> info,
                                  bool isFirstComplete) {
  info_ = std::move(info);
  region_ = LocalPlayer().Get<WorldMap>().GetActiveRegionForID(info_->ticket().regionID);
  const auto* story = dynamic_cast<const StoryRegion*>(region_.get());
  const bool isFirstSteps = story && story->regionKey == firstRegion && story->currentDifficulty == firstDifficulty;
  ShowButtons(isFirstComplete);
  // With its buttons, the dialog must stay open even for small rewards.
  const bool staysOpen = isFirstSteps || repeatMapButton_->ActiveSelf();
  ItemRewardDialog::show(rewards, staysOpen ? ItemRewardDialogStyle::NeverFloaty : ItemRewardDialogStyle::Combat);
}

void CombatItemRewardDialog::ShowButtons(bool isFirstComplete) {
  const std::string& node = info_->getNodeKey();
  const auto* story = dynamic_cast<const StoryRegion*>(region_.get());
  bool allowed = !node.empty() && (story || dynamic_cast<const DailyRegion*>(region_.get()));
  if (allowed && isFirstComplete && !dynamic_cast<const HeroEventRegion*>(region_.get()))
    allowed = region_->ShowExtraButtons(node);
  if (allowed && story && story->currentDifficulty == firstDifficulty) allowed = HasDone(endOfFirstSteps);
  // A running tutorial decides what comes next.
  if (const auto* tutorials = Services::Find<RunningTutorials>()) allowed &= !tutorials->ScriptIsActive();
  SafeSetActive(repeatMapButton_, allowed);
  const bool goesOn = allowed && !NextNodeKey(*region_, node).empty();
  SafeSetActive(nextMapButton_, goesOn);
  if (!collectButton_) return;
  SafeSetActive(collectButton_, goesOn);
  SafeSetActive(confirm_, !goesOn);
}

/// The map starts this battle before it shows other news.
void CombatItemRewardDialog::Play(const std::string& nodeKey) const {
  LocalPlayer().Get<ClientNotificationsManager>().AddNotifWithPriority(
      std::make_shared<PlayMissionEvent>(region_->regionID, nodeKey), NotificationsPriority::High);
}

void CombatItemRewardDialog::OnRepeatMission() {
  if (region_ && !info_->getNodeKey().empty()) Play(info_->getNodeKey());
  DialogDidConfirm();
}

void CombatItemRewardDialog::OnNextMission() {
  const std::string next = region_ ? NextNodeKey(*region_, info_->getNodeKey()) : "";
  if (!next.empty()) Play(next);
  DialogDidConfirm();
}

}  // namespace corvane
