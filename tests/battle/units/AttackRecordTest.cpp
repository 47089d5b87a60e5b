/*
 * Sums up what one action did to several units and checks the stats an attack packet starts with.
 * An AttackRecord keeps figures per unit, from which its totals come, and also remembers who was
 * struck last.
 */
#include "battle/units/AttackRecord.h"

#include "battle/units/AttackPacket.h"
#include "battle/units/SmallHeroes.h"

namespace corvane {
namespace {

class AttackRecordTest : public SmallHeroes {};

TEST_F(AttackRecordTest, CountsWhatAnActionDid) {
  // The record is given plain pointers, so these shared pointers have to outlive it.
  const auto attacker = Knight(), enemy = Knight(), ally = Knight();
  enemy->teamType = TeamType::Opponent;
  for (int i = 0; i < 2; ++i) {  // the second record reuses the memory of the first
    AttackRecord record(attacker.get(), nullptr, enemy.get());
    // In the second round these two checks fail if reused memory still shows the figures of the
    // first.
    EXPECT_EQ(record.critCountOnHero(*enemy), 0);
    EXPECT_FALSE(record.getEntryFor(*enemy));

    record.addDamageToHero(*enemy, 100);
    record.addDamageToHero(*enemy, 40);
    record.addToTotalInstantHealed(*ally, 30);
    record.addKilledToHero(*enemy);
    // Reporting the same unit as killed twice still counts as one kill.
    record.addKilledToHero(*enemy);
    record.addCritToHero(*enemy, 2);
    EXPECT_EQ(record.totalDamage(), 140);
    EXPECT_EQ(record.getDamageOnHero(*enemy, true), 140);
    // With false only the latest hit counts, 40; with true both do, 100 + 40.
    EXPECT_EQ(record.getDamageOnHero(*enemy, false), 40);
    EXPECT_EQ(record.totalInstantHeal(), 30);
    EXPECT_EQ(record.totalKills(), 1);
    EXPECT_EQ(record.totalCrits(), 2);
    EXPECT_EQ(record.lastTargetStruck, enemy.get());
    EXPECT_EQ(record.lastEnemyStruck, enemy.get());

    record.addEffectToHero(*enemy, EffectType::Stun, 0.5f);
    record.addEffectToHero(*ally, EffectType::Stun, 1);
    // Three additions on two units give 2 for the type but 3 in total.
    record.addEffectToHero(*ally, EffectType::Stun, 0);
    EXPECT_EQ(record.landedEffectOfTypeCount(EffectType::Stun), 2);
    EXPECT_EQ(record.landedEffectTotalCount(), 3);
    EXPECT_EQ(record.lastTargetStruck, ally.get());
    // The ally was struck last but is on the attacker's side, so the last enemy stays the same.
    EXPECT_EQ(record.lastEnemyStruck, enemy.get());
  }
}

TEST_F(AttackRecordTest, APacketStartsWithTheAttackersStats) {
  const auto knight = Knight();
  AttackPacket packet;
  // These values are leftovers that init has to clear. Power ends at 0 although the knight has
  // some, while the crit chance of 0.5 is the knight's.
  packet.isCritical = true;
  packet.effect.type = EffectType::Stun;
  packet.addToStatValue(StatType::Power, 5);
  packet.init(*knight, nullptr, ElementType::Fire, FactionType::None, nullptr);
  EXPECT_FALSE(packet.isCritical);
  EXPECT_EQ(packet.effect.type, EffectType::None);
  EXPECT_EQ(packet.getStatValue(StatType::Power), 0);
  EXPECT_EQ(packet.getStatValue(StatType::Crit), 0.5f);
  EXPECT_FLOAT_EQ(packet.addToStatValue(StatType::Crit, 0.1f), 0.6f);
}

}  // namespace
}  // namespace corvane
