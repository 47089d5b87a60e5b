/*
 * Tests how the manager runs several scripts side by side, without any screen. Scripts move on in
 * two ways: by a step of the driver, which also advances their time, and by a fired signal, which
 * can end a wait immediately. Running takes a step before it lists the scripts, while
 * ActiveScriptList shows the state as an event has left it; the tests choose between them on
 * purpose.
 */
#include "features/tutorial/TutorialManager.h"

#include "account/ServerTest.h"
#include "features/worldmap/story/events.h"
#include "gamedata/Definitions.h"
#include "protocol/progression.h"
#include "support/DefinitionForms.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

using Signal = TutorialSignal;

TEST(TutorialXMLTest, ScriptsStayTheSameWhenStored) { ExpectKept<TutorialXML>(Form::Xml); }

class TutorialManagerTest : public ServerTest {
 protected:
  TutorialManagerTest() { Services::Set<RunningTutorials>(std::make_shared<TutorialManager>()); }
  ~TutorialManagerTest() override { Services::Delete<RunningTutorials>(); }

  // Only starts the script; no step is taken here.
  void Play(const std::string& name, const std::string& commands) {
    tutorials().PlayTutorial(
        Definitions::Read<TutorialXML>(name, "<tutorial><commands>" + commands + "</commands></tutorial>"), name);
  }
  static TutorialManager& tutorials() { return TutorialManager::Instance(); }
  // Joins the names of the active scripts in their order, so "ab" means that both still run.
  std::string Running() {
    driver.Step();
    std::string names;
    for (const std::string& name : tutorials().ActiveScriptList()) names += name;
    return names;
  }
};

TEST_F(TutorialManagerTest, ScriptsWaitForEventsInParallel) {
  Play("a", R"(<wait duration="1" summonhero="any"/>)");
  // The value "false" makes no difference: an equip signal ends this wait all the same.
  Play("b", R"(<wait itemequipped="false"/><wait selectedcharacters="2"/>)");
  // A script without commands is finished right away and never shows up as running.
  Play("c", "");
  EXPECT_EQ(Running(), "ab");
  EventManager::Fire(Signal(Signal::Kind::SelectedCharacters, {}, 2));  // too early
  EventManager::Fire(Signal(Signal::Kind::ItemEquip));
  // The wait asks for 2 characters and 3 also satisfy it. The same signal was ignored before,
  // because b was still at its first wait.
  EventManager::Fire(Signal(Signal::Kind::SelectedCharacters, {}, 3));
  EXPECT_EQ(tutorials().ActiveScriptList(), std::vector<std::string>{"a"});
  for (int i = 0; i < 50; ++i) EventManager::Fire(Signal(Signal::Kind::EnemyAttack));  // events do not advance the time
  driver.RunFor(0.8);
  EXPECT_EQ(Running(), "a");
  // Together with the 0.8 seconds before, this completes the wait of 1 second.
  driver.RunFor(0.2);
  EXPECT_EQ(Running(), "");
}

TEST_F(TutorialManagerTest, JumpsGoForwardOnly) {
  // The first jump must skip the bare wait, which would never end. Jumps to a label further back
  // or to an unknown one are passed over, so the script runs out instead of looping.
  Play("a", R"(<label label="back"/><jump label="on" ifherocount="-1" ifherocountgreaterthan="-1"/><wait/>
               <label label="on"/><jump label="back"/><jump label="nowhere"/>)");
  EXPECT_EQ(Running(), "");
}

TEST_F(TutorialManagerTest, EventsFiredByACommandCountAndRunNoCommandTwice) {
  int told = 0;
  // This listener runs inside a command of b and fires signals from there, so the manager is
  // entered again while it is still updating.
  const Subscription hidden = EventManager::Listen<HideStoryRegionViewMessage>([&](const auto&) {
    ++told;
    EventManager::Fire(Signal(Signal::Kind::ItemEquip));
    EventManager::Fire(Signal(Signal::Kind::ItemEquip));
  });
  Play("a", R"(<wait itemequipped="1"/><wait/>)");
  Play("b", R"(<wait itemupgraded="1"/><modifyworldmap hidestoryregiondialog="1"/><wait itemequipped="1"/>)");
  EXPECT_EQ(Running(), "ab");
  EventManager::Fire(Signal(Signal::Kind::ItemUpgrade));
  // A second call would mean that a nested signal had run the same command again before b moved
  // past it.
  EXPECT_EQ(told, 1);
  EventManager::Fire(Signal(Signal::Kind::ItemEquip));
  EXPECT_EQ(tutorials().ActiveScriptList(), std::vector<std::string>{"a"});  // its second wait never ends
  EXPECT_EQ(told, 1);
}

// Nothing named "first" exists here, so the command fails at each update. The script stays active
// to try again, but the log must not fill with the same line.
TEST_F(TutorialManagerTest, AFailingCommandIsRetriedAndReportedOnce) {
  const LogLines log;
  Play("a", R"(<playanimation entityspawner="first" animation="celebrate"/>)");
  driver.RunFor(1);
  EXPECT_EQ(Running(), "a");
  const std::string text = log.Text();
  const auto at = text.find("Failed to update tutorial instance");
  ASSERT_NE(at, text.npos);
  EXPECT_EQ(text.find("Failed to update tutorial instance", at + 1), text.npos);
  // A script that keeps failing can still be ended from outside.
  tutorials().EndAllTutorials();
  EXPECT_EQ(Running(), "");
}

TEST_F(TutorialManagerTest, TheServerIsToldWhenScriptsBeginAndEnd) {
  Play("a", "<wait/>");
  Play("b", "<wait/>");
  // Called only for its step, so that both scripts have begun before they are ended.
  Running();
  tutorials().EndAllTutorials();
  driver.Step();
  std::string heard;
  while (const auto message = peer.Receive()) {
    if (const auto* begun = dynamic_cast<QxProgression_TutorialStartedMessage*>(message.get()))
      heard += '+' + begun->tutorialName;
    if (const auto* ended = dynamic_cast<QxProgression_TutorialFinishedMessage*>(message.get()))
      heard += '-' + ended->tutorialName;
    // Four messages of a sign and a one-letter name make 8 characters. Other messages are skipped.
    if (heard.size() == 8) break;
  }
  EXPECT_EQ(heard, "+a+b-a-b");
}

}  // namespace
}  // namespace corvane
