#pragma once

#include "features/ascension/AscensionMaterialControl.h"
#include "foundation/QxGukey.h"
#include "ui/controls/PanelBase.h"

namespace engine {
class Button;
}

namespace corvane {

class Ability;
class HeroViewer;
class QxHero_AscendStatResponse;

/// The ability that a hero gains by ascending. Hidden if there is none.
class AscensionAbilityPanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void SetAscendedHero(const Character& hero);

 private:
  void setAbility(const Ability& ability);
  engine::Ref<engine::Text> abilityNameText_, abilityDescText_;
  engine::Ref<engine::Image> abilityImage_;
};

/// Shows a hero's ascended form and the price, and ascends the hero.
class AscensionPanel : public PanelBase {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void setCharacter(std::shared_ptr<Character> hero) override;
  bool CanDisplayHero(const Character&) const override;
  void ParentScreenDidHideDialog() override;

 private:
  void UpdateButton();
  void ShowForm(const std::shared_ptr<Character>& hero);
  void RequestAscendHero();
  void OnAscended(const QxGukey& heroID);

  bool isAsking_ = false;
  engine::Ref<engine::Text> ascendsTo_, noAscendText_, requirementsText_, ascensionEffectDescription_;
  engine::Ref<engine::Button> awakenButton_;
  engine::Ref<AscensionAbilityPanel> abilityPanel_;
  engine::Ref<HeroViewer> heroViewer_;
  AscensionMaterialSlots materialSlots_;
  engine::Ref<engine::SceneObject> ascendedObject_, notAscendedObject_;
};

/// Returns true for heroes that only serve to improve others.
bool IsMaterialHero(const Character& hero);

}  // namespace corvane
