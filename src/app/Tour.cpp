#include "app/Tour.h"

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <thread>

#include "account/ClientAccountData.h"
#include "battle/flow/BaseMissionData.h"
#include "battleview/stage/MissionInstanceVisualizer.h"
#include "engine/Driver.h"
#include "engine/drawing/Display.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Touch.h"
#include "features/festivals/EventActions.h"
#include "features/outpost/BuildingController.h"
#include "features/outpost/OutpostScreenController.h"
#include "features/quests/QuestInfo.h"
#include "features/tutorial/Pupil.h"
#include "features/tutorial/TutorialBattle.h"
#include "features/tutorial/TutorialManager.h"
#include "features/worldmap/board/WorldMapBoard.h"
#include "features/worldmap/regions/DailyRegion.h"
#include "features/worldmap/regions/ExploreRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Errors.h"
#include "foundation/LocalizationService.h"
#include "gamedata/GameData.h"
#include "gamedata/events.h"
#include "net/CommsManager.h"
#include "session/BuildConfig.h"
#include "session/Dialogs.h"
#include "session/Session.h"
#include "ui/screens/KeptBoard.h"
#include "ui/screens/ScreenDialogController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

engine::SceneObject& Front() {
  ScreenDirector& director = ScreenDirector::Director();
  return director.CurrentDialog() ? director.CurrentDialog()->Object() : director.CurrentScreen()->Object();
}

/// Waits at most two minutes. On a busy machine, realm and workers need some of the skipped time.
bool PassUntil(const std::function<bool()>& done) {
  for (int i = 0; i < 1200 && !done(); ++i) {
    engine::Driver::Current().RunFor(0.1);
    std::this_thread::sleep_for(std::chrono::milliseconds(3));
  }
  return done();
}

}  // namespace

void AwaitLogin() {
  const auto done = [] {
    return Session::Current().LoggedIn() && !ScreenDirector::Director().IsScreenActive("LoginScreen");
  };
  if (!PassUntil(done)) throw Error("The player is not logged in after two minutes");
}

void SavePictures(const std::string& name) {
  engine::Driver& driver = engine::Driver::Current();
  std::filesystem::create_directories("pictures");
  driver.GetDisplay().Picture();  // sprites are only requested when they are drawn
  driver.RunFor(0.3);
  for (const engine::Vec2 size : {engine::Vec2{1280, 720}, engine::Vec2{2340, 1080}}) {
    driver.GetDisplay().SetSize(size);
    // Sprites are requested when they are first drawn, and some need others.
    for (int quiet = 0, i = 0; quiet < 5 && i < 200; ++i) {
      driver.RunFor(engine::Driver::StepSeconds);
      quiet = engine::OutsideWork::Pending() > 0 ? 0 : quiet + 1;
      engine::OutsideWork::AwaitOne(0.05);
    }
    const std::string file = "pictures/" + name + "-" + std::to_string(static_cast<int>(size.x)) + ".png";
    driver.GetDisplay().SavePicture(file);
    std::puts(file.c_str());
  }
}

namespace {

/// Simulates a player: taps objects, waits for results and saves pictures.
class Tourist {
 public:
  std::string album;  ///< start of the picture names

  void Wait(double seconds) { driver_.RunFor(seconds); }
  void Until(const char* what, const std::function<bool()>& done) {
    if (!PassUntil(done)) throw Error(std::string("The tour timed out waiting for ") + what);
  }
  /// Opens the map and closes messages that appear there.
  void SeeTheMap() {
    Until("the map", [] { return ScreenDirector::Director().IsScreenActive("WorldMap"); });
    CloseDialogs();
  }
  /// Closes offers and questions that open on their own.
  void CloseDialogs() {
    Wait(3);
    do {
      ScreenDirector::Director().PopAllDialogs();
      Wait(1.5);
    } while (ScreenDirector::Director().CurrentDialog());
  }
  /// Taps an object and waits for the result.
  void Tap(const char* name, double seconds = 1) {
    engine::SceneObject* part = Front().Find(name);
    if (!part || !engine::Touch::ClickOn(*part)) throw Error("The tour cannot tap '" + std::string(name) + "'");
    Wait(seconds);
  }
  /// Taps an island.
  void TapOnMap(const char* name) {
    if (!engine::Touch::ClickOn(*IslandCalled(name).Find("riftOn")))
      throw Error("The tour cannot reach '" + std::string(name) + "' on the map");
    Wait(1.5);
  }
  /// Drags the map at one of its islands.
  void Drag(const char* name, engine::Vec2 way) {
    if (!engine::Touch::DragFrom(*IslandCalled(name).Find("riftOn"), way)) throw Error("The tour cannot drag the map");
    Wait(3);
  }
  /// Uses the back key.
  void ReturnToTheMap() {
    const auto isThere = [] {
      const ScreenDirector& director = ScreenDirector::Director();
      return director.CurrentScreen()->ScreenKey() == "WorldMap" && !director.CurrentDialog();
    };
    for (int i = 0; i < 8 && !isThere(); ++i) {
      engine::Touch::Press(engine::Key::Back);
      Wait(1);
    }
    if (!isThere()) throw Error("The tour cannot return to the map from '" + Front().Name() + "'");
    SeeTheMap();
  }
  void Keep(const char* name) { SavePictures(album + std::to_string(++pictures_) + '-' + name); }

