/*
 * Checks effects that make a unit strike at once or change the turns left on its cooldowns. A
 * helper builds an effect for a target, adds it and starts it straight away, so the tests can
 * compare health or cooldowns just before and after one call. The units stay in the battle from
 * one case of a loop to the next.
 */
#include "battle/abilities/SmallBattle.h"

namespace corvane {
namespace {

class ExtraActionEffectsTest : public SmallBattle {
 protected:
  void Start(BattleEntity& on, BattleEntity& by, const EffectRequest& request) {
    CombatEffect& effect = CombatEffect::factory(mission, &by, on, request);
    ASSERT_TRUE(on.addEffect(mission, &by, effect, show, nullptr));
    effect.start(mission, show, nullptr);
  }
};

TEST_F(ExtraActionEffectsTest, ARallyMakesAnAllyStrikeAtOnce) {
  constexpr const char* strike = "<base_damager><standard/></base_damager>";
  BattleEntity& caster = Friend();
  BattleEntity& foe = Foe();
  Give(caster, strike);
  struct {
    bool isAimedAtAlly;
    EffectType state;  // of the new ally; those of earlier cases have acted already
    float damage;
  } cases[] = {{true, EffectType::Taunt, 1000},
               {false, EffectType::Taunt, 1000},
               {true, EffectType::Confuse, 0},
               {false, EffectType::Sleep, 0}};
  for (const auto& [isAimedAtAlly, state, damage] : cases) {
    BattleEntity& ally = Friend();
    Give(ally, strike);
    Put(state, ally);
    // Earlier cases have already hurt the same foe, so the expected damage counts from the health
    // it has now.
    const float before = foe.HP();
    Start(isAimedAtAlly ? ally : foe, caster, {.type = EffectType::Rally});
    EXPECT_FLOAT_EQ(foe.HP(), before - damage) << isAimedAtAlly << static_cast<int>(state);
    EXPECT_EQ(caster.HP(), 10000);
  }
}

TEST_F(ExtraActionEffectsTest, CooldownsChange) {
  BattleEntity& unit = Friend();
  Ability& slow = Give(unit, "<ainame>slow</ainame><cooldown>5</cooldown>");
  Ability& fixed = Give(unit, "<cooldown>5</cooldown><cooldown_mod_allowed>false</cooldown_mod_allowed>");
  Ability& always = Give(unit, "");
  // A decrease stops at 0 (3 off 2 turns) and ignores fractions (1.9 off 2 leaves 1), while a
  // reset restores the full 5. The name "quick" belongs to no ability here, so the 2 turns stay.
  struct {
    EffectType type;
    float change;
    const char* ability;
    std::int32_t left;  // of 2 turns
  } cases[] = {{EffectType::CooldownDecrease, 3, "", 0},
               {EffectType::CooldownDecrease, 1.9f, "slow", 1},
               {EffectType::CooldownDecrease, 1, "quick", 2},
               {EffectType::CooldownIncrease, 9, "", 11},
               {EffectType::CooldownReset, 0, "", 5}};
  for (const auto& [type, change, ability, left] : cases) {
    slow.cooldownRemaining = fixed.cooldownRemaining = 2;
    Start(unit, unit, {.type = type, .data1 = change, .str1 = EffectText(ability)});
    EXPECT_EQ(slow.cooldownRemaining, left) << static_cast<int>(type) << ability;
    EXPECT_EQ(fixed.cooldownRemaining, 2);
    EXPECT_EQ(always.cooldownRemaining, 0);
  }
}

}  // namespace
}  // namespace corvane
