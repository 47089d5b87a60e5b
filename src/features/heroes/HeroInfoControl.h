#pragma once

#include <memory>
#include <vector>

#include "engine/Binding.h"

namespace engine {
class Button;
class Image;
class Slider;
class Text;
class Toggle;
}  // namespace engine

namespace corvane {

class Character;
class LabeledSprite;
class StarRankWidget;
class StarRankWidget2;

/// Shows a hero's name, level, stars and stats. The player's own heroes can also be locked and powered up here. All
/// parts are optional in templates.
///
///   bind("heroInfo", heroInfo_);    heroInfo_->SetHero(hero);
class HeroInfoControl : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void SetHero(std::shared_ptr<Character> hero);
  /// Call after the hero has changed.
  void RefreshDisplay();

 private:
  void ShowKind();
  void ShowGrowth();
  void ShowStats();
  void ShowControls();
  void ShowSwitches();

  void OnPowerUpClicked();
  void OnLockToggled();
  void OnDisabledCommanderSkillsToggled();
  /// Sends the player's choice to the server, unless the hero already has this state.
  template <class Request>
  void Change(const engine::Ref<engine::Toggle>& toggle, bool Character::*state, bool Request::*wanted);

  std::shared_ptr<Character> currentHero_;

  engine::Ref<StarRankWidget> starsWidget_;
  engine::Ref<StarRankWidget2> starsWidget2_;
  engine::Ref<engine::Text> levelText_, characterNameText_, characterClassText_;
  std::vector<engine::Ref<LabeledSprite>> labeledSprites_;  // alias: Element, Role, Faction, Quality
  engine::Ref<engine::SceneObject> elementRoleQualityFactionParent_;
  engine::Ref<engine::SceneObject> rankXPGroup_;
  engine::Ref<engine::Slider> rankXPSlider_, xpSlider_;
  engine::Ref<engine::Text> rankXPSliderText_, xpSliderText_;
  engine::Ref<engine::Image> factorImage_;
  engine::Ref<engine::Text> hpText_, powerText_, armorText_, speedText_, criticalText_, healingCriticalText_, ampText_,
      aimText_, dodgeText_;
  engine::Ref<engine::Button> powerUpButton_, advancedStatsButton_, rankHelpButton_;
  engine::Ref<engine::Toggle> lockedToggle_, disableCommanderSkillsToggle_;
  engine::Ref<engine::Text> lockedToggleText_;
  bool triggerRankXPTutorial_ = false;
};

}  // namespace corvane
