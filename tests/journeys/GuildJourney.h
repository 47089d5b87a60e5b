#pragma once

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "engine/ui/InputField.h"
#include "features/guilds/GuildActions.h"
#include "features/guilds/GuildSearchDialogController.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "session/Session.h"
#include "support/LogLines.h"

namespace corvane {

/// A player who is far enough for a guild but has none.
struct GuildJourney : testing::Test {
  void Type(const char* field, const std::string& text) {
    game.Front().Find(field)->Get<engine::InputField>()->SetText(text);
  }
  /// The join button in the guild's row, or null.
  engine::SceneObject* JoinButtonOf(const std::string& guild) {
    engine::SceneObject* found = nullptr;
    game.Front().ForEachInChildren<JoinGuildContentCell>([&](JoinGuildContentCell& cell) {
      const auto* name = cell.Object().Find("guildName")->Get<engine::Text>();
      if (cell.Object().ActiveInTree() && name->GetText() == guild) found = cell.Object().Find("joinButton");
    });
    return found;
  }
  /// Taps until `isOpen` returns true, since the HUD's buttons appear some time after the screen.
  bool Opens(const char* button, const std::function<bool()>& isOpen) {
    return game.Until([&] {
      if (!isOpen()) game.Tap(button);
      return isOpen();
    });
  }
  static bool Shows(const char* dialog) { return ScreenDirector::Director().IsDialogActive(dialog); }
  /// Confirms the message in front and returns its title.
  std::string IsTold() {
    if (!game.Until([] { return Shows("BasicDialog"); })) return "nothing";
    game.driver.RunFor(0.5);
    const std::string title = game.Reads("DialogTitleText");
    game.Tap("ConfirmButton");
    game.Until([] { return !Shows("BasicDialog"); });
    game.driver.RunFor(0.5);
    return title;
  }

  void LogInAgain() {
    Session::Current().ForceLogout("test");
    game.Until([] { return ScreenDirector::Director().IsScreenActive("LoginScreen"); });
  }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = R"({
    "heroes": [{"key": "knight_fire"}], "accountXp": 20000, "storyRegions": [{"key": "story_1", "highestNode": 8}], "currencies": {"soft_currency": 50000}})"}};
  Game game{realm.LaunchRoot()};
};

}  // namespace corvane
