/*
 * Shows a guild's reward stages as rows of a scrolling list, joined by one continuous progress bar
 * that is cut into a piece per row. The list owns the stages and the points, and changing either
 * recreates its cells. While they are rebuilt, each cell first gets its texts and rewards and then
 * its piece of the bar, worked out from the thresholds of its neighbours.
 */
#include "features/guilds/RewardStages.h"

#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/rewards/RewardItemPanel.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/currency/CurrencyItem.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

// With thresholds 100 and 200, the bars meet at 150. At 50 points the first bar is at 0.25, at 100
// at 0.5, at 125 at 0.75 and from 150 on at 1. The second starts at 150, has 0.25 at 175 and stops
// at 0.5, as no stage follows it. Equal thresholds do not divide by zero, because `part` runs only
// for points inside a range that isn't empty.
float BarOfStage(const std::vector<RewardStage>& stages, std::size_t index, std::int32_t points) {
  const std::int32_t threshold = stages.at(index).threshold;
  const bool isLast = index + 1 == stages.size();
  const auto part = [points](std::int32_t from, std::int32_t to) {
    return static_cast<float>(points - from) / static_cast<float>(to - from) * 0.5f;
  };
  if (points < 0) return 0;
  if (points < threshold) {
    const std::int32_t before = index == 0 ? 0 : stages[index - 1].threshold;
    const std::int32_t from = index == 0 ? 0 : before + (threshold - before) / 2;
    return points < from ? 0 : part(from, threshold);
  }
  if (isLast) return 0.5f;
  const std::int32_t to = threshold + (stages[index + 1].threshold - threshold) / 2;
  return points < to ? 0.5f + part(threshold, to) : 1;
}

void RewardStageCell::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScrollViewContentCell::Bind(bind);
  bind("pointsText", pointsText_);
  bind("rewardsText", rewardsText_, Optional);
  bind("rewardPanels", rewardPanels_);
  bind("completeText", completeText_, Optional);
  bind("completionGlow", completionGlow_, Optional);
  bind("topPlate", topPlate_, Optional);
  bind("bottomPlate", bottomPlate_, Optional);
  bind("barSlider", barSlider_);
}

void RewardStageCell::Init(const RewardStage& stage, bool isFirst, bool isLast) {
  SetSelectable(false);
  NullSafeSetText(pointsText_, stage.title);
  SafeSetActive(rewardsText_, !stage.moreRewards.empty());
  NullSafeSetText(rewardsText_, stage.moreRewards);
  SafeSetActive(topPlate_, isFirst);
  SafeSetActive(bottomPlate_, !isLast);
  // Panels are fixed in number, so spare ones are hidden and rewards beyond the last panel are not
  // shown.
  for (std::size_t i = 0; i < rewardPanels_.size(); ++i) {
    SafeSetActive(rewardPanels_[i], i < stage.rewards.size());
    if (i < stage.rewards.size()) rewardPanels_[i]->setItem(std::make_shared<CurrencyItem>(stage.rewards[i]), false);
  }
}

void RewardStageCell::ConfigureSlider(float amount) {
  barSlider_->SetValue(amount);
  // Half full is the value at which BarOfStage reports the stage as reached.
  SafeSetActive(completeText_, amount >= 0.5f);
  SafeSetActive(completionGlow_, amount >= 0.5f);
}

void RewardStageList::Bind(engine::Binding& bind) { bind.List("scrollView", scrollView_).Cells<RewardStageCell>(this); }

void RewardStageList::SetStages(std::vector<RewardStage> stages) {
  stages_ = std::move(stages);
  scrollView_->RecreateAllCells();
}

void RewardStageList::SetPoints(std::int32_t points) {
  points_ = points;
  scrollView_->RecreateAllCells();
}

void RewardStageList::ScrollTo(int stage) {
  // Without stages the upper bound would be -1, below the lower one, which std::clamp does not
  // allow.
  if (!stages_.empty()) scrollView_->ScrollToIndex(std::clamp(stage, 0, NumberOfCellsInTable() - 1));
}

void RewardStageList::ConfigureCellForIndex(RewardStageCell& cell, int index) {
  const auto stage = static_cast<std::size_t>(index);
  cell.Init(stages_.at(stage), stage == 0, stage + 1 == stages_.size());
  cell.ConfigureSlider(BarOfStage(stages_, stage, points_));
}

}  // namespace corvane
