#pragma once

#include "battle/flow/MissionInstance.h"
#include "battleview/stage/MissionInstanceVisualizer.h"

namespace engine {
class Button;
}

namespace corvane {

class AbilityLockPanel;
class FocusTargetPanel;

/// Plays an animation by name, or an action such as "ability2" or "damage10".
class AnimTestButton : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  engine::Button& GetButton() const;
  std::string anim;
  TeamType team = TeamType::Player;
};

/// "CombatTest": any mission with any heroes, without an account. The setting COMBAT_TEST defines them: `--set
/// "COMBAT_TEST=mission_story_1_1 knight_fire reedbow_nature"`. The AI plays both sides, and nothing is sent to a
/// server.
///
/// With its tools open, the battle pauses. Buttons let the focused hero and enemy move and attack, and a tap on a
/// figure uses the hero's selected ability on it.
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

  BattleEntity* Focused(TeamType team) const;  ///< null if the team is empty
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
