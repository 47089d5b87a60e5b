#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "battleview/hud/CharacterBillboard.h"
#include "engine/Routine.h"

namespace engine {
class Button;
class CanvasGroup;
}  // namespace engine

namespace corvane {

class BattleEntity;
class CharacterPortraitContainer;

/// Shows the number of the stage and the banner at its start. Fires `StageTransitionCompleteMessage` when the banner
/// has disappeared.
class StageHUD : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;
  void setStage(std::int32_t stage);

 private:
  engine::Ref<engine::Text> stageText_, transitStageText_, transitMissionNameText_;
  engine::Ref<engine::CanvasGroup> stageTransit_;
  float left_ = -1;  // seconds until the banner disappears
};

/// Large health bars for the bosses of a stage.
class BossHUD : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override { Reset(); }
  std::vector<engine::Ref<CharacterBillboard>> bossBillboards;
  bool HasActiveBillboards() const;
  void Reset();
};

/// Shows which unit uses which ability.
class AbilityUsePanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void show(std::shared_ptr<BattleEntity> who, const std::string& abilityName, float seconds);
  /// The template places it below the bars of bosses. Without bosses it moves up, to leave room for damage numbers.
  void MakeRoomForBosses(bool areThere);

 private:
  engine::Routine Expire(float seconds);
  engine::Ref<CharacterPortraitContainer> characterPortrait_;
  engine::Ref<engine::Text> abilityNameText_;
  engine::RoutineHandle expiry_;
  std::optional<float> below_;  // position below the bars of bosses
};

/// Buttons for autoplay, its speed and leaving the battle.
class AutoplayHUD : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  /// Acts like a tap on the button for leaving.
  void PressQuit();

 private:
  void ShowState();
  engine::Ref<engine::Button> autoplayButton_, autoplaySpeedButton_, quitButton_;
  engine::Ref<engine::SceneObject> playing_, waiting_;  // the two pictures of the autoplay button
};

}  // namespace corvane
