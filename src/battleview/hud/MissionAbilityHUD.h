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

/// One ability of the hero whose turn it is. A tap chooses it.
class MissionAbilityHUDButton : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// Null hides it. The basic one can always be used; any other when it has rested for `cooldownRemaining` turns.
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

/// The abilities of the hero whose turn it is, and what the one that was tapped does.
class MissionAbilityHUD : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  /// Of a unit of the battle itself, which may be ahead of what is seen: `cooldowns` are those of the turn that is
  /// shown, in the order of its abilities. Opponents have none to show.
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
  float left_ = -1;  // seconds of the description
  float widestDescription_ = 0;

  // For testers, where the template has a place for it.
  void ShowFrameRate(float seconds);
  engine::Ref<engine::Text> fpsText_;
  CombatFPSTracker fps_;
  float untilNextRate_ = 0;
};

}  // namespace corvane
