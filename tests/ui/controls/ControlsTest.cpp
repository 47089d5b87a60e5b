/*
 * Tests a countdown text, a checkmark, a bar of cells, an animated slider and templates that
 * depend on settings. The fixture registers the widgets, and Open() turns a JSON template into an
 * active object that has gone through one step. Things that change over time are checked by
 * running the driver to shortly before and shortly after the expected moment.
 */
#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Text.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"
#include "support/LogLines.h"
#include "support/SmallGameData.h"
#include "ui/Widgets.h"
#include "ui/Words.h"
#include "ui/controls/CustomCheckmarkToggle.h"
#include "ui/controls/CustomSlider.h"
#include "ui/controls/QxSliderExtensions.h"
#include "ui/texts/UpdatingTimerText.h"

namespace corvane {
namespace {

using engine::Color;

class ControlsTest : public engine::Stage {
 protected:
  ControlsTest() { RegisterWidgets(); }
  engine::SceneObject& Open(const char* data) {
    engine::SceneObject& object = engine::Templates::Build(*engine::Template::Parse("Test", data), &root);
    object.SetActive(true);
    driver.Step();
    return object;
  }
};

TEST_F(ControlsTest, ACountdownShowsTheRemainingTime) {
  SpeakWords({{"closes_in", "Closes in {0}"}, {"closed", "Closed ({0})"}});
  ClientTime::Set(DateTime::FromDate(2030, 1, 1));
  const DateTime now = ClientTime::CurrentTime();
  engine::Text& label = root.Add<engine::Text>();
  auto& timer = root.Add<UpdatingTimerText>();
  int done = 0;
  timer.Init(&label, now + TimeSpan::FromMinutes(130), "closes_in", [&] { ++done; });
  // Slightly less than 130 minutes are left by now, and the minutes are rounded down, so this is
  // 2h9m and not 2h10m.
  EXPECT_EQ(label.GetText(), "Closes in 2h9m");
  driver.RunFor(600);
  EXPECT_EQ(label.GetText(), "Closes in 1h59m");
  timer.SetEnabled(false);
  // 600 + 7196 = 7796 of the 7800 seconds have passed, so about 4 are left. The exact text depends
  // on fractions of a second, hence the check of its beginning only.
  driver.RunFor(7196);
  EXPECT_EQ(label.GetText().substr(0, 10), "Closes in ");
  EXPECT_EQ(done, 0);
  // Passes the end while the timer is still disabled: the callback must run all the same, and just
  // once. Without a text for zero, the label is hidden.
  driver.RunFor(5);
  EXPECT_FALSE(label.Object().ActiveSelf());
  EXPECT_EQ(done, 1);

  // A countdown may start another one when it ends.
  const DateTime then = ClientTime::CurrentTime();
  // Replaces the usual time format by one that is easy to recognise. Just under 3 seconds are cut
  // to 2, which gives "20".
  const auto seconds = [](TimeSpan left) { return static_cast<int>(left.TotalSeconds()) * 10; };
  timer.SetCustom(&label, then + TimeSpan::FromSeconds(3),
                  {.locKey = "closes_in",
                   .locKeyAtZero = "closed",
                   .onDoneCallback =
                       [&] {
                         ++done;
                         timer.Init(&label, then + TimeSpan::FromSeconds(60), "closes_in");
                       },
                   .del = seconds});
  EXPECT_EQ(label.GetText(), "Closes in 20");
  EXPECT_TRUE(label.Object().ActiveSelf());
  // The end comes after 3 seconds, and the callback starts a countdown of 60. About 59 seconds are
  // left of that one, so the text begins with a 5 and must not be overwritten by "closed".
  driver.RunFor(4);
  EXPECT_EQ(done, 2);
  EXPECT_EQ(label.GetText().substr(0, 11), "Closes in 5");
  // The end has already passed, so the text for zero appears at once, without running the driver.
  timer.SetCustom(&label, then, {.locKey = "closes_in", .locKeyAtZero = "closed", .prettyStringify = true});
  EXPECT_EQ(label.GetText(), "Closed (0)");
}

TEST_F(ControlsTest, ACheckmarkShowsItsState) {
  // The default state is an index into the children of "stateObjects", so 1 selects "on".
  engine::SceneObject& object = Open(R"({"components": {"CustomCheckmarkToggle": {"defaultState": 1}},
    "children": [{"name": "stateObjects", "children": [{"name": "off"}, {"name": "on"}, {"name": "partly"}]}]})");
  auto& toggle = *object.Get<CustomCheckmarkToggle>();
  const auto shown = [&] {
    std::string names;
    for (const engine::SceneObject* state : object.Find("stateObjects")->Children())
      if (state->ActiveSelf()) names += state->Name();
    return names;
  };
  EXPECT_EQ(shown(), "on");
  toggle.SetState("partly");
  EXPECT_EQ(shown(), "partly");
  // Toggling from the third state leads to "off", not to "on".
  toggle.Toggle();
  EXPECT_EQ(shown(), "off");
  toggle.SetState(true);
  EXPECT_EQ(shown(), "on");
  // An unknown name hides the children of all states instead of keeping the last one.
  toggle.SetState("unknown");
  EXPECT_EQ(shown(), "");
}

TEST_F(ControlsTest, CellsLightUpOneAfterAnother) {
  engine::Templates::Component<CustomSlider>("CustomSlider");
  engine::SceneObject& object =
      Open(R"({"components": {"CustomSlider": {"cellTemplate": {"components": {"Image": {}}}}},
    "children": [{"name": "grid", "place": {"size": [400, 20]}}]})");
  auto& bar = *object.Get<CustomSlider>();
  bar.Init(20);
  // Fetched after Init(), which creates the cells from the template. The 20 cells share a width of
  // 400, so each gets 20.
  const auto cells = object.Find("grid")->Children();
  const auto colorOf = [&](std::size_t i) { return cells[i]->Get<engine::Image>()->GetColor(); };
  const Color grey{128, 128, 128};
  EXPECT_EQ(cells.size(), 20u);
  EXPECT_EQ(cells[0]->Size().x, 20);
  EXPECT_EQ(bar.GetLastColor(), (Color{255, 0, 0}));
  bar.Set(10, 10);
  // Cells light up in order: after 0.2 seconds the first has begun and the tenth is still grey.
  driver.RunFor(0.2);
  EXPECT_NE(colorOf(0), grey);
  EXPECT_EQ(colorOf(9), grey);
  driver.RunFor(1);
  EXPECT_EQ(colorOf(0), (Color{255, 0, 0}));
  EXPECT_NE(colorOf(9), grey);
  EXPECT_EQ(colorOf(10), grey);
  // The last colour follows the share of lit cells: red for none, yellow for 10 of 20 and green
  // for all 20.
  EXPECT_EQ(bar.GetLastColor(), (Color{255, 235, 4}));
  bar.Set(4, 10);
  driver.RunFor(0.1);
  // Hiding the bar must not leave it half finished: the fourth cell is coloured at once, and the
  // fifth is grey again.
  object.SetActive(false);  // while the cells light up
  EXPECT_NE(colorOf(3), grey);
  EXPECT_EQ(colorOf(4), grey);
  // While the bar is hidden, a new value takes effect immediately, so the driver need not run
  // before the checks.
  bar.Set(20, 10);
  EXPECT_EQ(bar.GetLastColor(), (Color{0, 255, 0}));
  EXPECT_NE(colorOf(19), grey);
}

