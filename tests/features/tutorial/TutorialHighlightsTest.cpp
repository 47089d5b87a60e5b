/*
 * Tests the overlay that tutorials lay over a screen: a blocker that lets only the highlighted
 * part be tapped, with a text box, an arrow and a reward dialog. The fixture opens a real screen
 * and puts buttons on it, a script given as XML is played, and simulated taps show what can be
 * reached. Time only passes when the driver runs, so each wait in a test is also the time that the
 * overlay has for reacting.
 */
#include "account/ServerTest.h"
#include "engine/Templates.h"
#include "engine/drawing/Display.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "engine/ui/Touch.h"
#include "features/rewards/TutorialRewardItemPanel.h"
#include "features/tutorial/TutorialItemRewardDialog.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialOverlay.h"
#include "gamedata/Definitions.h"
#include "ui/StandardScreens.h"
#include "ui/Widgets.h"
#include "ui/Words.h"
#include "ui/screens/CorvaneScreenDirector.h"
#include "ui/screens/ScreenDialogController.h"

namespace corvane {
namespace {

using engine::Rect;
using engine::SceneObject;
using engine::Touch;

// Builds the smallest screen stack on which highlights work. Taps on the buttons made by Put are
// collected in one string.
class TutorialHighlightsTest : public ServerTest {
 protected:
  TutorialHighlightsTest() {
    SpeakWords({{"words", "A few words that need more than a single line to be said."}, {"Okay", "OK"}});
    RegisterWidgets();
    RegisterStandardScreens();
    engine::Templates::Components<TutorialOverlay>();
    engine::Templates::Register<TutorialItemRewardDialog>("TutorialItemRewardDialog");
    engine::Templates::Register<ScreenController>("Screen");
    engine::Templates::Register<ScreenDialogController>("Dialog");
    SceneObject& object = engine::Templates::Build("ScreenDirector", nullptr);
    // The key of the first screen has to be set before the object is activated, since activation
    // is what opens that screen.
    object.Get<CorvaneScreenDirector>()->initialScreenKey = "Screen";
    object.SetActive(true);
    Services::Set<RunningTutorials>(std::make_shared<TutorialManager>());
    ScreenDirector::Director().CurrentScreen()->Object().SetPlace(engine::Place::Stretched());
    // Leaves time for the first screen to open before a test puts parts on it.
    driver.RunFor(1);
  }
  ~TutorialHighlightsTest() override { Services::Delete<RunningTutorials>(); }

  // All anchors and the pivot are at zero, so the rectangle is measured from the corner of the
  // screen. The callback keeps the pointer to the name, not a copy, so names must be literals or
  // live as long as the button.
  SceneObject& Put(const char* name, Rect at) {
    SceneObject& object = SceneObject::Create(name, &ScreenDirector::Director().CurrentScreen()->Object());
    object.SetPlace({{0, 0}, {0, 0}, {0, 0}, {at.x, at.y}, {at.width, at.height}});
    object.Add<engine::Image>();
    object.Add<engine::Button>().onClick.Add([this, name] { tapped += name; });
    return object;
  }
  // Takes only the commands and wraps them into a complete script. The half second lets the first
  // command take effect.
  void Play(const std::string& commands) {
    const std::string script = "<tutorial><commands>" + commands + "</commands></tutorial>";
    TutorialManager::Instance().PlayTutorial(Definitions::Read<TutorialXML>("script", script), "script");
    driver.RunFor(0.5);
  }
  // Requires that the overlay exists and has such a part, because both pointers are followed
  // unchecked.
  static SceneObject& Part(const char* name) { return *TutorialOverlay::Find()->Object().Find(name); }
  static std::size_t Running() { return TutorialManager::Instance().ActiveScriptList().size(); }

