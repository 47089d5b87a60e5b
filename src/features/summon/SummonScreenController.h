#pragma once

#include <deque>
#include <memory>

#include "features/summon/SummonScreenBase.h"

namespace engine {
class Image;
}

namespace corvane {

class Character;
class HeroViewer;
class PossiblitiesCarousel;
class StarRankWidget;

/// "Summon": summons new heroes and shows them one by one, weakest first.
class SummonScreenController : public SummonScreenBase {
 public:
  void Bind(engine::Binding& bind) override;

 private:
  using Heroes = std::deque<std::shared_ptr<Character>>;

  void WithRoom(std::function<void()> summon) override;
  void ShowCounts() override;
  void HideResults() override;
  void Reveal(const QxStore_PurchaseOfferResponse& response, std::function<void()> onDone) override;
  void OnOfferSelected() override;
  const char* WhereToLook() const override { return "summon_look_for_heroes"; }

  engine::Routine ShowHeroes(Heroes heroes, bool isSpecial, std::function<void()> onDone);
  void ShowHero(const std::shared_ptr<Character>& hero, bool isSpecial);
  void ShowBanner(const Character& hero);

  engine::Ref<HeroViewer> heroViewer_;
  engine::Ref<PossiblitiesCarousel> carousel_;
  engine::Ref<engine::SceneObject> resultsPanel_, heroInfo_, waiting_;
  engine::Ref<engine::Text> normalHeroCountText_, shadowEtherealHeroCountText_;
  engine::Ref<engine::Text> heroNameText_, bannerText_, bannerSubtitleText_;
  engine::Ref<engine::Image> heroFactor_;
  engine::Ref<engine::SceneObject> elementLights_;  // one per element, named after it
  engine::Ref<StarRankWidget> stars_;
  engine::RoutineHandle reveal_;
};

}  // namespace corvane
