#pragma once

#include "battleview/stage/MissionInstanceVisualizer.h"

namespace corvane {

/// "CombatTest": any mission of the content, with heroes of one's choice and without an account. The setting
/// COMBAT_TEST names the mission and the heroes: `--set "COMBAT_TEST=mission_story_1_1 knight_fire reedbow_nature"`.
/// The AI plays both sides, and nothing is sent anywhere.
class CombatTestScene final : public MissionInstanceVisualizer {
 public:
  void BeginScreen() override;
  void OnStep() override;

 protected:
  void SetAutoplay() override;

 private:
  engine::Routine Load();
  bool hasBegun_ = false;
};

}  // namespace corvane