  /// Adds two heroes to the last team on the launch screen.
  void ChooseTeam() {
    Until("the launch screen", [] { return ScreenDirector::Director().IsScreenActive("MissionLaunch"); });
    Wait(1);
    for (const char* hero : {"-3", "-4"})
      Tap((std::string("CharacterChooserScrollViewContentCell") + hero).c_str(), 0.2);
    Wait(1);
  }
  /// Waits for the end of the battle, which must be a victory.
  void Fight() {
    Until("the battle", [] { return Front().Find("autoplayButton") != nullptr; });
    Wait(8);  // until the figures have run in
    if (BattleOnScreen()->GetMissionData()->autoPlayState == AutoplayState::Off) Tap("autoplayButton");
    Wait(3);
    Keep("battle");
    Until("its end", [] { return ScreenDirector::Director().IsDialogActive("RewardDialog"); });
    Wait(1.5);
    Keep("victory");
    Tap("continuePromptText");
    Keep("rewards");
    Tap("confirm");
    SeeTheMap();
  }

 private:
  static engine::SceneObject& IslandCalled(const char* name) {
    engine::SceneObject* board = WorldMapBoard::Kept().Get();
    engine::SceneObject* island = board ? board->Find(name) : nullptr;
    return island ? *island : throw Error("The map has no '" + std::string(name) + "'");
  }