  std::string tapped;
};

constexpr const char* pointAtGo =
    R"(<highlightuielement elementid="go" exactmatch="true" showspotlight="true" tooltiptextid="words"/>)";

TEST_F(TutorialHighlightsTest, OnlyTheHighlightedPartCanBeTapped) {
  SceneObject &go = Put("go", {600, 300, 100, 80}), &other = Put("other", {200, 300, 100, 80});
  Play(pointAtGo);
  EXPECT_FALSE(Touch::ClickOn(other));
  go.SetPosition({900, 100});  // the highlight follows it
  driver.Step();
  EXPECT_TRUE(Touch::ClickOn(go));
  EXPECT_EQ(tapped, "go");
  // The tap fulfils the only command, so the script ends and the blocker disappears with it.
  driver.RunFor(0.5);
  EXPECT_EQ(Running(), 0u);
  EXPECT_TRUE(Touch::ClickOn(other));
}

// Tries 2 widths at 9 places on 2 display sizes, 36 layouts in all, including every corner, where
// there is least room beside the part.
TEST_F(TutorialHighlightsTest, TextAndArrowNeverCoverTheHighlightedPart) {
  SceneObject& go = Put("go", {});
  Play(pointAtGo);
  const TutorialOverlay& overlay = *TutorialOverlay::Find();
  for (const engine::Vec2 size : {engine::Vec2{1280, 720}, engine::Vec2{2340, 1080}}) {
    driver.GetDisplay().SetSize(size);
    driver.Step();
    // Read again after the step, because the canvas changes with the display.
    const engine::Vec2 canvas = engine::Canvas::Of(go)->Size();
    for (const float width : {80.0f, 600.0f})
      for (const float x : {0.0f, 0.5f, 1.0f})
        for (const float y : {0.0f, 0.5f, 1.0f}) {
          // At x = 1 the offset is canvas.x - width, so the part's right edge touches the edge of
          // the canvas.
          go.SetPlace({{0, 0}, {0, 0}, {0, 0}, {x * (canvas.x - width), y * (canvas.y - 80)}, {width, 80}});
          driver.RunFor(0.5);
          const Rect box = overlay.BoxOf(go), words = Part("tooltipBox").CanvasRect();
          const Rect arrow = Part("TutorialArrow").CanvasRect(), whole{0, 0, canvas.x, canvas.y};
          SCOPED_TRACE(std::to_string(width) + " at " + std::to_string(x) + ' ' + std::to_string(y));
          EXPECT_TRUE(words.Intersected(box).IsEmpty() && words.Intersected(arrow).IsEmpty());
          EXPECT_TRUE(arrow.Intersected(box).IsEmpty());
          // A rectangle that equals its intersection with the canvas lies completely inside it.
          EXPECT_EQ(words.Intersected(whole), words);
          EXPECT_EQ(arrow.Intersected(whole), arrow);
        }
  }
}

// A player must not be locked out by a highlight that cannot be answered. The blocker gives way
// after some seconds if the part is missing, disabled or out of reach, and returns as soon as the
// part can be tapped.
TEST_F(TutorialHighlightsTest, TheBlockerGoesAwayIfThePartCannotBeTapped) {
  SceneObject& other = Put("other", {200, 300, 100, 80});
  Play(pointAtGo);  // the part does not exist yet
  EXPECT_FALSE(Touch::ClickOn(other));
  driver.RunFor(5);
  EXPECT_TRUE(Touch::ClickOn(other));
  SceneObject& go = Put("go", {600, 300, 100, 80});
  driver.RunFor(0.5);
  EXPECT_FALSE(Touch::ClickOn(other));
  go.Get<engine::Button>()->SetInteractable(false);
  driver.RunFor(6);
  EXPECT_TRUE(Touch::ClickOn(other));
  go.Get<engine::Button>()->SetInteractable(true);
  // The button is interactable again but moved far away, so now only its place can be the reason
  // for giving way.
  go.SetPosition({2000, 300});
  driver.RunFor(6);
  EXPECT_TRUE(Touch::ClickOn(other));
}

TEST_F(TutorialHighlightsTest, ADialogIsAnsweredBeforeTheHighlight) {
  SceneObject& go = Put("go", {600, 300, 100, 80});
  Play(pointAtGo);
  ScreenDirector::Director().PushDialogWithKey("Dialog");
  driver.RunFor(1);
  EXPECT_FALSE(Part("spotlight_root").ActiveInTree());
  EXPECT_FALSE(Touch::ClickOn(go));
  ScreenDirector::Director().PopDialog();
  driver.RunFor(1);
  // Both variables share one hold on the blocker. It stays hidden after the first is released and
  // returns with the last.
  auto first = TutorialManager::Instance().TempHideInputBlocker(), second = first;
  first.reset();
  EXPECT_FALSE(Part("spotlight_root").ActiveInTree());
  second.reset();
  EXPECT_TRUE(Part("spotlight_root").ActiveInTree());
  EXPECT_TRUE(Touch::ClickOn(go));
}

// Runs a full round for each way of ending, and taps without a step in between, so the blocker
// must be gone as soon as the call returns.
TEST_F(TutorialHighlightsTest, TheHighlightEndsWithTheTutorialOrAtLogout) {
  SceneObject& other = Put("other", {200, 300, 100, 80});
  Put("go", {600, 300, 100, 80});
  for (const auto& end : {&TutorialManager::EndAllTutorials, &TutorialManager::OnLogout}) {
    Play(pointAtGo);
    EXPECT_FALSE(Touch::ClickOn(other));
    (TutorialManager::Instance().*end)();
    EXPECT_TRUE(Touch::ClickOn(other));
  }
}

// The first script has lost the overlay to the second when the button is tapped. The tap ends the
// second script, while the bare wait of the first goes on, which leaves one running.
TEST_F(TutorialHighlightsTest, TheButtonContinuesOnlyTheScriptOfItsText) {
  Put("go", {600, 300, 100, 80});
  Play(
      R"(<highlightuielement elementid="go" hidecondition="selectbutton" tooltiptextid="words" duration="2"/><wait/>)");
  Play(R"(<showtooltip tooltiptextid="words"/>)");  // takes over the overlay, so the first script continues to its wait
  EXPECT_TRUE(Touch::ClickOn(Part("tooltipButton")));
  driver.RunFor(0.5);
  EXPECT_EQ(Running(), 1u);
  EXPECT_FALSE(Part("tooltipBox").ActiveInTree());
}

TEST_F(TutorialHighlightsTest, RewardsWaitForTheButton) {
  // Lists the visible tiles as "name/title " and skips inactive ones, so unused slots do not show
  // up.
  const auto tiles = [] {
    std::string shown;
    const SceneObject& dialog = ScreenDirector::Director().CurrentDialog()->Object();
    dialog.ForEachInChildren<TutorialRewardItemPanel>([&](auto& tile) {
      if (tile.Object().ActiveInTree())
        shown += tile.Object().Find("itemNameText")->template Get<engine::Text>()->GetText() + '/' +
                 tile.Object().Find("titleTMP")->template Get<engine::Text>()->GetText() + ' ';
    });
    return shown;
  };
  SpeakWords({{"bell", "Bell"}, {"ring", "Ring it"}, {"tutorial_fakereward_newitem", "New"}});
  // Slot 2 is left out and slot 3 has only an icon. The latter appears with an empty name and the
  // default title "New".
  Play(R"(<showfakerewards itemicon1="icon_energy:5" itemname1="bell" itemtitle1="ring" itemicon3="icon_energy"
           waitforbutton="true"/>)");
  EXPECT_EQ(tiles(), "Bell/Ring it /New ");
  EXPECT_EQ(Running(), 1u);
  EXPECT_TRUE(Touch::ClickOn(*ScreenDirector::Director().CurrentDialog()->Object().Find("okButton")));
  driver.RunFor(0.5);
  EXPECT_EQ(Running(), 0u);

  // A name without an icon is not a reward. The script must end without a dialog, or it would wait
  // for a button that nobody can see.
  Play(R"(<showfakerewards itemname1="bell" waitforbutton="true"/>)");  // nothing to show
  EXPECT_EQ(Running(), 0u);
  EXPECT_FALSE(ScreenDirector::Director().CurrentDialog());
}

TEST_F(TutorialHighlightsTest, ListsScrollToTheHighlightedPart) {
  SceneObject& window = Put("window", {100, 100, 300, 200});
  SceneObject& content = SceneObject::Create("content", &window);
  // The content hangs from the top of the window and is 2000 high, ten times the window's 200, so
  // most of it is out of view.
  content.SetPlace({{0, 1}, {1, 1}, {0, 1}, {}, {0, 2000}});
  window.Add<engine::ScrollView>().SetContent(&content);
  SceneObject& go = Put("go", {0, 500, 100, 80});
  go.SetParent(&content);
  EXPECT_FALSE(Touch::ClickOn(go));
  // The first tap failed because the part was scrolled out of view; playing the highlight has to
  // bring it into the window.
  Play(pointAtGo);
  EXPECT_TRUE(Touch::ClickOn(go));
}

}  // namespace
}  // namespace corvane
