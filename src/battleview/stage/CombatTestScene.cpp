#include "battleview/stage/CombatTestScene.h"

#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/Character.h"
#include "foundation/Logger.h"
#include "foundation/TextTools.h"
#include "gamedata/GameDataManager.h"
#include "session/BuildConfig.h"

namespace corvane {
namespace {

constexpr std::string_view usual =
    "mission_story_1_3 knight_fire reedbow_nature pistoleer_water lampwright_fire tidewarden_water";

}  // namespace

void CombatTestScene::BeginScreen() {
  if (!hasBegun_) Run(Load());
  hasBegun_ = true;
}

engine::Routine CombatTestScene::Load() {
  co_await GameDataManager::LoadAllGameData();
  const std::string chosen = BuildConfig::GetStrConfigValue("COMBAT_TEST");
  std::vector<std::shared_ptr<BattleEntity>> heroes;
  std::string mission;
  for (const std::string_view word : Split(chosen.empty() ? usual : std::string_view(chosen), ' ')) {
    if (mission.empty())
      mission = word;
    else if (auto hero = Character::factoryFromHeroString(std::string(word) + " 4 30 false"))
      heroes.push_back(std::move(hero));
  }
  for (const auto& hero : heroes) hero->uniqueID = QxGukey::NewRandom();
  const auto info = std::make_shared<MissionInfo>(heroes, mission, MissionType::TestBattle, QxGukey(), 10);
  const auto battle = std::make_shared<MissionInstance>(info, true, nullptr);
  battle->visualizerAttached = true;
  setMissionInstance(battle);
  MissionInstanceVisualizer::BeginScreen();
  battle->stagehand = animationScriptController();
  battle->beginMission();
  auto jobs = GetLoadingJobsForFirstStage();
  for (LoadingJob& job : jobs) co_await job.Perform();
  triggerRuns(3, true);
}

void CombatTestScene::SetAutoplay() { GetMissionData()->autoPlayState = AutoplayState::Active; }

void CombatTestScene::OnStep() {
  MissionInstanceVisualizer::OnStep();
  if (getMissionInstance()) getMissionInstance()->tick();
}

}  // namespace corvane
