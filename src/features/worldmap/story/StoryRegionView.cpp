#include "features/worldmap/story/StoryRegionView.h"

#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/raids/RaidScreenController.h"
#include "features/worldmap/story/events.h"
#include "foundation/Logger.h"
#include "gamedata/events.h"
#include "net/CommsManager.h"
#include "protocol/debug.h"
#include "protocol/worldmap.h"
#include "ui/StoryProgress.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

// --- difficulties ---

void DifficultyScrollViewContentCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("label", label_);
  bind("lockedIcon", lockedIcon_, engine::Need::Optional);
  bind("opensAfterText", opensAfterText_, engine::Need::Optional);
}

void DifficultyScrollViewContentCell::SetDifficulty(const Difficulty& difficulty) {
  NullSafeSetText(label_, difficulty.displayString);
  SafeSetActive(lockedIcon_, !difficulty.unlocked);
  SafeSetActive(opensAfterText_, !difficulty.unlocked);
  NullSafeSetTextFromLoc(opensAfterText_, "story_difficulty_opens_after", {difficulty.opensAfter});
  Button().SetInteractable(difficulty.unlocked);
}

void StoryRegionDifficultyScrollView::Bind(engine::Binding& bind) {
  bind("difficultyButton", difficultyButton_);
  bind("difficultyButtonText", difficultyButtonText_);
  bind.List("difficultyScrollView", difficultyScrollView_).Cells<DifficultyScrollViewContentCell>(this);
}

void StoryRegionDifficultyScrollView::OnCreated() {
  difficultyButton_->onClick.Add([this] {
    engine::SceneObject& list = difficultyScrollView_->Object();
    list.SetActive(!list.ActiveSelf());
    difficultyScrollView_->ScrollToIndex(0);
  });
}

void StoryRegionDifficultyScrollView::Init(std::shared_ptr<StoryRegion> region) {
  region_ = std::move(region);
  SafeSetActive(difficultyScrollView_, false);
  const auto difficulties = region_->GetDifficulties();
  const auto current = std::ranges::find(difficulties, region_->currentDifficulty, &Difficulty::key);
  NullSafeSetText(difficultyButtonText_, current == difficulties.end() ? std::string() : current->displayString);
  difficultyButton_->SetInteractable(std::ranges::any_of(difficulties, &Difficulty::unlocked));
  ShowItems(*difficultyScrollView_, difficulties);
}

void StoryRegionDifficultyScrollView::Selected(const Difficulty& difficulty) {
  SafeSetActive(difficultyScrollView_, false);
  if (difficulty.key != region_->currentDifficulty) SetDifficulty(difficulty);
}

void StoryRegionDifficultyScrollView::SetDifficulty(const Difficulty& difficulty) {
  QxWorldMap_SetStoryDifficultyRequest request;
  request.storyKey = region_->regionKey;
  request.difficulty = difficulty.key;
  CommsManager::Instance().Request(request, {}, [region = region_, difficulty](ResponseResult, const auto* response) {
    if (!response || !response->success) {
      const std::string reason = response ? response->failReasonStr : "errormessage_serverfailedrespond";
      Logger::Error("SetDifficulty got a failed QxWorldMap_SetStoryDifficultyResponse", Logger::LocalAndRemote,
                    {{"failReasonStr", reason}});
      if (response) return TellPlayer("worldmap_error", reason);
      return CorvaneDialogPresenter::PresentBasicConnectionErrorDialog(reason);
    }
    region->currentDifficulty = difficulty.key;
    EventManager::Fire(SetStoryDifficultyMessage(region->regionKey, difficulty.key));
  });
}

// --- region ---

void StoryRegionView::Bind(engine::Binding& bind) {
  bind("title", title_);
  bind("regionImage", regionImage_, engine::Need::Optional);
  bind("difficultyScrollView", difficultyScrollView_);
  bind("raidProgressButton", raidProgressButton_, engine::Need::Optional);
  bind.List("scrollView", scrollView_).Cells<StoryNodeCell>(this);
  bind.Action(
      "OnDebugSkipClicked", [this] { OnDebugSkipClicked(); }, engine::Need::Optional);
}

