/*
 * Presents the ready-made dialogs and compares their words, layout and effect with what a player
 * should get. The fixture's helpers work on whichever dialog is on top: one turns it into a line
 * of text, one checks its layout and one taps a button as a finger would. A small session takes
 * the place of the real one and records whether a dialog gives up the connection or logs the
 * player out.
 */
#include <gtest/gtest.h>

#include "app/Screens.h"
#include "engine/Driver.h"
#include "engine/drawing/Display.h"
#include "engine/templates/Template.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Touch.h"
#include "foundation/LocalizationService.h"
#include "gamedata/events.h"
#include "net/CommsManager.h"
#include "protocol/account.h"
#include "session/Session.h"
#include "support/LogLines.h"
#include "support/ScreenFaults.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/CorvaneScreenDirector.h"

namespace corvane {
namespace {

using engine::Templates;

class SomeSession : public Session {
 public:
  bool LoggedIn() const override { return true; }
  // Throws, as does LocalPlayer, so a dialog that needed game data would fail here: these dialogs
  // must also work without it.
  const GameLaunchData& LaunchData() const override { throw NullError("none"); }
  ClientAccountData& LocalPlayer() const override { throw NullError("none"); }
  void GiveUpReconnecting() override { reconnects = false; }
  void ForceLogout(std::string_view why) override { reason = why; }

  bool reconnects = true;
  std::string reason;
};

class StandardDialogsTest : public testing::Test {
 protected:
  // The session must be set before a test presents an error, because the answer is reported to it.
  // The destructor removes it again before the members go.
  StandardDialogsTest() { Session::SetCurrent(session); }
  ~StandardDialogsTest() override { Session::SetCurrent(nullptr); }

  static BasicDialogController& Dialog() {
    auto& director = CorvaneScreenDirector::Director();
    // A system dialog lies above the others and is taken first. One of the two must be open, and
    // the cast throws if it is another kind of dialog.
    return dynamic_cast<BasicDialogController&>(director.CurrentSystemDialog() ? *director.CurrentSystemDialog()
                                                                               : *director.CurrentDialog());
  }
  // Looks at ordinary dialogs only; a system dialog does not count.
  static bool IsOpen() { return CorvaneScreenDirector::Director().CurrentDialog(); }
  /// Returns the title, the message and the visible buttons.
  static std::string Says() {
    const BasicDialogController& dialog = Dialog();
    // An empty message leaves two spaces before the first button, as in "Sold:  [OK]".
    std::string says = dialog.DialogTitleText->GetText() + ": ";
    // Long messages are shown in the scroll view, and the plain text is then inactive.
    says += (dialog.DialogMessage->Object().ActiveSelf() ? dialog.DialogMessage : dialog.scrollviewMessage)->GetText();
    // The captions are children of their buttons, so a hidden button is noticed only by looking at
    // the whole tree.
    for (const auto& caption : {dialog.CancelButtonText, dialog.MiddleButtonText, dialog.ConfirmButtonText})
      if (caption->Object().ActiveInTree()) says += " [" + caption->GetText() + "]";
    return says;
  }
  /// Waits until the dialog has stopped moving and checks its layout at two display sizes.
  void ExpectGoodLook(const char* name) {
    // The second size stays set afterwards, so later steps of a test run on the wide display.
    for (const engine::Vec2 size : {engine::Vec2{1280, 720}, engine::Vec2{2340, 1080}}) {
      driver.GetDisplay().SetSize(size);
      driver.RunFor(0.3);
      for (const std::string& fault : ScreenFaults::Of(Dialog().Object())) ADD_FAILURE() << name << ": " << fault;
    }
  }
  void Tap(engine::Button& button) {
    // Taps are blocked for a short time after a dialog opens or closes, and this click goes
    // through the display, so it has to wait.
    driver.RunFor(0.3);
    ASSERT_TRUE(engine::Touch::ClickOn(button.Object()));
  }

