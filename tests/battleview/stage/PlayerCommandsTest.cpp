/*
 * Translates taps on units into orders, depending on the autoplay state. With autoplay off, an
 * ability is chosen first and the next tap on a valid target uses it. While autoplay is active, a
 * tap only marks the enemy the AI should prefer, and while it is paused, heroes are selected and
 * given an action for later. The results are read from the mission and from callbacks that stand
 * in for the screen.
 */
#include "battleview/stage/PlayerCommands.h"

#include "account/Player.h"
#include "battle/abilities/Ability.h"
#include "battle/effects/CombatEffect.h"
#include "battle/flow/BriefStage.h"
#include "battle/flow/ContentBattle.h"
#include "battle/units/HeroAIManager.h"

namespace corvane {
namespace {

/// A battle that waits for the player's commands.
class PlayerCommandsTest : public PlayerTest {
 protected:
  // The mission's visualizer flag, autoplay state and stage are set before beginMission(), so that
  // the battle stops for the player from its first turn. The callbacks just remember the last
  // value they were given.
  PlayerCommandsTest() {
    BattleHost::SetCurrent(nullptr);
    mission.visualizerAttached = true;
    mission.autoPlayState = AutoplayState::Off;
    mission.stagehand = stage;
    mission.beginMission();
    AwaitTurn();
    commands.showArrows = [this](const PlayerCommands::Arrows& shown) { arrows = shown; };
    commands.showOutOfReach = [this](const QxGukey& unit) { outOfReach = unit; };
    commands.showPreferred = [this](const QxGukey& unit) { preferred = unit; };
    commands.showSelected = [this](const QxGukey& unit) { selected = unit; };
  }
  // Alternates between showing what has happened and advancing the battle until it waits for a
  // click. It gives up after 100 rounds, which is why callers check acceptingUserClicks()
  // afterwards.
  void AwaitTurn() {
    for (int i = 0; i < 100 && !mission.acceptingUserClicks(); ++i) {
      stage->ShowAll(mission);
      mission.tick();
    }
  }
  BattleEntity& Enemy(int index) { return *mission.opponentTeam->getAllEntities().at(index); }
  BattleEntity& Hero(int index) { return *mission.playerTeam->getAllEntities().at(index); }

  // The order of these members matters: the mission and the commands are both initialised from the
  // battle, which must exist before them and outlive them.
  ContentBattle battle{3, {"knight_fire 4 30 false", "reedbow_nature 4 30 false"}, "mission_story_1_3"};
  MissionInstance& mission = *battle.instance;
  const std::shared_ptr<BriefStage> stage = std::make_shared<BriefStage>();
  PlayerCommands commands{battle.instance};
  PlayerCommands::Arrows arrows;
  QxGukey preferred, selected, outOfReach;
};

TEST_F(PlayerCommandsTest, AChosenAbilityIsUsedOnTheTappedUnit) {
  ASSERT_TRUE(mission.acceptingUserClicks());
  commands.Click(Enemy(0).uniqueID);
  EXPECT_TRUE(mission.acceptingUserClicks()) << "no ability was chosen";
  commands.Choose(mission.currentlyActiveEntity->Abilities.front()->indexID);
  EXPECT_TRUE(arrows.contains(Enemy(0).uniqueID));
  EXPECT_FALSE(arrows.contains(Hero(0).uniqueID));
  // A tap on a unit without an arrow is refused: the turn is not used up, the unit is reported as
  // out of reach, and the chosen ability remains for the next tap.
  commands.Click(Hero(0).uniqueID);
  EXPECT_TRUE(mission.acceptingUserClicks());
  EXPECT_EQ(outOfReach, Hero(0).uniqueID);
  // An enemy that is normally a valid target becomes unreachable through this effect, although the
  // ability was chosen before it was added.
  Enemy(1).addEffect(mission, nullptr,
                     CombatEffect::factory(mission, nullptr, Enemy(1), {.type = EffectType::Immutable, .duration = 3}),
                     Show::Silent(), nullptr);
  commands.Click(Enemy(1).uniqueID);
  EXPECT_TRUE(mission.acceptingUserClicks());
  EXPECT_EQ(outOfReach, Enemy(1).uniqueID);
  // The ability chosen at the beginning is still in force after two refused taps, and using it
  // ends the turn and removes the arrows.
  commands.Click(Enemy(0).uniqueID);
  EXPECT_FALSE(mission.acceptingUserClicks());
  EXPECT_TRUE(arrows.empty());
}

TEST_F(PlayerCommandsTest, AnAbilityIsChosenForOneTurn) {
  commands.Choose(mission.currentlyActiveEntity->Abilities.front()->indexID);
  // The AI acts for the hero whose ability was chosen, so that choice must end with the turn.
  // Otherwise the tap below would make the next hero attack.
  mission.doAIAction();  // as after a tap on the autoplay button
  AwaitTurn();
  ASSERT_TRUE(mission.acceptingUserClicks());
  commands.Click(Enemy(0).uniqueID);
  EXPECT_TRUE(mission.acceptingUserClicks()) << "the next hero must not use it";
}

TEST_F(PlayerCommandsTest, TheAIPrefersTheEnemyThatWasTapped) {
  mission.autoPlayState = AutoplayState::Active;
  commands.Click(Hero(0).uniqueID);
  EXPECT_FALSE(mission.autoPlayTargettedCharacter);
  commands.Click(Enemy(0).uniqueID);
  EXPECT_EQ(mission.autoPlayTargettedCharacter, &Enemy(0));
  EXPECT_EQ(preferred, Enemy(0).uniqueID);
  // A second tap on the same enemy takes the preference back, and the screen learns of it through
  // an empty ID.
  commands.Click(Enemy(0).uniqueID);
  EXPECT_FALSE(mission.autoPlayTargettedCharacter);
  EXPECT_TRUE(preferred.IsEmpty());
}

TEST_F(PlayerCommandsTest, HeroesTakeOrdersWhileAutoplayIsPaused) {
  mission.autoPlayState = AutoplayState::Paused;
  // An enemy cannot be selected, so without a selected hero this tap has no effect.
  commands.Click(Enemy(0).uniqueID);
  EXPECT_TRUE(selected.IsEmpty());
  commands.Click(Hero(1).uniqueID);
  EXPECT_EQ(selected, Hero(1).uniqueID);
  EXPECT_TRUE(arrows.contains(Enemy(0).uniqueID));
  commands.Click(Enemy(0).uniqueID);
  // The order is only stored with the hero. No ability was chosen, so the first one is used.
  ASSERT_TRUE(Hero(1).CachedAction);
  EXPECT_EQ(Hero(1).CachedAction->baseTarget, &Enemy(0));
  EXPECT_EQ(Hero(1).CachedAction->ability, Hero(1).Abilities.front().get());
  EXPECT_TRUE(arrows.empty());
  // Giving the order ended the selection, so another tap on the enemy must not create an action
  // for the other hero.
  commands.Click(Enemy(0).uniqueID);
  EXPECT_FALSE(Hero(0).CachedAction);
}

}  // namespace
}  // namespace corvane