  engine::Driver& driver_ = engine::Driver::Current();
  int pictures_ = 0;
};

/// Wins the next battle of a new player and opens another one.
void PlayTheBeginning(Tourist& player) {
  player.TapOnMap("story_1");
  player.Keep("story");
  player.Tap("StoryNodeCell-2/battleButton");
  player.ChooseTeam();
  player.Keep("team");
  player.Tap("confirmButton");
  player.Fight();
  player.Keep("next-node");
  player.Tap("closeStory");
}

void LookAtHeroes(Tourist& player) {
  player.Tap("HudHeroes", 2);
  player.Keep("barracks");
  player.Tap("powerUpButton", 2);
  player.Tap("CharacterChooserScrollViewContentCell-5");
  player.Keep("fusion");
  player.Tap("backButton");
  player.Tap("HudHeroes", 2);
  player.Tap("abilitiesTab");
  player.Tap("CharacterChooserScrollViewContentCell-2", 2);
  Services::Get<LocalizationService>().RequestSetLocale("de");
  EventManager::Fire(LocaleChanged());
  player.Tap("CharacterChooserScrollViewContentCell-1", 2);
  player.Keep("barracks-in-german");
}

void LoseTheConnection(Tourist& player) {
  CommsManager::Instance().Disconnect(true);
  engine::Driver::Current().Step();
  player.Until("the connection", [] { return Session::Current().LoggedIn(); });
  Dialogs::Current().PresentBasicConnectionErrorDialog("");
  player.Wait(1);
  player.Keep("connection-error");
  player.Tap("ConfirmButton");
  AwaitLogin();
}

/// Opens a place like a link on the map.
void GoTo(Tourist& player, const std::string& place) {
  PerformAction("worldmap|" + place);
  player.Wait(2);
}

/// Visits places that open later: temples, dungeons, rifts, the mine, and the hero event if there is one.
void VisitTheIslands(Tourist& player) {
  player.Drag("story_2", {0, -330});
  player.Keep("map-north");
  GoTo(player, "temples");
  player.Keep("temples");
  player.Tap("backButton");
  GoTo(player, "dungeons");
  player.Keep("dungeons");
  player.Tap("backButton");
  const WorldMap& map = LocalPlayer().Get<WorldMap>();
  GoTo(player, "herorift|" + map.GetExploreRegions().at(0)->regionKey);
  player.Keep("rift");
  player.Tap("closeRift");
  GoTo(player, "gemmine");
  player.Keep("mine");
  player.Tap("backButton");
  if (map.GetHeroEventRegions().empty()) return;
  GoTo(player, "heroevent");
  player.Keep("hero-event");
  player.Tap("backButton");
}

/// Saves a picture of every other feature. Some are closed and show when they open.
void SeeEachFeature(Tourist& player) {
  player.album = "features-";
  constexpr std::pair<const char*, const char*> buttons[] = {
      {"HudShop", "store"},      {"HudQuests", "quests"}, {"HudInbox", "inbox"},       {"HudFriends", "friends"},
      {"HudViewGuild", "guild"}, {"account", "profile"},  {"HudAirships", "airships"}, {"line", "chat"}};
  for (const auto& [button, picture] : buttons) {
    player.Tap(button, 2);
    player.Keep(picture);
    player.ReturnToTheMap();
  }
  constexpr std::pair<const char*, const char*> places[] = {{"arena", "arena"},      {"duelinghall", "friendly-duels"},
                                                            {"coop", "two-players"}, {"POTA", "path"},
                                                            {"herovault", "vault"},  {"lostdungeon", "lost-dungeon"},
                                                            {"war", "guild-war"},    {"corvaneraid", "raven-hunt"},
                                                            {"equipment", "armoury"}};
  for (const auto& [place, picture] : places) {
    GoTo(player, place);
    player.Keep(picture);
    player.ReturnToTheMap();
  }
  player.Tap("HudOutpost");
  player.CloseDialogs();
  player.Keep("outpost");
  constexpr std::pair<const char*, const char*> buildings[] = {{"summon", "lanterns"},
                                                               {"materiallab", "essences"},
                                                               {"artifactSummon", "treasures"},
                                                               {"heroCrafting", "round-table"}};
  for (const auto& [building, picture] : buildings) {
    const auto* controller = OutpostScreenController::findBuildingControllerForBuildingKey(building);
    if (!controller || !engine::Touch::ClickOn(*controller->Object().Find("button")))
      throw Error("The tour cannot enter '" + std::string(building) + "'");
    player.Wait(2);
    player.Keep(picture);
    player.Tap("backButton");
    player.CloseDialogs();
  }
}

/// Plays the first battles with their tutorials.
void TakeFirstLessons(Tourist& player) {
  player.album = "lessons-";
  player.Until("the way into the game", [] { return Front().Find("PlayButton")->ActiveInTree(); });
  player.Keep("welcome");
  player.Tap("PlayButton");
  const auto isOver = [] { return ScreenDirector::Director().CurrentScreen()->ScreenKey() == "WorldMap"; };
  for (;;) {
    player.Until("the next lesson", [&] { return isOver() || NextStepOfTutorial(); });
    if (isOver()) return;
    player.Wait(1);
    if (TutorialManager::Instance().SpotlightIsShowing()) player.Keep("step");
    if (const auto step = NextStepOfTutorial()) step();
  }
}

}  // namespace

void PlayLesson(const std::string& script) {
  BuildConfig::Set("FORCE_NO_TUTORIAL", false);
  TutorialManager::Instance().PlayTutorial(script);
  for (const Row battle : GameData::Current().questMissionData)
    if (const auto info = QuestInfo::Find(battle.Key()); info && info->tutorialOnActivate == script)
      TutorialManager::Instance().LaunchTutorialMission(info->questKey, [] {});
}

void TakeLesson(const std::string& script) {
  AwaitLogin();
  Tourist player;
  player.album = script + '-';
  player.SeeTheMap();
  PlayLesson(script);
  const auto isOver = [] { return !TutorialManager::Instance().ScriptIsActive(); };
  while (PassUntil([&] { return isOver() || NextStepOfTutorial(); }) && !isOver()) {
    player.Wait(1);
    player.Keep("step");
    if (const auto step = NextStepOfTutorial()) step();
  }
  if (isOver()) return;
  player.Keep("stuck");
  throw Error("The tutorial gives the player nothing to do");
}

void Tour() {
  Tourist player;
  const auto* bar = Front().Find("OverallLoadingBarSlider")->Get<engine::Slider>();
  player.Until("the first progress", [bar] { return bar->Value() >= 0.4f; });
  player.Keep("start");
  player.Until("the account", [] { return Session::Current().LoggedIn(); });
  if (!TutorialManager::Instance().GetTutorialMissionKey().empty()) TakeFirstLessons(player);
  player.album = "";
  AwaitLogin();
  player.SeeTheMap();
  const bool isFar = LocalPlayer().Get<WorldMap>().GetStoryRegionForKey("story_2") != nullptr;
  if (isFar) player.album = "islands-";
  player.Keep("map");
  if (isFar) {
    VisitTheIslands(player);
    return SeeEachFeature(player);
  }
  PlayTheBeginning(player);
  LookAtHeroes(player);
  LoseTheConnection(player);
}

}  // namespace corvane
