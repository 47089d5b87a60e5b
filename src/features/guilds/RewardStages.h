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

/// Something that a guild reaches with enough points.
struct RewardStage {
  std::string title;  ///< as it is shown
  std::int32_t threshold = 0;
  std::vector<QxCurrency_Pair> rewards;
  std::string moreRewards = {};  ///< what else it brings, in words
};

/// How much of the stage's bar is full. The bars of a list follow each other: each reaches from half way after the
/// stage before to half way to the next, so that it is half full where the stage is reached. Points below 0 are not
/// known.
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

/// All stages on the way up, and how far the guild has come.
class RewardStageList : public engine::Component, public CellsOf<RewardStageCell> {
 public:
  void Bind(engine::Binding& bind) override;
  void SetStages(std::vector<RewardStage> stages);
  void SetPoints(std::int32_t points);
  const std::vector<RewardStage>& Stages() const { return stages_; }
  /// The last is shown for one further on.
  void ScrollTo(int stage);

 private:
  int NumberOfCellsInTable() override { return static_cast<int>(stages_.size()); }
  void ConfigureCellForIndex(RewardStageCell& cell, int index) override;

  engine::Ref<ScrollViewContentController> scrollView_;
  std::vector<RewardStage> stages_;
  std::int32_t points_ = -1;
};

}  // namespace corvane
