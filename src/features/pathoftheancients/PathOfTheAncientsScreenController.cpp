#include "features/pathoftheancients/PathOfTheAncientsScreenController.h"

#include "account/ClientAccountData.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/pathoftheancients/PathActions.h"
#include "features/rewards/ItemRewardDialog.h"
#include "features/rewards/RewardItemVis.h"
#include "foundation/Localized.h"
#include "foundation/TextTools.h"
#include "foundation/TimeTools.h"
#include "gamedata/GameData.h"
#include "gamedata/RewardTexts.h"
#include "gamedata/Timespans.h"
#include "gamedata/events.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

using PhaseType = QxPathOfTheAncients_PhaseType;

bool IsAllowed(std::string_view tunable) { return GameData::Current().gameDefs.GetOr(tunable, false); }

/// Converts an alignment setting to a fraction of the width.
float Alignment(std::string_view tunable) {
  const std::string name = GameData::Current().gameDefs.GetOr(tunable, "");
  return name == "Right" ? 1 : name == "Center" ? 0.5f : 0;
}

/// Returns the text for this rank, or `otherwise` if the rank has no text of its own.
std::string TextForRank(const std::string& ownWords, std::int32_t rank, const std::string& otherwise) {
  return rank >= 1 && rank <= 6 ? Localized(ownWords + std::to_string(rank)) : otherwise;
}

}  // namespace

void PathOfTheAncientsScreenController::Bind(engine::Binding& bind) {
  using engine::Need;
  ScreenController::Bind(bind);
  bind("baseLayoutGroup", baseLayoutGroup_);
  bind("scrollview", scrollview_);
  bind("checkpointTemplate", checkpointTemplate_);
  bind("standardTemplate", standardTemplate_);
  bind("survivalTemplate", survivalTemplate_);
  bind("splitTemplate", splitTemplate_);
  bind("splitGroupTemplate", splitGroupTemplate_);
  bind("nextRewardVis", nextRewardVis_, Need::Optional);
  bind("resetButton", resetButton_);
  bind("resetButtonLabel", resetButtonLabel_, Need::Optional);
  bind("resetLastCheckpointButton", resetLastCheckpointButton_);
  bind("timeRemainingText", timeRemainingText_, Need::Optional);
  bind("checkpointProgress", checkpointProgress_, Need::Optional);
  bind("checkpointProgressText", checkpointProgressText_, Need::Optional);
  bind("inactiveText", inactiveText_, Need::Optional);
  bind.Action(
      "ShowHelp", [] { Director().PushDialogWithKey("POTAHelp"); }, Need::Optional);
}

void PathOfTheAncientsScreenController::OnCreated() {
  resetButton_->onClick.Add(PathActions::BeginNextRank);
  resetLastCheckpointButton_->onClick.Add(PathActions::FallBack);
  Listen<PathOfTheAncientsData::Updated>([this](const auto&) { Refresh(); });
  Listen<LocaleChanged>([this](const auto&) { Refresh(); });
}

void PathOfTheAncientsScreenController::BeginScreen() {
  Refresh();
  if (Path().IsActive()) return Path().RequestState(TapShieldType::None);  // a new week may have begun
  Path().RequestState(TapShieldType::Show, [](bool success) {
    if (!success) TellPlayer("pota_load_error_title", "pota_load_error_message");
  });
}

void PathOfTheAncientsScreenController::ScreenDidAppear() {
  Refresh();  // scrolls to a camp that was reached below another screen
  for (const QxReward_RewardDefinition& rewards : Path().TakeRewards())
    Director().PushDialogWithKey("ItemRewardDialog", [rewards](ItemRewardDialog& dialog) {
      dialog.show(rewards, ItemRewardDialogStyle::Voucher);
    });
}

// --- nodes ---

void PathOfTheAncientsScreenController::LoadPath() {
  for (const Node& node : nodes_) node.vis->Object().Destroy();
  for (const auto& [id, group] : splitGroups_) group->Object().Destroy();
  nodes_.clear();
  splitGroups_.clear();
  pathID_ = Path().GetCurrentPathID();
  for (PathNode& node : PathNode::NodesOf(GameData::Current(), pathID_)) {
    const auto& look = node.PhaseType == PhaseType::checkpoint ? checkpointTemplate_
                       : node.PhaseType == PhaseType::survival ? survivalTemplate_
                       : node.PhaseType == PhaseType::split    ? splitTemplate_
                                                               : standardTemplate_;
    PathOfTheAncientsNodeVis& vis = look.Copy(&PlaceFor(node));
    vis.Object().SetActive(true);
    nodes_.push_back({std::move(node), &vis});
  }
  camp_.clear();
}

engine::SceneObject& PathOfTheAncientsScreenController::PlaceFor(const PathNode& node) {
  if (node.PhaseType != PhaseType::split) return *baseLayoutGroup_;
  auto& group = splitGroups_[node.PhaseID + '|' + node.SubPhaseID];
  if (!group) {
    group = &splitGroupTemplate_.Copy(baseLayoutGroup_.Get());
    group->Object().SetActive(true);
  }
  return group->Object();
}

std::function<void()> PathOfTheAncientsScreenController::ActionOf(const PathNode& node) {
  const PathNodeState state = Path().StateOf(node);
  if (state == PathNodeState::Open) return [node] { PathActions::Fight(node); };
  const PathNode* camp = Path().LastCheckpoint();
  if (camp && camp->PhaseID == node.PhaseID && IsAllowed("conquest_reset_checkpoint_node_enabled"))
    return PathActions::FallBack;
  return nullptr;
}

