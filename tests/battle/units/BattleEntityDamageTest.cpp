/*
 * Takes health from a knight, gives it back and brings him back from the dead. Hits go through
 * TakeDamage with a packet that carries the amount in and the amount dealt out; healing returns
 * the health really gained. The checks follow the running health, so the order of the calls within
 * a test matters.
 */
#include "battle/effects/FXDataBlocks.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/BattleOfProbes.h"

namespace corvane {
namespace {

class BattleEntityDamageTest : public BattleOfProbes {
 protected:
  // Returns what the unit really took, since TakeDamage lowers the packet's figure when a limit
  // applies.
  float Take(float damage) {
    AttackPacket packet;
    packet.actualDamageDealt = damage;
    knight->TakeDamage(mission, packet, show, "Damage");
    return packet.actualDamageDealt;
  }
  std::int64_t Heal(float amount) {
    return knight->HealDamageWithBattleReport(mission, amount, nullptr, "Heal", show, false, false);
  }

  const std::shared_ptr<Character> knight = Knight();  // with health of 15000 and armour of 450
};

TEST_F(BattleEntityDamageTest, ArmourSoftensHits) {
  struct {
    // The parts fit 300 / (300 + armour left). Penetration of 0.5 leaves 150 of 300 armour, so 300
    // / 450 = 2/3; penetration above 1 leaves none, and negative armour does not add damage.
    float armour, penetration, part;
  } cases[] = {{300, 0, 0.5f}, {300, 0.5f, 2 / 3.0f}, {300, 2, 1}, {-50, 0, 1}, {0, 0, 1}};
  for (const auto& [armour, penetration, part] : cases) {
    knight->SetStatBaseValue(StatType::Armor, armour);
    EXPECT_FLOAT_EQ(knight->GetArmorDamageMod(penetration), part) << armour << ' ' << penetration;
  }
}

TEST_F(BattleEntityDamageTest, ALimitCutsHits) {
  EXPECT_EQ(Take(1200), 1200);
  knight->SetStatBaseValue(StatType::DamageLimit, 500);
  EXPECT_EQ(Take(1200), 500);
  EXPECT_EQ(Take(300), 300);
  // 15000 - 1200 - 500 - 300 = 13000: health falls by the limited amount, not by the amount asked
  // for.
  EXPECT_EQ(knight->HP(), 13000);
  // Negative damage must not work as healing.
  Take(-5);
  EXPECT_EQ(knight->HP(), 13000);
}

TEST_F(BattleEntityDamageTest, HealingStopsAtTheMaximum) {
  Take(100);
  EXPECT_EQ(Heal(250), 100);
  EXPECT_EQ(knight->HP(), 15000);
  Take(100);
  // A negative amount of healing must not work as damage either.
  EXPECT_EQ(Heal(-1), 0);
  EXPECT_EQ(knight->HP(), 14900);
  // Health is 14900 here, so the room up to the maximum is negative and must not turn into a loss.
  knight->SetStatBaseValue(StatType::HP, 10000);
  EXPECT_EQ(Heal(250), 0) << "the maximum is now below the unit's health";
  Take(1e9f);
  EXPECT_EQ(Heal(250), 0) << "the dead are not healed";
  EXPECT_EQ(knight->HP(), 0);
}

TEST_F(BattleEntityDamageTest, CanBeResurrected) {
  CombatEffect& lasting = Make<CombatEffect>(*knight, nullptr, EffectType::Shield);
  CombatEffect& ending = Make<CombatEffect>(*knight, nullptr, EffectType::Stealth);
  CombatEffect& prepared = Make<CombatEffect>(*knight, nullptr, EffectType::Taunt);
  lasting.persistent = true;
  knight->AppendEffect(lasting);
  knight->AppendEffect(ending);
  // This effect is not on the unit yet; Resurrect adds it.
  knight->PostResurrectEffects = {&prepared};

  Take(1e9f);
  // Set by hand, so that the unit counts as dead before it is resurrected.
  knight->Dead = true;
  struct : Show {
    void Play(const BattleEntity&, const BattleEntity&, const FXBaseDataBlock& block) override {
      // Stays true once a material block has been played, whatever follows; for other blocks the
      // cast gives null.
      isTransparent |= dynamic_cast<const MaterialVFXDataBlock*>(&block) != nullptr;
    }
    bool isTransparent = false;
  } stage;
  knight->Resurrect(mission, stage, nullptr);
  EXPECT_FALSE(stage.isTransparent) << "its stealth has ended";
  EXPECT_FALSE(knight->Dead);
  EXPECT_EQ(knight->HP(), 1);
  EXPECT_EQ(knight->getStatValue(StatType::Initiative), 0);
  // The persistent shield and the prepared taunt; the stealth effect is gone.
  EXPECT_EQ(knight->Effects().size(), 2u);
  EXPECT_FALSE(knight->hasEffectOfType(EffectType::Stealth));

  // Unlike Resurrect, which leaves 1 health and no initiative, this restores full health and the
  // starting initiative of 20.
  knight->Respawn(mission, show);
  EXPECT_EQ(knight->HP(), 15000);
  EXPECT_EQ(knight->getStatValue(StatType::Initiative), 20);
  EXPECT_EQ(knight->Effects().size(), 1u);
}

}  // namespace
}  // namespace corvane
