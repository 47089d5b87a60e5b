#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include "battle/show/AnimationSequenceController.h"
#include "battleview/stage/SpawnController.h"
#include "ui/ScreenController.h"

namespace engine {
class SpaceView;
class Camera;
}  // namespace engine

namespace corvane {

class AbilityUsePanel;
class ActionCameraManager;
class BaseMissionData;
class BossHUD;
class CharacterBillboard;
class CombatFPSTracker;
class FloatyTextManager;
class MissionAbilityHUD;
class StageCamInputHandler;
class StageHUD;
class VFXPool;

/// Base of the screens that show a battle, one that is fought or one that is replayed: the stage with its places and
/// cameras, who stands there, what hangs over them, and the loading of the next stage.
class BaseMissionVisualizer : public ScreenController {
 public:
  BaseMissionVisualizer();
  ~BaseMissionVisualizer() override;

  /// The battle on the screen, else the replay, else the test scene; null when none is shown.
  static BaseMissionVisualizer* GetCurrentVisualizer();

  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;
  void EndScreen() override;
  void OnStep() override;

  virtual const std::shared_ptr<BaseMissionData>& GetMissionData() const { return missionData_; }
  void SetMissionData(std::shared_ptr<BaseMissionData> data, bool saveReplay);
  const std::shared_ptr<AnimationSequenceController>& animationScriptController() const { return controller_; }

  // --- who stands where ---
  /// Null, which is logged, when nobody shows that unit.
  CharacterSpawnController* GetSpawnControllerForCharacter(const QxGukey& uniqueID) const;
  const std::vector<engine::Ref<CharacterSpawnController>>& Spawners(TeamType team) const;
  engine::Vec3 getWorldPoint(WorldPointType point) const;
  /// Under which whatever appears in the battle's space belongs.
  engine::SceneObject& Space() const;

  CharacterBillboard* GetBillboardForCharacter(const QxGukey& uniqueID) const;
  CharacterBillboard* GetBillboardForCharacterSpawner(TeamType team, std::int32_t placementOrder) const;

  // --- what steps ask ---
  VFXPool& Effects() const;
  ActionCameraManager* Cameras() const;  ///< null until the rig is loaded
  FloatyTextManager* FloatyTexts() const;
  /// Updates come with rising numbers; older ones than this have been overtaken.
  std::int32_t GetHPUpdateLastPlayedSeqNum(const QxGukey& unit) const;
  void SetHPUpdateLastPlayedSeqNumForChar(const QxGukey& unit, std::int32_t number);

  /// Tutorials leave notes for the screen.
  void setFlag(std::string key, std::string value) { flags_[std::move(key)] = std::move(value); }

 protected:
  const std::string* getFlagValue(const std::string& key) const;
  virtual bool IsReplay() const { return false; }
  virtual void OnStageCompleteMessage();
  virtual void OnStageTransitionCompleteMessage();
  void triggerRuns(float timeMod, bool useInitialMove);
  void nextCamera();
  /// Leaves by way of a loading screen that brings back the map.
  void DoPopScreen();

  std::shared_ptr<BaseMissionData> missionData_;
  std::shared_ptr<AnimationSequenceController> controller_;
  std::unordered_map<std::string, std::string> flags_;
  bool cloneCharacters = true;
  bool hideChatOnBossHUD = true;
  bool stageLoaded = false;

  engine::Ref<StageHUD> stageHUD;
  engine::Ref<MissionAbilityHUD> missionAbilityHUD;
  engine::Ref<BossHUD> bossHUD;
  engine::Ref<AbilityUsePanel> abilityUsePanel;

  struct Stage;
  std::unique_ptr<Stage> stage_;
};

}  // namespace corvane
