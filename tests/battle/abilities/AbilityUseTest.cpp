/*
 * Lets units use abilities on each other and reads the outcome from lost health, use counts and
 * the returned record. An unmodified strike costs 1000 of 10000 health, which the expected numbers
 * build on, and smaller scales are used where many hits must not kill. Together the tests follow a
 * blow from the choice of target through the number of hits, the power modifiers and the reduction
 * to what is shown.
 */
#include "battle/abilities/SmallBattle.h"

namespace corvane {
namespace {

class AbilityUseTest : public SmallBattle {
 protected:
  static constexpr const char* strike = "<base_damager><standard/></base_damager>";
  // Measured from full health and not from the last blow, so losses add up unless a test restores
  // the health or takes a new unit.
  static float Lost(const BattleEntity& unit) { return unit.getStatValue(StatType::HP) - unit.HP(); }
};

// Each hit costs 10 health at this scale, so the loss divided by 10 is the number of hits. Added
// hits are limited: asking for 10000 more gives 3 + 30 = 33. An unmet crit_count or a proc of 0
// adds none, and without a base damager there is nothing to add to.
TEST_F(AbilityUseTest, StrikesAsOftenAsItsModifiersSay) {
  BattleEntity& knight = Friend();
  const auto damager = [](int hits) {
    return R"(<base_damager><standard primary_scale="0.01" hits=")" + std::to_string(hits) + "\"/></base_damager>";
  };
  const auto more = [](const std::string& attributes) {
    return "<base_damager_mods><addmorehits " + attributes + "/></base_damager_mods>";
  };
  const std::pair<std::string, int> cases[] = {
      {damager(3), 3},
      {damager(3) + more(R"(max_hits="2" cap_at_original_hits="false")"), 5},
      {damager(3) + more(R"(max_hits="2")"), 5},
      {damager(3) + more(R"(max_hits="10000" cap_at_original_hits="false")"), 33},
      {damager(3) + more(R"(max_hits="9" crit_count="1")"), 3},
      {damager(3) + more(R"(max_hits="9" proc="0")"), 3},
      {damager(3) + more(R"(max_hits="9" min_hits_proc="3")"), 4},
      {more(""), 0}};
  for (const auto& [rules, hits] : cases) {
    SCOPED_TRACE(rules);
    BattleEntity& foe = Foe();
    Strike(Give(knight, rules), foe);
    EXPECT_FLOAT_EQ(Lost(foe), static_cast<float>(hits) * 10);
  }
}

// Up to the falloff the reduction works as given. Beyond it, it keeps growing more slowly but
// never passes the cap, so even a value of 1000 leaves some damage.
TEST_F(AbilityUseTest, ReductionCountsInFullOnlyUpToItsFalloff) {
  const float falloff = mission.numbers.damageReductionFalloff;
  const float cap = mission.numbers.damageReductionCap;
  BattleEntity& knight = Friend();
  Ability& ability = Give(knight, strike);
  for (const float reduction : {0.0f, falloff / 2, falloff, falloff + 0.1f, 1.0f, 2.0f, 1000.0f}) {
    BattleEntity& foe = Foe();
    foe.SetStatBaseValue(StatType::DamageReduction, reduction);
    Strike(ability, foe);
    // An unreduced strike costs 1000, so the missing share is the reduction that took effect.
    const float effective = 1 - Lost(foe) / 1000;
    if (reduction <= falloff)
      EXPECT_NEAR(effective, reduction, 1e-5f);
    else
      EXPECT_TRUE(effective > falloff && effective <= cap && effective < reduction) << reduction << ' ' << effective;
  }
}

TEST_F(AbilityUseTest, AreaHitsStrikeTheWholeSideAndAGuardTwice) {
  BattleEntity& knight = Friend();
  BattleEntity& foe = Foe();
  BattleEntity& neighbour = Foe();
  BattleEntity& guardian = Foe();
  CombatEffect& guard =
      CombatEffect::factory(mission, &guardian, neighbour, {.type = EffectType::Guarded, .duration = 3});
  // The guard must be in place before the strike, or the neighbour would take its own damage.
  ASSERT_TRUE(neighbour.addEffect(mission, &guardian, guard, show, nullptr));
  Ability& sweep = Give(knight, R"(<base_damager><standard aoe="1"/></base_damager>)");
  const auto record = Strike(sweep, foe);
  EXPECT_EQ(Lost(foe), 1000);
  EXPECT_EQ(Lost(neighbour), 0);
  // The guardian takes its own 1000 and the 1000 meant for the neighbour. The record counts both,
  // hence 3000 in total, and the whole sweep is one use.
  EXPECT_EQ(Lost(guardian), 2000);
  EXPECT_EQ(record->totalDamage(), 3000);
  EXPECT_EQ(sweep.uses, 1);
}

TEST_F(AbilityUseTest, AnAttackOnAFriendGoesToAnEnemyUnlessConfused) {
  BattleEntity& knight = Friend();
  BattleEntity& ally = Friend();
  Ability& ability = Give(knight, strike);
  Strike(ability, ally);
  // Without a valid target the strike is dropped and does not count as a use.
  EXPECT_EQ(ability.uses, 0) << "there was no enemy";
  BattleEntity& foe = Foe();
  Strike(ability, ally);
  EXPECT_EQ(Lost(ally), 0);
  EXPECT_EQ(Lost(foe), 1000);
  // Confusion switches off the redirection, so the same call that hit the foe before now hits the
  // ally.
  Put(EffectType::Confuse, knight);
  Strike(ability, ally);
  EXPECT_EQ(Lost(ally), 1000);
}

TEST_F(AbilityUseTest, TheLastUnitStruckByRandomHitsIsTheTarget) {
  BattleEntity& foe = Foe();
  Foe();
  Ability& ability = Give(Friend(), R"(<base_damager><standard primary_scale="0.01" hits="2"/></base_damager>
                                       <base_damager_mods><randomhits/></base_damager_mods>)");
  // The choice is random between two foes, so it is repeated. Twenty rounds of two hits cost at
  // most 400 health, too little to kill either foe.
  for (int i = 0; i < 20; ++i) {
    const auto record = Strike(ability, foe);
    EXPECT_EQ(record->originalTarget, record->lastTargetStruck);
  }
}

// The effect is applied directly, without a strike, and brings its own hit_fx. Exactly one call
// with the flag set is expected; a second call would fail the comparison too.
TEST_F(AbilityUseTest, TheImpactOfAnEffectWaitsForItsOwnProjectile) {
  struct Hits : Show {
    void PlayHits(std::span<const std::shared_ptr<const AbilityHitData>>, const BattleEntity&, const BattleEntity&,
                  bool ownEvents) override {
      areAwaited.push_back(ownEvents);
    }
    std::vector<bool> areAwaited;
  } shown;
  BattleEntity& hero = Friend();
  BattleEntity& foe = Foe();
  Ability& ability =
      Give(hero, R"(<secondary_effects><standard effect="speed_debuff"><hit_fx><melee/></hit_fx></standard>
                                   </secondary_effects>)");
  ability.applyEffect(mission, *ability.rules().SecondaryEffects.at(0), hero, foe, shown, nullptr);
  EXPECT_EQ(shown.areAwaited, std::vector{true});
}

TEST_F(AbilityUseTest, ModifiersChangeThePower) {
  BattleEntity& knight = Friend();
  BattleEntity& foe = Foe();
  BattleEntity& second = Foe();
  BattleEntity& third = Foe();
  // All three enemies carry the debuff, so a modifier with use_mult counts three: 1 + 3 * 0.5
  // gives 2500, against 1500 without it.
  for (BattleEntity* unit : {&foe, &second, &third}) Put(EffectType::ArmorDebuff, *unit);
  Give(knight, R"(<passive_effects><counter_hit/></passive_effects>)").passives.front().counter = 3;
  // The counter rows at the end depend on their order. Three counters at 0.2 give 1600; the first
  // of these rows keeps them, the second uses them up, and the third therefore finds none and
  // stays at 1000. In the row for effect counts, one debuff times 3 is held at 2, which gives
  // 3000.
  const std::pair<const char*, float> cases[] = {
      {R"(<standard damage_mod="0.5"/>)", 1500},
      {R"(<standard damage_mod="0.5" crit_count="1"/>)", 1000},
      {R"(<standard damage_mod="0.5" artifact_required="true"/>)", 1000},
      {R"(<standard damage_mod="0.5"><mods><scaleonstat target_stat="hppercent" target_scale="-1"/></mods></standard>)",
       1000},
      {R"(<basedoneffect effect="armor_debuff" damage_mod="0.5" target_team="target" use_mult="true"/>)", 2500},
      {R"(<basedoneffect effect="armor_debuff" damage_mod="0.5" target_team="target"/>)", 1500},
      {R"(<basedoneffect effect="armor_debuff" damage_mod="0.5" target_char="attacker"/>)", 1000},
      {R"(<basedoneffectcount include_negative_effects="true" count_mult="3" count_max="2" use_mult="true" damage_mod="1"/>)",
       3000},
      {R"(<basedonstat target_stat="hppercent" abs="0.5" damage_mod="1"/>)", 1000},
      {R"(<basedonstat target_stat="hppercent" abs="0.5" threshold_compare="gt" damage_mod="1"/>)", 2000},
      {R"(<basedonstat target_stat="power" threshold_char="attacker" threshold_stat="power" threshold_scale="2" damage_mod="1"/>)",
       2000},
      {R"(<damagescaleonstat primary_stat="power" primary_scale="0.25"/>)", 1250},
      {R"(<damagescaleonstat primary_scale="0" secondary_stat="hp" secondary_stat_source="target" secondary_scale="0.1"/>)",
       2000},
      {R"(<basedoncounter counter_type="hit" primary_scale="0.2" consume_counter="false"/>)", 1600},
      {R"(<basedoncounter counter_type="hit" primary_scale="0.2"/>)", 1600},
      {R"(<basedoncounter counter_type="hit" primary_scale="0.2"/>)", 1000}};
  for (const auto& [mods, damage] : cases) {
    SCOPED_TRACE(mods);
    // The same foe is struck in each row, so its health is restored first to make the loss that of
    // one strike.
    foe.SetCurrentHP(10000);
    Strike(Give(knight, strike + ("<base_damager_mods>" + std::string(mods) + "</base_damager_mods>")), foe);
    EXPECT_NEAR(Lost(foe), damage * 1.0f, 0.01f);
  }

  // The bonus grows by 0.1 for each earlier use of this very ability, so one ability is kept for
  // all three strikes instead of giving a new one each time.
  Ability& habit = Give(
      knight, std::string(strike) + R"(<base_damager_mods><basedonuses primary_scale="0.1"/></base_damager_mods>)");
  for (const float damage : {1000.0f, 1100.0f, 1200.0f}) {
    foe.SetCurrentHP(10000);
    Strike(habit, foe);
    EXPECT_NEAR(Lost(foe), damage, 0.01f);
  }
}

}  // namespace
}  // namespace corvane
