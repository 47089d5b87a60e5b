/*
 * Checks two panels that guide a hero's AI: one locks abilities, the other picks one enemy as the
 * target. A tap changes the hero's CharacterAIHints, which are looked up by its uniqueID, and an X
 * on a second line under the name shows the state. The tests read both sides, the text on the
 * button and the stored hint.
 */
#include "battleview/hud/AIHintPanels.h"

#include "account/Player.h"
#include "battle/abilities/Ability.h"
#include "battle/units/Character.h"
#include "battle/units/CharacterAIHints.h"
#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "ui/Widgets.h"

namespace corvane {
namespace {

class AIHintPanelsTest : public PlayerTest {
 protected:
  AIHintPanelsTest() { RegisterWidgets(); }
  template <class Panel>
  Panel& Show(const char* key) {
    engine::Templates::Register<Panel>(key);
    engine::SceneObject& object = engine::Templates::Build(key, nullptr);
    object.SetActive(true);
    return *object.Get<Panel>();
  }
  static std::shared_ptr<Character> Somebody(const char* hero, std::uint64_t id) {
    // The text must describe an existing hero, since a failed creation returns null and is not
    // checked here. The fixed ID keeps the hints of different heroes apart.
    auto made = Character::factoryFromHeroString(hero);
    made->uniqueID = Key(id);
    made->ReloadAbilities();
    return made;
  }
};

TEST_F(AIHintPanelsTest, AbilitiesCanBeLockedAndUnlocked) {
  auto& panel = Show<AbilityLockPanel>("AbilityLockPanel");
  const auto hero = Somebody("knight_fire 5 30 false", 10);
  ASSERT_GE(hero->Abilities.size(), 2u);
  panel.setCharacter(hero);
  // Buttons are numbered from 1 and abilities from 0, so Ability2 stands for Abilities[1] and
  // abilityLocks[1].
  engine::SceneObject& button = *panel.Object().Find("Ability2");
  const auto reads = [&] { return button.GetInChildren<engine::Text>()->GetText(); };
  const std::string name = hero->Abilities[1]->name();
  EXPECT_EQ(reads(), name);
  button.Get<engine::Button>()->Click();
  EXPECT_EQ(reads(), name + "\nX");
  EXPECT_TRUE(CharacterAIHints::Of(hero->uniqueID).abilityLocks[1]);
  button.Get<engine::Button>()->Click();
  EXPECT_EQ(reads(), name);

  // With two abilities left, the third button has nothing to show.
  hero->Abilities.resize(2);
  panel.setCharacter(hero);
  EXPECT_TRUE(button.ActiveSelf());
  EXPECT_FALSE(panel.Object().Find("Ability3")->ActiveSelf());
}

TEST_F(AIHintPanelsTest, OnlyOneTargetCanBeInFocus) {
  auto& panel = Show<FocusTargetPanel>("FocusTargetPanel");
  const auto hero = Somebody("knight_fire 5 30 false", 10);
  const FocusTargetPanel::Team enemies = {Somebody("reedbow_nature 3 8 false", 11),
                                          Somebody("stoker_fire 5 44 false", 12)};
  panel.configure(enemies.size());
  panel.setTeam(enemies);
  panel.setCharacter(hero);
  EXPECT_FALSE(panel.Object().Find("Char3")->ActiveSelf());
  // Gives one sign per enemy in button order, so X- means that the first is marked.
  const auto marked = [&] {
    std::string all;
    for (const char* name : {"Char1", "Char2"})
      all += panel.Object().Find(name)->Find("NameText")->Get<engine::Text>()->GetText().ends_with("\nX") ? 'X' : '-';
    return all;
  };
  const auto tap = [&](const char* name) { panel.Object().Find(name)->Get<engine::Button>()->Click(); };
  EXPECT_EQ(marked(), "--");
  tap("Char1");
  EXPECT_EQ(marked(), "X-");
  // Choosing another enemy moves the mark; tapping the marked one again removes it and empties the
  // stored ID.
  tap("Char2");
  EXPECT_EQ(marked(), "-X");
  EXPECT_EQ(CharacterAIHints::Of(hero->uniqueID).focusTargetID, enemies[1]->uniqueID);
  tap("Char2");
  EXPECT_EQ(marked(), "--");
  EXPECT_TRUE(CharacterAIHints::Of(hero->uniqueID).focusTargetID.IsEmpty());
}

}  // namespace
}  // namespace corvane
