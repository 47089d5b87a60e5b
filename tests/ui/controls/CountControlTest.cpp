/*
 * Checks that a count badge follows the number its counter reports: hidden while nobody is logged
 * in or nothing waits, unchanged when counting fails, and summed across several badges. The tests
 * set the number on a fake counter, let the stage's clock run and then read the badge's text or
 * visibility. Words, game data and widgets are set up before a template is built, and the shared
 * game data and services are cleared afterwards.
 */
#include "gamedata/GameData.h"
#include "ui/controls/CountControl.h"

#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Text.h"
#include "foundation/Errors.h"
#include "support/LogLines.h"
#include "support/SmallGameData.h"
#include "support/TestPlayer.h"
#include "ui/Widgets.h"
#include "ui/Words.h"
#include "ui/controls/VisibilityControl.h"

namespace corvane {
namespace {

// Counts the call before it may throw, so failed polls show up in `asked` too. A negative
// `waiting` makes the count fail.
struct Letters : CountControl {
  std::int32_t GetCount() override {
    ++asked;
    if (waiting < 0) throw Error("no post today");
    return waiting;
  }
  int waiting = 0, asked = 0;
};

class CountControlTest : public engine::Stage {
 protected:
  CountControlTest() {
    SpeakWords({{"badge_count", "{0}"}});
    GameData::SetCurrent(SmallGameData());
    RegisterWidgets();
    engine::Templates::Component<Letters>("Letters");
  }
  ~CountControlTest() override {
    GameData::SetCurrent(nullptr);
    Services::DeleteAll();
  }
  Letters& Build(const std::string& values = "{}") {
    const auto source =
        engine::Template::Parse("Test", R"({"use": "CountBadge", "components": {"Letters": )" + values + "}}");
    engine::SceneObject& object = engine::Templates::Build(*source, &root);
    object.SetActive(true);
    return *object.Get<Letters>();
  }
  /// Returns the badge's text after a second, or "-" if it is hidden.
  std::string After(Letters& letters, int waiting) {
    letters.waiting = waiting;
    // The control polls about once a second, so 1.1 seconds take in at least one poll of the new
    // number.
    driver.RunFor(1.1);
    const engine::SceneObject& badge = *letters.Object().Find("countObjectParent");
    return badge.ActiveSelf() ? badge.GetInChildren<engine::Text>()->GetText() : "-";
  }
};

TEST_F(CountControlTest, ABadgeShowsTheCount) {
  const LogLines log;
  Letters& letters = Build();
  EXPECT_EQ(After(letters, 3), "-") << "nobody is logged in";
  EXPECT_EQ(letters.asked, 0);
  const TestPlayer player;
  EXPECT_EQ(After(letters, 3), "3");
  EXPECT_EQ(After(letters, -1), "3");
  EXPECT_TRUE(log.Contain("exception in count control"));
  EXPECT_EQ(After(letters, 0), "-");
  // Forgets the earlier polls, so that the five seconds below must bring four to six of their own.
  letters.asked = 0;
  driver.RunFor(5);
  EXPECT_NEAR(letters.asked, 5, 1);
  EXPECT_EQ(After(Build(R"({"HideIfNone": false})"), 0), "0");
}

TEST_F(CountControlTest, ACompoundBadgeShowsTheSum) {
  const TestPlayer player;
  const auto source = engine::Template::Parse("Test", R"({
    "components": {"CompoundCountControl": {"parts": {"_counts": ["a", "b"], "countObjectParent": "sum"}}},
    "children": [ {"name": "sum"},
      {"name": "a", "use": "CountBadge", "components": {"Letters": {}}}, {"name": "b", "use": "CountBadge", "components": {"Letters": {}}} ]})");
  engine::SceneObject& object = engine::Templates::Build(*source, &root);
  // Both counts are set before activation, so the sum 2 + 5 = 7 is there at once, without time
  // passing.
  object.Find("a")->Get<Letters>()->waiting = 2;
  object.Find("b")->Get<Letters>()->waiting = 5;
  object.SetActive(true);
  EXPECT_EQ(object.Get<CompoundCountControl>()->GetCount(), 7);
  EXPECT_TRUE(object.Find("sum")->ActiveSelf());
}

}  // namespace
}  // namespace corvane
