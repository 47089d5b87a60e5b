/*
 * Registers the battle screens, dialogs and components with the engine and supplies examples that
 * open many of them with data to show. The example functions build battles, statistics and results
 * from the local player's heroes, so they need an account that is already loaded. Examples about
 * replays first simulate a battle to its end, because they read from the stored replays.
 * RegisterBattleView only stores the example callbacks after registering the templates, and the
 * work happens when one is called.
 */
#include "account/ClientAccountData.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionManager.h"
#include "battle/units/Character.h"
#include "battleview/hud/AdvancedStatsController.h"
#include "battleview/hud/CombatEffectDialog.h"
#include "battleview/hud/CombatStatsController.h"
#include "battleview/replays/ReplayDialogs.h"
#include "battleview/replays/ReplayVisualizer.h"
#include "battleview/results/CombatItemRewardDialog.h"
#include "battleview/results/GameOverWindow.h"
#include "battleview/results/NoEquipmentDialog.h"
#include "battleview/results/ResultDialogs.h"
#include "battleview/results/RewardDialogController.h"
#include "battleview/results/TreasureDialogController.h"
#include "battleview/stage/CombatTestScene.h"
#include "battleview/stage/FXAdapter.h"
#include "battleview/stage/SceneEffects.h"
#include "battleview/steps/ActionCameraManager.h"
#include "engine/Templates.h"
#include "features/rewards/ExampleRewards.h"
#include "foundation/Localized.h"
#include "ui/screens/Examples.h"

