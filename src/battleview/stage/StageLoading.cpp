// Loading and changing the stages of a visible battle.
#include <algorithm>
#include <set>

#include "account/Team.h"
#include "account/events.h"
#include "assets/AssetBundleManager.h"
#include "assets/Assets.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/effects/EffectVisuals.h"
#include "battle/flow/BaseMissionData.h"
#include "battle/flow/BattleHost.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionManager.h"
#include "battle/flow/events.h"
#include "battle/show/AnimationSequenceGroup.h"
#include "battle/units/Character.h"
#include "battle/units/CharacterXML.h"
#include "battleview/hud/BattleHUDs.h"
#include "battleview/hud/MissionAbilityHUD.h"
#include "battleview/stage/BaseMissionVisualizer.h"
#include "battleview/stage/CharacterAnimationController.h"
#include "battleview/stage/SceneEffects.h"
#include "battleview/steps/ActionCameraManager.h"
#include "battleview/steps/VFXPool.h"
#include "engine/Driver.h"
#include "engine/Templates.h"
#include "engine/space/Camera.h"
#include "engine/space/SpaceGraphic.h"
#include "engine/space/SpaceView.h"
#include "engine/templates/Template.h"
#include "features/launch/TipsAndSplashLoadScreenController.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "protocol/quest.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/CorvaneScreenDirector.h"
#include "ui/screens/KeptBoard.h"
#include "ui/texts/FloatyTextManager.h"

