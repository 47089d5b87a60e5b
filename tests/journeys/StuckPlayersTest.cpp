// Wherever players tap, and whatever goes wrong meanwhile, they can always get back to the map.
#include <random>

#include "engine/device/Device.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Pointer.h"
#include "features/tutorial/TutorialManager.h"
#include "foundation/Clock.h"
#include "journeys/Hands.h"
#include "net/CommsManager.h"
#include "support/LogLines.h"
#include "ui/screens/CorvaneScreenDirector.h"
#include "ui/screens/SystemDialogController.h"

namespace corvane {
namespace {

/// Where the random player begins, so that battles and lessons are frequent.
constexpr std::pair<const char*, const char*> beginnings[] = {
    {"WorldMap", ""},
    {"Barracks", ""},
    {"Equipment", ""},
    {"Fusion", "@reedbow_nature"},
    {"Summon", ""},
    {"Summon", "summon1Button"},
    {"ArtifactSummon", "summon1Button"},
    {"Friends", ""},
    {"Outpost", ""},
    {"WorldMap", "account"},
    {"WorldMap", "line"},
    {"worldmap|quest|daily", ""},
    {"worldmap|region|story_1", ""},
    {"worldmap|region|story_1", "StoryNodeCell-0/againButton five confirmButton"},
    {"worldmap|region|story_1", "StoryNodeCell-0/againButton five confirmButton 8s win 3s"},
    {"worldmap|arena", "fightButton five confirmButton 8s"},
    {"worldmap|duelinghall", ""},
    {"worldmap|temples", "TempleRegionCell-0/floor1/button five confirmButton 8s"},
    {"worldmap|POTA", "button five confirmButton 8s"},
    {"worldmap|gemmine", "five confirmButton"},
    {"worldmap|heroevent", ""},
    {"worldmap|coop", ""},
    {"worldmap|war", ""},
    {"worldmap|corvaneraid", ""},
    {"ReplayList", "viewButton 5s"},
    {"+tutorial_equip", ""},
    {"+tutorial_summon", ""},
    {"+tutorial_train", ""},
};

/// Taps anywhere, while the connection and the server fail now and then.
class RandomPlayer {
 public:
  /// Newcomers have the lessons of the first hour.
  RandomPlayer(unsigned seed, bool isNewcomer)
      : realm({.content = Game::Content(),
               .newPlayer = isNewcomer ? "" : *engine::Files::Read("realm/players/experienced.json")}),
        game(realm.LaunchRoot(), {}, isNewcomer ? Lessons::On : Lessons::Off),
        isNewcomer_(isNewcomer),
        random_(seed) {}

  void Begin() {
    story_.clear();
    if (isNewcomer_) return;
    const auto& [place, steps] = beginnings[Draw(std::size(beginnings))];
    Note(std::string(place) + ' ' + steps);
    Play().Do(place, steps);
  }

  /// Taps, holds or drags something, goes back or waits, while something may go wrong.
  void Act() {
    if (Draw(8) == 0) Disturb();
    switch (Draw(12)) {
      case 0:
      case 1:
        Note("back");
        engine::Touch::Press(engine::Key::Back);
        break;
      case 2:
        game.driver.RunFor(isOut_ && Draw(2) == 0 ? 60 : Draw(5));
        break;
      default:
        Touch();
    }
    game.driver.RunFor(0.05 * static_cast<double>(Draw(20)));
  }

  /// Ends all faults. Returns what is wrong if the game does not come to rest or the map cannot be reached.
  std::string Rest() {
    EndOutage();
    realm.Calm();
    Note("rest");
    const auto& director = CorvaneScreenDirector::Director();
    const auto rests = [&] {
      return CommsManager::Instance().TotalInProgressRequests() == 0 &&
             (!director.IsWaitingShieldActive() || director.CurrentSystemDialog());  // it may wait for the player
    };
    for (int calm = 0, i = 0; calm < 10; calm = rests() ? calm + 1 : 0) {
      if (++i > 1200) return "does not come to rest";
      game.driver.RunFor(0.2);
      engine::OutsideWork::AwaitOne(0.002);
    }
    if (!director.CurrentScreen()) return "has no screen left";
    if (!Play().GetsBackToTheMap()) return "does not lead back to the map";
    for (int i = 0; i < 3 && !game.Tap("HudHeroes"); ++i) {  // a panel of the map may be open
      engine::Touch::Press(engine::Key::Back);
      if (!Play().GetsBackToTheMap()) return "does not lead back to the map from its panel";
    }
    if (!game.SeesScreen("Barracks")) return "ignores taps on the map, now at " + game.Front().Name();
    if (!Play().GetsBackToTheMap()) return "does not lead back to the map from the heroes";
    return {};
  }

  /// Lists the actions of the player since `Begin`.
  std::string Story() {
    std::string all;
    for (const auto& line : story_) all += line + '\n';
    return all;
  }
  Hands Play() { return {game, realm}; }

  const LogLines log;
  realm::Realm realm;
  Game game;

 private:
  std::size_t Draw(std::size_t count) { return random_() % count; }
  void Note(std::string what) { story_.push_back(std::move(what)); }

