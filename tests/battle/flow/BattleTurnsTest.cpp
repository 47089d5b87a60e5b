/*
 * Runs small hand-built battles through the mission's tick and checks which unit acts when, and
 * what ends, skips or holds up a turn. Units get an attack, a speed and a health of 1e9, so that
 * ordinary blows do not kill them during a test. Units are made first, then beginStage is called,
 * and only then do ticks lead to turns. Actors hooks a recording stagehand into the mission and
 * ticks until enough actions were noted, while other tests read counters, health and simulated
 * time directly.
 */
#include "battle/abilities/SmallBattle.h"

namespace corvane {
namespace {

/// Every unit has one attack, and the order of their turns is recorded.
class BattleTurnsTest : public SmallBattle {
 protected:
  struct Notes : Stagehand {
    explicit Notes(MissionInstance& mission) : mission(mission) {}
    void Play(std::shared_ptr<ShowGroup>) override {
      // With as many noted actors as turns taken there is nothing new, so the scan over all units
      // is skipped.
      if (mission.characterTurnsTaken == static_cast<std::int32_t>(actors.size())) return;
      for (BattleEntity* unit : mission.allCharacters)
        if (unit->ActionsTaken > seen[unit]) {
          // A unit not met before starts at 0 in the map, so its first action counts. Several
          // actions between two steps are noted as one entry.
          seen[unit] = unit->ActionsTaken;
          actors.push_back(unit);
        }
    }
    MissionInstance& mission;
    std::map<BattleEntity*, std::int32_t> seen;
    std::vector<BattleEntity*> actors;
  };