void PathOfTheAncientsScreenController::Refresh() {
  if (pathID_ != Path().GetCurrentPathID()) LoadPath();
  for (const Node& node : nodes_) node.vis->Show(node.data, Path().StateOf(node.data), ActionOf(node.data));
  const PathNode* camp = Path().LastCheckpoint();
  const std::string campID = camp ? camp->GlobalID() : "";
  if (ActiveAndEnabled() && std::exchange(camp_, campID) != campID) Run(ScrollToLastCheckpoint());
  SafeSetActive(inactiveText_, pathID_.empty());
  RefreshProgress();
  RefreshButtons();
}

void PathOfTheAncientsScreenController::RefreshProgress() {
  const PathOfTheAncientsData& path = Path();
  const std::int32_t passed = path.GetCompletedCheckpoints(), all = path.GetNumCheckpoints();
  SafeSetActive(checkpointProgress_, !pathID_.empty());
  if (checkpointProgress_) {
    checkpointProgress_->SetRange(0, static_cast<float>(all));
    checkpointProgress_->SetValue(static_cast<float>(passed));
  }
  SafeSetActive(checkpointProgressText_, !pathID_.empty());
  const std::string key = "pota_checkpoint_progress";
  const std::int32_t rank = path.GetCurrentRank();
  NullSafeSetText(checkpointProgressText_, passed < all
                                               ? Localized(key, {passed, all})
                                               : TextForRank(key + "_all_rank", rank, Localized(key + "_all")));

  const PathNode* next = path.NextCheckpoint();
  const auto rewards = next ? getRewardItemPairsFromString(next->RewardsForRank[PathNode::ColumnForRank(rank)])
                            : std::vector<RewardItem>();
  SafeSetActive(nextRewardVis_, !rewards.empty());
  if (nextRewardVis_ && !rewards.empty())
    nextRewardVis_->SetRewardByKey(rewards.front().rewardItemKey, 1, rewards.front().quantity);
}

void PathOfTheAncientsScreenController::RefreshButtons() {
  const PathOfTheAncientsData& path = Path();
  const bool isRunning = !pathID_.empty(), hasNextRank = isRunning && path.HasNextRank();
  SafeSetActive(resetButton_, hasNextRank || (isRunning && IsAllowed("conquest_reset_enabled")));
  SafeSetActive(resetLastCheckpointButton_,
                isRunning && !hasNextRank && IsAllowed("conquest_reset_checkpoint_button_enabled"));
  resetLastCheckpointButton_->SetInteractable(path.LastCheckpoint() && !path.GetNodeData().empty() &&
                                              path.GetCurrentPhaseType() != PhaseType::complete);
  const std::int32_t next = path.GetCurrentRank() + 1;
  const std::string key = "pota_reset_for_rank";
  NullSafeSetText(resetButtonLabel_, TextForRank(key, next, Localized(key, {next})));
}

// --- countdown and scrolling ---

void PathOfTheAncientsScreenController::OnEnabled() { Run(CountDown()); }

engine::Routine PathOfTheAncientsScreenController::CountDown() {
  for (;;) {
    const Row path = GameData::Current().pathOfTheAncientsScheduleData.Find(pathID_);
    const std::string spans = path ? path.GetOr("activeTimespan", "") : "";
    const auto ids = Split(spans, ',');
    const auto current = std::ranges::find_if(ids, [](std::string_view id) { return IsTimespanPresent(id, false); });
    const DateTime now = ClientTime::CurrentTime();
    const DateTime end = current == ids.end() ? DateTime() : GetNextTimespanEnd(now, *current);
    if (std::exchange(end_, end) != end) Path().RequestState(TapShieldType::None);  // another week has begun
    SafeSetActive(timeRemainingText_, end.IsSet());
    if (end.IsSet())
      NullSafeSetTextFromLoc(timeRemainingText_, "pota_time_remaining", {TimeTools::GetPrettyStringForTime(end - now)});
    co_await engine::RealSeconds(1);
  }
}

engine::Routine PathOfTheAncientsScreenController::ScrollToLastCheckpoint() {
  co_await engine::NextFrame();  // wait for the layout
  auto node = std::ranges::find_if(nodes_, [this](const Node& one) { return one.data.GlobalID() == camp_; });
  if (node == nodes_.end()) node = nodes_.begin();
  if (node == nodes_.end()) co_return;
  // When aligned to an edge, keep the usual space between nodes there.
  const float view = Alignment("conquest_scroll_view_alignment"),
              target = Alignment("conquest_scroll_target_alignment");
  const auto* strip = baseLayoutGroup_->Get<engine::LayoutGroup>();
  const float spacing = strip ? strip->Spacing().x : 0;
  ScrollToTarget(node->vis->Object(), view == 1 && target == 1 ? spacing : view == 0 && target == 0 ? -spacing : 0);
}

void PathOfTheAncientsScreenController::ScrollToTarget(const engine::SceneObject& target, float offset) {
  const engine::Rect its = target.CanvasRect();
  const float line = its.x + its.width * Alignment("conquest_scroll_target_alignment") + offset;
  const float there = scrollview_->Object().Size().x * Alignment("conquest_scroll_view_alignment");
  scrollview_->ScrollTo({line - scrollview_->Content()->CanvasRect().x - there, 0});
}

}  // namespace corvane
