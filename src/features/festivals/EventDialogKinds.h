#pragma once

#include <vector>

#include "features/festivals/EventDialog.h"

namespace corvane {

class CharacterPortraitContainer;
class RewardItemVis;

/// A festival: what can be found while it runs, and what that is good for. "str1" to "str4" and "str5" to "str8" of the
/// event are "item|stars|quantity|key of a text".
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

/// A kind of hero under a name that somebody gives it.
class HeroCollectionPortraitContainer final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  /// Of the hero's key; with "_a" behind it, it is shown ascended.
  void init(const std::string& heroKey, const std::string& nameKey);

 private:
  engine::Ref<CharacterPortraitContainer> portrait_;
  engine::Ref<engine::Text> heroName_;
};

/// Heroes who wait somewhere: "str1" and those that follow are "hero|key of its name", or an item as above.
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