  void Touch() {
    std::vector<engine::SceneObject*> things;
    for (const engine::SceneObject* root : game.driver.GetScene().Roots())
      root->ForEachInChildren<engine::Component>([&](engine::Component& part) {
        if (part.Object().ActiveInTree() && engine::HearsPointers(part) && engine::IsPointerListener(part) &&
            (things.empty() || things.back() != &part.Object()))
          things.push_back(&part.Object());
      });
    for (int tries = 0; tries < 20 && !things.empty(); ++tries) {
      engine::SceneObject& thing = *things[Draw(things.size())];
      const std::string path = thing.Path();
      const std::size_t way = Draw(10);
      story_.push_back((way == 0 ? "hold " : way == 1 ? "drag " : "tap ") + path);
      const bool isDone = way == 0   ? engine::Touch::Hold(thing)
                          : way == 1 ? engine::Touch::DragFrom(thing, {static_cast<float>(Draw(600)) - 300,
                                                                       static_cast<float>(Draw(600)) - 300})
                                     : engine::Touch::ClickOn(thing);
      if (isDone) return;
      story_.pop_back();
    }
  }

  void Disturb() {
    constexpr const char* faults[] = {"refuse", "delay=3", "delay=20",    "drop",
                                      "garble", "hangup",  "hangup=done", "twice"};
    const std::size_t kind = Draw(14);
    if (kind == 13) {
      Note("looks at another program");
      return game.driver.Sleep(20);
    }
    if (kind == 12) {
      Note("midnight");
      const DateTime now = Clock::UtcNow();
      return Clock::Skip(now.Date() + TimeSpan::FromHours(24) - now);
    }
    if (kind < std::size(faults)) {
      Note(faults[kind]);
      return realm.Disturb(realm::Fault::Parse(faults[kind]));
    }
    if (kind < 10) {
      Note("the connection is lost");
      return realm.HangUp();
    }
    EndOutage();
    isOut_ = true;
    if (kind == 10) {
      Note("the server cannot be reached");
      BuildConfig::Set("PLATFORM_CANVAS_URL", "http://127.0.0.1:1/");
    } else if (Draw(2) == 0) {
      Note("maintenance");
      realm.EditLaunch([](JsonObject& reply) {
        reply = {{"success", false}, {"errorCode", "maintenance"}, {"clientvars", JsonObject()}};
      });
    } else {
      Note("new content");
      ++version_;
      EndOutage();
    }
    realm.HangUp();
  }
  void EndOutage() {
    if (!std::exchange(isOut_, false)) return;
    BuildConfig::Set("PLATFORM_CANVAS_URL", realm.LaunchRoot());
    realm.EditLaunch([version = version_](JsonObject& reply) {
      JsonObject variables = reply.GetObject("clientvars");
      variables.Put(engine::Device::Current().buildNumber + ":assetBundleVersion", version);
      reply.Put("clientvars", variables);
    });
  }

  const bool isNewcomer_;
  std::mt19937 random_;
  std::vector<std::string> story_;
  bool isOut_ = false;
  int version_ = 1;
};

class StuckPlayersTest : public testing::TestWithParam<bool> {};
INSTANTIATE_TEST_SUITE_P(, StuckPlayersTest, testing::Bool(),
                         [](const auto& its) { return its.param ? "Newcomer" : "Experienced"; });

/// To play longer by hand, set STUCK_SEED and STUCK_ROUNDS.
TEST_P(StuckPlayersTest, TheMapCanAlwaysBeReached) {
  const auto number = [](const char* name, int usual) {
    const char* set = std::getenv(name);
    return set ? std::atoi(set) : usual;
  };
  const int seed = number("STUCK_SEED", 1);
  RandomPlayer player(static_cast<unsigned>(seed), GetParam());
  ASSERT_TRUE(GetParam() || player.Play().GetsBackToTheMap());
  for (int round = 0; round < number("STUCK_ROUNDS", 5); ++round) {
    player.Begin();
    for (int i = 0; i < 20; ++i) player.Act();
    const std::string trouble = player.Rest();
    ASSERT_EQ(trouble, "") << "with seed " << seed << " in round " << round << '\n'
                           << player.Story() << player.Play().Words() << '\n'
                           << player.Play().CanBeTapped();
  }
}

// The lesson's shade must not cover a message that appears without a connection.
TEST(StuckPupilsTest, NewContentCanBeConfirmedDuringALesson) {
  realm::Realm realm{{.content = Game::Content(), .newPlayer = *engine::Files::Read("realm/players/experienced.json")}};
  Game game{realm.LaunchRoot()};
  Hands player{game, realm};
  ASSERT_TRUE(player.GetsBackToTheMap());
  player.Do("+tutorial_summon", "HudOutpost 3s");
  ASSERT_TRUE(TutorialManager::Instance().SpotlightIsShowing());
  realm.EditLaunch([](JsonObject& reply) {
    reply.GetObject("clientvars").Put(engine::Device::Current().buildNumber + ":assetBundleVersion", 2);
  });
  realm.HangUp();
  ASSERT_TRUE(game.SeesDialog("BasicDialog"));
  EXPECT_TRUE(game.Tap("ConfirmButton"));
  EXPECT_TRUE(game.SeesScreen("LoginScreen"));
}

}  // namespace
}  // namespace corvane
