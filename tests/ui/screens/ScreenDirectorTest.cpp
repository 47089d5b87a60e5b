/*
 * Drives the director through pushes, pops, taps and key presses, and compares the open screens
 * and dialogs with the hooks they received. The fixture registers small templates named by single
 * letters, so that a whole stack reads as a short string such as "ABd". Screens and dialogs write
 * their hooks into one shared string, which a test empties whenever it reads it. Most changes take
 * effect at once; the driver has to run only for key presses, shields and fades.
 */
#include "ui/screens/CorvaneScreenDirector.h"

#include <gtest/gtest.h>

#include "engine/Templates.h"
#include "engine/drawing/Display.h"
#include "engine/templates/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Touch.h"
#include "foundation/Errors.h"
#include "support/LogLines.h"
#include "ui/RunningTutorials.h"
#include "ui/StandardScreens.h"
#include "ui/Widgets.h"
#include "ui/Words.h"
#include "ui/events.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/CanvasFitting.h"
#include "ui/screens/SystemDialogController.h"

namespace corvane {
namespace {

using engine::SceneObject;
using engine::Templates;

// Shared by all screens of all tests, so the fixture clears it after its own setup.
std::string heard;  // the hooks that ran, in order

/// Notes every hook with the key of its screen, such as "A begins, A appears".
template <class Base>
class Noting : public Base {
 public:
  void BeginScreen() override { Note("begins"); }
  void EndScreen() override { Note("ends"); }
  void ScreenDidAppear() override { Note("appears"); }
  void ScreenWillDisappear() override { Note("disappears"); }
  void ScreenDidPresentDialog() override { Note("presents"); }
  void ScreenDidHideDialog() override { Note("hides"); }

 private:
  void Note(const char* what) {
    if (!heard.empty()) heard += ", ";
    // The base depends on the template parameter, so its key is found only through "this".
    heard += this->ScreenKey() + ' ' + what;
    // Throws after the note is written, so a failing hook is still heard.
    if (fails) throw Error("hook");
  }

 public:
  // Each base has its own flag: a test must set it for Screen and for Dialog, and reset both,
  // since they outlive the test.
  static inline bool fails = false;
};
using Screen = Noting<ScreenController>;
using Dialog = Noting<ScreenDialogController>;

class OverlayScreen : public ScreenController {
 public:
  bool RequiresCanvasOverlay() const override { return true; }
};

class ScreenDirectorTest : public testing::Test {
 protected:
  ScreenDirectorTest() {
    SpeakWords({});
    RegisterWidgets();
    RegisterStandardScreens();
    // The templates must be registered before the director is activated, because that opens the
    // first screen from its key.
    for (const char* key : {"A", "B", "C"}) Templates::Register<Screen>(key);
    for (const char* key : {"d", "e", "f"}) Templates::Register<Dialog>(key);
    Templates::Register<OverlayScreen>("Overlay");
    SceneObject& object = Templates::Build("ScreenDirector", nullptr);
    director = object.Get<CorvaneScreenDirector>();
    // Must be set before SetActive, which opens this screen.
    director->initialScreenKey = "A";
    object.SetActive(true);
    // Drops the hooks of "A" from the start, so that each test begins with "A" open and nothing
    // heard.
    heard.clear();
  }
  // Runs before the members are destroyed, so the services go while the driver still exists.
  ~ScreenDirectorTest() override { Services::DeleteAll(); }

  /// Returns the hooks since the last call.
  static std::string Heard() { return std::exchange(heard, {}); }
  /// Returns the keys of all open screens and dialogs, from bottom to top.
  std::string Open() const {
    std::string keys;
    // The stacks list the top first. Inserting each key at the front turns them round: B, A
    // becomes "AB". Dialogs follow the screens.
    for (const ScreenController* screen : director->ScreensOnStack()) keys.insert(0, screen->ScreenKey());
    std::string dialogs;
    for (const ScreenController* dialog : director->DialogsOnStack()) dialogs.insert(0, dialog->ScreenKey());
    return keys + dialogs;
  }
  SceneObject& Part(const char* name) const { return *director->Object().Find(name); }
  static void PressBack() {
    engine::Touch::Press(engine::Key::Back);
    // The key is handled in a frame, so one must pass before the result can be seen.
    engine::Driver::Current().Step();
  }

