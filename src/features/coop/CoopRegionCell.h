#pragma once

#include <vector>

#include "engine/Binding.h"
#include "features/rewards/RewardItemVis.h"

namespace corvane {

/// A crown that can be found in a dungeon for two, by the name of its ability: what it does at best.
class CoopRewardItemVis final : public RewardItemVis {
 public:
  void Bind(engine::Binding& bind) override;
  bool SetRewardByKey(const std::string& itemKey, std::int32_t starLevel = -1, std::int32_t quantity = 1,
                      const std::string& subText = {}) override;

 private:
  bool subTextEnabled_ = true, showAsMax_ = true;
};

/// The dungeon that is open: its words and picture, what can be found there, and how long it stays.
class CoopRegionCell : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void SetView();

 private:
  void ShowItem(std::size_t place, const std::string& candidates) const;

  engine::Ref<engine::Text> headerText_, titleText_, descriptionText_, timespanText_;
  std::vector<engine::Ref<RewardItemVis>> items_;
  engine::Ref<engine::Image> regionImage_;
  engine::Ref<engine::SceneObject> crownDesc_;
};

}  // namespace corvane
