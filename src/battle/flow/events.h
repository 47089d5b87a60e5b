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

// --- events of visible battles, fired when the player sees them ---
struct StageBeginMessage : EventManagerEvent {
  explicit StageBeginMessage(std::int32_t stage) : stage(stage) {}
  std::int32_t stage;  ///< starts at 1
};
/// Fired when a stage is won and another one follows.
struct StageCompleteMessage : EventManagerEvent {
  void ToJson(JsonObject& out) const override;
};
struct ShowGameOverScreenMessage : EventManagerEvent {
  explicit ShowGameOverScreenMessage(bool quit) : quit(quit) {}
  bool quit;  ///< true if the player gave up
};
/// Shows or hides the abilities of the active unit.
struct ToggleAbilityHUD : EventManagerEvent {
  explicit ToggleAbilityHUD(bool show) : show(show) {}
  bool show;
};
/// Fired when the player chooses an action or is asked to.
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
  /// Recorded battles store the names.
  void ToJson(JsonObject& out) const override;
};

/// Fired when the banner of a stage appears, and when it has disappeared.
struct StageTransitionBeginMessage : EventManagerEvent {
  StageTransitionBeginMessage(std::string stageName, std::int32_t stageNum)
      : stageName(std::move(stageName)), stageNum(stageNum) {}
  std::string stageName;
  std::int32_t stageNum;
};
struct StageTransitionCompleteMessage : EventManagerEvent {};

// --- end of a battle, fired immediately ---
/// Remaining steps of the stage must not start more turns.
struct ClearAnimationGroupCallbacksMessage : EventManagerEvent {};
/// Fired when a visible battle has ended, before its screen shows the result.
struct PreBattleCompleteMessage : EventManagerEvent {
  explicit PreBattleCompleteMessage(MissionInstance& mission) : mission(&mission) {}
  MissionInstance* mission;
};
struct BattleFinalized : EventManagerEvent {};
/// Fired when a tester wins with a button.
struct DebugWinEvent : EventManagerEvent {};
/// Fired when the server has accepted the result of a visible battle.
struct MissionCompleteEvent : EventManagerEvent {
  MissionCompleteEvent(const QxMission_MissionResultsResponse& results, std::shared_ptr<MissionInfo> info)
      : results(results), info(std::move(info)) {}
  QxMission_MissionResultsResponse results;
  std::shared_ptr<MissionInfo> info;
};
/// Fired when the battle can be removed.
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
