/*
 * Drives the testers' menu for the journey tests: it types a text, finds an option by its visible
 * title, selects its cell and reads the dialog that answers. The fixture opens the menu through
 * the profile before each test, with a realm and a game of its own. Addresses meant for the
 * browser end up in one static string.
 */
#pragma once

#include "engine/device/Device.h"
#include "engine/ui/InputField.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "support/LogLines.h"
#include "ui/lists/ScrollViewContentController.h"

namespace corvane {

/// Chooses the option with that title in the testers' menu.
inline void ChooseOption(Game& game, std::string_view title, const std::string& typed = {}) {
  engine::SceneObject& screen = game.Front();
  // The text is set even when it is empty, so that nothing typed for an earlier option is passed
  // on.
  screen.Find("InputField")->Get<engine::InputField>()->SetText(typed);
  const auto* options = screen.Find("scrollView")->Get<ScrollViewContentController>();
  ScrollViewContentCell* chosen = nullptr;
  const bool isThere = game.Until([&] {  // a long list is filled over several frames
    for (ScrollViewContentCell* cell : options->GetCells())
      if (cell->Object().Find("DebugOptionText")->Get<engine::Text>()->GetText() == title) chosen = cell;
    return chosen != nullptr;
  });
  if (isThere) return chosen->OnContentCellSelected();
  ADD_FAILURE() << "There is no option " << title;
}

/// A tester who has opened the testers' menu from the profile.
struct TesterJourney : testing::Test {
  void SetUp() override {
    engine::Device::Current().browser = [](const std::string& address) { opened = address; };
    // The string is static and would still hold the address of the previous test.
    opened.clear();
    ASSERT_TRUE(game.SeesMap()) << log.Text();
    ScreenDirector::Director().PushDialogWithKey("Profile");
    ASSERT_TRUE(game.SeesDialog());
    game.driver.RunFor(0.5);
    ASSERT_TRUE(game.Tap("accountTab"));
    game.driver.RunFor(0.5);
    ASSERT_TRUE(game.Tap("debugButton"));
    ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsScreenActive("Debug"); })) << log.Text();
    game.driver.RunFor(0.5);
  }

  void Choose(std::string_view title, const std::string& typed = {}) {
    ScreenDirector::Director().PopAllDialogs();
    game.driver.RunFor(0.5);
    ChooseOption(game, title, typed);
  }
  /// Chooses the option and returns the message that appears.
  std::string Do(std::string_view title, const std::string& typed = {}) {
    Choose(title, typed);
    return game.SeesDialog() ? game.Reads("DialogMessage") : "nothing";
  }

  // Tests may change flags with BuildConfig::Set; loading the configuration again keeps those
  // changes out of the next test.
  void TearDown() override { BuildConfig::Load(); }

  static inline std::string opened;
  // The order matters: the log records from before the realm starts, and the game needs the
  // realm's launch address. Destruction runs the other way, so the game ends first.
  const LogLines log;
  realm::Realm realm{{.content = Game::Content()}};
  Game game{realm.LaunchRoot()};
};

}  // namespace corvane