void StoryRegionView::OnCreated() {
  if (raidProgressButton_) raidProgressButton_->onClick.Add([this] { ShowRaid(); });
  const auto refreshIf = [this](std::string_view storyKey) {
    if (region_ && region_->regionKey == storyKey) Refresh();
  };
  Listen<SetStoryDifficultyMessage>([=](const auto& message) { refreshIf(message.storyKey); });
  Listen<UpdateStoryProgressMessage>([=](const auto& message) {
    if (message.storyRegion) refreshIf(message.storyRegion->regionKey);
  });
  Listen<LocaleChanged>([this](const auto&) {
    if (region_) Refresh();
  });
}

void StoryRegionView::Init(std::shared_ptr<StoryRegion> region) {
  region_ = std::move(region);
  regionUpdated_ = region_->regionUpdatedDelegate.Add(
      Bound(this, [this](const auto& region) { SafeSetActive(raidProgressButton_, region.raidTask() != nullptr); }));
  SafeSetSpriteAsync(regionImage_, "atlas-worldmap", "region_" + region_->regionKey);
  nextBattle_.clear();
  Refresh();
}

void StoryRegionView::Refresh() {
  NullSafeSetText(title_, region_->RegionTitle());
  nodes_ = region_->NodesForDifficulty(region_->currentDifficulty);
  SafeSetActive(raidProgressButton_, region_->raidTask() != nullptr);
  scrollView_->RecreateAllCells();
  const auto next = std::ranges::find_if(
      nodes_, [this](const auto& node) { return node->unlocked && !region_->IsNodeRaidable(node->nodeKey); });
  // The map may be updated while the player reads the list, which must not scroll then.
  const std::string battle = next == nodes_.end() ? "" : (*next)->difficulty + ' ' + (*next)->nodeKey;
  if (std::exchange(nextBattle_, battle) != battle && !battle.empty())
    scrollView_->ScrollToIndex(static_cast<int>(next - nodes_.begin()));
  difficultyScrollView_->Init(region_);
}

void StoryRegionView::OnDisabled() {
  openedRaidScreen_ = false;
  nodeToPlay_.clear();
}

/// During a raid only the raid is shown.
void StoryRegionView::OnStep() {
  if (!nodeToPlay_.empty()) PlayAwaited();
  if (region_ && region_->raidTask() && !openedRaidScreen_) ShowRaid();
}

void StoryRegionView::ShowRaid() {
  if (!region_ || !region_->raidTask() || ScreenDirector::Director().CurrentDialog()) return;
  openedRaidScreen_ = true;
  RaidScreenController::ShowRaidsOf({region_->raidTask()});
  EventManager::Fire(HideStoryRegionViewMessage());
}

void StoryRegionView::OnDebugSkipClicked() const {
  if (!region_) return;
  QxDebug_CompleteStoryRegionRequest request;
  request.storyKey = region_->regionKey;
  CommsManager::Instance().SendServerMessage(std::move(request));
}

void StoryRegionView::ConfigureCellForIndex(StoryNodeCell& cell, int index) {
  cell.SetNode(region_, nodes_.at(static_cast<std::size_t>(index)), index);
}

void StoryRegionView::PlayMission(std::string_view nodeKey) {
  nodeToPlay_ = nodeKey;
  PlayAwaited();
}

void StoryRegionView::ScrollToNode(std::int32_t index) {
  if (index >= 0 && index < NumberOfCellsInTable()) scrollView_->ScrollToIndex(index);
}

void StoryRegionView::PlayAwaited() {
  if (scrollView_->IsLoading()) return;
  const std::string nodeKey = std::exchange(nodeToPlay_, {});
  for (StoryNodeCell* cell : scrollView_->GetCells<StoryNodeCell>())
    if (cell->GetNodeKey() == nodeKey) return cell->CheckRequirements();
}

}  // namespace corvane
