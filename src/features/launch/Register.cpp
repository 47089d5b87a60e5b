#include "account/ClientAccountData.h"
#include "battle/flow/MissionXML.h"
#include "battle/units/Character.h"
#include "engine/Templates.h"
#include "features/launch/ItemDropsDialogController.h"
#include "features/launch/MissionHelpDialogController.h"
#include "features/launch/MissionLaunchScreenController.h"
#include "features/launch/PickAttackOrderDialogController.h"
#include "features/launch/TipsAndSplashLoadScreenController.h"
#include "gamedata/Definitions.h"
#include "ui/screens/Examples.h"

namespace corvane {
namespace {

std::shared_ptr<const MissionXML> Mission() { return Definitions::Load<MissionXML>("mission_story_1_8"); }

}  // namespace

void RegisterLaunch() {
  using engine::Templates;
  Templates::Register<TipsAndSplashLoadScreenController>("LoadScreen");
  Templates::Register<MissionLaunchScreenController>("MissionLaunch");
  Templates::Register<PickAttackOrderDialogController>("PickAttackOrderDialog");
  Templates::Register<ItemDropsDialogController>("ItemDrops");
  Templates::Register<MissionHelpDialogController>("MissionHelp");

  Examples::Add([](ItemDropsDialogController& dialog) { dialog.SetRowKey("story_1"); });
  Examples::Add([](MissionLaunchScreen& screen) {
    MissionLaunchSetup setup;
    setup.type = MissionType::StoryBattleOrRaid;
    setup.mission = Mission();
    setup.itemDropsKey = "story_1";
    setup.missionHelpKey = "mission_story_1_8";
    setup.currencyCost = 4;
    setup.isRaidable = true;
    for (const auto& hero : LocalPlayer().getAllHeroes()) setup.initialIDs.push_back(hero->uniqueID);
    setup.onResult = [](const MissionLaunchScreenResult&) {};
    screen.Initialize(std::move(setup));
  });
  Examples::Add([](PickAttackOrderDialogController& dialog) {
    StageEnemies enemies;
    for (const StageXML& stage : Mission()->Stages)
      enemies.enemiesByStage.push_back(StageEnemies::Of(*Mission(), stage, 1));
    dialog.Initialize(std::move(enemies), {{1, 0}});
  });
  Examples::Add([](MissionHelpDialogController& dialog) { dialog.Init("mission_story_1_8"); });
  Examples::Add([](TipsAndSplashLoadScreenController& screen) {
    screen.SetIsReadyToLoad(false);
    screen.SetTitleText("Corvane");
    screen.Init(LoadingDestination::Mission);
    screen.SetLoadingTipText();
  });
}

}  // namespace corvane