namespace corvane {
namespace {

// Uses up to five of the player's heroes, in the order of the account, and replaces the mission's
// name with a localized title.
std::shared_ptr<MissionInfo> ExampleBattle() {
  MissionParams params{.nodeKey = "story_1_3", .missionFilename = "mission_story_1_3"};
  for (const auto& hero : LocalPlayer().getAllHeroes())
    if (params.characterIDs.size() < 5) params.characterIDs.push_back(hero->uniqueID);
  const auto info = MissionManager::CreateMissionInfo(params);
  info->missionName = Localized("story_1_3_title");
  return info;
}

// Makes up different numbers for up to ten heroes, so that the rows of the dialog can be told
// apart. Heroes alternate between teams 0 and 1, and those at places 3 and 7 are shown as dead.
QxMission_MissionDamageSummary ExampleStatistics() {
  QxMission_MissionDamageSummary summary;
  for (const auto& hero : LocalPlayer().getAllHeroes()) {
    const auto place = static_cast<std::int32_t>(summary.heroDamages.size());
    if (place == 10) break;
    HeroDamageExtended done;
    done.heroID = hero->uniqueID;
    done.teamID = place % 2;
    // The values grow with the hero's place and shrink with the number of the type: for type 0 the
    // first hero gets 1234 and the second 2468, while for type 1 the second gets 1234.
    for (const auto& [type, name] : battleDetailNames)
      done.Add(type, (place + 1) * 1234 / (1 + static_cast<int>(type)));
    done.status = place % 4 == 3 ? BattleStatus::DEAD : BattleStatus::ALIVE;
    summary.heroDamages.push_back(done.PackJSON());
  }
  return summary;
}

// Invents a victory instead of evaluating a battle, so the numbers do not belong to the mission
// from ExampleBattle. At most five heroes are listed as having received experience.
QxMission_MissionResultsResponse ExampleResults() {
  QxMission_MissionResultsResponse results;
  results.result = QxMission_MissionResult::Victory;
  results.rewards = ExampleRewards();
  results.rewards.heroXPReward = 240;
  for (const auto& hero : LocalPlayer().getAllHeroes())
    if (results.rewards.heroXpUpdatedHeroIDs.size() < 5) results.rewards.heroXpUpdatedHeroIDs.push_back(hero->uniqueID);
  return results;
}

/// Simulates a battle immediately.
void KeepExampleReplay(bool won = true) {
  // Forces the replay to be saved, since the examples that call this read it from the stored
  // replays afterwards.
  const auto battle = Services::Get<MissionManager>().SimulateCombat(ExampleBattle(), {.forceReplaySave = true});
  // For a lost battle the mission is quit before the loop. The loop then ticks until the battle
  // stops running, so the caller waits for the whole simulation.
  if (!won) battle->quitMission();
  while (battle->IsRunning()) battle->tick();
}

}  // namespace

void RegisterBattleView() {
  using engine::Templates;
  Templates::Register<MissionInstanceVisualizer>("Combat");
  Templates::Register<CombatTestScene>("CombatTest");
  Templates::Register<CombatEffectDialog>("CombatEffects");
  Templates::Register<CombatEffectDetailedInfo>("CombatEffectInfoDialog");
  // Both keys create the same controller class, as do the three keys for reward dialogs below.
  for (const char* key : {"CombatStats", "CombatStats_mini"}) Templates::Register<CombatStatsController>(key);
  Templates::Register<AdvancedStatsController>(AdvancedStatsController::SCREEN_KEY);
  Templates::Register<GameOverWindow>("Defeat");
  for (const char* key : {"RewardDialog", "RewardDialogNoXP", "TournamentRewardDialog"})
    Templates::Register<RewardDialogController>(key);
  Templates::Register<CombatItemRewardDialog>("CombatItemRewardDialog");
  Templates::Register<TreasureDialogController>("TreasureDialog");
  Templates::Register<NoEquipmentDialog>("NoEquipmentDialog");
  Templates::Register<ReplayVisualizer>("Replay");
  Templates::Register<ReplayListDialogController>("ReplayList");
  Templates::Register<ReplayViewShareDialog>("ReplayViewShareDialog");
  Templates::Register<ReplayCompleteDialogController>("ReplayComplete");
  // Components are registered by type alone, without a key.
  Templates::Components<CharacterSpawnController, WorldPointSpawnController, CombatEffectsButton, CombatEnvironment,
                        FXAdapter, FXAdapter_XWeaponTrails, HeroesInfoButton, AnimTestButton, LightDimmerAdapter,
                        StageCamInputHandler, ActionCameraManager, ActionCameraAdapter>();

  // A CombatTestScene can arrive here as a MissionInstanceVisualizer too. The cast leaves it out,
  // so no example battle is started in it.
  Examples::Add([](MissionInstanceVisualizer& screen) {
    if (!dynamic_cast<CombatTestScene*>(&screen)) engine::Run(screen.ShowTestBattle(ExampleBattle()), &screen);
  });
  // Needs at least one hero in the account, because front() on an empty list is undefined. The
  // same holds for NoEquipmentDialog.
  Examples::Add([](AdvancedStatsController& dialog) { dialog.Init(*LocalPlayer().getAllHeroes().front()); });
  Examples::Add([](CombatEffectDialog& dialog) { dialog.show(); });
  Examples::Add([](CombatEffectDetailedInfo& dialog) { dialog.SetEffect(EffectType::Stun); });
  Examples::Add([](CombatStatsController& dialog) { dialog.Init(ExampleStatistics()); });
  Examples::Add(
      [](BattleResultDialog& dialog) { dialog.Show(ExampleBattle(), ExampleResults(), nullptr, false, nullptr); });
  Examples::Add([](DefeatDialog& dialog) { dialog.Show(ExampleBattle(), true, nullptr); });
  Examples::Add(
      [](TreasureDialogController& dialog) { dialog.show(ExampleResults().rewards, Localized("item_reward_title")); });
  Examples::Add([](NoEquipmentDialog& dialog) { dialog.init(*LocalPlayer().getAllHeroes().front()); });
  // Needs no stored replay: the dialog gets a fresh mission description and a fixed victory.
  Examples::Add([](ReplayCompleteDialogController& dialog) {
    dialog.show({.info = ExampleBattle(), .playerID = LocalPlayer().KesplayerGukey(), .playerWon = true});
  });
  Examples::Add([](ReplayListDialogController& dialog) {
    // Simulates three battles before the screen begins, so that the list has entries to show, one
    // of them from a battle that was quit.
    for (const bool won : {true, false, true}) KeepExampleReplay(won);
    dialog.BeginScreen();
  });
  Examples::Add([](ReplayVisualizer& screen) {
    // Must come before the list is read: without a stored replay, front() would have no entry to
    // return.
    KeepExampleReplay();
    const auto& replays = Services::Get<ReplayManager>();
    screen.setReplayData(replays.Load(replays.sortedEntries().front().uniqueID));
    engine::Run(screen.LoadFirstStage(), &screen);
  });
  Examples::Add([](ReplayViewShareDialog& dialog) {
    KeepExampleReplay();
    auto& replays = Services::Get<ReplayManager>();
    const QxGukey id = replays.sortedEntries().front().uniqueID;
    // The upload reports back through a callback, by which time the dialog may be closed. The
    // callback therefore holds an engine reference that it tests first, and its own copy of the
    // ID, because the local variables are gone by then.
    replays.UploadReplay(id, [dialog = engine::Ref(&dialog), id](bool) {
      if (dialog) dialog->SetReplayID(id);
    });
  });
}

}  // namespace corvane
