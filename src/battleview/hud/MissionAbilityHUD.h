#pragma once

#include <memory>
#include <span>
#include <vector>

#include "battleview/stage/CombatFPSTracker.h"
#include "engine/Binding.h"

namespace engine {
class Button;
class CanvasGroup;
class Image;
class Text;
}  // namespace engine

namespace corvane {

class Ability;
class BattleEntity;

/// An ability of the active hero. A tap selects it.
class MissionAbilityHUDButton : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// Null hides it. The basic ability is always usable, others when `cooldownRemaining` is 0.
  void configure(const Ability* ability, std::int32_t cooldownRemaining, bool isSilenced, bool isBasic);
  const Ability* GetAbility() const { return ability_; }
  bool CanBeUsed() const { return canBeUsed_; }
  void setSelected(bool selected);

  engine::Callbacks<MissionAbilityHUDButton&> onTapped;

 private:
  engine::Ref<engine::Button> button_;
  engine::Ref<engine::Image> skillIcon_;
  engine::Ref<engine::SceneObject> selectedOverlay_, specialIconOverlay_, cooldownOverlay_, passiveMark_;
  engine::Ref<engine::Text> cooldownText_;
  const Ability* ability_ = nullptr;
  bool canBeUsed_ = false;
};

/// The abilities of the active hero, with a description of the tapped one.
class MissionAbilityHUD : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  /// Takes a unit of the live battle, which may be ahead of the display. `cooldowns` are those of the displayed turn,
  /// in the order of its abilities. Hides the panel for opponents.
  void setCharacter(std::shared_ptr<BattleEntity> unit, std::span<const std::int32_t> cooldowns = {});
  void tick(float seconds);

 private:
  void clickedAbility(MissionAbilityHUDButton& button);
  void FitDescription();
  void CloseDescription();

  std::vector<engine::Ref<MissionAbilityHUDButton>> abilityButtons_;
  engine::Ref<engine::CanvasGroup> abilityDescriptionPanel_;
  engine::Ref<engine::Text> abilityNameText_, abilityDescText_, characterNameText_;
  std::shared_ptr<BattleEntity> unit_;
  const Ability* described_ = nullptr;
  float left_ = -1;  // seconds until the description disappears
  float widestDescription_ = 0;

  // For testers, if the template has a text for it.
  void ShowFrameRate(float seconds);
  engine::Ref<engine::Text> fpsText_;
  CombatFPSTracker fps_;
  float untilNextRate_ = 0;
};

}  // namespace corvane
