#pragma once

#include "account/ClientAccountData.h"
#include "account/Team.h"
#include "battle/flow/BriefStage.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionManager.h"
#include "battle/flow/events.h"
#include "battle/units/Character.h"
#include "battleview/stage/MissionLoadingScreen.h"
#include "journeys/Game.h"
#include "net/CommsManager.h"

namespace corvane {

/// A new player who is far enough for everything. `more` holds further entries of the JSON object.
inline std::string FarPlayer(const std::string& more = "") {
  return "{" + more + R"(
    "storyRegions": [
      {"key": "story_1", "highestNode": 8},
      {"key": "story_2", "highestNode": 8, "completedDifficulties": ["story_diff01"]}
    ],
    "heroes": [
      {"key": "mossback_nature", "stars": 6, "level": 60}, {"key": "reedbow_nature", "stars": 6, "level": 60},
      {"key": "stoker_dark", "stars": 6, "level": 60}, {"key": "knight_fire", "stars": 5, "level": 50},
      {"key": "knight_light", "stars": 5, "level": 50}
    ]
  })";
}

/// Starts the first battle of the story and passes the hero's unit to `look`. Returns false if the battle did not
/// start.
inline bool SeeInBattle(Game& game, const QxGukey& hero, const std::function<void(const Character& unit)>& look) {
  const auto screen = std::make_shared<BriefScreen>();
  BattleHost::SetCurrent(screen);
  QxMission_BeginStoryMissionRequest ask;
  ask.regionKey = "story_1";
  ask.nodeKey = "story_1_1";
  ask.characterIDs = {hero};
  std::shared_ptr<MissionInstance> battle;
  CommsManager::Instance().Request(ask, {}, [&](ResponseResult, QxMission_BeginStoryMissionResponse* answer) {
    if (answer && answer->success)
      battle = Services::Get<MissionManager>().BeginVisualizedCombat(
          std::make_shared<MissionInfo>(answer->missionInfo, 0), {});
  });
  const Character* unit = nullptr;
  game.Until([&] { return battle && (unit = dynamic_cast<Character*>(battle->getCharacterByID(hero))); });
  if (unit) look(*unit);
  if (battle) EventManager::Fire(ShutdownMissionEvent(battle->missionInfo));
  BattleHost::SetCurrent(nullptr);
  return unit != nullptr;
}

/// Opens the first battle shown in an island's list, wherever the list is scrolled to.
inline bool OpenBattle(Game& game) {
  for (int i = 0; i < 8; ++i)
    for (const char* button : {"/battleButton", "/againButton"})
      if (game.Tap(("StoryNodeCell-" + std::to_string(i) + button).c_str())) return true;
  return false;
}

/// Sends the first five heroes from the launch screen. Returns false if something cannot be tapped.
inline bool SendTeam(Game& game, const char* screen = "MissionLaunch") {
  if (!game.Until([&] { return ScreenDirector::Director().CurrentScreen()->ScreenKey() == screen; })) return false;
  game.driver.RunFor(1);
  for (const char* hero : {"-0", "-1", "-2", "-3", "-4"})
    if (!game.Tap((std::string("CharacterChooserScrollViewContentCell") + hero).c_str())) return false;
  game.driver.RunFor(0.5);
  return game.Tap("confirmButton");
}

/// Plays the visible battle until the server has answered its result. The player's heroes are strong enough to win with
/// any luck.
inline std::optional<QxMission_MissionResultsResponse> PlayToTheEnd(Game& game, BriefScreen& screen) {
  std::optional<QxMission_MissionResultsResponse> results;
  const auto subscription =
      EventManager::Listen<MissionCompleteEvent>([&](const auto& event) { results = event.results; });
  auto& battles = Services::Get<MissionManager>();
  if (!game.Until([&] { return battles.currentVisibleInstance() != nullptr; })) return {};
  const auto battle = battles.currentVisibleInstance();
  battle->autoPlayState = AutoplayState::Active;
  for (int i = 0; i < 3000 && !results; ++i) {
    game.driver.RunFor(1 / 30.0);
    for (const auto& hero : battle->playerTeam->getAllEntities()) hero->SetStatBaseValue(StatType::Power, 100'000);
    screen.stage->ShowAll(*battle);
  }
  EventManager::Fire(ShutdownMissionEvent(battle->missionInfo));
  MissionLoadingScreen::Cancel();
  return results;
}

}  // namespace corvane
