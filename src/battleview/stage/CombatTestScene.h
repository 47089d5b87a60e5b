#pragma once

#include "battle/flow/MissionInstance.h"
#include "battleview/stage/MissionInstanceVisualizer.h"

namespace engine {
class Button;
}

namespace corvane {

class AbilityLockPanel;
class FocusTargetPanel;

/// Makes somebody in a test battle do something: an animation by its name, "ability2" or "damage10".
class AnimTestButton : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  engine::Button& GetButton() const;
  std::string anim;
  TeamType team = TeamType::Player;
};

/// "CombatTest": any mission of the content, with heroes of one's choice and without an account. The setting
/// COMBAT_TEST names the mission and the heroes: `--set "COMBAT_TEST=mission_story_1_1 knight_fire reedbow_nature"`.
/// The AI plays both sides, and nothing is sent anywhere.
///
/// With its tools open, the battle waits and does what it is told: a hero and an enemy are in focus, the buttons make
/// them move and strike, and a tap on a figure uses the hero's chosen ability on it.
class CombatTestScene final : public MissionInstanceVisualizer {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;

 protected:
  void SetAutoplay() override;

 private:
  engine::Routine Load();
  void ListenToTester();
  void ToggleTools();
  void ShowHints();
  void incrementFocusHero();
  void incrementFocusEnemy();
  void setSpeed(float speed);
  void useHighHealth();
  void clickedAnimButton(const AnimTestButton& button);

  BattleEntity* Focused(TeamType team) const;  ///< null when that side has nobody
  void Use(BattleEntity& actor, std::size_t ability, BattleEntity& target);
  void Select();

  std::vector<engine::Ref<AnimTestButton>> animButtons_;
  engine::Ref<engine::SceneObject> tools_;
  engine::Ref<AbilityLockPanel> locks_;
  engine::Ref<FocusTargetPanel> focus_;
  std::size_t focusHero_ = 0, focusEnemy_ = 0;
  std::size_t selectedAbility_ = 0;
  float speed_ = 1;
  bool hasBegun_ = false;
};

}  // namespace corvane
