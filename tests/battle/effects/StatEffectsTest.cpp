/*
 * Checks effects that change stats, and what happens to those stats and to health when the effects
 * end. The tests put effects on a unit of the fixture, read the resulting stat, then let the
 * effects run out or clear them and read again. Several involve a second unit, because the giver
 * of an effect, a thief or the team can matter as much as the target.
 */
#include "battle/effects/SmallFight.h"

namespace corvane {
namespace {

class StatEffectsTest : public SmallFight {};

TEST_F(StatEffectsTest, ChangeStatsWhileTheyLast) {
  using enum EffectType;
  const EffectText power("power"), armor("armor");
  // PowerBuff and PowerBuffMult multiply: 1000 * 1.25 * 1.25 = 1562.5. For StatBoostByStacks the
  // duration is the number of stacks. Two effects of 2 stacks make 4, but the first one's limit of
  // 3 holds, so Power rises by 3 * 0.05 to 1150. When str2 differs they do not share that limit,
  // and all 4 stacks count, giving 1200. The additive kind adds plain points, 2 * 50.
  struct {
    std::vector<EffectRequest> effects;
    StatType stat;
    float value;
  } cases[] = {
      {{{.type = PowerBuff}}, StatType::Power, 1250},
      {{{.type = PowerBuffMult}}, StatType::Power, 1250},
      {{{.type = PowerBuff}, {.type = PowerBuffMult}}, StatType::Power, 1562.5f},
      {{{.type = CritBuff}}, StatType::Crit, 0.15f},
      {{{.type = AllStatDebuff}}, StatType::Power, 700},
      {{{.type = AllStatDebuff}}, StatType::HP, 1000},
      {{{.type = Berserk}}, StatType::Power, 1300},
      {{{.type = Stealth}}, StatType::CritResist, 0.5f},
      {{{.type = Fortify}}, StatType::HP, 1200},
      {{{.type = PassivePowerBuff, .data1 = 0.5f}}, StatType::Power, 1500},
      {{{.type = AuraDamage, .data1 = 0.5f}}, StatType::AllDamage, 1.5f},
      // stacks are added up, to at most the first effect's limit
      {{{.type = StatBoostByStacks, .duration = 2, .data1 = 0.05f, .data2 = 3, .str1 = power},
        {.type = StatBoostByStacks, .duration = 2, .data1 = 0.05f, .data2 = 9, .str1 = power}},
       StatType::Power,
       1150},
      {{{.type = StatBoostByStacks, .duration = 2, .data1 = 0.05f, .data2 = 3, .str1 = power},
        {.type = StatBoostByStacks, .duration = 2, .data1 = 0.05f, .data2 = 3, .str1 = power, .str2 = armor}},
       StatType::Power,
       1200},
      {{{.type = StatBoostByStacksAdditive, .duration = 2, .data1 = 50, .data2 = 3, .str1 = power}},
       StatType::Power,
       1100},
      {{{.type = StatDamageAbsolute, .data1 = 50, .str1 = power},
        {.type = StatDamageAbsolute, .data1 = 30, .str1 = power}},
       StatType::Power,
       920},
  };
  for (const auto& [effects, stat, value] : cases) {
    const float before = hero().getStatValue(stat);
    for (const EffectRequest& request : effects) Put(hero(), request);
    EXPECT_FLOAT_EQ(hero().getStatValue(stat), value) << static_cast<int>(effects[0].type);
    hero().ClearEffects(*mission, show, false);
    EXPECT_EQ(hero().getStatValue(stat), before);
  }
}

TEST_F(StatEffectsTest, AmnesiaSuspendsTheEffectsOfAUnit) {
  Put(hero(), {.type = EffectType::PowerBuff, .caresAboutDisenchant = true}, &ally());
  // Amnesia goes on the ally who gave the buff, not on the hero who has it. The buff is silenced
  // rather than removed, so its 1250 returns once Amnesia is cleared.
  Put(ally(), EffectType::Amnesia);
  EXPECT_EQ(hero().getStatValue(StatType::Power), 1000);
  ally().ClearEffects(*mission, show, false);
  EXPECT_EQ(hero().getStatValue(StatType::Power), 1250);
}

TEST_F(StatEffectsTest, InitiativeIsGainedFasterOrSlower) {
  hero().SetStatBaseValue(StatType::InitResist, 0.5f);
  // The gain of 10 follows the speed change: 30 percent less gives 7, 20 percent less gives 8.
  // InitResist enters the critical case alone, where it halves the loss of 2 after the bonus has
  // raised it. A critBonus of 0.5, for example, would give 10 - 2 * 0.5 * 1.5 = 8.5.
  struct {
    EffectType type;
    bool critical;
    float gain;
  } cases[] = {{EffectType::AllStatDebuff, false, 7},
               {EffectType::SpeedBuff, false, 12.5f},
               {EffectType::SpeedDebuff, false, 8},
               {EffectType::SpeedDebuff, true,
                10 - 2 * 0.5f * (1 + CombatEffect::AttributeOf(EffectType::SpeedDebuff).critBonus)}};
  for (const auto& [type, critical, gain] : cases) {
    Put(hero(), {.type = type, .forceCrit = critical});
    EXPECT_FLOAT_EQ(hero().CheckInit(*mission, 10, show), gain) << static_cast<int>(type);
    hero().ClearEffects(*mission, show, false);
  }
}

TEST_F(StatEffectsTest, FortifyAddsHealthUntilItEnds) {
  hero().SetCurrentHP(500);
  CombatEffect* fortify = Put(hero(), EffectType::Fortify, 2);
  // Fortify raises the maximum to 1200 and adds 20 percent of that, 240, to the current 500.
  EXPECT_FLOAT_EQ(hero().HP(), 740);
  EXPECT_FALSE(Put(hero(), EffectType::Fortify, 9)) << "only a stronger effect replaces it";
  hero().SetCurrentHP(1100);
  Tick(*fortify);
  Tick(*fortify);
  // The maximum falls back to 1000 when the effect ends, and the health of 1100 is cut down to it.
  EXPECT_EQ(hero().HP(), 1000);
  Put(hero(), EffectType::Fortify);
  // From full health the added 240 would pass the raised maximum, so it stops at 1200.
  EXPECT_EQ(hero().HP(), 1200);
  hero().ClearEffects(*mission, show, false);  // as between two stages
  EXPECT_EQ(hero().HP(), 1000);
}

TEST_F(StatEffectsTest, AStolenStatGoesToTheThief) {
  hero().SetStatBaseValue(StatType::Speed, 200);
  Put(hero(), {.type = EffectType::StatSteal, .duration = 2, .data1 = 0.3f, .str1 = EffectText("speed")}, &enemy());
  // The steal asks for 0.3 * 200 = 60, but the fixture limits it to 50 percent of the thief's
  // speed of 100, which is 50.
  EXPECT_EQ(hero().getStatValue(StatType::Speed), 150) << "at most half of the thief's own";
  EXPECT_EQ(enemy().getStatValue(StatType::Speed), 150);
  EXPECT_EQ(hero().getEffectOfType(EffectType::StatSteal)->getTextureSource(), "effect_stat_steal_speed");

  hero().SetCurrentHP(950);
  enemy().SetCurrentHP(100);
  CombatEffect* const sip =
      Put(hero(), {.type = EffectType::StatSteal, .duration = 1, .data1 = 0.1f, .str1 = EffectText("hp")}, &enemy());
  // Losing 100 of the maximum cuts the hero from 950 to 900, while the thief gains 100 health.
  EXPECT_EQ(hero().HP(), 900);
  EXPECT_EQ(enemy().HP(), 200);
  Tick(*sip);
  // The maximum is back at 1000 but the lost health is not returned, hence 900 of 1000.
  EXPECT_FLOAT_EQ(hero().getStatValue(StatType::HPPercent), 0.9f);
}

TEST_F(StatEffectsTest, SmallBoostsHaveNoNumber) {
  struct {
    std::int32_t stacks;
    std::string_view number;
  } cases[] = {{1, ""}, {2, "1%"}, {25, "10%"}};
  // One stack is 0.4 percent and rounds to nothing; two make 0.8, shown as 1%, and 25 make 10.
  for (const auto& [stacks, number] : cases) {
    const CombatEffect* boost = Put(hero(), {.type = EffectType::StatBoostByStacks,
                                             .duration = stacks,
                                             .data1 = 0.004f,
                                             .data2 = 99,
                                             .str1 = EffectText("power")});
    EXPECT_EQ(boost->getBillboardValue(), number);
    // Without this, the stacks of one case would be added to those of the next.
    hero().ClearEffects(*mission, show, false);
  }
}

TEST_F(StatEffectsTest, AurasReachTheTeamUntilTheirCarrierDies) {
  Put(hero(), {.type = EffectType::AuraDamage, .duration = 3, .data1 = 0.5f}, &hero());
  EXPECT_FLOAT_EQ(ally().getStatValue(StatType::AllDamage), 1.5f);
  EXPECT_FLOAT_EQ(enemy().getStatValue(StatType::AllDamage), 1);
  Put(hero(), {.type = EffectType::AuraDamageReduction, .duration = 1, .data1 = 0.5f}, &hero());
  // The second aura replaces the first, so the ally loses the damage bonus and gets the new aura's
  // target effect instead.
  EXPECT_FLOAT_EQ(ally().getStatValue(StatType::AllDamage), 1) << "a unit carries one aura";
  EXPECT_TRUE(ally().hasEffectOfType(EffectType::AuraDamageReductionTarget));
  hero().CheckCharacterDied(*mission, hero(), nullptr, show, nullptr);
  EXPECT_TRUE(ally().Effects().empty());
}

}  // namespace
}  // namespace corvane
