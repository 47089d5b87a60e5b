/*
 * Checks the helpers that put plain or localised text into labels and bars, and the components
 * that keep a label in the current language. The fixture supplies a small set of words and builds
 * widgets from JSON templates under the stage's root. Words, services and game data are shared by
 * the whole process, so the tests change them in place and the destructor clears the game data and
 * the services.
 */
#include "gamedata/GameData.h"
#include "ui/texts/TextLabelExtensions.h"

#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Text.h"
#include "gamedata/events.h"
#include "support/LogLines.h"
#include "support/SmallGameData.h"
#include "ui/Widgets.h"
#include "ui/Words.h"
#include "ui/texts/TextLocalizationController.h"

namespace corvane {
namespace {

using engine::Templates;
using engine::Text;

class TextLabelExtensionsTest : public engine::Stage {
 protected:
  TextLabelExtensionsTest() {
    SpeakWords({{"hello", "Hello {0}"}, {"hp", "{0} of {1}"}, {"shop_title_Header", "Shop"}});
    RegisterWidgets();
  }
  // Without this, the next test would start with the game data and the language of this one.
  ~TextLabelExtensionsTest() override {
    GameData::SetCurrent(nullptr);
    Services::DeleteAll();
  }
  engine::SceneObject& Build(const char* json) {
    engine::SceneObject& object = Templates::Build(*engine::Template::Parse("test", json), &root);
    object.SetActive(true);
    return object;
  }
};

TEST_F(TextLabelExtensionsTest, MissingWidgetsAreSkipped) {
  Text& label = Put(root, {}).Add<Text>();
  NullSafeSetTextFromLoc(&label, "hello", {"Mia"});
  EXPECT_EQ(label.GetText(), "Hello Mia");
  NullSafeSetText(nullptr, "x");
  EXPECT_EQ(GetTextLabel(nullptr), nullptr);
  // A button that has no text below it yields no label instead of failing.
  EXPECT_EQ(GetTextLabel(&Put(root, {}).Add<engine::Button>()), nullptr);
  Services::DeleteAll();
  // The null label has to be noticed before the service is looked up, since the services have just
  // been deleted.
  NullSafeSetTextFromLocOverride(nullptr, "hello");  // needs no localisation service
}

TEST_F(TextLabelExtensionsTest, BarsOfSmallAmountsAreNotEmpty) {
  auto& slider = Put(root, {}).Add<engine::Slider>();
  Text& label = Put(root, {}).Add<Text>();
  struct Case {
    int val, maxVal;
    float shown;
    const char* text;
  };
  // 1 of 2000 is really 0.0005 but is raised to 0.001, so that something remains visible. A
  // maximum of 0 is replaced by 0.1, which avoids dividing by zero and also shows in the text.
  for (const Case& c : {Case{1, 2000, 0.001f, "1 of 2000"}, Case{0, 0, 0, "0 of 0.1"}, Case{3, 4, 0.75f, "3 of 4"}}) {
    NullSafeSetWithText(&slider, &label, c.val, c.maxVal, "hp");
    EXPECT_FLOAT_EQ(slider.Value(), c.shown);
    EXPECT_EQ(label.GetText(), c.text);
  }
  NullSafeSetWithText(nullptr, &label, 1, 1, "hp");
  // Without a slider the label is not touched either, so it still has the text of the last case.
  EXPECT_EQ(label.GetText(), "3 of 4");
}

TEST_F(TextLabelExtensionsTest, TemplatesFollowTheLanguageUntilCodeSetsTheText) {
  Text& login = *Build(R"({"components": {"Text": {"text": "@hello"}}})").Get<Text>();
  EXPECT_EQ(login.GetText(), "Hello {0}");  // a built-in text
  Text& text = *Build(R"({"components": {"Text": {"text": "@buy_now"}}})").Get<Text>();
  EXPECT_EQ(text.GetText(), "Buy now");  // made from the key
  SpeakWords({{"buy_now", "Purchase"}, {"hello", "Hello"}}, {{"buy_now", "Kaufen"}});
  // The label was built before these words existed; it must pick them up by itself once game data
  // is there.
  GameData::SetCurrent(SmallGameData());
  driver.RunFor(0.2);
  EXPECT_EQ(text.GetText(), "Purchase");

  auto& service = Services::Get<LocalizationService>();
  text.Object().SetActive(false);
  service.RequestSetLocale("de");
  // An inactive label does not react to the event. It catches up when it is activated again, hence
  // the old text here and the German one after SetActive.
  EventManager::Fire(LocaleChanged());
  EXPECT_EQ(text.GetText(), "Purchase");
  text.Object().SetActive(true);
  EXPECT_EQ(text.GetText(), "Kaufen");
  service.RequestSetLocale("en_us");
  EventManager::Fire(LocaleChanged());
  EXPECT_EQ(text.GetText(), "Purchase");

  // Has to exist before the call whose message it is to catch.
  const LogLines log;
  NullSafeSetTextFromLocOverride(&text, "hello");
  EXPECT_TRUE(log.Contain("previous id: {buy_now}\nnew id: {hello}"));
  // The label now follows the new key: a change of language must bring back "Hello", not the word
  // for buy_now.
  EventManager::Fire(LocaleChanged());
  EXPECT_EQ(text.GetText(), "Hello");
}

TEST_F(TextLabelExtensionsTest, RemoteKeysEndWithASuffixOrTheName) {
  GameData::SetCurrent(SmallGameData());
  // The key is completed with an underscore and an ending: shop_title and Header give
  // shop_title_Header. The first round has no suffix, so the object itself is named Header; the
  // second names it x, so that the ending can come from nowhere but the suffix.
  for (const char* suffix : {"", R"("SuffixToAppend": "Header",)"}) {
    engine::SceneObject& top = Build((R"({"children": [{"name": "title", "components": {"Text": {}}},
        {"name": ")" + std::string(*suffix ? "x" : "Header") +
                                      R"(", "components": {"TextLocalizationControllerRemote": {)" + suffix + R"(
            "parts": {"text": ["title"]}, "LocalizationKey": ["shop_title"]}}}]})")
                                         .c_str());
    EXPECT_EQ(top.Find("title")->Get<Text>()->GetText(), "Shop");
  }
}

}  // namespace
}  // namespace corvane