  BattleEntity& With(BattleEntity& unit, float speed, float health = 1e9f) {
    Give(unit, "<base_damager><standard/></base_damager>");
    unit.SetStatBaseValue(StatType::Speed, speed);
    unit.SetStatBaseValue(StatType::HP, health);
    unit.SetCurrentHP(health);
    return unit;
  }
  /// The first units to act.
  std::vector<BattleEntity*> Actors(std::size_t count) {
    // The notes are attached only here, so tests that bring their own stagehand or need none are
    // not disturbed.
    mission.stagehand = notes;
    while (notes->actors.size() < count && mission.IsRunning()) mission.tick();
    // A tick may note more units than asked for, and a battle may end with fewer. The minimum cuts
    // the first case and keeps resize from filling up the second with null pointers.
    notes->actors.resize(std::min(notes->actors.size(), count));
    return notes->actors;
  }
  // The base class is constructed first, so the mission already exists when the notes take a
  // reference to it.
  const std::shared_ptr<Notes> notes = std::make_shared<Notes>(mission);
};

TEST_F(BattleTurnsTest, FasterUnitsActFirst) {
  BattleEntity& slow = With(Friend(), 50);
  BattleEntity& fast = With(Foe(), 90);
  BattleEntity& middle = With(Foe(), 70);
  mission.beginStage();
  // Everyone acts once before the fastest acts again, even at 90 against 50, so six turns are two
  // equal rounds.
  EXPECT_EQ(Actors(6), (std::vector{&fast, &middle, &slow, &fast, &middle, &slow}));
}

TEST_F(BattleTurnsTest, RankDoesNotDecideBetweenEquallyFastUnits) {
  Use({{"rank_stats", "key,maxRankXP,rankmod_speed\nnat5_r1,100\nnat5_r2,200,1.5"}});
  BattleEntity& ranked = With(Friend(), 50);
  BattleEntity& born = With(Foe(), 75);
  born.serial = 1;  // so it would come second if only the line-up decided
  // The second row of the table applies: 50 * 1.5 = 75, the same speed that the other unit has
  // without a rank.
  ranked.Rank = 2;
  ranked.GrowthChanged();
  EXPECT_EQ(ranked.getStatValue(StatType::Speed), born.getStatValue(StatType::Speed));
  mission.beginStage();
  EXPECT_EQ(Actors(2), (std::vector{&born, &ranked}));
}

TEST_F(BattleTurnsTest, DeadAndMotionlessUnitsDoNotBlockTheBattle) {
  BattleEntity& hero = With(Friend(), 50);
  // At speed 500 this unit would be the first to act if dead units were not passed over.
  With(Foe(), 500).Dead = true;
  BattleEntity& foe = With(Foe(), 40);
  // A mod of -1 takes away the whole gain: 10 - 10 = 0, as the CheckInit line below confirms. The
  // battle must still find somebody to act, and 50 goes before 40.
  for (BattleEntity* unit : {&hero, &foe}) Give(*unit, R"(<passive_effects><init_mod mod="-1"/></passive_effects>)");
  EXPECT_EQ(hero.CheckInit(mission, 10, show), 0);
  mission.beginStage();
  EXPECT_EQ(Actors(2), (std::vector{&hero, &foe}));
}

TEST_F(BattleTurnsTest, SpecialActionsComeFirstInTheirOrder) {
  BattleEntity& hero = With(Friend(), 90);
  BattleEntity& friendly = With(Friend(), 80);
  BattleEntity& foe = With(Foe(), 70);
  mission.beginStage();
  const auto queue = [&](BattleEntity& unit, SpecialActionType type) {
    mission.queueSpecialAction({.actionType = type, .activator = &unit, .target = &foe});
  };
  // Queued first but expected third, since the kind of action decides and not the time of queuing:
  // Revenge, then FreeAttack, then FreeAction. The fourth actor is the hero and not the friend,
  // which shows that the second FreeAttack was dropped.
  queue(foe, SpecialActionType::FreeAction);
  queue(friendly, SpecialActionType::FreeAttack);
  queue(friendly, SpecialActionType::FreeAttack);  // counts only once
  queue(hero, SpecialActionType::Revenge);
  queue(hero, SpecialActionType::Noop);
  EXPECT_EQ(mission.specialActionForCharacter(hero), SpecialActionType::Revenge);
  EXPECT_TRUE(mission.characterHasSpecialActionType(hero, SpecialActionType::Noop));
  EXPECT_EQ(mission.specialActionForCharacter(foe), SpecialActionType::FreeAction);
  EXPECT_EQ(Actors(4), (std::vector{&hero, &friendly, &foe, &hero}));
}

TEST_F(BattleTurnsTest, AStunnedUnitCannotCounter) {
  BattleEntity& hero = With(Friend(), 90);
  BattleEntity& foe = With(Foe(), 70);
  mission.beginStage();
  Put(EffectType::Stun, foe);
  // Special actions go before ordinary turns, so the foe would be the first actor here if the stun
  // did not stop it.
  mission.queueSpecialAction({.actionType = SpecialActionType::Counterattack, .activator = &foe, .target = &hero});
  EXPECT_EQ(Actors(1), std::vector{&hero});
}

TEST_F(BattleTurnsTest, BackgroundBattlesHaveATimeLimit) {
  // With 1e9 health on both sides nobody can win in time, so only the time limit can end the loop
  // below.
  With(Friend(), 50);
  With(Foe(), 50);
  mission.beginStage();
  while (mission.IsRunning()) mission.tick();
  EXPECT_EQ(mission.missionResult, QxMission_MissionResult::Timeout);
  EXPECT_EQ(mission.simulatedSeconds(), 181.5f) << "the battle ends after the time limit, not exactly at it";
  EXPECT_TRUE(log.Contain("MissionInstance Timeout"));
}

TEST_F(BattleTurnsTest, EndlessCounterattacksReachTheTimeLimit) {
  struct Endless : Stagehand {
    explicit Endless(MissionInstance& mission) : mission(mission) {}
    void Play(std::shared_ptr<ShowGroup>) override {
      // Each shown step queues the next counterattack, so these actions have to use up simulated
      // time as well, or the limit would never be reached. Both units must be in the battle before
      // a step is shown, as the first two are taken by index.
      mission.queueSpecialAction({.actionType = SpecialActionType::Counterattack,
                                  .activator = mission.allCharacters[0],
                                  .target = mission.allCharacters[1]});
    }
    MissionInstance& mission;
  };
  With(Friend(), 50);
  With(Foe(), 50);
  mission.beginStage();
  mission.stagehand = std::make_shared<Endless>(mission);
  // The bound turns a battle that never ends into a failed expectation instead of a test that
  // hangs.
  for (int i = 0; i < 1000 && mission.IsRunning(); ++i) mission.tick();
  EXPECT_EQ(mission.missionResult, QxMission_MissionResult::Timeout);
}

TEST_F(BattleTurnsTest, ThePlayerChoosesUnlessAnEffectControlsTheUnit) {
  BattleEntity& hero = With(Friend(), 90);
  BattleEntity& foe = With(Foe(), 70);
  mission.autoPlayState = AutoplayState::Off;
  mission.beginStage();
  mission.tick();
  ASSERT_TRUE(mission.acceptingUserClicks());
  // A second tick without a choice must change nothing: the hero's turn stays open and the foe is
  // unhurt.
  mission.tick();
  EXPECT_EQ(foe.HP(), 1e9f) << "the battle waits";
  mission.useActiveCharacter(*hero.Abilities[0], foe);
  EXPECT_LT(foe.HP(), 1e9f);
  mission.tick();
  EXPECT_TRUE(mission.acceptingUserClicks());
  EXPECT_EQ(foe.TurnsTaken, 1);

  mission.useActiveCharacter(*hero.Abilities[0], foe);
  CombatEffect::factory(mission, &foe, hero, {.type = EffectType::Provoke, .duration = 2});
  Put(EffectType::Confuse, hero, 0, 2);
  // Read before the tick, because one tick can run several turns when no choice is needed. More
  // than turns + 1 means that the hero took at least two turns without a click.
  const std::int32_t turns = hero.TurnsTaken;
  mission.tick();
  EXPECT_GT(hero.TurnsTaken, turns + 1) << "the effects make the unit act by itself";
}

TEST_F(BattleTurnsTest, OneTurnBeginsAfterAPause) {
  With(Friend(), 90);
  With(Foe(), 70);
  mission.visualizerAttached = true;
  mission.autoPlayState = AutoplayState::Off;
  mission.beginStage();
  mission.tick();
  const float oneTurn = mission.simulatedSeconds();
  ASSERT_EQ(mission.characterTurnsTaken, 1);

  // The stage is begun anew without a choice for the open turn. While paused, ticks must neither
  // begin a turn nor move the time.
  mission.beginStage();  // the next stage
  mission.SetCombatIsPaused(true);
  for (int i = 0; i < 3; ++i) mission.tick();
  EXPECT_EQ(mission.characterTurnsTaken, 1);
  EXPECT_EQ(mission.simulatedSeconds(), oneTurn);
  mission.SetCombatIsPaused(false);
  // Three ticks begin only one turn, since autoplay is off and that turn then waits for a choice
  // nobody makes. The count goes from 1 to 2 and the time exactly doubles.
  for (int i = 0; i < 3; ++i) mission.tick();
  EXPECT_EQ(mission.characterTurnsTaken, 2);
  EXPECT_EQ(mission.simulatedSeconds(), 2 * oneTurn);
}

TEST_F(BattleTurnsTest, ATurnIsSkippedIfNoTargetIsInReach) {
  BattleEntity& hero = With(Friend(), 90);
  BattleEntity& foe = With(Foe(), 70);
  Put(EffectType::Immutable, foe, 0, 1);
  mission.autoPlayState = AutoplayState::Off;
  mission.beginStage();
  // One tick covers three turns: the hero finds no target and is skipped, the foe acts and its
  // effect runs out, and the hero's second turn waits for the player.
  mission.tick();
  EXPECT_EQ(foe.TurnsTaken, 1);
  EXPECT_EQ(hero.TurnsTaken, 2);
  EXPECT_TRUE(mission.acceptingUserClicks()) << "the foe is in reach again";

  Put(EffectType::Immutable, foe, 0, 1);
  // The attack given by With is ability 0, so this one, which aims at the user's own side, is
  // ability 1.
  Give(hero, "<targetting><standard filter=\"attacker_team\"/></targetting>");
  mission.useActiveCharacter(*hero.Abilities[1], hero);
  mission.tick();
  EXPECT_TRUE(mission.acceptingUserClicks()) << "heroes can still help their own side";
}

TEST_F(BattleTurnsTest, AUnitDiesOnceWhenADeathSentenceEnds) {
  BattleEntity& hero = With(Friend(), 90);
  BattleEntity& mourner = With(Friend(), 10);
  mourner.SetStatBaseValue(StatType::Armor, 100);
  With(Foe(), 50);
  Give(mourner, R"(<passive_effects><deathreact self_only="false" target="self"><effects>
                     <standard effect="stat_boost_bystacks" duration="1" data1="0.5" data2="40" str1="armor" target="self"/>
                   </effects></deathreact></passive_effects>)");
  mission.beginStage();
  Put(EffectType::DeathSentence, hero, 0, 1);
  // Called only to run the battle until a unit has acted; by then the sentence of one turn is
  // over.
  Actors(1);
  EXPECT_TRUE(hero.Dead);
  // One stack adds half of the armor: 100 * 1.5 = 150. A death reported twice would give two
  // stacks and 200.
  EXPECT_FLOAT_EQ(mourner.getStatValue(StatType::Armor), 150) << "one death adds one stack";
}

TEST_F(BattleTurnsTest, AGuardTakesTheBlowMeantForAnother) {
  BattleEntity& hero = With(Friend(), 90);
  BattleEntity& guarded = With(Foe(), 10);
  BattleEntity& guard = With(Foe(), 10);
  // The factory only makes the effect. It has to be accepted by addEffect before it is started,
  // and the guard is passed as the one who causes it.
  CombatEffect& effect = CombatEffect::factory(mission, &guard, guarded, {.type = EffectType::Guarded, .duration = 3});
  ASSERT_TRUE(guarded.addEffect(mission, &guard, effect, show, nullptr));
  effect.start(mission, show, nullptr);
  mission.useAbilityOnTarget(*hero.Abilities[0], hero, guarded);
  EXPECT_EQ(guarded.HP(), 1e9f);
  EXPECT_LT(guard.HP(), 1e9f);
  // Despite its name, the field holds the guard who took the blow, not the unit that was aimed at.
  EXPECT_EQ(mission.currentAttackRecord->originalTarget, &guard);
}

}  // namespace
}  // namespace corvane
