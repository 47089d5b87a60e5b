#pragma once

#include <vector>

#include "features/festivals/EventDialog.h"

namespace corvane {

class HeroCollectionPortraitContainer;
class RewardItemVis;

/// A festival, with the items to find and their rewards. "str1" to "str4" and "str5" to "str8" of the event have the
/// form "item|stars|quantity|text key".
class EventDialog_FestivalEvent_Base : public EventDialog {
 public:
  void Bind(engine::Binding& bind) override;

 protected:
  void Fill(const Row& event) override;

 private:
  using Places = std::vector<engine::Ref<RewardItemVis>>;
  static void ShowItems(const Row& event, std::size_t firstStr, const Places& places,
                        const engine::Ref<engine::SceneObject>& container);

  Places currencies_, rewards_;
  engine::Ref<engine::SceneObject> currencyContainer_, rewardsContainer_;
  engine::Ref<engine::Image> background2_;
};

/// Heroes that can be found. "str1" and the following have the form "hero|text key of its name", or that of items
/// above.
class EventDialog_HeroEvent_Base : public EventDialog {
 public:
  void Bind(engine::Binding& bind) override;

 protected:
  void Fill(const Row& event) override;

 private:
  std::vector<engine::Ref<HeroCollectionPortraitContainer>> portraits_;
  std::vector<engine::Ref<RewardItemVis>> rewardItems_;
};

}  // namespace corvane
