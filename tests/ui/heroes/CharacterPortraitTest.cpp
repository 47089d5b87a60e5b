/*
 * Checks hero portraits and the experience panel by building each widget on a test stage and
 * comparing the parts a player would see. The fixture installs a small set of words, heroes and
 * level thresholds as shared state, and takes game data and services down again afterwards. A test
 * builds its widget with Build, hands it a hero, recipe or reward, lets the driver run where the
 * change takes time, and reads the result through Shown.
 */
#include "battle/units/Character.h"
#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Text.h"
#include "features/heroes/CharacterPortraitRankup.h"
#include "gamedata/GameData.h"
#include "protocol/reward.h"
#include "support/LogLines.h"
#include "support/SmallGameData.h"
#include "support/TestPlayer.h"
#include "ui/Widgets.h"
#include "ui/Words.h"
#include "ui/heroes/RewardWindowCharacterPanel.h"

namespace corvane {
namespace {

class CharacterPortraitTest : public engine::Stage {
 protected:
  CharacterPortraitTest() {
    SpeakWords({{"label_number", "{0}"},
                {"currency_value", "{0}"},
                {"hero_level", "{0}"},
                {"natstars_5", "five"},
                {"fusion_rankup_wildcard", "*"},
                {"fusion_rankup_wildcard_amount", "{0}"},
                {"fusion_rankup_wildcard_amount_use", "Use {0}"},
                {"reward_character_xp", "+{0}"},
                {"reward_character_xp_levelup", "Level up!"},
                {"reward_character_xp_max", "Max"}});
    // The fourth column marks book as an experience hero and the fifth marks page as a skill hero,
    // while squire is neither. At one star the thresholds 0, 10, 30 and 60 make 10 XP level 2, 35
    // XP level 3 and 65 XP level 4, the highest.
    GameData::SetCurrent(SmallGameData({
        {"heroes", "heroKey,element,natStars,xpHero,skillHero\nsquire,fire,1\nbook,fire,1,TRUE\npage,fire,1,,TRUE"},
        {"hero_stars", "stars,starCount,maxLevel\n0,0,1\n1,1,4"},
        {"hero_levels", "starsAndLevel,xpRequired\n1_1,0\n1_2,10\n1_3,30\n1_4,60"},
        {"game_defs", R"({"max_hero_level": 4, "max_hero_level_xp": 4, "xp_gain_anim_frames": 30})"},
    }));
    RegisterWidgets();
  }
  ~CharacterPortraitTest() override {
    // Game data is global, so it is reset here to keep these heroes out of the next test.
    GameData::SetCurrent(nullptr);
    Services::DeleteAll();
  }
  template <class Widget>
  Widget& Build(const char* key) {
    engine::Templates::Register<Widget>(key);
    engine::SceneObject& object = engine::Templates::Build(key, &root);
    object.SetActive(true);
    return *object.Get<Widget>();
  }
  /// Returns the visible parts, with the text of those that have one.
  static std::string Shown(engine::Component& widget, std::initializer_list<const char*> parts) {
    std::string shown;
    for (const char* name : parts) {
      const engine::SceneObject& part = *widget.Object().Find(name);
      if (!part.ActiveInTree()) continue;
      const auto* text = part.Get<engine::Text>();
      // A visible text part that is empty still adds its separator, so level 3 followed by two
      // empty texts gives "3" and two trailing spaces.
      shown += (shown.empty() ? "" : " ") + (text ? text->GetText() : name);
    }
    return shown;
  }
  // The default of 10 XP is exactly the threshold of level 2 at one star. Each hero gets a new
  // random key, so two heroes of the same kind still count as different ones.
  static std::shared_ptr<Character> Hero(const char* key, std::int64_t xp = 10) {
    auto hero = Character::factoryBaseCharacterWithLevel(key, {.stars = 1}, QxGukey::NewRandom());
    hero->XP = xp;
    return hero;
  }
  const LogLines log;  // collects warnings about heroes without abilities
};

TEST_F(CharacterPortraitTest, MaterialsHideStatsThatDoNotMatter) {
  auto& portrait = Build<CharacterPortraitContainer>("CharacterPortraitContainer");
  const auto shown = [&](const char* key) {
    portrait.setCharacter(key ? Hero(key) : nullptr);
    return Shown(portrait, {"starsWidget", "levelText", "factorImage", "characterImage"});
  };
  EXPECT_EQ(shown("squire"), "starsWidget 2 factorImage characterImage");
  EXPECT_EQ(shown("book"), "starsWidget factorImage characterImage");
  EXPECT_EQ(shown("page"), "characterImage");
  EXPECT_EQ(shown(nullptr), "");
  // Parts hidden for the earlier heroes and for null must come back on the same portrait.
  EXPECT_EQ(shown("squire"), "starsWidget 2 factorImage characterImage");
}

TEST_F(CharacterPortraitTest, BarracksShowTheLastHeroGivenWithinTwoFrames) {
  const TestPlayer player;
  auto& portrait = Build<CharacterPortraitContainer_Barracks>("CharacterPortraitContainer_CharacterChooser");
  const auto last = Hero("squire");
  portrait.setCharacter(Hero("book"));
  driver.Step();
  portrait.setCharacter(last);
  driver.Step();
  // After two steps neither hero has been set: the portrait waits, and a request made in the
  // meantime replaces the one before.
  EXPECT_EQ(portrait.GetCharacter(), nullptr);
  driver.RunFor(0.1);
  EXPECT_EQ(portrait.GetCharacter(), last);
  // A request made while the portrait is inactive must still take effect once it is active again;
  // here null clears the hero.
  portrait.Object().SetActive(false);
  portrait.setCharacter(nullptr);
  portrait.Object().SetActive(true);
  driver.RunFor(0.1);
  EXPECT_EQ(portrait.GetCharacter(), nullptr);
}

TEST_F(CharacterPortraitTest, ARecipeShowsItsRequirementsOrAWildcard) {
  const TestPlayer player;
  auto& slot = Build<CharacterPortraitContainer_Clickable_Rankup>("CharacterPortraitContainer_Clickable_Rankup");
  const auto ask = [&](const char* requirement) {
    slot.setRecipe(RankFusionHelper::RecipeCell::FactoryFromRequirement(requirement, nullptr));
  };
  const auto shown = [&] {
    return Shown(slot, {"h_container", "h_natstars", "h_level", "h_starRankWidget", "h_useWildcardButton",
                        "h_wildcardPortrait", "h_wildcardCurrencyCost"});
  };
  ask("jam natstars:5 rankunlocked");
  EXPECT_EQ(shown(), "h_container five 60 h_starRankWidget") << "unknown requirements are left out";
  EXPECT_TRUE(log.Contain("Nothing shows the requirement 0"));
  slot.SetWildcarded(true);
  EXPECT_TRUE(log.Contain("Wildcard set for non-wildcardable recipe"));

  // The part after the bar offers a wildcard as an alternative, which brings up the button. Once
  // the wildcard is used, the requirement gives way to its portrait and the cost of 100.
  ask("natstars:5 rankunlocked|wildcard:100");
  EXPECT_EQ(shown(), "h_container five 60 h_starRankWidget h_useWildcardButton");
  slot.SetWildcarded(true);
  EXPECT_EQ(shown(), "h_wildcardPortrait 100");
  // A chosen hero replaces the recipe, so none of the listed parts stay visible.
  slot.setCharacter(Hero("squire"));
  EXPECT_EQ(shown(), "");
}

TEST_F(CharacterPortraitTest, ExperienceRisesThroughLevelsAndContinuesFromThere) {
  auto& panel = Build<RewardWindowCharacterPanel>("RewardWindowCharacterPanel");
  const auto shown = [&] { return Shown(panel, {"levelText", "plusAmtText", "eventText"}); };
  const auto hero = Hero("squire", 35);  // 30 of them are new
  QxReward_RewardDefinition reward;
  reward.heroXPReward = 30;
  panel.setCharacter(hero, reward, true, true);
  // With no hero IDs in the reward, the panel shows the level for the full 35 XP and leaves the
  // other two texts empty.
  EXPECT_EQ(shown(), "3  ") << "another hero received it";

  const auto winner = Hero("squire", 35);
  reward.heroXpUpdatedHeroIDs = {winner->uniqueID};
  panel.setCharacter(winner, reward, true, true);
  // The count starts from the XP before the reward: 35 - 30 = 5 is below 10, so level 1. It ends
  // at 35, which is level 3.
  EXPECT_EQ(shown(), "1 +30 ");
  driver.RunFor(3);
  EXPECT_EQ(shown(), "3 +30 Level up!");
  winner->XP = 65;
  panel.setCharacter(winner, reward, true, true);
  // Now 65 - 30 = 35 starts at level 3, and the level-up text of the last run is cleared. Reaching
  // 65 passes the threshold of 60 for the highest level, so the text becomes Max.
  EXPECT_EQ(shown(), "3 +30 ");
  driver.RunFor(3);
  EXPECT_EQ(shown(), "4 +30 Max");
}

}  // namespace
}  // namespace corvane
