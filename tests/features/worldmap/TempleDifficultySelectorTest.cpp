/*
 * Drives the selector through its buttons and compares, as one short string, what the player would
 * see after each tap. The template declares just the badge; the level number and the buttons are
 * looked up by name once the component is in place. State carries over from tap to tap, so the
 * order of the table matters.
 */
#include "features/worldmap/temples/TempleDifficultySelector.h"

#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Text.h"
#include "foundation/Services.h"

namespace corvane {
namespace {

class TempleDifficultySelectorTest : public engine::Stage {
 protected:
  ~TempleDifficultySelectorTest() override { Services::DeleteAll(); }
};

TEST_F(TempleDifficultySelectorTest, LocksClosedLevelsAndMarksNewOnes) {
  engine::Templates::Component<TempleDifficultySelector>("TempleDifficultySelector");
  const auto source = engine::Template::Parse("Test", R"({
    "components": { "TempleDifficultySelector": {} },
    "children": [ { "name": "newLevelIconBadge", "components": { "Image": {} } } ] })");
  engine::SceneObject& object = engine::Templates::Build(*source, &root);
  object.SetActive(true);
  auto& selector = *object.Get<TempleDifficultySelector>();
  // The difficulty counts from 0 and the label from 1, so 0 is shown as "1". With three levels
  // open and two attempted, level 3 is the new one.
  selector.Init({.levelsUnlocked = 3, .levelsAttempted = 2, .maxLevels = 4, .currentDifficulty = 0});

  const auto state = [&] {
    const auto isOn = [&](const char* button) { return object.Find(button)->Get<engine::Button>()->Interactable(); };
    std::string text = object.Find("levelNumber")->Get<engine::Text>()->GetText();
    if (isOn("lessDifficultButton")) text += " less";
    if (isOn("moreDifficultButton")) text += " more";
    if (isOn("enterButton")) text += " enter";
    if (object.Find("newLevelIconBadge")->ActiveSelf()) text += " new";
    return text;
  };
  EXPECT_EQ(state(), "1 more enter new");
  // Level 4 can be viewed but not entered, and another tap there changes nothing. The badge goes
  // out when level 3 is shown.
  const struct {
    const char *button, *then;
  } taps[] = {{"moreDifficultButton", "2 less more enter new"},
              {"moreDifficultButton", "3 less more enter"},
              {"moreDifficultButton", "4 less"},
              {"moreDifficultButton", "4 less"},
              {"lessDifficultButton", "3 less more enter"},
              {"lessDifficultButton", "2 less more enter"}};  // the new level has been seen
  for (const auto& [button, then] : taps) {
    object.Find(button)->Get<engine::Button>()->Click();
    EXPECT_EQ(state(), then) << button;
  }
}

}  // namespace
}  // namespace corvane
