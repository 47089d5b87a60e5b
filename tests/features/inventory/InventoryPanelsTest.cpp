#include "app/Features.h"
#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Text.h"
#include "engine/ui/Touch.h"
#include "features/inventory/BuyInventoryCapacityDialogPresenter.h"
#include "features/inventory/InventoryNavigationPanel.h"
#include "features/inventory/JewelTypePanel.h"
#include "features/inventory/events.h"
#include "protocol/equipment.h"
#include "ui/Widgets.h"
#include "ui/Words.h"

namespace corvane {
namespace {

using Shape = QxEquipment_JewelShape;

// Remembers only the last shape set through SetEnabledJewelShape. It is an engine component so
// that a template can place it and buttons can refer to it by name.
struct Jewels : engine::Component, IFilterableJewelCollection {
  void EnableJewelShape(Shape) override {}
  void SetEnabledJewelShape(Shape its) override { shape = its; }
  void DisableJewelShape(Shape) override {}
  Shape shape{};
};

class InventoryPanelsTest : public engine::Stage {
 protected:
  InventoryPanelsTest() {
    // The word Opal differs from the shape name oval, so a panel that printed the name instead of
    // looking up the text would be noticed.
    SpeakWords({{"jewel_shape_displayname_oval", "Opal"}, {"jewel_shape_displayname_crown", "Crown"}});
    RegisterWidgets();
    RegisterFeatures();
    engine::Templates::Component<Jewels>("Jewels");
  }
  ~InventoryPanelsTest() override { Services::DeleteAll(); }
  engine::SceneObject& Show(const char* json) {
    engine::SceneObject& object = engine::Templates::Build(*engine::Template::Parse("Panel", json), &root);
    object.SetActive(true);
    // One step lets the new objects start before a test reads or taps them.
    driver.Step();
    return object;
  }
};

TEST_F(InventoryPanelsTest, TheNavigationSlidesAwayAndBack) {
  engine::SceneObject& object = Show(
      R"({"place": {"anchors": "top", "size": [400, 95]}, "components": {"Image": {}, "InventoryNavigationPanel": {}}})");
  auto& panel = *object.Get<InventoryNavigationPanel>();
  const float rest = object.GetPlace().position.y;
  int clicks = 0;
  const auto clicked = EventManager::Listen<SetNavPanelClickedEvent>([&](const auto&) { ++clicks; });

  panel.SetScrollVisibility(0.75f);
  driver.RunFor(0.3);
  // The panel moves by 100 × (1 − visibility): 0.75 gives 25, and Hide gives the full 100, more
  // than the panel's height of 95.
  EXPECT_FLOAT_EQ(object.GetPlace().position.y, rest + 25);
  // A tap on the partly hidden panel sends the event and also brings the panel back to its resting
  // place.
  EXPECT_TRUE(engine::Touch::ClickOn(object));
  driver.RunFor(0.3);
  EXPECT_EQ(clicks, 1);
  EXPECT_FLOAT_EQ(object.GetPlace().position.y, rest);
  panel.Hide();
  driver.RunFor(0.3);
  EXPECT_FLOAT_EQ(object.GetPlace().position.y, rest + 100);
  // A value above 1 is limited, as the panel ends at rest and not beyond it. The checks after 0.1
  // seconds show that it slides there instead of jumping.
  panel.SetScrollVisibility(1.5f);
  driver.RunFor(0.1);
  EXPECT_GT(panel.GetVisibilityPct(), 0.2f);
  EXPECT_LT(panel.GetVisibilityPct(), 0.9f);
  driver.RunFor(0.2);
  EXPECT_FLOAT_EQ(object.GetPlace().position.y, rest);
}

TEST_F(InventoryPanelsTest, TheNavigationHidesWhenALongListScrolls) {
  // The list is 200 high and its content 1200, so it can scroll by 1000, which makes
  // scrollTo(1000) the very end.
  engine::SceneObject& object = Show(R"({"place": {"size": [400, 200]}, "children": [
    {"name": "list", "place": {"anchors": "stretch"}, "components": {"ScrollView": {}}, "children": [
      {"name": "content", "place": {"anchors": "stretchTop", "size": [0, 1200]}}]},
    {"name": "panel", "place": {"anchors": "top", "size": [400, 95]}, "components": {"InventoryNavigationPanel": {}}}]})");
  auto& panel = *object.Find("panel")->Get<InventoryNavigationPanel>();
  auto& list = *object.Find("list")->Get<engine::ScrollView>();
  // This object keeps what it has seen of the scrolling between calls, so the results below depend
  // on the order of the scrollTo calls.
  NavigationFollowsList navigation;
  const auto scrollTo = [&](float distance) {
    list.ScrollTo({0, distance});
    navigation.Follow(panel, list, 1200);
    driver.RunFor(0.5);
    return panel.GetVisibilityPct();
  };
  EXPECT_EQ(scrollTo(190), 1) << "small distances do not hide it";
  EXPECT_LT(scrollTo(300), 0.8f);
  EXPECT_FLOAT_EQ(scrollTo(1000), 0);
  // Going back by 150 from the end is not enough to show the panel. At 700 the list has gone back
  // by 300, and the panel appears although the top is still far away.
  EXPECT_FLOAT_EQ(scrollTo(850), 0);
  EXPECT_GT(scrollTo(700), 0.2f) << "scrolling back shows it anywhere in the list";
  scrollTo(1000);
  // GlideToTop receives no list, so the movement can only happen in the Follow calls, which
  // therefore have to be made at every step.
  navigation.GlideToTop();
  for (int i = 0; i < 30; ++i) {
    navigation.Follow(panel, list, 1200);
    driver.Step();
  }
  EXPECT_EQ(list.Scrolled().y, 0);
}

TEST_F(InventoryPanelsTest, OneJewelShapeIsAlwaysSelected) {
  engine::SceneObject& object = Show(R"({
    "place": {"size": [800, 200]}, "components": {"JewelTypePanel": {}}, "children": [
      {"name": "list", "components": {"Jewels": {}}},
      {"name": "panelText", "place": {"anchors": "top", "size": 50}, "components": {"Text": {}}},
      {"name": "jewelTypeButtons", "place": {"anchors": "left", "size": 100}, "components": {"Image": {},
        "JewelTypeButton": {"jewelType": "oval", "StartActive": true, "parts": {"_targetJewelScrollView": "list"}}}},
      {"name": "jewelTypeButtons1", "place": {"anchors": "right", "size": 100}, "components": {"Image": {},
        "JewelTypeButton": {"jewelType": "crown", "parts": {"_targetJewelScrollView": "list"}}}}]})");
  // Sums up the three things that must agree: which button is active, the caption, and the shape
  // that reached the list.
  const auto state = [&] {
    std::string active;
    for (const char* name : {"jewelTypeButtons", "jewelTypeButtons1"})
      active += object.Find(name)->Get<JewelTypeButton>()->Active() ? '+' : '-';
    return active + ' ' + object.Find("panelText")->Get<engine::Text>()->GetText() + ' ' +
           std::string(convertToString(object.Find("list")->Get<Jewels>()->shape));
  };
  EXPECT_EQ(state(), "+- Opal oval");
  // The second tap hits the button that is already active. It must stay selected, since a toggle
  // would leave no shape at all.
  for (int taps = 0; taps < 2; ++taps) {
    EXPECT_TRUE(engine::Touch::ClickOn(*object.Find("jewelTypeButtons1")));
    EXPECT_EQ(state(), "-+ Crown crown");
  }
}

}  // namespace
}  // namespace corvane
