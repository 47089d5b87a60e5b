/*
 * Tests what effects have in common, whatever their type: creation, stacking, critical strength,
 * icons and the content tables behind them. Units and helpers such as Put, Hit and Tick come from
 * SmallFight. The first test takes the types in effectTypeNames through a whole life, from rating
 * to removal. The last two compare the full tables with a deliberately poor set and read the
 * outcome from the log.
 */
#include "battle/effects/SmallFight.h"

#include "battle/effects/EffectIcon.h"
#include "foundation/Json.h"
#include "gamedata/FromGameData.h"

namespace corvane {
namespace {

class CombatEffectTest : public SmallFight {};

TEST_F(CombatEffectTest, EveryTypeCanBeRatedAppliedCopiedTickedAndRemoved) {
  // The factory refuses these with an ArgumentError, except DEBUG_EndBattle, which is skipped
  // without being created.
  const EffectTypes never = {EffectType::LeaderStatEffect, EffectType::PurgedDebuff, EffectType::PurgedBuff,
                             EffectType::None, EffectType::DEBUG_EndBattle};
  for (const auto& [type, name] : effectTypeNames) {
    const EffectRequest request = {.type = type, .duration = 2, .data1 = 1, .forceCrit = true};
    if (never.Has(type)) {
      if (type != EffectType::DEBUG_EndBattle) {
        EXPECT_THROW(CombatEffect::factory(*mission, nullptr, hero(), request), ArgumentError) << name;
      }
      continue;
    }
    // The units are shared by all the types, so death, lost health and leftover effects of the
    // previous type must be undone first.
    for (BattleEntity* unit : mission->allCharacters) {
      unit->Dead = false;
      unit->SetCurrentHP(500);
      unit->ClearEffects(*mission, show, false);
    }
    CombatEffect::evaluateTarget(request, enemy(), hero(), *mission);
    CombatEffect* effect = Put(hero(), request, &enemy());
    ASSERT_TRUE(effect) << name;
    // A null result means that the type is not copied, which is allowed. A copy must keep the type
    // and the forced critical state.
    if (CombatEffect* copy = effect->clone(*mission, ally())) {
      EXPECT_EQ(copy->type, effect->type);
      EXPECT_EQ(copy->critical, effect->critical) << name;
    }
    // The hit can already end an effect, as it does with Sleep. Ticking and purging such an effect
    // must still work.
    Hit(hero(), 10);
    Tick(*effect);
    effect->purgeEffect(*mission, &ally(), nullptr, show, EffectType::None);
    // The list is checked after EffectsDirty, as a purge alone is not taken to have updated it.
    hero().EffectsDirty(*mission, show);
    EXPECT_FALSE(std::ranges::count(hero().Effects(), effect)) << name;
  }
}

TEST_F(CombatEffectTest, LongerEffectsReplaceShorterOnesOfTheirType) {
  // With one effect per type the longer one stays, whichever came first. FocusPoint stacks, so
  // both durations remain. DeathSentence keeps the shorter one: 2 then 3 leaves 2.
  struct {
    EffectType type;
    std::int32_t first, second;
    std::vector<std::int32_t> left;
  } cases[] = {{EffectType::Stun, 2, 2, {2}},          {EffectType::Stun, 3, 2, {3}},
               {EffectType::Stun, 2, 3, {3}},          {EffectType::FocusPoint, 2, 3, {2, 3}},
               {EffectType::DeathSentence, 3, 2, {2}}, {EffectType::DeathSentence, 2, 3, {2}}};
  for (const auto& [type, first, second, left] : cases) {
    Put(hero(), type, first);
    Put(hero(), type, second);
    std::vector<std::int32_t> durations;
    for (const CombatEffect* effect : hero().Effects()) durations.push_back(effect->duration);
    EXPECT_EQ(durations, left) << first << ' ' << second;
    hero().ClearEffects(*mission, show, false);
  }
}

TEST_F(CombatEffectTest, SomeCanBeCritical) {
  // A chance of 1 or forceCrit makes the buff critical. Without an applier the chance has no
  // owner, so the enemy's 1 does not count.
  struct {
    EffectType type;
    float effectChance;
    bool forced, hasApplier, isCritical;
  } cases[] = {{EffectType::PowerBuff, 1, false, true, true},     {EffectType::PowerBuff, 0, false, true, false},
               {EffectType::PowerBuff, 0, true, true, true},      {EffectType::PowerBuff, 1, false, false, false},
               {EffectType::HealOverTime, 1, false, true, false},  // needs a set of equipment
               {EffectType::Stun, 1, false, true, false}};
  for (const auto& [type, effectChance, forced, hasApplier, isCritical] : cases) {
    // Shows that HealOverTime may be critical by its table row, so its false result has another
    // cause than that of Stun.
    ASSERT_EQ(CombatEffect::AttributeOf(type).hasCritEffect, type != EffectType::Stun);
    enemy().SetStatBaseValue(StatType::CritEffectChance, effectChance);
    const CombatEffect& effect =
        CombatEffect::factory(*mission, hasApplier ? &enemy() : nullptr, hero(), {.type = type, .forceCrit = forced});
    EXPECT_EQ(effect.critical, isCritical) << static_cast<int>(type) << effectChance << forced;
  }
}

TEST_F(CombatEffectTest, IconsAreStored) {
  // Being forced makes even a stun critical, although its type has no critical version of its own.
  const CombatEffect& effect = *Put(hero(), {.type = EffectType::Stun, .duration = 60, .forceCrit = true});
  const JsonObject stored = EffectIcon(effect).ToJson();
  EXPECT_EQ(stored.ToJson(), R"({"type":"Stun","icon":"effect_stun","iconValue":"","duration":60,"critical":true})");
  EXPECT_EQ(EffectIcon(stored).ToJson().ToJson(), stored.ToJson());
  // A stored icon without iconValue gets it from the duration, so 7 gives "7", while a duration of
  // 60 gave an empty text above.
  EXPECT_EQ(EffectIcon(JsonObject::Parse(R"({"type": "Stun", "duration": 7, "critical": false})")).iconValue, "7");
  // The first text fails because type names are case-sensitive, the second because duration and
  // critical are required.
  for (const char* bad : {R"({"type": "stun", "duration": 7, "critical": false})", R"({"type": "Stun"})"})
    EXPECT_THROW(EffectIcon(JsonObject::Parse(bad)), Error) << bad;
}

TEST_F(CombatEffectTest, TheContentsTablesAreComplete) {
  SmallHeroes::Use();
  // Capturing starts after the tables are loaded, so only messages of CheckTables are compared.
  const LogLines log;
  CombatEffect::CheckTables();
  EXPECT_EQ(log.Text(), "");
}

TEST_F(CombatEffectTest, MissingRowsAreReportedAndHarmless) {
  // Taunt has no row, the shield row has an unknown polarity and ends early, and one single value
  // of the effects table is present. Each gap must be logged, and lookups must fall back to
  // defaults, such as Neutral for Taunt.
  Use({{"combat_effects", "effectType,effectPolarity,iconPath,enabled\nstun,Negative,icon,false\nshield,Good"},
       {"effects", "effectKey,value\naimDebuff_aimPerc,-20"}});
  const LogLines log;
  CombatEffect::CheckTables();
  EXPECT_TRUE(log.Contain("Combat effect type taunt is missing its EffectTypeAttribute data!"));
  EXPECT_FALSE(log.Contain("type stun is"));
  EXPECT_TRUE(log.Contain("'shield' has the polarity 'Good'"));
  EXPECT_TRUE(log.Contain("missing row 'aimBuff_aimPerc'"));
  EXPECT_EQ(CombatEffect::getEffectPolarity(EffectType::Taunt), EffectPolarity::Neutral);
  EXPECT_TRUE(CombatEffect::isVisualEffect(EffectType::Stun));
  // Stun is disabled and the shield row does not say that it is enabled, so neither is active.
  EXPECT_TRUE(FromGameData<EffectTypeAttributes>()->allActiveEffects().empty());
}

}  // namespace
}  // namespace corvane
