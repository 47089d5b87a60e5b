#include <gtest/gtest.h>

#include "account/ClientAccountData.h"
#include "account/Team.h"
#include "app/Screens.h"
#include "app/Tour.h"
#include "battle/units/Character.h"
#include "engine/Driver.h"
#include "engine/files/Files.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Touch.h"
#include "features/teams/CreateTeamDialogController.h"
#include "realm/Realm.h"
#include "session/BuildConfig.h"
#include "support/LogLines.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

class TeamJourneyTest : public testing::Test {
 protected:
  void Tap(const char* button) {
    engine::SceneObject* part = ScreenDirector::Director().CurrentDialog()->Object().Find(button);
    ASSERT_TRUE(part && engine::Touch::ClickOn(*part)) << button;
    driver.RunFor(0.6f);
  }
  /// Saves a team, or renames `chosen`.
  void Name(const char* name, const std::shared_ptr<Team>& chosen = nullptr, bool renames = true) {
    ScreenDirector::Director().PushDialogWithKey("CreateTeam", [&](CreateTeamDialogController& dialog) {
      dialog.Init({LocalPlayer().getAllHeroes().front()->uniqueID}, chosen, [](bool, const auto&) {});
      if (renames) dialog.SetRenameMode();
    });
    Type(name);
    Tap("ConfirmButton");
  }
  void Type(const char* name) {
    driver.RunFor(0.5f);
    ScreenDirector::Director()
        .CurrentDialog()
        ->Object()
        .Find("inputTextField")
        ->Get<engine::InputField>()
        ->SetText(name);
  }
  static std::string Teams() {
    std::string names;
    for (const auto& team : LocalPlayer().getAllTeams()) names += team->getName() + ' ';
    return names;
  }

  const realm::Realm realm{{.content = engine::Files::BuiltInFolder().parent_path() / "bundles"}};
  const LogLines log;
  engine::Driver driver{{.offScreen = true}};
  const Screens screens{
      (BuildConfig::Set("PLATFORM_CANVAS_URL", realm.LaunchRoot()), BuildConfig::DisableTutorial(), "LoginScreen")};
};

TEST_F(TeamJourneyTest, TeamsAreReplacedOnlyIfThePlayerConfirms) {
  AwaitLogin();
  const std::string before = Teams();
  Name("Dawn");
  Name("Dusk");
  EXPECT_EQ(Teams(), before + "Dawn Dusk ");
  EXPECT_FALSE(ScreenDirector::Director().CurrentDialog());

  // The player decides not to replace Dawn and takes another name.
  Name("Dawn", LocalPlayer().getAllTeams().back());
  Tap("CancelButton");
  Type("Night");
  Tap("ConfirmButton");
  EXPECT_EQ(Teams(), before + "Dawn Night ");

  Name("Dawn", LocalPlayer().getAllTeams().back(), false);
  Tap("updateButton");
  EXPECT_EQ(Teams(), before + "Dawn Night ") << "only the team with this name is replaced";
  Name("Dawn", LocalPlayer().getAllTeams().back());
  Tap("updateButton");
  EXPECT_EQ(Teams(), before + "Dawn ");
  Name("Dusk");
  Name("Dawn", LocalPlayer().getAllTeams().back());
  Tap("ConfirmButton");
  EXPECT_EQ(Teams(), before + "Dawn Dawn ") << "renaming adds no team";
}

}  // namespace
}  // namespace corvane
