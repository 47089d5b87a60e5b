#pragma once

#include "ui/heroes/CharacterPortraitContainer.h"

namespace engine {
class Button;
}

namespace corvane {

/// A hero in a list of choices.
class CharacterPortraitContainer_CharacterChooser : public CharacterPortraitContainer {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void setCharacter(std::shared_ptr<BattleEntity> hero, int rankModifier = 1) override;
  void showLeaderSkillIcon(bool show);
  virtual void setBusy(bool busy);
  /// Marks busy heroes who will return. Other disabled heroes can never be chosen here.
  void ShowAway(bool isAway);
  void setEnabled(bool enabled);
  virtual void setSelected(bool selected);

 protected:
  engine::Ref<engine::Image> selectedFrame_;

 private:
  void ShowWhetherNew();
  engine::Ref<engine::Image> checkmark_;
  engine::Ref<engine::Image> disabledImage_, awayIcon_;
  engine::Ref<engine::Text> newText_;
};

/// A hero in the barracks. Its lists are filled several times in a row, so only the last hero is shown, two frames
/// later.
class CharacterPortraitContainer_Barracks : public CharacterPortraitContainer_CharacterChooser {
 public:
  void OnCreated() override { SetReady(); }
  void OnEnabled() override;

  void setCharacter(std::shared_ptr<BattleEntity> hero, int rankModifier = 1) override;
  void setCharacterNow(std::shared_ptr<BattleEntity> hero);
  void setBusy(bool) override {}
  void setSelected(bool selected) override;

 private:
  engine::Routine ShowNext();
  std::shared_ptr<BattleEntity> next_;
  bool hasNext_ = false;
};

/// A portrait that reacts to taps.
class CharacterPortraitContainer_Clickable : public CharacterPortraitContainer {
 public:
  engine::Button& Button() const;
};

/// A place in the team of a launch screen.
class CharacterPortraitContainer_Clickable_MissionLaunch : public CharacterPortraitContainer_Clickable {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void setCharacter(std::shared_ptr<BattleEntity> hero, int rankModifier = 1) override;
  /// Negative numbers hide it.
  void setAttackOrder(int order);

  engine::Ref<engine::Button> abilityLockButton, focusTargetButton;
  int data = 0;  ///< free for use by the screen

 private:
  engine::Ref<engine::SceneObject> attackOrderObject_;
  engine::Ref<engine::Text> attackOrderText_;
  engine::Ref<engine::Text> leaderSkillText_;
};

}  // namespace corvane
