/*
 * Covers controls that hold a selection: radio groups, two-button toggles, buttons that step
 * through states and star level filters. Small recording components append a mark for each call
 * they receive, so the expected strings check the order and number of notifications as well as the
 * final state. Most scenes come from templates that are activated and stepped once before clicks
 * are sent.
 */
#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Touch.h"
#include "support/LogLines.h"
#include "ui/controls/FilterButton.h"
#include "ui/controls/RadioGroup.h"
#include "ui/controls/ToggleButton.h"

namespace corvane {
namespace {

using engine::Touch;

class TogglesTest : public engine::Stage {
 protected:
  // Registers the control under its class name, which is how the templates refer to it. The state
  // cycling button is registered every time because the filter's template needs it as well. The
  // template must contain a T, since the search result is dereferenced.
  template <class T>
  T& Open(const std::string& data) {
    engine::Templates::Component<T>(ClassName(typeid(T)));
    engine::Templates::Component<SimpleStateCyclingButton>("SimpleStateCyclingButton");
    engine::SceneObject& object = engine::Templates::Build(*engine::Template::Parse("Test", data), &root);
    object.SetActive(true);
    driver.Step();
    return *object.GetInChildren<T>();
  }
};

struct Jewel : RadioGroupMember {
  void setSelected(bool selected) override { shown += selected ? '1' : '0'; }
  std::string shown;
};

TEST_F(TogglesTest, AtMostOneMemberIsSelected) {
  engine::SceneObject& object = engine::SceneObject::Create("group", &root);
  RadioGroup& group = object.Add<RadioGroup>();
  std::string selections;
  group.OnSelectionChanged.Add(
      [&] { selections += group.SelectedMember() ? group.SelectedMember()->Object().Name() : "-"; });
  Jewel& a = engine::SceneObject::Create("a", &object).Add<Jewel>();
  // Both join the group through their place below it; no call adds them here.
  Jewel& b = engine::SceneObject::Create("b", &object).Add<Jewel>();
  a.clicked();
  b.clicked();
  b.clicked();
  // A second click on the selected member clears the selection. Each change tells both members
  // their state: a hears 1, 0, 0 and b hears 0, 1, 0.
  EXPECT_EQ(selections, "ab-");
  EXPECT_EQ(a.shown, "100");
  EXPECT_EQ(b.shown, "010");
  LogLines log;
  group.addMember(a);
  EXPECT_TRUE(log.Contain("Tried to add IRadioGroupMember a but it was already in the member list"));
  b.clicked();
  // One more 0 and not two, so the repeated addMember did not enter a twice.
  EXPECT_EQ(a.shown, "1000");
}

TEST_F(TogglesTest, AToggleShowsOneOfItsButtons) {
  auto& toggle = Open<ToggleButton>(R"({"components": {"ToggleButton": {}}, "children": [
    {"name": "defaultButton", "components": {"Button": {}}}, {"name": "activeButton", "components": {"Button": {}}}]})");
  engine::SceneObject &off = *toggle.Object().Find("defaultButton"), &on = *toggle.Object().Find("activeButton");
  std::string told;
  toggle.onToggleEvent.Add([&](ToggleButton& it) { told += it.Active() ? '1' : '0'; });
  // The toggle starts inactive with its active button hidden, so there is nothing to click yet.
  EXPECT_FALSE(Touch::ClickOn(on));
  EXPECT_TRUE(Touch::ClickOn(off));
  EXPECT_FALSE(off.ActiveSelf());
  EXPECT_TRUE(Touch::ClickOn(on));
  EXPECT_FALSE(on.ActiveSelf());
  // Setting the toggle from code changes the visible button but does not raise the event, so
  // `told` keeps the two clicks alone.
  toggle.setToggle(true);
  EXPECT_TRUE(on.ActiveSelf());
  EXPECT_EQ(told, "10");
}

TEST_F(TogglesTest, AButtonStepsThroughItsStates) {
  for (const bool automatic : {true, false}) {
    auto& button = Open<SimpleStateCyclingButton>(
        R"({"components": {"Image": {}, "Button": {}, "SimpleStateCyclingButton": {"dontAutoCycle": )" +
        std::string(automatic ? "false" : "true") +
        R"(, "stateSprites": ["shape/star", "shape/gem", "shape/coin"]}}})");
    EXPECT_TRUE(button.SetToState(2));
    // Three sprites allow the states 0 to 2; a state beyond them is refused and the current one
    // stays.
    EXPECT_FALSE(button.SetToState(3));
    EXPECT_TRUE(Touch::ClickOn(button.Object()));
    // From state 2 the click wraps round to 0, and the next step gives 1. With "dontAutoCycle"
    // set, neither the click nor SetToNextState leaves state 2.
    EXPECT_EQ(button.CurrentState(), automatic ? 0 : 2);
    button.SetToNextState();
    EXPECT_EQ(button.CurrentState(), automatic ? 1 : 2);
    button.Object().Destroy();
  }
}

// Writes down each call, such as "+5" for enabling level 5, so a repeated call stays visible.
struct Stars : engine::Component, IFilterableStarLevelCollection {
  void EnableStarLevel(int level) override { told += "+" + std::to_string(level); }
  void DisableStarLevel(int level) override { told += "-" + std::to_string(level); }
  std::string told;
};

TEST_F(TogglesTest, AFilterIsAppliedAgainWhenItsListWasHidden) {
  engine::Templates::Component<Stars>("Stars");
  auto& filter = Open<StarLevelFilterButton>(R"({"children": [
    {"name": "list", "components": {"Stars": {}}},
    {"name": "filter", "components": {"Image": {}, "Button": {},
       "SimpleStateCyclingButton": {"stateSprites": ["shape/frame", "shape/panel"]},
       "StarLevelFilterButton": {"StarLevel": 5, "StartActive": true, "parts": {"_targetInventoryScrollView": "list"}}}}]})");
  const auto& states = *filter.Object().Get<SimpleStateCyclingButton>();
  const Stars& list = *filter.Object().Parent()->Find("list")->Get<Stars>();
  EXPECT_EQ(list.told, "+5");
  filter.Object().SetActive(false);
  filter.Object().SetActive(true);
  // Showing the filter again repeats the "+5" for a list that may have lost it, and hiding it
  // sends no "-5".
  EXPECT_EQ(list.told, "+5+5");
  EXPECT_EQ(states.CurrentState(), 1);
  EXPECT_TRUE(Touch::ClickOn(filter.Object()));
  EXPECT_EQ(list.told, "+5+5-5");
  EXPECT_EQ(states.CurrentState(), 0);
  // This sets the filter and its button to active without telling the list, so `told` gains
  // nothing here.
  filter.SetActive(true);  // restores the state of the last visit
  // With this off, a click on an active filter neither tells the list nor changes the state.
  filter.AllowsDeactivationOnClick = false;
  EXPECT_TRUE(Touch::ClickOn(filter.Object()));
  EXPECT_EQ(list.told, "+5+5-5");
  EXPECT_EQ(states.CurrentState(), 1);
  EXPECT_TRUE(filter.Active());
}

}  // namespace
}  // namespace corvane
