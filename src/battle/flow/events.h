#pragma once

#include <memory>

#include "foundation/EventManager.h"
#include "foundation/QxGukey.h"
#include "protocol/mission.h"

namespace corvane {

class Ability;
class BattleEntity;
class MissionInfo;
class MissionInstance;

// --- moments of a battle that is shown; told when one sees them ---
struct StageBeginMessage : EventManagerEvent {
  explicit StageBeginMessage(std::int32_t stage) : stage(stage) {}
  std::int32_t stage;  ///< from 1
};
/// The stage is won and another follows.
struct StageCompleteMessage : EventManagerEvent {
  void ToJson(JsonObject& out) const override;
};
struct ShowGameOverScreenMessage : EventManagerEvent {
  explicit ShowGameOverScreenMessage(bool quit) : quit(quit) {}
  bool quit;  ///< the player gave up
};
/// What can be chosen for the active unit is to be shown or hidden.
struct ToggleAbilityHUD : EventManagerEvent {
  explicit ToggleAbilityHUD(bool show) : show(show) {}
  bool show;
};
/// The player chooses, or is asked to choose, what the unit does.
struct CharacterRequestUseAbilityMessage : EventManagerEvent {
  CharacterRequestUseAbilityMessage(const QxGukey& uniqueID, std::int32_t abilityIndexID)
      : uniqueID(uniqueID), abilityIndexID(abilityIndexID) {}
  QxGukey uniqueID;
  std::int32_t abilityIndexID;
};
struct AbilityUsedMessage : EventManagerEvent {
  AbilityUsedMessage(const Ability& ability, const BattleEntity& attacker, const BattleEntity& target)
      : ability(&ability), attacker(&attacker), target(&target) {}
  const Ability* ability;
  const BattleEntity* attacker;
  const BattleEntity* target;
  /// Recorded battles keep the names.
  void ToJson(JsonObject& out) const override;
};

/// The banner of a stage shall show, and has gone again.
struct StageTransitionBeginMessage : EventManagerEvent {
  StageTransitionBeginMessage(std::string stageName, std::int32_t stageNum)
      : stageName(std::move(stageName)), stageNum(stageNum) {}
  std::string stageName;
  std::int32_t stageNum;
};
struct StageTransitionCompleteMessage : EventManagerEvent {};

// --- the end of a battle; told at once ---
/// What is still being shown of the stage must start no more turns.
struct ClearAnimationGroupCallbacksMessage : EventManagerEvent {};
/// A battle that is shown is over, and its screen may celebrate.
struct PreBattleCompleteMessage : EventManagerEvent {
  explicit PreBattleCompleteMessage(MissionInstance& mission) : mission(&mission) {}
  MissionInstance* mission;
};
struct BattleFinalized : EventManagerEvent {};
/// A tester has won it by a button.
struct DebugWinEvent : EventManagerEvent {};
/// The server has taken the result of a battle that is shown.
struct MissionCompleteEvent : EventManagerEvent {
  MissionCompleteEvent(const QxMission_MissionResultsResponse& results, std::shared_ptr<MissionInfo> info)
      : results(results), info(std::move(info)) {}
  QxMission_MissionResultsResponse results;
  std::shared_ptr<MissionInfo> info;
};
/// The battle is no longer needed.
struct ShutdownMissionEvent : EventManagerEvent {
  explicit ShutdownMissionEvent(std::shared_ptr<MissionInfo> info) : info(std::move(info)) {}
  std::shared_ptr<MissionInfo> info;
};

// --- autoplay ---
struct RequestAutoplayToggleMessage : EventManagerEvent {};
struct RequestAutoplaySpeedShiftMessage : EventManagerEvent {};
struct AutoplaySettingChangedMessage : EventManagerEvent {};
struct AutoplaySpeedSettingChangedMessage : EventManagerEvent {};

}  // namespace corvane