  // Must exist before the constructor's body builds and activates the director.
  engine::Driver driver{{.offScreen = true}};
  CorvaneScreenDirector* director;
};

TEST_F(ScreenDirectorTest, HooksRunInOrder) {
  director->PushScreenWithKey("B");
  EXPECT_EQ(Heard(), "A disappears, B begins, B appears");
  director->PushDialogWithKey("d");
  // The screen hears of the first dialog only. The second one, below, makes "d" disappear but
  // tells "B" nothing.
  EXPECT_EQ(Heard(), "B presents, d begins, d appears");
  director->PushDialogWithKey("e");
  EXPECT_EQ(Heard(), "d disappears, e begins, e appears");
  director->PushScreenWithKey("C");
  // A new screen first closes the dialogs of the old one, from the top. "d" appears for a moment
  // when "e" is gone, and "B" hears that its dialogs are hidden only after the last one has ended.
  EXPECT_EQ(Heard(),
            "e disappears, e ends, d appears, d disappears, d ends, B hides, B disappears, C begins, C appears");
  EXPECT_EQ(Open(), "ABC");
  director->PopScreen();
  EXPECT_EQ(Heard(), "C disappears, C ends, B appears");
  director->ReplaceCurrentScreenWithKey("C");
  // "A" lies open between the two screens and is told that it disappears, although it was not told
  // that it appears.
  EXPECT_EQ(Heard(), "B disappears, B ends, A disappears, C begins, C appears");
  director->ReplaceRootScreenWithKey("B");
  // Replacing the root ends the whole stack from the top, here C and then A.
  EXPECT_EQ(Heard(), "C disappears, C ends, A disappears, A ends, B begins, B appears");
  EXPECT_EQ(Open(), "B");
}

TEST_F(ScreenDirectorTest, OnlyTheTopScreenIsActive) {
  ScreenController* first = director->CurrentScreen();
  director->PushScreenWithKey("B");
  EXPECT_FALSE(first->Object().ActiveSelf());
  // LoadScreen only builds the screen and hands it over; the callback decides where it goes. Below
  // the current one it stays inactive until it is uncovered.
  director->LoadScreen("C", [&](ScreenController& screen) { director->PushBelowCurrentScreen(screen); });
  EXPECT_EQ(Open(), "ACB");
  EXPECT_TRUE(director->CurrentScreen()->Object().ActiveInTree());
  EXPECT_FALSE(director->ScreensOnStack()[1]->Object().ActiveSelf());
  director->PopScreen();
  director->PopScreen();
  EXPECT_TRUE(first->Object().ActiveInTree());
  EXPECT_EQ(director->IndexOfScreenInStack(*first), 0);
  director->PopScreen();
  EXPECT_EQ(director->CurrentScreen(), nullptr);
  // Popping from an empty stack must do nothing.
  director->PopScreen();  // nothing to pop
}

TEST_F(ScreenDirectorTest, AFailingHookDoesNotStopTheDirector) {
  const LogLines log;
  // From here every noted hook throws, also that of "A" when "B" covers it.
  Screen::fails = Dialog::fails = true;
  director->PushScreenWithKey("B");
  director->PushDialogWithKey("d");
  director->PopScreen();
  // Reset before the checks, because the flags are static and would make the hooks of later tests
  // throw.
  Screen::fails = Dialog::fails = false;
  EXPECT_EQ(Open(), "A");
  EXPECT_TRUE(director->CurrentScreen()->Object().ActiveInTree());
  // Each exception is caught and logged with the hook and the key, and the director then carries
  // on: "d" and "B" are closed and "A" is active again.
  for (const char* text : {"BeginScreen for screen: B", "ScreenDidAppear for Screen: B", "ScreenDidAppear: d",
                           "EndScreen for screen: d", "ScreenWillDisappear for screen: B"})
    EXPECT_TRUE(log.Contain("Exception in " + std::string(text))) << text;
}

TEST_F(ScreenDirectorTest, TheCanvasIsAnOverlayWhileAScreenRequiresIt) {
  const auto& canvas = *director->Object().Get<engine::Canvas>();
  using enum engine::Canvas::Mode;
  director->PushScreenWithKey("Overlay");
  EXPECT_EQ(canvas.GetMode(), Overlay);
  director->LoadScreen("B", [&](ScreenController& screen) { director->PushBelowCurrentScreen(screen); });
  // "B" was put below without requiring an overlay, so the mode changes back when it becomes the
  // top screen, not when it is pushed.
  director->PopScreen();
  EXPECT_EQ(Open(), "AB");
  EXPECT_EQ(canvas.GetMode(), Camera);
}

TEST_F(ScreenDirectorTest, AnchorsMarkTheSafeArea) {
  // The values are left, bottom, width and height: the upper right corner is at 60 + 1200 = 1260
  // and 20 + 690 = 710.
  driver.GetDisplay().SetSafeArea({60, 20, 1200, 690});
  driver.Step();
  const RootCanvasHelper& canvas = *RootCanvasHelper::instance;
  EXPECT_EQ(&canvas.Object(), &director->Object());
  EXPECT_EQ(canvas.lowerLeftAnchor->CanvasRect().Center(), (engine::Vec2{60, 20}));
  EXPECT_EQ(canvas.upperRightAnchor->CanvasRect().Center(), (engine::Vec2{1260, 710}));
}

TEST_F(ScreenDirectorTest, ATapBesideADialogCancelsItIfAllowed) {
  SceneObject& divider = Part("dialogDivider");
  EXPECT_FALSE(divider.ActiveSelf());
  director->PushDialogWithKey("d");
  director->PushDialogWithKey("e", [](ScreenDialogController& dialog) { dialog.CancelOnDialogDividerClick = false; });
  EXPECT_TRUE(divider.ActiveSelf());
  // The divider lies directly below the top dialog, so it covers the other dialogs and the screen.
  // It has to move with each push and pop.
  EXPECT_EQ(divider.SiblingIndex() + 1, director->CurrentDialog()->Object().SiblingIndex());
  // Clicks the button itself rather than the display, so the short tap block after a change does
  // not get in the way.
  divider.Get<engine::Button>()->Click();
  // "e" refuses to be cancelled this way, and the click does not reach "d" either.
  EXPECT_EQ(Open(), "Ade");
  director->PopDialog();
  EXPECT_EQ(divider.SiblingIndex() + 1, director->CurrentDialog()->Object().SiblingIndex());
  divider.Get<engine::Button>()->Click();
  EXPECT_EQ(Open(), "A");
  EXPECT_FALSE(divider.ActiveSelf());
}

TEST_F(ScreenDirectorTest, ADoubleTapDoesNotReachTheNextScreen) {
  const SceneObject& taps = Part("waitingTapShield");
  // The order matters: each second entry undoes the one before it, so there is always something to
  // pop.
  const std::function<void()> ways[] = {
      [&] { director->PushDialogWithKey("d"); },     [&] { director->PopDialog(); },
      [&] { director->PushScreenWithKey("B"); },     [&] { director->PopScreen(); },
      [&] { director->ApplicationQuitRequested(); }, [&] { director->PopSystemDialog(); }};
  for (const auto& way : ways) {
    // Lets the block from the previous change end. It lasts less than 0.3 seconds.
    driver.RunFor(0.3);
    EXPECT_FALSE(taps.ActiveSelf());
    way();
    EXPECT_TRUE(taps.ActiveSelf()) << &way - ways;
    // The block after a change uses the same object as a waiting shield but does not count as one.
    EXPECT_FALSE(director->IsWaitingShieldActive());
  }
}

TEST_F(ScreenDirectorTest, CoveredScreensAndDialogsCanBeClosed) {
  director->PushScreenWithKey("B");
  director->PushScreenWithKey("C");
  director->PushDialogWithKey("d");
  director->PushDialogWithKey("e");
  Heard();
  // Index 1 is the one below the top: "d" under "e", and "B" under "C".
  director->Close(*director->DialogsOnStack()[1]);
  director->Close(*director->ScreensOnStack()[1]);
  // Covered ones have already disappeared, so they hear only that they end.
  EXPECT_EQ(Heard(), "d ends, B ends");
  EXPECT_EQ(Open(), "ACe");
  // Closing the current screen works like a pop and takes its dialog "e" along.
  director->Close(*director->CurrentScreen());
  EXPECT_EQ(Open(), "A");
  EXPECT_TRUE(director->CurrentScreen()->Object().ActiveInTree());
}

class Insisting : public ScreenController {
  // Opens a new dialog whenever the last one is hidden, even when the screen is being left.
  void ScreenDidHideDialog() override { Director().PushDialogWithKey("d"); }
};

TEST_F(ScreenDirectorTest, AScreenThatAlwaysOpensADialogCanBeLeft) {
  Templates::Register<Insisting>("Insisting");
  director->PushScreenWithKey("Insisting");
  director->PushDialogWithKey("e");
  director->PopDialog();
  EXPECT_TRUE(director->IsDialogActive("d"));
  // Closes "d", whose end asks for yet another "d". The pop must neither go on for ever nor leave
  // a dialog over "A".
  director->PopScreen();
  EXPECT_EQ(Open(), "A");
}

TEST_F(ScreenDirectorTest, ADialogReportsItsOutcomeOnceAndCloses) {
  int confirmed = 0, cancelled = 0;
  const auto listen = [&](ScreenDialogController& dialog) {
    dialog.onDialogConfirmed.Add([&] { ++confirmed; });
    dialog.onDialogCancelled.Add([&](ScreenDialogController&) { ++cancelled; });
  };
  director->PushDialogWithKey("d", listen);
  director->CurrentDialog()->DialogDidConfirm();
  director->PushDialogWithKey("d", listen);
  PressBack();
  EXPECT_EQ(Open(), "A");
  director->PushDialogWithKey("d", listen);
  // This single callback runs beside the listeners added above, so the confirmation is still
  // counted.
  director->CurrentDialog()->onConfirmed = [&] { director->PushDialogWithKey("e"); };
  director->CurrentDialog()->DialogDidConfirm();
  // The dialog opened by the answer stays, and only the answered one closes.
  EXPECT_EQ(Open(), "Ae");
  director->PopDialog();
  director->PushDialogWithKey("d", listen);
  director->CurrentDialog()->DismissAutomatically = false;
  director->CurrentDialog()->DialogDidConfirm();
  // Without automatic dismissal the answer is reported but the dialog stays open.
  EXPECT_EQ(Open(), "Ad");
  // Confirmed in the first, third and fourth round, cancelled by the back key in the second.
  EXPECT_EQ(std::pair(confirmed, cancelled), std::pair(3, 1));
}

TEST_F(ScreenDirectorTest, QueuedDialogsShowOneAfterTheOther) {
  for (const char* key : {"d", "e"})
    director->LoadDialogScreen(key,
                               [&](ScreenDialogController& dialog) { director->CurrentScreen()->QueueDialog(dialog); });
  director->PushScreenWithKey("B");
  // "A" shows its first waiting dialog when it returns, and the next one each time a dialog
  // closes.
  director->PopScreen();
  EXPECT_EQ(Open(), "Ad");
  director->PopDialog();
  EXPECT_EQ(Open(), "Ae");
  director->PopDialog();
  EXPECT_EQ(Open(), "A");
}

TEST_F(ScreenDirectorTest, AQueuedDialogWaitsUntilThePlayerIsBack) {
  director->PushDialogWithKey("d");
  director->LoadDialogScreen("e",
                             [&](ScreenDialogController& dialog) { director->CurrentScreen()->QueueDialog(dialog); });
  // Closes "d", which would normally let "e" show. As "A" is being covered, "e" must wait, or it
  // would open over "B".
  director->PushScreenWithKey("B");
  EXPECT_EQ(Open(), "AB");
  director->PopScreen();
  EXPECT_EQ(Open(), "Ae");
}

TEST_F(ScreenDirectorTest, TheBackKeyLeavesScreensAndAsksBeforeQuitting) {
  director->PushScreenWithKey("B");
  PressBack();
  EXPECT_EQ(Open(), "A");
  // "A" is the last screen, so the key asks about quitting instead of leaving the stack empty.
  PressBack();
  ASSERT_TRUE(director->CurrentSystemDialog());
  EXPECT_EQ(director->CurrentSystemDialog()->userData, "quit_screen");
  director->ApplicationQuitRequested();  // does not ask twice
  // One press closes the question, which shows that the second request added no other dialog.
  PressBack();
  EXPECT_FALSE(director->CurrentSystemDialog());
  EXPECT_FALSE(Part("systemOverlay").ActiveSelf());
  EXPECT_EQ(Open(), "A");
}

TEST_F(ScreenDirectorTest, ASystemDialogCountsAsADialogOfTheScreen) {
  const auto push = [&](SystemDialogController& dialog) { director->PushSystemDialog(dialog); };
  director->LoadDialogScreen("SystemDialog", push);
  director->LoadDialogScreen("SystemDialog", push);
  // Two system dialogs are open, but the screen is told once, just as with ordinary dialogs.
  EXPECT_EQ(Heard(), "A presents");
  director->CurrentSystemDialog()->DialogDidConfirm();
  // The first answer closes one of the two, so the screen still has a dialog and hears nothing
  // until the second closes.
  EXPECT_EQ(Heard(), "");
  director->CurrentSystemDialog()->DialogDidCancel();
  EXPECT_EQ(Heard(), "A hides");
}

TEST_F(ScreenDirectorTest, DialogsCloseThePhonesKeyboard) {
  const auto push = [&](SystemDialogController& dialog) { director->PushSystemDialog(dialog); };
  for (const bool isSystem : {false, true}) {
    // Any focused object will do; the dialog must take the focus away, however it is opened.
    engine::Touch::Focus(&director->CurrentScreen()->Object());
    isSystem ? director->LoadDialogScreen("SystemDialog", push) : director->PushDialogWithKey("d");
    EXPECT_FALSE(engine::Touch::Focused()) << isSystem;
  }
}

TEST_F(ScreenDirectorTest, ShieldsBlockTapsAtOnceAndShowASpinnerLater) {
  const SceneObject &taps = Part("waitingTapShield"), &sign = Part("spinner");
  {
    // A shield lasts as long as its hold. The two holds named const live until the end of this
    // block, and the shield stays while any is left.
    const ShieldHold invisible = director->RequestWaitingShield(TapShieldType::Invisible);
    EXPECT_TRUE(taps.ActiveSelf());
    // Asking for no shield gives an empty hold.
    EXPECT_FALSE(director->RequestWaitingShield(TapShieldType::None));
    driver.RunFor(1);
    // An invisible shield never brings the spinner, however long it lasts.
    EXPECT_FALSE(sign.ActiveSelf());
    const ShieldHold shown = director->RequestWaitingShield();
    driver.RunFor(0.4);
    EXPECT_FALSE(sign.ActiveSelf());
    ShieldHold another = director->RequestWaitingShield();
    driver.RunFor(0.2);
    // The delay counts from the first visible request: that one is 0.6 seconds old, while the
    // newer one has only 0.2.
    EXPECT_TRUE(sign.ActiveSelf());
    another.reset();
    // The older hold still wants the spinner.
    EXPECT_TRUE(sign.ActiveSelf());
    director->PushScreenWithKey("B");
    PressBack();
    // The back key is blocked by the shield too, so "B" stays.
    EXPECT_EQ(Open(), "AB");
    for (int i = 0; i < 2; ++i)
      director->LoadDialogScreen("SystemDialog", [&](SystemDialogController& dialog) {
        BasicDialogContent{.ignoresShields = true}.FillIn(dialog);
        director->PushSystemDialog(dialog);
      });
    EXPECT_TRUE(taps.ActiveSelf()) << "a double tap must not answer the dialog";
    for (int open = 2; open > 0; --open) {
      // Once the short tap block is over, the dialog can be tapped although the waiting shield is
      // still held. Closing the first one starts the block again and leaves the second on top.
      driver.RunFor(0.3);
      EXPECT_FALSE(taps.ActiveSelf()) << open;
      EXPECT_TRUE(director->IsWaitingShieldActive());
      director->PopSystemDialog();
    }
    driver.RunFor(0.3);
    // No dialog ignores the shields any more, so the two remaining holds block taps again.
    EXPECT_TRUE(taps.ActiveSelf());
  }
  driver.RunFor(0.3);
  EXPECT_FALSE(taps.ActiveSelf() || sign.ActiveSelf() || director->IsWaitingShieldActive());

  bool done = false;
  director->RequestWaitingShieldOnAction([&] { done = director->IsWaitingShieldActive(); });
  // The action runs in a later frame, under a shield that is released when it has finished.
  EXPECT_FALSE(done);
  driver.RunFor(0.1);
  EXPECT_TRUE(done);
  EXPECT_FALSE(director->IsWaitingShieldActive());
}

TEST_F(ScreenDirectorTest, ReportsWhichScreenWasEntered) {
  std::string entered;
  const auto subscription = EventManager::Listen<ScreenEntered>([&](const auto& event) { entered += event.screenKey; });
  director->PushScreenWithKey("B");
  director->ReplaceCurrentScreenWithKey("C");
  director->PopScreen();
  // Each change reports just the screen that ends on top: the replacement gives "C" and not the
  // "A" below it.
  EXPECT_EQ(entered, "BCA");
}

TEST_F(ScreenDirectorTest, FadesToBlackAndBack) {
  SceneObject& fader = Part("screenFader");
  director->RequestFade(true);
  driver.RunFor(0.1);
  // Turns the fade round before it is complete. The fader stays active until it is fully clear
  // again, and it also stays active while the display is black.
  director->RequestFade(false);
  driver.RunFor(0.1);
  EXPECT_TRUE(fader.ActiveSelf());
  driver.RunFor(0.3);
  EXPECT_FALSE(fader.ActiveSelf());
  director->RequestFade(true);
  driver.RunFor(1);
  EXPECT_TRUE(fader.ActiveSelf());
}

TEST_F(ScreenDirectorTest, CallersGetTheClassTheyAskFor) {
  const LogLines log;
  std::string calls;
  director->PushDialogWithKey("d", [&](Dialog& dialog) { calls += dialog.ScreenKey(); });
  // "e" is not of this class, so the callback is left out, but the dialog opens all the same.
  director->PushDialogWithKey("e", [&](BasicDialogController&) { calls += "never"; });
  // "A" is no dialog: nothing opens, and a callback that takes a pointer gets null.
  director->PushDialogWithKey("A", [&](ScreenDialogController* none) { calls += none ? "never" : "-"; });
  // A callback without a parameter runs even though nothing is pushed.
  director->PushScreenWithKey("d", [&] { calls += "!"; });
  const auto owner = std::make_unique<Dialog>();
  // The owner still exists when the dialog is ready, so the bound callback runs.
  director->PushDialogWithKey("f", Bound(owner.get(), [&](Dialog& dialog) { calls += dialog.ScreenKey(); }));
  EXPECT_EQ(calls, "d-!f");
  EXPECT_EQ(Open(), "Adef");
  EXPECT_TRUE(log.Contain("Screen Dialog Load Failed for Screen: A"));
  EXPECT_TRUE(log.Contain("Screen is a Dialog.  Use PushDialogWithKey instead."));
}

class SomeTutorial : public RunningTutorials {
 public:
  bool ScriptIsActive() const override { return true; }
  bool SpotlightIsShowing() const override { return spotlight; }
  void EndAllTutorials() override {}
  bool spotlight = true;
};

TEST_F(ScreenDirectorTest, ATutorialBlocksTheBackKey) {
  // Set returns the general type, hence the cast further down to switch the spotlight off.
  auto& tutorial = Services::Set<RunningTutorials>(std::make_shared<SomeTutorial>());
  director->PushScreenWithKey("B");
  PressBack();
  EXPECT_EQ(Open(), "AB");
  // With the spotlight on, the back key leaves "B" alone and asks about quitting instead.
  EXPECT_TRUE(director->CurrentSystemDialog());
  director->PopSystemDialog();
  static_cast<SomeTutorial&>(tutorial).spotlight = false;
  director->PushDialogWithKey("d");
  PressBack();
  // Without the spotlight, but with the script still active, the key closes the dialog "d" and
  // asks nothing.
  EXPECT_EQ(Open(), "AB");
  EXPECT_FALSE(director->CurrentSystemDialog());
}

}  // namespace
}  // namespace corvane
