#include "battleview/stage/BaseMissionVisualizer.h"

#include "battle/flow/BaseMissionData.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/events.h"
#include "battle/show/events.h"
#include "battle/units/Character.h"
#include "battleview/hud/BattleHUDs.h"
#include "battleview/hud/MissionAbilityHUD.h"
#include "battleview/stage/CharacterAnimationController.h"
#include "battleview/stage/events.h"
#include "battleview/steps/ActionCameraManager.h"
#include "battleview/steps/StepsOnScreen.h"
#include "battleview/steps/VFXPool.h"
#include "engine/Driver.h"
#include "engine/device/Device.h"
#include "engine/space/SpaceView.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "session/GameLaunchData.h"
#include "session/Session.h"
#include "ui/CameraService.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/FloatyTextManager.h"

namespace corvane {
namespace {

/// Only one battle can be visible.
engine::Ref<BaseMissionVisualizer> current;

constexpr float runDistance = 5;

}  // namespace

BaseMissionVisualizer::BaseMissionVisualizer() = default;
BaseMissionVisualizer::~BaseMissionVisualizer() = default;

BaseMissionVisualizer* BaseMissionVisualizer::GetCurrentVisualizer() { return current.Get(); }

void BaseMissionVisualizer::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScreenController::Bind(bind);
  bind("space", space_);
  bind("billboards", billboardParent_);
  bind("billboard", billboardPrefab_);
  bind("floatyTexts", floatyTexts_, Optional);
  bind("stageHUD", stageHUD_);
  bind("missionAbilityHUD", missionAbilityHUD_);
  bind("bossHUD", bossHUD_, Optional);
  bind("abilityUsePanel", abilityUsePanel_, Optional);
}

void BaseMissionVisualizer::BeginScreen() {
  ScreenController::BeginScreen();
  SafeSetActive(missionAbilityHUD_, false);
  SafeSetActive(abilityUsePanel_, false);
  awake_ = engine::Device::KeepAwake();
}

void BaseMissionVisualizer::EndScreen() {
  engine::Driver::Current().SetTimeScale(1);
  AnimationSequenceController::playbackSpeed = 1;
  awake_ = nullptr;
  Fade(false);
  ReleaseBundles();
  if (current == this) current = nullptr;
  ScreenController::EndScreen();
}

void BaseMissionVisualizer::SetMissionData(std::shared_ptr<BaseMissionData> data,
                                           AnimationSequenceController::Options options) {
  current = this;
  missionData_ = std::move(data);
  effects_ = std::make_unique<VFXPool>(space_->Object());
  controller_ = std::make_shared<AnimationSequenceController>(missionData_->missionInfo, std::move(options),
                                                              MakeStepsOnScreen(*this));
  Listen<StageBeginMessage>([this](const auto& message) {
    stageHUD_->setStage(message.stage);
    for (const auto& board : billboards_)
      if (CharacterSpawnController* spawner = board ? board->getSpawner() : nullptr; spawner && spawner->controller()) {
        spawner->controller()->highlight(false);
        spawner->controller()->setTargetted(false);
      }
  });
  Listen<StageCompleteMessage>([this](const auto&) { OnStageComplete(); });
  Listen<StageTransitionCompleteMessage>([this](const auto&) { OnStageTransitionComplete(); });
  Listen<ClearAnimationGroupCallbacksMessage>([this](const auto&) { controller_->ClearAnimationGroupCallbacks(); });
  Listen<FloatyTextMessage>([this](const auto& message) { ShowFloatyText(message); });
  Listen<ScreenShakeMessage>([this](const auto& message) {
    constexpr float most = 0.25f;  // fraction of the stage's width; more would move the figures out of sight
    if (engine::Camera* camera = space_->ShownCamera())
      CameraShake::ShakeCamera(*camera, message.intensity * most, message.duration);
  });
  Listen<BattleFinalized>([this](const auto&) {
    if (IsReplay()) return;
    fps_.StopTracking();
    CombatPerformance performance;
    performance.minFPS = TruncateToInt32(fps_.minFPS());
    performance.maxFPS = TruncateToInt32(fps_.maxFPS());
    performance.averageFPS = TruncateToInt32(fps_.runningAverage());
    performance.loadMilliseconds = loadMilliseconds_;
    performance.missionFilename = missionData_->missionInfo->missionXMLFilename;
    EventManager::Fire(performance);
  });
}

