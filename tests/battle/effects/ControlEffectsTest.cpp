/*
 * Tests effects that decide who may act, who is attacked and who comes back to life. Most tests
 * put an effect on the hero, cause the event it waits for, and ask the unit or the mission for the
 * result. Some effects work as soon as they are put, such as the changes of initiative. Others
 * wait for a hit or for CheckCharacterDied, which tells a unit that somebody has died.
 */
#include "battle/effects/EffectQueries.h"
#include "battle/effects/SmallFight.h"

namespace corvane {
namespace {

class ControlEffectsTest : public SmallFight {};

TEST_F(ControlEffectsTest, HitsWakeButTicksDoNot) {
  // Sleep ends with direct hits and bombs, while damage over time and the damage of sleep itself
  // leave it in place. The full 10 points are dealt in either case.
  struct {
    DamageType type;
    bool wakes;
  } cases[] = {{DamageType::Default, true},
               {DamageType::Bomb, true},
               {DamageType::DamageOverTime, false},
               {DamageType::SleepPercHp, false}};
  for (const auto& [type, wakes] : cases) {
    Put(hero(), EffectType::Sleep);
    EXPECT_FALSE(hero().ActionAllowed(*mission, show));
    EXPECT_EQ(Hit(hero(), 10, type), 10);
    EXPECT_EQ(hero().ActionAllowed(*mission, show), wakes) << static_cast<int>(type);
    // Needed because a unit that was not woken would carry its Sleep into the next case.
    hero().ClearEffects(*mission, show, false);
  }
}

TEST_F(ControlEffectsTest, TheLastProvokerIsAttackedWhileAlive) {
  Put(hero(), EffectType::Provoke, 3, &enemy());
  // The shorter second effect is refused, but the one in place takes over its provoker. From then
  // on the death of the first enemy changes nothing and that of the second ends the effect.
  EXPECT_FALSE(Put(hero(), EffectType::Provoke, 2, &otherEnemy()));
  EXPECT_EQ(ProvokerOf(*hero().getEffectOfType(EffectType::Provoke)), &otherEnemy());
  hero().CheckCharacterDied(*mission, enemy(), nullptr, show, nullptr);
  EXPECT_TRUE(hero().hasEffectOfType(EffectType::Provoke));
  hero().CheckCharacterDied(*mission, otherEnemy(), nullptr, show, nullptr);
  EXPECT_FALSE(hero().hasEffectOfType(EffectType::Provoke));
}

TEST_F(ControlEffectsTest, AWholeTeamCannotHide) {
  Put(hero(), EffectType::Stealth);
  EXPECT_TRUE(hero().hasEffectOfType(EffectType::Stealth));
  // The team has two members, so this would hide the last visible one, and the ally loses the
  // effect at once.
  Put(ally(), EffectType::Stealth);
  EXPECT_FALSE(ally().hasEffectOfType(EffectType::Stealth));
  Put(hero(), EffectType::Taunt);
  EXPECT_FALSE(hero().hasEffectOfType(EffectType::Stealth));

  // The ally can hide now because the taunt has made the hero visible. When the hero dies the ally
  // is the only one left and is revealed.
  Put(ally(), EffectType::Stealth);
  // Health must be zero before the ally is told, so that the hero no longer counts as a visible
  // teammate.
  hero().SetCurrentHP(0);
  ally().CheckCharacterDied(*mission, hero(), nullptr, show, nullptr);
  EXPECT_FALSE(ally().hasEffectOfType(EffectType::Stealth));
}

TEST_F(ControlEffectsTest, TheDeathMarkPassesToTheGuard) {
  Put(hero(), EffectType::DeathMark, 9, &enemy());
  Put(hero(), EffectType::DeathMarkCheck, 1, &enemy());
  // The applier is the guard, so the mark moves to the ally when the guarding begins.
  Put(hero(), EffectType::Guarded, 3, &ally());
  EXPECT_FALSE(hero().hasEffectOfType(EffectType::DeathMark));
  EXPECT_TRUE(ally().hasEffectOfType(EffectType::DeathMark));
}

TEST_F(ControlEffectsTest, TheDeathMarkGoesToATauntingUnit) {
  Put(ally(), EffectType::Taunt);
  // No mark exists yet. The check creates one, and the taunting ally draws it away from the hero
  // whom the check was put on.
  Put(hero(), EffectType::DeathMarkCheck, 1, &enemy());
  EXPECT_TRUE(ally().hasEffectOfType(EffectType::DeathMark));
  EXPECT_FALSE(hero().hasEffectOfType(EffectType::DeathMark));
}

TEST_F(ControlEffectsTest, InitiativeMovesAtOnce) {
  using enum EffectType;
  // An amount of 1 stands for 100 points: 40 + 25 = 65. Resistance weakens a loss, so 90 - 50 * (1
  // - 0.4) = 60. Results stay between 0 and 200. The types with Perc work on the current value, as
  // in 40 * 0.5 = 20, and the large gain of 5 stops at 120, three times the start.
  struct {
    EffectType type;
    float from, amount, resist, to;
  } cases[] = {{InitiativeBuff, 40, 0.25f, 0, 65},     {InitiativeDebuff, 30, 0.5f, 0, 0},
               {InitiativeDebuff, 90, 0.5f, 0.4f, 60}, {InitiativeDebuff, 90, 101, 0.4f, 0},
               {InitiativeBuff, 40, 101, 0, 200},  // the maximum
               {InitiativeBuffPerc, 40, 5, 0, 120},    {InitiativeDebuffPerc, 40, 0.5f, 0, 20}};
  for (const auto& [type, from, amount, resist, to] : cases) {
    hero().SetStatBaseValue(StatType::Initiative, from);
    hero().SetStatBaseValue(StatType::InitResist, resist);
    Put(hero(), {.type = type, .data1 = amount}, &enemy());
    EXPECT_FLOAT_EQ(hero().getStatValue(StatType::Initiative), to) << static_cast<int>(type) << ' ' << amount;
  }
}

TEST_F(ControlEffectsTest, SomeGrantAnExtraAction) {
  using enum EffectType;
  // Each case asks for a different action, so an action left over from an earlier case cannot make
  // a later one pass. Revenge is taken by the applier, the other three by the carrier.
  struct {
    EffectType type;
    SpecialActionType action;
    BattleEntity* activator;
  } cases[] = {{CounterAttack, SpecialActionType::Counterattack, &hero()},
               {Revenge, SpecialActionType::Revenge, &ally()},
               {FreeAttack, SpecialActionType::FreeAttack, &hero()},
               {FreeTurn, SpecialActionType::FreeAction, &hero()}};
  for (const auto& [type, action, activator] : cases) {
    Put(hero(), type, 3, &ally());
    Hit(hero(), 10, DamageType::DamageOverTime);
    const bool answersHits = type == CounterAttack || type == Revenge;
    // Damage over time must not trigger an answer. The two free actions are there already, because
    // putting the effect grants them.
    EXPECT_EQ(mission->characterHasSpecialActionType(*activator, action), !answersHits) << static_cast<int>(type);
    Hit(hero(), 10);
    EXPECT_TRUE(mission->characterHasSpecialActionType(*activator, action)) << static_cast<int>(type);
    hero().ClearEffects(*mission, show, false);
  }
}

TEST_F(ControlEffectsTest, SomeBringBackTheDead) {
  // Health and the Dead flag are separate, so both must be set.
  const auto die = [&] {
    hero().SetCurrentHP(0);
    hero().Dead = true;
  };
  die();
  // The text limits the effect to units with one of these values as AIName. The hero has neither
  // yet and stays dead.
  Put(hero(), {.type = EffectType::Resurrect, .data1 = 0.5f, .str1 = EffectText("orc,elf")});
  EXPECT_TRUE(hero().Dead);
  hero().AIName = "elf";
  Put(hero(), {.type = EffectType::Resurrect, .data1 = 0.5f, .str1 = EffectText("orc,elf")});
  EXPECT_FALSE(hero().Dead);
  // Half of the full health of 1000, plus 1.
  EXPECT_FLOAT_EQ(hero().HP(), 501);

  Put(hero(), {.type = EffectType::PhoenixBuff, .data2 = 0.3f});
  die();
  // The hero is told of its own death. The effect answers by queuing an action and not by reviving
  // the hero on the spot.
  hero().CheckCharacterDied(*mission, hero(), nullptr, show, nullptr);
  EXPECT_TRUE(mission->characterHasSpecialActionType(hero(), SpecialActionType::DelayedResurrection));
}

}  // namespace
}  // namespace corvane