  const LogLines log;
  const std::shared_ptr<SomeSession> session = std::make_shared<SomeSession>();
  engine::Driver driver{{.offScreen = true}};
  const Screens screens{"StyleSheet"};
};

TEST_F(StandardDialogsTest, ShowTheirTextsAndReportTheAnswer) {
  std::string answer;
  // Texts may be keys of the word list, as here, or plain words such as "Yours for ever" below,
  // which are shown as they are.
  BasicDialogPresenter::PresentDefaultBasicDialog({.title = "update_required", .message = "update_required_message"});
  EXPECT_EQ(Says(), "There is a new version: Please update the game to go on. [OK]");
  Tap(*Dialog().ConfirmButton);
  EXPECT_FALSE(IsOpen());

  BasicDialogPresenter::PresentDefaultBasicCloseDialog({.title = "label_error",
                                                        .message = "Yours for ever",
                                                        .onConfirmed = [&] { answer += "yes"; },
                                                        .onCancelled = [&] { answer += "no"; },
                                                        .showsCancelButton = true,
                                                        .confirmButtonTitle = "Sell"});
  EXPECT_EQ(Says(), "Something went wrong: Yours for ever [Cancel] [Sell]");
  ExpectGoodLook("close");
  // The close button counts as a cancel, not as a confirmation.
  Tap(*Dialog().Object().Find("close")->Get<engine::Button>());
  EXPECT_EQ(answer, "no");

  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "Sell?", .onConfirmed = [] { BasicDialogPresenter::PresentDefaultBasicDialog({.title = "Sold"}); }});
  Tap(*Dialog().ConfirmButton);
  EXPECT_EQ(Says(), "Sold:  [OK]");
  Tap(*Dialog().ConfirmButton);
  EXPECT_FALSE(IsOpen());

  std::string message;
  for (int i = 0; i < 30; ++i) message += "One more of many long lines that nobody reads to their end.\n";
  // The long message must fit whether or not the caller asks for the scroll view.
  for (const bool askedFor : {true, false}) {
    BasicDialogPresenter::PresentDefaultBasicDialog(
        {.title = "Terms", .message = message, .showAsScrollView = askedFor});
    ExpectGoodLook("scroll");
    EXPECT_EQ(Says(), "Terms: " + message + " [OK]");
    CorvaneScreenDirector::Director().PopDialog();
  }

  BasicDialogPresenter::PresentDefaultBasicDialog({.title = "Name your team",
                                                   .message = "Up to 20 letters",
                                                   .onTextConfirmed = [&](const std::string& name) { answer = name; },
                                                   .showInputText = true});
  Dialog().InputField->SetText("Dawn");
  ExpectGoodLook("input");
  // Confirming hands the typed text to onTextConfirmed.
  Dialog().DialogDidConfirm();
  EXPECT_EQ(answer, "Dawn");

  // A dialog without a choice confirms however it is closed. A close button is a choice.
  using Presenter = BasicDialogPresenter;
  for (const auto& [present, wanted] : {std::pair(&Presenter::PresentDefaultBasicDialog, "next"),
                                        std::pair(&Presenter::PresentDefaultBasicCloseDialog, "")}) {
    answer.clear();
    // The braces at the end are needed because default arguments do not apply to a call through a
    // function pointer.
    present({.title = "Sold", .onConfirmed = [&] { answer = "next"; }}, {});
    // Closing with the back key counts as confirming for the first kind, which gives "next", and
    // as cancelling for the second, which leaves the answer empty.
    Dialog().OnBackButtonClicked();
    EXPECT_EQ(answer, wanted);
  }
}

TEST_F(StandardDialogsTest, KeepTheirTextsUntilTheyAreShown) {
  ScreenController& screen = *CorvaneScreenDirector::Director().CurrentScreen();
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "Sell?", .showsCancelButton = true, .confirmButtonTitle = "Sell", .pushDialog = false},
      [&](BasicDialogController& dialog) { screen.QueueDialog(dialog); });
  // Uses the same kind of dialog before the queued one is visible, which must not change the texts
  // that were filled in earlier.
  BasicDialogPresenter::PresentDefaultBasicDialog({.title = "First"});
  Dialog().DialogDidConfirm();
  EXPECT_EQ(Says(), "Sell?:  [Cancel] [Sell]");
  // A new language makes the texts be looked up again. They must not fall back to those of the
  // bare template.
  EventManager::Fire(LocaleChanged());
  EXPECT_EQ(Says(), "Sell?:  [Cancel] [Sell]");
}

TEST_F(StandardDialogsTest, AfterALostConnectionThePlayerMustReturnToTheLogin) {
  auto& director = CorvaneScreenDirector::Director();
  // The hold lasts for the whole test, so the tap below works only because this dialog ignores
  // waiting shields.
  const ShieldHold awaited = director.RequestWaitingShield();  // its response will never arrive
  CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("error_failedtoconnect");
  EXPECT_EQ(Says(),
            "Something went wrong: The connection failed.\n\nReason: The server cannot be reached. [Back to start]");
  EXPECT_TRUE(log.Contain("errorCode: error_failedtoconnect"));
  // Both must be false: the session has stopped reconnecting, and a tap beside the dialog cannot
  // dismiss it, which leaves the button as the way on.
  EXPECT_FALSE(session->reconnects || Dialog().CancelOnDialogDividerClick);
  ExpectGoodLook("connection error");
  Tap(*Dialog().ConfirmButton);
  // Confirming logs the player out, with the key of the title as the reason.
  EXPECT_EQ(session->reason, "label_error");
}

