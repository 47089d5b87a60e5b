/*
 * Checks that a group of tabs shows the content of the selected tab, hides that of the others and
 * tells its listeners. Open builds a page with three tabs, records the tabs the group reports in
 * told, and leaves page pointing at the newest page. Tests then tap tabs or call the group, and
 * compare the visible contents and pictures given by Shown. The last test covers tabs that a
 * screen declares itself in Bind.
 */
#include "ui/lists/TabButtonGroup.h"

#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Text.h"
#include "engine/ui/Touch.h"
#include "support/LogLines.h"
#include "ui/Widgets.h"

namespace corvane {
namespace {

using engine::Touch;

class TabsTest : public engine::Stage {
 protected:
  TabsTest() { RegisterWidgets(); }

  /// Opens three tabs, "a" to "c". The second is the default, and the last can be selected again.
  TabButtonGroup& Open(const std::string& settings = "") {
    const auto source = engine::Template::Parse("Tabs", R"({"place": {"anchors": "stretch"}, "children": [
      {"name": "group", "use": "TabButtonGroup",
       "components": {"TabButtonGroup": {"parts": {"defaultTab": "b"} )" +
                                                            settings + R"(}},
       "children": [
         {"name": "a", "use": "TabButton", "components": {"TabButton": {"tabData": "First", "parts": {
            "tabContentObject": "first", "additionalContentObjects": ["more"]}}}},
         {"name": "b", "use": "TabButton", "components": {"TabButton": {"tabData": "second", "parts": {"tabContentObject": "second"}}}},
         {"name": "c", "use": "TabButton", "components": {"TabButton": {"tabData": "FIRST", "enableReselection": true}}}]},
      {"name": "first"}, {"name": "second"}, {"name": "more"}]})");
    page = &engine::Templates::Build(*source, &root);
    page->SetActive(true);
    auto& group = *page->Find("group")->Get<TabButtonGroup>();
    group.onSelected.Add([this](TabButton& tab) { told += tab.Object().Name(); });
    driver.Step();
    return group;
  }
  bool Tap(const char* tab) { return Touch::ClickOn(*page->Find(tab)); }
  /// Returns the visible contents and the visible pictures of the tabs.
  std::string Shown() const {
    std::string names;
    for (const char* name : {"first", "second", "more"})
      if (page->Find(name)->ActiveSelf()) names += std::string(name) + " ";
    // Pictures are shortened to their first letter: s for selected, h for highlighted and d for
    // disabled.
    for (const char* tab : {"a", "b", "c"})
      for (const char* image : {"selectedImage", "highlightedImage", "disabledImage"})
        if (page->Find(tab)->Find(image)->ActiveSelf()) names += std::string(tab) + ":" + image[0] + " ";
    return names;
  }
  engine::SceneObject* page = nullptr;
  std::string told;
};

TEST_F(TabsTest, ATapShowsTheContentOfItsTab) {
  TabButtonGroup& group = Open();
  EXPECT_EQ(Shown(), "second b:s ");
  EXPECT_TRUE(Tap("a"));
  // The content changes with the tap, while the tab still shows its highlighted picture. The next
  // tap falls into that time and must leave no picture on tab a.
  EXPECT_EQ(Shown(), "first more a:h ");
  EXPECT_TRUE(Tap("c"));  // before the flash of the first tap has ended
  driver.RunFor(0.4);
  EXPECT_EQ(Shown(), "c:s ");
  EXPECT_EQ(group.CurrentlySelectedTabButton()->tabData, "FIRST");
  // The selection made on opening is not reported, so b is missing here.
  EXPECT_EQ(told, "ac");
}

TEST_F(TabsTest, OnlyTabsWithReselectionCanBeSelectedAgain) {
  TabButtonGroup& group = Open();
  int left = 0, chosen = 0;
  for (const auto& tab : group.tabButtonList) {
    tab->onSelected.Add([&] { ++chosen; });
    tab->onUnselected.Add([&] { ++left; });
  }
  Tap("b");
  // The group reports a tap on the current tab, but that tab's own callbacks stay silent.
  EXPECT_EQ(told + std::to_string(left) + std::to_string(chosen), "b00");
  Tap("c");
  Tap("c");
  // Selecting c again counts as leaving and choosing it once more: b and c were left once each,
  // and c was chosen twice.
  EXPECT_EQ(told + std::to_string(left) + std::to_string(chosen), "bcc22");
  // Case is ignored, so both a and c match; the first in order is chosen, although c is the
  // current one.
  group.setSelectedByData("fIrSt");
  EXPECT_EQ(told, "bcca");
  group.setSelectedByData("nothing");
  EXPECT_EQ(told, "bcca");
}

TEST_F(TabsTest, AllTabsButTheDefaultCanBeDisabled) {
  TabButtonGroup& group = Open();
  Tap("a");
  driver.RunFor(0.4);
  group.ClickDefaultAndMakeAllOthersUninteractable();
  EXPECT_EQ(Shown(), "second a:d b:s c:d ");
  Tap("a");
  EXPECT_EQ(group.CurrentlySelectedTabButton()->tabData, "second");
  group.ClickDefaultAndMakeAllOthersInteractable();
  EXPECT_EQ(Shown(), "second b:s ");
}

TEST_F(TabsTest, SettingsDecideWhichTabIsSelectedFirst) {
  EXPECT_EQ(Open(R"(, "curActiveTabIndex": 2)").CurrentlySelectedTabButton()->Object().Name(), "c");
  // Index 9 lies past the three tabs, so the default tab is taken instead.
  EXPECT_EQ(Open(R"(, "curActiveTabIndex": 9)").CurrentlySelectedTabButton()->Object().Name(), "b");
  Open(R"(, "disableDefaultState": true)");
  // No tab is selected, so no content is hidden and no picture is shown.
  EXPECT_EQ(Shown(), "first second more ");
}

TEST_F(TabsTest, AScreenWithoutATemplateGetsTheTabsItExpects) {
  struct Screen : engine::Component {
    void Bind(engine::Binding& bind) override {
      bind("kinds", kinds);
      bind("rare", rare);
      // The tabs come after both bindings, because rare is read here as the content of the second
      // tab.
      ExpectTabs(kinds, {"normalHeroes", {"rareHeroes", rare.Get()}});
    }
    engine::Ref<TabButtonGroup> kinds;
    engine::Ref<engine::SceneObject> rare;
  };
  engine::Templates::Register<Screen>("Screen");
  engine::SceneObject& object = engine::Templates::Build("Screen", &root);
  object.SetActive(true);
  driver.Step();
  Screen& screen = *object.Get<Screen>();
  EXPECT_FALSE(screen.rare->ActiveSelf());
  // The label is derived from the name given to ExpectTabs: rareHeroes becomes "Rare heroes".
  EXPECT_EQ(screen.kinds->tabButtonList.at(1)->tabText->GetText(), "Rare heroes");
  EXPECT_TRUE(Touch::ClickOn(*object.Find("rareHeroes")));
  EXPECT_TRUE(screen.rare->ActiveSelf());
}

}  // namespace
}  // namespace corvane