void BaseMissionVisualizer::OnStep() {
  if (!missionData_) return;
  fps_.Update();
  const auto step = static_cast<float>(engine::Driver::Current().DeltaTime());
  missionAbilityHUD_->tick(step);
  if (stageLoaded_) controller_->tick(step);
  const float speed = Speed();
  for (const auto& board : billboards_)
    if (board && board->Object().ActiveSelf()) board->tick(step, speed);
}

float BaseMissionVisualizer::Speed() const {
  return missionData_ ? std::max(missionData_->autoPlaySpeedMultiplier(), 0.1f) : 1;
}

engine::SceneObject& BaseMissionVisualizer::Space() const { return space_->Object(); }
ActionCameraManager* BaseMissionVisualizer::Cameras() const { return cameras_.Get(); }

// --- units ---

const BaseMissionVisualizer::Spawners& BaseMissionVisualizer::SpawnersOf(TeamType team) const {
  return BattleEntity::IsSameTeam(team, TeamType::Player) ? playerSpawners_ : opponentSpawners_;
}

CharacterSpawnController* BaseMissionVisualizer::GetSpawnControllerForCharacter(const QxGukey& uniqueID) const {
  for (const Spawners* side : {&playerSpawners_, &opponentSpawners_})
    for (const auto& spawner : *side)
      if (spawner && spawner->character && spawner->character->uniqueID == uniqueID) return spawner.Get();
  return nullptr;
}

CharacterBillboard* BaseMissionVisualizer::GetBillboardForCharacterSpawner(TeamType team,
                                                                           std::int32_t placementOrder) const {
  for (const auto& board : billboards_)
    if (const CharacterSpawnController* spawner = board ? board->getSpawner() : nullptr)
      if (BattleEntity::IsSameTeam(spawner->team, team) && spawner->placementOrder == placementOrder)
        return board.Get();
  return nullptr;
}

engine::Vec3 BaseMissionVisualizer::getWorldPoint(WorldPointType point) const {
  const auto found = worldPoints_.find(point);
  return found == worldPoints_.end() ? engine::Vec3{} : found->second;
}

void BaseMissionVisualizer::triggerRuns(float timeMod, bool useInitialMove) {
  if (useInitialMove) PlayCameraAnimation();
  for (const auto& spawner : playerSpawners_)
    if (spawner && spawner->character && spawner->controller())
      spawner->controller()->doRun(runDistance, timeMod * 0.25f, useInitialMove ? -runDistance : 0);
  if (!IsReplay() && useInitialMove) Run(ResumeTracking());
}

/// Waits until the new stage is running smoothly.
engine::Routine BaseMissionVisualizer::ResumeTracking() {
  co_await engine::Seconds(2);
  const Session& session = Session::Current();
  if (session.HasLocalPlayer() && session.LaunchData().FPSLoggingEnabled) fps_.ResumeTracking();
}

// --- steps ---

bool BaseMissionVisualizer::TakeHPUpdate(const QxGukey& unit, std::int32_t number) {
  const Session& session = Session::Current();
  if (number == 0 || (session.LoggedIn() && !session.LaunchData().UseHPUpdateSeqNums)) return true;
  std::int32_t& last = lastHPUpdate_[unit];
  if (number < last) return false;
  last = number;
  return true;
}

void BaseMissionVisualizer::ShowFloatyText(const FloatyTextMessage& message) {
  constexpr float buffer = 30;
  for (const auto& board : billboards_)
    if (board && board->getCharacter() && board->getCharacter()->uniqueID == message.uniqueID) {
      board->Object().SetAsLastSibling();  // in front of other bars
      if (floatyTexts_) floatyTexts_->factory(message.floatyTextType, message.text, -1, board->Object(), buffer);
      return;
    }
}

}  // namespace corvane
