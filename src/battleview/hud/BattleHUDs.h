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

/// The number of the stage, and the banner before it begins; when that has gone it says so
/// (`StageTransitionCompleteMessage`).
class StageHUD : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;
  void setStage(std::int32_t stage);

 private:
  engine::Ref<engine::Text> stageText_, transitStageText_, transitMissionNameText_;
  engine::Ref<engine::CanvasGroup> stageTransit_;
  float left_ = -1;  // seconds of the banner
};

/// Large bars for the bosses of a stage.
class BossHUD : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override { Reset(); }
  std::vector<engine::Ref<CharacterBillboard>> bossBillboards;
  bool HasActiveBillboards() const;
  void Reset();
};

/// Who uses which ability.
class AbilityUsePanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void show(std::shared_ptr<BattleEntity> who, const std::string& abilityName, float seconds);
  /// The template places it below the bars of bosses. Without them it stands higher, out of the way of rising numbers.
  void MakeRoomForBosses(bool areThere);

 private:
  engine::Routine Expire(float seconds);
  engine::Ref<CharacterPortraitContainer> characterPortrait_;
  engine::Ref<engine::Text> abilityNameText_;
  engine::RoutineHandle expiry_;
  std::optional<float> below_;  // bosses
};

/// Autoplay on and off, its speed, and the way out of the battle.
class AutoplayHUD : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  /// As if the player had tapped it; false when it cannot be tapped now.
  bool PressQuit();

 private:
  void ShowState();
  engine::Ref<engine::Button> autoplayButton_, autoplaySpeedButton_, quitButton_;
  engine::Ref<engine::SceneObject> playing_, waiting_;  // what the first one shows
};

}  // namespace corvane
