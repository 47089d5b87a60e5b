#include "features/tutorial/TutorialManager.h"

#include "account/ServerTest.h"
#include "gamedata/Definitions.h"
#include "protocol/progression.h"
#include "support/DefinitionForms.h"

namespace corvane {
namespace {

using Signal = TutorialSignal;

TEST(TutorialXMLTest, ScriptsKeepWhatTheyAreMadeOf) { ExpectKept<TutorialXML>(Form::Xml); }

class TutorialManagerTest : public ServerTest {
 protected:
  TutorialManagerTest() { Services::Set<RunningTutorials>(std::make_shared<TutorialManager>()); }
  ~TutorialManagerTest() override { Services::Delete<RunningTutorials>(); }

  void Play(const std::string& name, const std::string& commands) {
    tutorials().PlayTutorial(
        Definitions::Read<TutorialXML>(name, "<tutorial><commands>" + commands + "</commands></tutorial>"), name);
  }
  static TutorialManager& tutorials() { return TutorialManager::Instance(); }
  std::string Running() {
    driver.Step();
    std::string names;
    for (const std::string& name : tutorials().ActiveScriptList()) names += name;
    return names;
  }
};

TEST_F(TutorialManagerTest, ScriptsWaitSideBySideForWhatHappens) {
  Play("a", R"(<wait duration="1" summonhero="any"/>)");
  Play("b", R"(<wait itemequipped="false"/><wait selectedcharacters="2"/>)");
  Play("c", "");
  EXPECT_EQ(Running(), "ab");
  EventManager::Fire(Signal(Signal::Kind::SelectedCharacters, {}, 2));  // too early
  EventManager::Fire(Signal(Signal::Kind::ItemEquip));
  EventManager::Fire(Signal(Signal::Kind::SelectedCharacters, {}, 3));
  EXPECT_EQ(tutorials().ActiveScriptList(), std::vector<std::string>{"a"});
  for (int i = 0; i < 50; ++i) EventManager::Fire(Signal(Signal::Kind::EnemyAttack));  // passes no time
  driver.RunFor(0.8);
  EXPECT_EQ(Running(), "a");
  driver.RunFor(0.2);
  EXPECT_EQ(Running(), "");
}

TEST_F(TutorialManagerTest, JumpsGoForwardOnly) {
  Play("a", R"(<label label="back"/><jump label="on" ifherocount="-1" ifherocountgreaterthan="-1"/><wait/>
               <label label="on"/><jump label="back"/><jump label="nowhere"/>)");
  EXPECT_EQ(Running(), "");
}

}  // namespace
}  // namespace corvane
