#include <gtest/gtest.h>

#include "app/Screens.h"
#include "app/Tour.h"
#include "engine/Driver.h"
#include "engine/drawing/Display.h"
#include "engine/files/Files.h"
#include "engine/templates/Template.h"
#include "features/worldmap/story/events.h"
#include "foundation/LocalizationService.h"
#include "gamedata/events.h"
#include "net/CommsManager.h"
#include "protocol/account.h"
#include "realm/Realm.h"
#include "session/BuildConfig.h"
#include "support/LogLines.h"
#include "support/ScreenFaults.h"
#include "ui/screens/CorvaneScreenDirector.h"
#include "ui/screens/Examples.h"
#include "ui/screens/ScreenDialogController.h"

namespace corvane {
namespace {

using engine::SceneObject;

class EveryScreenTest : public testing::Test {
 protected:
  ~EveryScreenTest() override { Speak("en_us"); }

  static void Speak(const char* language) {
    Services::Get<LocalizationService>().RequestSetLocale(language);
    EventManager::Fire(LocaleChanged());
  }
  /// The screen or dialog in front.
  static ScreenController& Front() {
    auto& director = CorvaneScreenDirector::Director();
    if (director.CurrentSystemDialog()) return *director.CurrentSystemDialog();
    if (director.CurrentDialog()) return *director.CurrentDialog();
    return *director.CurrentScreen();
  }
  /// Painting a screen requests its sprites.
  static void AskForSprites() {
    engine::DrawList list;
    engine::Canvas::PaintAll(list);
  }
  /// Checks the screen in front, or only a part of it.
  void Check(const std::string& key, const char* language, const char* part = nullptr) {
    driver.RunFor(0.5);
    AskForSprites();
    for (const engine::Vec2 size : {engine::Vec2{1280, 720}, engine::Vec2{2340, 1080}}) {
      driver.GetDisplay().SetSize(size);
      driver.RunFor(0.1);
      for (const std::string& fault : ScreenFaults::Of(part ? *Front().Object().Find(part) : Front().Object()))
        ADD_FAILURE() << key << " (" << language << ", " << size.x << "x" << size.y << "): " << fault;
    }
    for (const char* complaint : {"Template ", "There is no text for"})
      if (const auto at = log.Text().find(complaint); at != std::string::npos)
        FAIL() << key << ": " << log.Text().substr(at, log.Text().find('\n', at) - at);
  }

  const realm::Realm realm{{.content = engine::Files::BuiltInFolder().parent_path() / "bundles"}};
  const LogLines log;
  engine::Driver driver{{.offScreen = true}};
  const Screens screens{
      (BuildConfig::Set("PLATFORM_CANVAS_URL", realm.LaunchRoot()), BuildConfig::DisableTutorial(), "LoginScreen")};
};

class EveryScreenIn : public EveryScreenTest, public testing::WithParamInterface<const char*> {};
INSTANTIATE_TEST_SUITE_P(Language, EveryScreenIn, testing::Values("en_us", "de"));

TEST_P(EveryScreenIn, CanBeReadAndUsed) {
  Speak(GetParam());
  Check("LoginScreen", GetParam());
  AwaitLogin();
  QxAccount_AccountUpdateMessage grown;
  grown.accountXp = 5000;  // the search for guilds closes for new players
  CommsManager::Instance().ReceiveForwardedServerMessage(grown);
  Speak(GetParam());
  for (const std::string& key : Screens::Keys()) {
    if (key == "LoginScreen" || key == "StyleSheet") continue;  // the buttons of StyleSheet do nothing
    Examples::Open(key);
    Check(key, GetParam());
    if (key == "WorldMap") {
      EventManager::Fire(ShowStoryRegionViewMessage("story_1"));
      Check("The list of battles", GetParam(), "storyRegionView");
    }
    CorvaneScreenDirector::Director().PopSystemDialog();
    CorvaneScreenDirector::Director().ReplaceRootScreenWithKey("StyleSheet");
  }
}

// The screen has every fault that the test above looks for, except a list with too few rows.
TEST_F(EveryScreenTest, EachFaultIsNamedWithItsPart) {
  const auto broken = engine::Template::Parse("Broken", R"({
    "place": { "anchors": "stretch" },
    "children": [
      { "name": "long", "use": "BodyText", "text": "Far too long for its box", "place": { "anchors": "topLeft", "size": [90, 40] } },
      { "name": "far", "use": "BodyText", "text": "Outside", "place": { "anchors": "top", "size": [200, 40], "position": [0, 30] } },
      { "name": "dead", "use": "PrimaryButton", "text": "Now <sprite name=icon_hard_currency> 2500", "place": { "anchors": "bottomLeft" } },
      { "name": "misspelt", "use": "SecondaryButton", "text": "Misspelt", "place": { "anchors": "bottomRight" },
        "components": { "Button": { "onClick": "OnBakClicked" } } },
      { "name": "below", "use": "PrimaryButton", "text": "Below", "place": { "anchors": "center" } },
      { "name": "lid", "use": "Card", "place": { "anchors": "center", "size": 60 } },
      { "name": "one", "use": "BodyText", "text": "One text", "place": { "anchors": "left", "size": [200, 40] } },
      { "name": "other", "use": "BodyText", "text": "Another text", "place": { "anchors": "left", "size": [200, 40], "position": [20, 10] } },
      { "name": "word", "use": "BodyText", "text": "Narrowness", "place": { "anchors": "right", "size": [60, 140] } },
      { "name": "gold", "place": { "anchors": "topRight", "size": [200, 60] }, "components": { "Image": { "color": "$Accent" } },
        "children": [ { "name": "text", "use": "BodyText", "text": "Unseen", "components": { "Text": { "color": "$Accent" } } } ] },
      { "name": "wide", "place": { "anchors": "right", "size": [200, 60], "position": [-100, 0] }, "components": { "Image": { "sprite": "startup/title" } } }
    ]})");
  SceneObject& object = engine::Templates::Build(*broken, nullptr);
  auto& screen = object.Add<ScreenController>();
  object.Find("below")->Get<engine::Button>()->onClick.Add([] {});
  object.SetActive(true);
  ScreenDirector::Director().PushScreen(screen);
  driver.RunFor(0.3);
  AskForSprites();
  const auto& picture = *object.Find("wide")->Get<engine::Image>();
  for (int i = 0; i < 50 && !picture.GetSprite(); ++i) {
    driver.RunFor(0.1);
    AskForSprites();
  }
  std::string faults;
  for (const std::string& fault : ScreenFaults::Of(object)) faults += fault + '\n';
  EXPECT_EQ(faults,
            "long is cut off: 'Far too long for its box'\n"
            "far lies partly outside the screen\n"
            "dead has no effect when it is tapped\n"
            "dead is golden and spends Starglass\n"
            "dead/caption has an amount without separators: 'Now <sprite name=icon_hard_currency> 2500'\n"
            "misspelt calls 'OnBakClicked', which nobody bound\n"
            "below is covered by /ScreenDirector/directorParent/Broken/lid\n"
            "below is as golden as dead\n"
            "below/caption is covered by /ScreenDirector/directorParent/Broken/lid\n"
            "word breaks a word of 'Narrowness'\n"
            "gold/text has the colour of gold\n"
            "wide distorts its picture\n"
            "other 'Another text' overlaps 'One text'\n");
}

}  // namespace
}  // namespace corvane
