#pragma once

#include <vector>

#include "engine/Binding.h"
#include "features/rewards/RewardItemVis.h"

namespace corvane {

/// A crown to find in a co-op dungeon, with the name and the maximum effect of its ability.
class CoopRewardItemVis final : public RewardItemVis {
 public:
  void Bind(engine::Binding& bind) override;
  bool SetRewardByKey(const std::string& itemKey, std::int32_t starLevel = -1, std::int32_t quantity = 1,
                      const std::string& subText = {}) override;

 private:
  bool subTextEnabled_ = true, showAsMax_ = true;
};

/// The current co-op dungeon: texts, picture, possible rewards and remaining time.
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
