#pragma once

#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "battle/show/AnimationSequenceController.h"
#include "battleview/stage/CombatFPSTracker.h"
#include "battleview/stage/SpawnController.h"
#include "ui/screens/LoadingJob.h"
#include "ui/screens/ScreenController.h"

namespace engine {
class Camera;
class SpaceView;
}  // namespace engine

namespace corvane {

class AbilityUsePanel;
class ActionCameraManager;
class BaseMissionData;
class BossHUD;
class CharacterBillboard;
class FloatyTextManager;
class LoadScreenController;
class MissionAbilityHUD;
class StageHUD;
class VFXPool;
struct FloatyTextMessage;

/// Base of the screens for live and recorded battles. It manages the stage with its places and cameras, the units,
/// their bars, and the loading of stages.
class BaseMissionVisualizer : public ScreenController {
 public:
  BaseMissionVisualizer();
  ~BaseMissionVisualizer() override;

  /// Returns the visible battle, or null.
  static BaseMissionVisualizer* GetCurrentVisualizer();

  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;
  void EndScreen() override;
  void OnStep() override;
  void OnDestroyed() override;

  /// Also starts the timeline, which receives the events of the battle.
  void SetMissionData(std::shared_ptr<BaseMissionData> data, AnimationSequenceController::Options options);
  const std::shared_ptr<BaseMissionData>& GetMissionData() const { return missionData_; }
  const std::shared_ptr<AnimationSequenceController>& animationScriptController() const { return controller_; }

  /// Loads the first stage while this loading screen is open, then closes it. Also closes it if the battle ends first.
  void LoadFirstStageOn(LoadScreenController& loading);
  /// Does the same without a loading screen, for testers.
  engine::Routine LoadFirstStage();
  /// Lets the player's figures run in from behind their places, or out.
  void triggerRuns(float timeMod, bool useInitialMove);

  // --- units ---
  using Spawners = std::vector<engine::Ref<CharacterSpawnController>>;
  const Spawners& SpawnersOf(TeamType team) const;
  /// Returns null if the unit is not visible.
  CharacterSpawnController* GetSpawnControllerForCharacter(const QxGukey& uniqueID) const;
  CharacterBillboard* GetBillboardForCharacterSpawner(TeamType team, std::int32_t placementOrder) const;
  engine::Vec3 getWorldPoint(WorldPointType point) const;
  /// The parent of all objects in the battle's space.
  engine::SceneObject& Space() const;

  // --- steps ---
  VFXPool& Effects() const { return *effects_; }
  ActionCameraManager* Cameras() const;  ///< null until it is loaded
  /// Returns false if a newer update was already shown, according to its number.
  bool TakeHPUpdate(const QxGukey& unit, std::int32_t number);
  void ShowFloatyText(const FloatyTextMessage& message);
  float Speed() const;  ///< of the battle

  /// Flags set by tutorials.
  void setFlag(std::string key, std::string value) { flags_[std::move(key)] = std::move(value); }

 protected:
  virtual bool IsReplay() const { return false; }
  /// Sets the autoplay mode of the first stage.
  virtual void SetAutoplay();
  virtual void OnStageTransitionComplete();
  /// Allows or prevents moving the camera by dragging.
  void AllowDrag(bool allow);
  void RemoveBillboards();
  /// Leaves the battle.
  void DoPopScreen();

  std::shared_ptr<BaseMissionData> missionData_;
  std::shared_ptr<AnimationSequenceController> controller_;
  std::map<std::string, std::string, std::less<>> flags_;
  std::vector<engine::Ref<CharacterBillboard>> billboards_;  // in use
  bool stageLoaded_ = false;
  bool isLeaving_ = false;

  engine::Ref<engine::SpaceView> space_;
  engine::Ref<engine::SceneObject> billboardParent_;
  engine::Ref<FloatyTextManager> floatyTexts_;
  engine::Ref<StageHUD> stageHUD_;
  engine::Ref<MissionAbilityHUD> missionAbilityHUD_;
  engine::Ref<BossHUD> bossHUD_;
  engine::Ref<AbilityUsePanel> abilityUsePanel_;

 private:
  // --- stages (StageLoading.cpp) ---
  std::vector<LoadingJob> GetLoadingJobsForFirstStage();
  engine::Routine LoadStage();
  engine::Routine InitializeMission(LoadingJob& job);
  engine::Routine LoadCharacters();
  void StepBack(std::size_t count);
  void AttachParts();
  void nextCamera();
  void PlayCameraAnimation();
  engine::Routine AwaitPictures();
  void KickOff();
  engine::Routine LoadNextStage();
  void OnStageComplete();
  void ClearStage();
  void MakeBillboards();
  void Fade(bool toBlack);
  void ReleaseBundles();
  engine::Routine ResumeTracking();

  engine::Prototype<CharacterBillboard> billboardPrefab_;
  engine::Ref<engine::SceneObject> stage_;
  engine::Ref<LoadScreenController> loading_;  // its jobs use this screen
  std::vector<engine::Ref<engine::Camera>> stageCameras_;
  engine::Ref<ActionCameraManager> cameras_;
  std::unique_ptr<VFXPool> effects_;
  Spawners playerSpawners_, opponentSpawners_;
  std::map<WorldPointType, engine::Vec3> worldPoints_;
  std::unordered_map<QxGukey, std::int32_t> lastHPUpdate_;
  std::vector<std::string> heldBundles_;  // until the screen closes
  std::shared_ptr<void> awake_;           // keeps the display on, because nobody touches it during autoplay
  bool isBlack_ = false;

  CombatFPSTracker fps_;
  std::int64_t loadMilliseconds_ = 0;
};

}  // namespace corvane
