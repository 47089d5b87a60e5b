#include <set>

#include "engine/ui/Button.h"
#include "foundation/Logger.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "session/Session.h"
#include "ui/screens/CorvaneScreenDirector.h"
#include "ui/screens/Examples.h"
#include "ui/screens/SystemDialogController.h"

namespace corvane {
namespace {

using engine::Button;
using engine::SceneObject;

/// Taps every button on every screen as an advanced player sees it, and reports all errors in the log. Split into parts
/// that run side by side.
class EveryButtonTest : public testing::TestWithParam<std::size_t> {
 protected:
  EveryButtonTest()
      : earlier_(Logger::SetLocalSink([this](LogKind kind, std::string_view line) {
          const std::scoped_lock lock(lock_);
          if (kind == LogKind::Exception || kind == LogKind::Error) errors_.append(line) += '\n';
        })) {}
  ~EveryButtonTest() override { Logger::SetLocalSink(std::move(earlier_)); }

  std::string TakeErrors() {
    const std::scoped_lock lock(lock_);
    return std::exchange(errors_, {});
  }
  void Open(const std::string& key) {
    if (!game_ || !Session::Current().LoggedIn()) {  // some buttons end the session
      game_.reset();
      game_.emplace(realm_.LaunchRoot());
      ASSERT_TRUE(game_->SeesMap());
    }
    CorvaneScreenDirector::Director().PopSystemDialog();
    CorvaneScreenDirector::Director().ReplaceRootScreenWithKey("StyleSheet");
    game_->driver.RunFor(0.1);
    Examples::Open(key);
    game_->driver.RunFor(0.5);
  }
  /// The next button that was not tapped yet. Buttons whose paths differ only in numbers, as in the rows of a list,
  /// count as one.
  Button* Next(std::set<std::string>& tapped) {
    Button* next = nullptr;
    game_->Front().ForEachInChildren<Button>([&](Button& button) {
      if (next || !button.ActiveAndEnabled() || !button.CanBeUsed()) return;
      if (button.Object().Name() == "stopRaidBtn") return;  // the server does not know the example's raid
      std::string path = button.Object().Path();
      std::erase_if(path, [](char letter) { return letter >= '0' && letter <= '9'; });
      if (tapped.insert(path).second) next = &button;
    });
    return next;
  }

  realm::Realm realm_{
      {.content = Game::Content(), .newPlayer = *engine::Files::Read("realm/players/experienced.json")}};
  std::optional<Game> game_;

 private:
  std::mutex lock_;
  std::string errors_;
  Logger::LocalSink earlier_;
};

constexpr std::size_t parts = 6;
INSTANTIATE_TEST_SUITE_P(Part, EveryButtonTest, testing::Range<std::size_t>(0, parts));

TEST_P(EveryButtonTest, LogsNoErrors) {
  const std::set<std::string> skipped{"LoginScreen",    "StyleSheet", "StyleSheetHeroes", "StyleSheetHud",  // examples
                                      "CombatTest",     "Debug",      "ServerDebug",      "TestTools",      // tools
                                      "UpgradeBuilding"};  // everything is built already
  Open("WorldMap");
  const std::vector<std::string> keys = Screens::Keys();
  for (std::size_t i = GetParam(); i < keys.size(); i += parts) {
    const std::string& key = keys[i];
    if (skipped.contains(key)) continue;
    std::set<std::string> tapped;
    for (;;) {
      Open(key);
      const Button* button = Next(tapped);
      const std::string path = button ? button->Object().Path() : key;
      if (button) engine::Touch::ClickOn(button->Object());
      game_->driver.RunFor(0.5);
      if (const std::string errors = TakeErrors(); !errors.empty()) ADD_FAILURE() << path << ": " << errors;
      if (!button) break;
    }
  }
}

}  // namespace
}  // namespace corvane