TEST_F(ControlsTest, ASliderMovesToItsValue) {
  // A missing slider is allowed, and the call then does nothing that could fail.
  SafeSetValueAnimated(nullptr, 0, 1, 30);
  auto& slider = root.Add<engine::Slider>();
  std::vector<float> values;
  slider.onChanged.Add([&](float value) { values.push_back(value); });
  bool done = false;
  SafeSetValueAnimated(&slider, 0, 1, 30, [&] { done = true; });
  // The 30 steps take about a second, so the callback is still due at 0.9 and has run by 1.2.
  driver.RunFor(0.9);
  EXPECT_FALSE(done);
  driver.RunFor(0.3);
  EXPECT_TRUE(done);
  EXPECT_EQ(values.size(), 30u);  // the initial 0 is not a change
  EXPECT_EQ(values.back(), 1);
  // Sets the share 3 / 12 = 0.25 without an animation.
  SafeSetValue(&slider, 3, 12);
  EXPECT_EQ(slider.Value(), 0.25f);
}

TEST_F(ControlsTest, TemplatesCanDependOnSettings) {
  // Builds a template with the given rule and returns the names of the visible parts. "part"
  // starts hidden and appears only if the rule holds. "hint" is the opposite of the active panel,
  // so it must be missing from the result.
  const auto shown = [&](const char* rule) {
    engine::SceneObject& object = Open((R"({"children": [
      {"name": "rule", "components": {"ITConditionalGameDef": )" +
                                        std::string(rule) +
                                        R"(, "ITActionActivateObjects": {"parts": {"objects": ["part"]}}}},
      {"name": "part", "active": false},
      {"name": "panel", "components": {"DependantActive": {"inverselyRelated": true, "parts": {"dependants": ["hint"]}}}},
      {"name": "hint"}]})")
                                           .c_str());
    std::string names;
    for (const char* name : {"part", "hint"})
      if (object.Find(name)->ActiveSelf()) names += name;
    // Hiding the panel brings the hint back, whatever the rule says.
    object.Find("panel")->SetActive(false);
    EXPECT_TRUE(object.Find("hint")->ActiveSelf());
    object.Destroy();
    return names;
  };
  // Has to be set before the templates are opened, since their rules read the current settings.
  GameData::SetCurrent(SmallGameData({{"game_defs", R"({"shop_open": true, "shop_level": 5})"}}));
  // Settings are compared as text: the JSON value true matches "True", and the number 5 matches
  // "5".
  EXPECT_EQ(shown(R"({"gameDefKey": "shop_open", "gameDefVal": "True"})"), "part");
  EXPECT_EQ(shown(R"({"gameDefKey": "shop_level", "gameDefVal": "5"})"), "part");
  EXPECT_EQ(shown(R"({"gameDefKey": "shop_level", "gameDefVal": "6"})"), "");
  LogLines log;
  // An unknown setting counts as not fulfilled, and is logged as well.
  EXPECT_EQ(shown(R"({"gameDefKey": "shop", "gameDefVal": "open"})"), "");
  EXPECT_TRUE(log.Contain("GameDef:'shop' used as a conditional but cannot be found"));
  GameData::SetCurrent(nullptr);
}

}  // namespace
}  // namespace corvane
