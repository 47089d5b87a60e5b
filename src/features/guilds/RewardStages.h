#pragma once

#include <string>
#include <vector>

#include "engine/Binding.h"
#include "protocol/currency.h"
#include "ui/lists/ScrollViewContentController.h"

namespace engine {
class Slider;
class Text;
}  // namespace engine

namespace corvane {

class RewardItemPanel;

/// A reward that a guild gets for a number of points.
struct RewardStage {
  std::string title;  ///< displayed text
  std::int32_t threshold = 0;
  std::vector<QxCurrency_Pair> rewards;
  std::string moreRewards = {};  ///< localised description of other rewards
};

/// Returns how full the bar of a stage is, from 0 to 1. The bars of neighbouring stages meet half way between them, so
/// a bar is half full when its stage is reached. Negative points mean unknown.
float BarOfStage(const std::vector<RewardStage>& stages, std::size_t index, std::int32_t points);

class RewardStageCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void Init(const RewardStage& stage, bool isFirst, bool isLast);
  void ConfigureSlider(float amount);

 private:
  engine::Ref<engine::Text> pointsText_, rewardsText_;
  std::vector<engine::Ref<RewardItemPanel>> rewardPanels_;
  engine::Ref<engine::SceneObject> completeText_, completionGlow_, topPlate_, bottomPlate_;
  engine::Ref<engine::Slider> barSlider_;
};

/// Lists all stages with the guild's progress.
class RewardStageList : public engine::Component, public CellsOf<RewardStageCell> {
 public:
  void Bind(engine::Binding& bind) override;
  void SetStages(std::vector<RewardStage> stages);
  void SetPoints(std::int32_t points);
  const std::vector<RewardStage>& Stages() const { return stages_; }
  /// Larger numbers show the last stage.
  void ScrollTo(int stage);

 private:
  int NumberOfCellsInTable() override { return static_cast<int>(stages_.size()); }
  void ConfigureCellForIndex(RewardStageCell& cell, int index) override;

  engine::Ref<ScrollViewContentController> scrollView_;
  std::vector<RewardStage> stages_;
  std::int32_t points_ = -1;
};

}  // namespace corvane