TEST_F(StandardDialogsTest, ARequestShowsTheWaitingShield) {
  const ScreenDirector& director = ScreenDirector::Director();
  CommsManager::Instance().Request(QxAccount_DateRequest(), {}, [](ResponseResult, auto*) {});
  EXPECT_TRUE(director.IsWaitingShieldActive());
  // Ends the pending request, which must release its shield as well, or the player could tap
  // nothing any more.
  CommsManager::Instance().Disconnect();
  driver.RunFor(0.1);
  EXPECT_FALSE(director.IsWaitingShieldActive());
}

TEST_F(StandardDialogsTest, ErrorsSayWhatToDo) {
  using Presenter = CorvaneDialogPresenter;
  // Each case gives the call, the expected words and whether closing the dialog must end the
  // session.
  const struct {
    std::function<void()> present;
    std::string says;
    bool logsOut;
  } cases[] = {
      {[] { Presenter::PresentBasicConnectionErrorDialog({}, false); },
       "Something went wrong: The connection failed. [OK]", false},
      {[] { Presenter::PresentBasicGameUpdatedErrorDialog(); },
       "There is a new version: Please update the game to go on. [Back to start]", true},
      {[] { Presenter::PresentBasicAccountSuspendedErrorDialog(60); },
       "Account suspended: This account is suspended for some time. [Ask for help]", true},
      {[] { Presenter::PresentBasicAccountSuspendedErrorDialog(0); },
       "Account suspended: This account has been suspended. [Ask for help]", true},
  };
  for (const auto& c : cases) {
    // Forgets the logout of the previous case, which would otherwise count for this one.
    session->reason.clear();
    c.present();
    EXPECT_EQ(Says(), c.says);
    // These dialogs offer a single button, so even the back key confirms them and cannot be used
    // to avoid the logout.
    Dialog().OnBackButtonClicked();
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(!session->reason.empty(), c.logsOut) << c.says;
  }
}

TEST_F(StandardDialogsTest, ASystemDialogIsAboveTheOthers) {
  CorvaneDialogPresenter::PresentBasicConnectionErrorDialog({}, false);
  CorvaneScreenDirector::Director().ApplicationQuitRequested();
  // The words are those of the system dialog, although the error is still open below it.
  EXPECT_EQ(Says(), "Leave the game: The lamps stay lit until you come back. [Cancel] [Leave the game]");
  ExpectGoodLook("quit");
  Tap(*Dialog().CancelButton);
  // The cancelled question uncovers the error, with its texts unchanged.
  EXPECT_EQ(Says(), "Something went wrong: The connection failed. [OK]");
}

// The template needs no code: its button opens the dialog, and the answer opens a screen.
TEST_F(StandardDialogsTest, TemplatesCanOpenThem) {
  // The handlers are given by name: "OnPresent" belongs to the presenter on the parent, and
  // "OnNavigate" to the navigator beside it.
  const auto page = engine::Template::Parse("Page", R"({
    "components": {
      "BasicDialogPresenter": {
        "ScreenKey": "BasicDialog", "Title": "update_required", "ShowsCancelButton": false, "onDialogConfirmed": "OnNavigate" },
      "ScreenNavigator": { "navigationMode": "Push", "ScreenKeyTarget": "LoadScreen" }
    },
    "children": [ { "name": "ask", "components": { "Button": { "onClick": "OnPresent" } } } ]
  })");
  engine::SceneObject& object = Templates::Build(*page, nullptr);
  object.SetActive(true);
  object.Find("ask")->Get<engine::Button>()->Click();
  // The template gives no message, so there is nothing between the title and the button.
  EXPECT_EQ(Says(), "There is a new version:  [OK]");
  // Takes the dialog away from outside, after which the same button must be able to open it again.
  DialogPopper::PopTopDialog();
  EXPECT_FALSE(IsOpen());
  object.Find("ask")->Get<engine::Button>()->Click();
  Dialog().DialogDidConfirm();
  // The confirmation has reached the navigator, which pushed its target screen.
  EXPECT_TRUE(ScreenDirector::Director().IsScreenActive("LoadScreen"));
}

}  // namespace
}  // namespace corvane
