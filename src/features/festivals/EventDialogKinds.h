#pragma once

#include <vector>

#include "features/festivals/EventDialog.h"

namespace corvane {

class CharacterPortraitContainer;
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

/// A type of hero with a custom name.
class HeroCollectionPortraitContainer final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  /// Takes the hero's key. The suffix "_a" shows the ascended form.
  void init(const std::string& heroKey, const std::string& nameKey);

 private:
  engine::Ref<CharacterPortraitContainer> portrait_;
  engine::Ref<engine::Text> heroName_;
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