namespace corvane {
namespace {

using TemplatePtr = std::shared_ptr<const engine::Template>;

/// Common effects, prepared before the battle starts.
constexpr std::pair<const char*, int> sharedEffects[] = {{R"(vfx\vfx_shared\hitflash_01)", 10},
                                                         {R"(vfx\vfx_status\prefabs\respawn)", 4},
                                                         {R"(vfx\vfx_status\prefabs\basic_heal)", 4},
                                                         {R"(vfx\vfx_shared\projectile01)", 10}};

/// Releases pictures of screens that have just closed.
engine::Routine ForgetOldSprites() {
  co_await engine::NextFrame();  // the screens are destroyed by then
  if (auto* sprites = Services::Find<SpriteLoaderManager>()) sprites->ForgetUnused();
}

}  // namespace

void BaseMissionVisualizer::LoadFirstStageOn(LoadScreenController& loading) {
  loading_ = &loading;
  loading.AddLoadingJobs(GetLoadingJobsForFirstStage());
  loading.SetOnCompletionCallback(Bound(this, [this, &loading] {
    Director().Close(loading);
    triggerRuns(3, true);
  }));
}

void BaseMissionVisualizer::OnDestroyed() {
  if (loading_) Director().Close(*loading_);
  if (loading_) loading_->Object().Destroy();  // it was not open yet
}

std::vector<LoadingJob> BaseMissionVisualizer::GetLoadingJobsForFirstStage() {
  std::vector<LoadingJob> jobs;
  jobs.emplace_back(Localized("missionload_loading_env"), [this](LoadingJob&) { return LoadStage(); });
  jobs.emplace_back(Localized("missionload_loading_chars"), [this](LoadingJob& job) { return InitializeMission(job); });
  jobs.emplace_back(Localized("missionload_loading_chars"), [this](LoadingJob&) { return LoadCharacters(); });
  jobs.emplace_back(Localized("missionload_finalizing_load"), [this](LoadingJob&) -> engine::Routine {
    co_await AwaitPictures();
    SetAutoplay();
    KickOff();
    co_await engine::NextFrame();
  });
  return jobs;
}

engine::Routine BaseMissionVisualizer::LoadFirstStage() {
  auto jobs = GetLoadingJobsForFirstStage();
  for (LoadingJob& job : jobs) co_await job.Perform();
  triggerRuns(3, true);
}

engine::Routine BaseMissionVisualizer::LoadStage() {
  ClearStage();
  KeptBoard::DestroyAll();  // landscape and battle together would need too much memory
  const auto& stages = missionData_->missionInfo->stages;
  const auto index = static_cast<std::size_t>(missionData_->currentStage());
  const std::string wanted = index < stages.size() ? stages[index].arenaName : std::string();
  const std::string usual = GameData::Current().gameDefs.GetOr("defaultStageName", "");
  TemplatePtr look;
  for (const std::string& arena : {wanted, usual}) {
    if (look || arena.empty()) continue;
    const auto loaded = co_await Assets::Load<TemplatePtr>(arena, arena).Arrived();
    heldBundles_.push_back(arena);
    if (loaded)
      look = loaded.asset;
    else
      Logger::Error("Unknown arena", Logger::LocalAndRemote,
                    {{"arena", arena}, {"mission", missionData_->missionInfo->missionXMLFilename}});
  }
  stage_ = look ? &engine::Templates::Build(*look, &Space()) : &engine::Templates::Build("PlainBattlefield", &Space());
  stage_->SetActive(true);
  stage_->ForEachInChildren<SpawnController>([this](SpawnController& spawner) {
    spawner.setup();
    if (auto* point = dynamic_cast<WorldPointSpawnController*>(&spawner))
      worldPoints_.try_emplace(point->worldPointType, point->rootPos());
    else if (auto* place = dynamic_cast<CharacterSpawnController*>(&spawner))
      (place->team == TeamType::Opponent ? opponentSpawners_ : playerSpawners_).emplace_back(place);
  });
  for (Spawners* side : {&playerSpawners_, &opponentSpawners_})
    std::ranges::stable_sort(*side, {}, [](const auto& spawner) { return spawner->placementOrder; });
  stageCameras_.clear();
  stage_->ForEachInChildren<engine::Camera>([this](engine::Camera& camera) {
    if (camera.Object().tag != "MainCamera") return;
    camera.Object().SetActive(false);
    stageCameras_.emplace_back(&camera);
  });
}

/// Activates the first or next camera of the stage.
void BaseMissionVisualizer::nextCamera() {
  if (stageCameras_.empty()) return;
  const auto shown = std::ranges::find_if(stageCameras_, [](const auto& camera) { return camera->ActiveAndEnabled(); });
  const std::size_t next = shown == stageCameras_.end() ? 0 : shown - stageCameras_.begin() + 1;
  if (shown != stageCameras_.end()) (*shown)->Object().SetActive(false);
  engine::Camera& camera = *stageCameras_[next % stageCameras_.size()];
  camera.Object().SetActive(true);
}

/// Called when the stage is visible.
void BaseMissionVisualizer::PlayCameraAnimation() {
  auto* environment = stage_ ? stage_->Get<CombatEnvironment>() : nullptr;
  const auto shown = std::ranges::find_if(stageCameras_, [](const auto& it) { return it && it->ActiveAndEnabled(); });
  if (environment && shown != stageCameras_.end()) environment->PlayCameraAnimation(**shown);
}

/// Called once per battle. Downloads everything for all stages, so that there are no delays between them.
engine::Routine BaseMissionVisualizer::InitializeMission(LoadingJob& job) {
  const auto began = CombatFPSTracker::Clock::now();
  const auto rig = co_await Assets::Load<TemplatePtr>("actioncameras", "actionCameraManager").Arrived();
  heldBundles_.emplace_back("actioncameras");
  if (rig && !cameras_) {
    engine::SceneObject& object = engine::Templates::Build(*rig.asset, &Space());
    object.SetActive(true);
    cameras_ = object.Get<ActionCameraManager>();
  }
  co_await ForgetOldSprites();
  if (auto* sprites = Services::Find<SpriteLoaderManager>())
    for (const char* atlas : {"atlas-skills", "atlas-combat"})
      sprites->PreloadAtlasAndCacheAllSprites(atlas, [](bool) {});
  const bool isLowQuality = BattleHost::Current().IsLowQualityDevice();
  for (const auto& [path, count] : sharedEffects)
    if (!isLowQuality || std::string_view(path).ends_with("projectile01"))
      co_await effects_->CacheAndPoolVFX(path, count);
  for (int visual = 1; visual <= static_cast<int>(EffectVisual::VertLines); ++visual)
    co_await effects_->CacheAndPoolVFX(VisualOf(static_cast<EffectVisual>(visual)).name, isLowQuality ? 0 : 2);

  const std::vector<MissionStage>& stages = missionData_->missionInfo->stages;
  std::set<std::string> known;
  for (const MissionStage& stage : stages) {
    job.SetProgress(job.Progress() + 1 / static_cast<float>(stages.size() + 1));
    const std::string arena = stage.arenaName;
    if (!arena.empty() && known.insert(arena).second) {
      co_await Assets::Load<TemplatePtr>(arena, arena).Arrived();
      heldBundles_.push_back(arena);
    }
    if (!stage.opposingTeam) continue;
    const auto opponents = stage.opposingTeam->getAllEntities();
    for (const auto& unit : opponents) {
      const std::string figure = unit->Bundle(), bundle(unit->BundleParent());
      if (!known.insert(figure).second) continue;
      co_await Assets::Load<TemplatePtr>(bundle, figure).Arrived();
      heldBundles_.push_back(bundle);
      co_await effects_->precacheVFXForCharacter(unit, 2);
    }
  }
  const auto took = CombatFPSTracker::Clock::now() - began;
  loadMilliseconds_ = std::chrono::duration_cast<std::chrono::milliseconds>(took).count();
}

void BaseMissionVisualizer::ReleaseBundles() {
  if (auto* bundles = Services::Find<AssetBundleManager>())
    for (const std::string& bundle : heldBundles_) bundles->UnloadAssetBundle(bundle);
  heldBundles_.clear();
}

engine::Routine BaseMissionVisualizer::LoadCharacters() {
  // Preparing the team heals it, which must not happen after its first turns.
  const auto isPrepared = [this] { return missionData_->IsPrepared(); };
  co_await engine::Until(isPrepared);
  missionData_->preStageBegin();
  const std::pair<TeamType, Spawners*> sides[] = {{TeamType::Player, &playerSpawners_},
                                                  {TeamType::Opponent, &opponentSpawners_}};
  for (const auto& [type, spawners] : sides) {
    const std::shared_ptr<Team> team = missionData_->getTeam(type);
    if (!team) continue;
    const auto units = team->getAllEntities();
    if (units.size() > spawners->size())
      Logger::Error("loadStage ran out of spawn locations in this arena", Logger::LocalAndRemote,
                    {{"units", std::to_string(units.size())}});
    if (type == TeamType::Opponent) StepBack(units.size());
    if (auto* sprites = Services::Find<SpriteLoaderManager>())  // shown with used abilities and in the results
      for (const auto& unit : units) sprites->GetSprite("atlas-avatars", unit->Bundle(), {});
    for (std::size_t i = 0; i < std::min(units.size(), spawners->size()); ++i) {
      co_await effects_->precacheVFXForCharacter(units[i], 2);
      // Named first, because GCC 12 destroys temporaries in co_await twice.
      const std::shared_ptr<BattleEntity> shown = IsReplay() ? units[i] : units[i]->Clone();
      co_await (*spawners)[i]->setCharacter(shown);
    }
  }
  AttachParts();
}

/// If there are at most three enemies, moves them back to use the free space.
void BaseMissionVisualizer::StepBack(std::size_t count) {
  constexpr std::size_t few = 3;
  constexpr float most = 1.6f;
  float furthest = 0, taken = 0;
  for (std::size_t i = 0; i < opponentSpawners_.size(); ++i) {
    const float x = opponentSpawners_[i]->rootPos().x;
    furthest = std::max(furthest, x);
    if (i < count) taken = std::max(taken, x);
  }
  const float way = std::min(furthest - taken, most);
  if (count == 0 || count > few || way <= 0) return;
  for (const auto& spawner : opponentSpawners_) {
    spawner->Spot().SetWorldPosition(spawner->rootPos() + engine::Vec3{way, 0, 0});
    spawner->setup();
  }
}

/// Attaches units that sit on others, such as riders and heads.
void BaseMissionVisualizer::AttachParts() {
  for (const auto& part : opponentSpawners_) {
    const CharacterXML* xml = part->character ? part->character->xml.get() : nullptr;
    if (!xml || xml->AttachParent.empty()) continue;
    const auto parent = std::ranges::find_if(opponentSpawners_, [&](const auto& spawner) {
      return spawner != part && spawner->character && spawner->character->XmlName() == xml->AttachParent;
    });
    if (parent != opponentSpawners_.end()) part->AttachTo(**parent, xml->AttachParentLocator);
  }
}

/// Waits for missing pictures, so that the stage appears complete, but not for long.
engine::Routine BaseMissionVisualizer::AwaitPictures() {
  constexpr double longest = 3;
  const double began = engine::Driver::Current().Time();
  const auto areThere = [this, began] {
    bool all = true;
    Space().ForEachInChildren<engine::SpaceGraphic>([&all](auto& graphic) { all &= graphic.HasPictures(); });
    return all || engine::Driver::Current().Time() > began + longest;
  };
  co_await engine::Until(areThere);
}

void BaseMissionVisualizer::SetAutoplay() {}

void BaseMissionVisualizer::KickOff() {
  EventManager::Fire(AutoplaySettingChangedMessage());
  EventManager::Fire(AutoplaySpeedSettingChangedMessage());
  // The heads of a hydra are part of its body's picture.
  for (const auto& spawner : opponentSpawners_)
    if (spawner->character && spawner->character->XmlName().find("b_hydra_") != std::string::npos)
      spawner->Spot().alpha = 0;
  const auto group = std::make_shared<AnimationSequenceGroup>();
  const std::int32_t stage = missionData_->currentStage() + 1;
  const MissionInfo& info = *missionData_->missionInfo;
  AnimationSequenceItem& banner = group->getOrCreateSequenceForCharacter({}).At(0);
  banner.when.emplace<AnimationSequenceItem_StageTransition>(info.missionName, stage);
  group->desiredPlaybackSpeed = 1;
  controller_->playAnimationGroup(group, false);
  stageLoaded_ = true;
  nextCamera();
  if (!IsReplay())  // not for battles of others
    EventManager::Fire(
        QuestObjective(QxQuest_ObjectiveType::StartMissionStage, info.missionXMLFilename, std::to_string(stage)));
}

void BaseMissionVisualizer::MakeBillboards() {
  Spawners all = playerSpawners_;
  all.insert(all.end(), opponentSpawners_.begin(), opponentSpawners_.end());
  std::erase_if(all, [](const auto& spawner) { return !spawner->character; });
  // Figures in front are drawn last.
  std::ranges::stable_sort(all, std::greater(), [](const auto& spawner) { return spawner->rootPos().z; });
  for (const auto& spawner : all) {
    if (spawner->character->IsBoss && bossHUD_)
      for (const auto& board : bossHUD_->bossBillboards)
        if (!board->Object().ActiveSelf()) {
          board->Object().SetActive(true);
          board->setSpawner(spawner.Get());
          break;
        }
    CharacterBillboard& board = billboardPrefab_.Copy(billboardParent_.Get());
    board.Object().SetActive(true);
    board.setSpawner(spawner.Get());
    billboards_.emplace_back(&board);
  }
  if (bossHUD_)
    for (const auto& board : bossHUD_->bossBillboards) billboards_.push_back(board);
}

void BaseMissionVisualizer::AllowDrag(bool allow) {
  for (const auto& camera : stageCameras_) {
    if (!camera) continue;
    auto& drag = camera->Object().GetOrAdd<StageCamInputHandler>();
    drag.SetStageCenterPoint(getWorldPoint(WorldPointType::StageCenter));
    drag.SetAllowDrag(allow);
  }
}

void BaseMissionVisualizer::OnStageTransitionComplete() {
  AllowDrag(true);
  if (!billboards_.empty() || !stageLoaded_) return;  // this banner belongs to something else
  MakeBillboards();
  missionData_->beginStage();
}

void BaseMissionVisualizer::OnStageComplete() {
  engine::Driver::Current().SetTimeScale(1);
  SafeSetActive(missionAbilityHUD_, false);
  SafeSetActive(abilityUsePanel_, false);
  for (const Spawners* side : {&playerSpawners_, &opponentSpawners_})
    for (const auto& spawner : *side)
      if (spawner && spawner->controller()) {
        spawner->controller()->highlight(false);
        spawner->controller()->setTargetted(false);
      }
  const bool goesOn = static_cast<std::size_t>(missionData_->currentStage()) < missionData_->missionInfo->stages.size();
  if (!goesOn) return;
  RemoveBillboards();
  triggerRuns(1, false);
  Run(LoadNextStage());
}

engine::Routine BaseMissionVisualizer::LoadNextStage() {
  stageLoaded_ = false;
  fps_.StopTracking();
  Fade(true);
  co_await engine::Seconds(0.25);
  co_await LoadStage();
  co_await LoadCharacters();
  co_await AwaitPictures();
  KickOff();
  triggerRuns(3, true);
  Fade(false);
}

/// All screens share the fade, so it must end with this screen.
void BaseMissionVisualizer::Fade(bool toBlack) {
  if (std::exchange(isBlack_, toBlack) != toBlack) CorvaneScreenDirector::Director().RequestFade(toBlack);
}

void BaseMissionVisualizer::RemoveBillboards() {
  if (floatyTexts_) floatyTexts_->clear();
  for (const auto& board : billboards_)
    if (board && board->Object().Parent() == billboardParent_.Get()) board->Object().Destroy();
  billboards_.clear();
  if (bossHUD_) bossHUD_->Reset();
}

void BaseMissionVisualizer::ClearStage() {
  RemoveBillboards();
  playerSpawners_.clear();
  opponentSpawners_.clear();
  worldPoints_.clear();
  if (stage_) stage_->Destroy();
}

/// Returns to the map, whose landscape must be loaded again.
void BaseMissionVisualizer::DoPopScreen() {
  if (std::exchange(isLeaving_, true)) return;
  const engine::Ref<BaseMissionVisualizer> self = this;
  const ShieldHold shield = Director().RequestWaitingShield();  // until the next picture is visible
  Director().LoadScreen("LoadScreen", [self, shield](TipsAndSplashLoadScreenController& loading) {
    loading.SetTitleText(Localized("missionload_loading_mission"));
    loading.AddLoadingJob(LoadingJob([](LoadingJob&) { return ForgetOldSprites(); }));
    loading.AddLoadingJob(LoadingJob([](LoadingJob&) { return KeptBoard::LoadDestroyed(); }));
    loading.SetOnCompletionCallback([&loading] { ScreenDirector::Director().Close(loading); });
    loading.Init(LoadingDestination::World, [self, &loading, shield] {
      if (!self) return loading.Object().Destroy();
      ScreenDirector& director = ScreenDirector::Director();
      director.PushScreen(loading);
      director.Close(*self);
    });
    loading.SetLoadingTipText();
  });
}

}  // namespace corvane
