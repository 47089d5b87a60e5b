/*
 * Checks what an ability's secondary effects do with an attack that has already been recorded. Ask
 * parses one effect from text and applies it to two units and to an AttackRecord that the test has
 * filled beforehand. Effects such as heals, shields and debuffs answer with an AttackPacket, whose
 * chance, amount and text are then compared. Transfers, copies and exchanges change the units
 * themselves, so their tests look at the units and the record instead. The last test skips Ask and
 * calls getTargets directly.
 */
#include "battle/abilities/AbilitySecondaryEffect.h"
#include "battle/abilities/SmallBattle.h"
#include "battle/effects/CombatEffect.h"

namespace corvane {
namespace {

class SecondaryEffectsTest : public SmallBattle {
 protected:
  /// Returns the attack packet that an effect asks for. Empty if it fails or does its work itself.
  std::optional<AttackPacket> Ask(const std::string& effect, BattleEntity& attacker, BattleEntity& target,
                                  AttackRecord& record) {
    // The text must hold at least one effect, because front() below reads the first one; further
    // ones would be ignored.
    rules_ = Rules("<secondary_effects>" + effect + "</secondary_effects>");
    AttackPacket packet;
    packet.init(attacker, &target, attacker.Element, attacker.Faction, nullptr);
    // The packet is handed out only when apply returns true. On false it is dropped, but the units
    // and the record may have changed by then.
    const bool isAsked = rules_->SecondaryEffects.front()->apply(attacker, target, packet, mission, show, record);
    return isAsked ? std::optional(packet) : std::nullopt;
  }

 private:
  // Keeps the rules of the latest Ask alive after it returns. The next Ask releases them, so
  // nothing from an earlier call may still point into them.
  std::shared_ptr<const AbilityXML> rules_;
};

TEST_F(SecondaryEffectsTest, AimAndBlockChangeTheChanceOfDebuffs) {
  BattleEntity& knight = Friend();
  BattleEntity& foe = Foe();
  knight.SetStatBaseValue(StatType::Aim, 0.1f);
  foe.SetStatBaseValue(StatType::Dodge, 0.3f);
  // The chance is proc * (1 + aim - dodge). The first case gives 2 * (1 + 0.1 - 0.3) = 1.6, and
  // leaving out aim or dodge gives 2 * 0.7 or 2 * 1.1. The bonuses add to the stats: 2 * (1 + 0.2
  // - 0.7) = 1. An aim of 0.2 also adds to the knight's 0.1 and so cancels the dodge of 0.3. A
  // buff ignores both stats.
  const std::pair<const char*, float> cases[] = {{R"(effect="stun" proc="2")", 1.6f},
                                                 {R"(effect="stun" proc="2" ignore_aim="true")", 1.4f},
                                                 {R"(effect="stun" proc="2" ignore_block="true")", 2.2f},
                                                 {R"(effect="stun" proc="2" bonus_aim="0.1" bonus_block="0.4")", 1},
                                                 {R"(effect="stun" proc="2" aim="0.2")", 2},
                                                 {R"(effect="stun" proc="2" use_aimblock="false")", 2},
                                                 {R"(effect="power_buff" proc="2")", 2}};
  for (const auto& [attributes, chance] : cases) {
    SCOPED_TRACE(attributes);
    AttackRecord record(&knight, nullptr, &foe);
    const auto packet = Ask("<standard " + std::string(attributes) + "/>", knight, foe, record);
    ASSERT_TRUE(packet);
    EXPECT_FLOAT_EQ(packet->actualProcChance, chance);
  }
  // The factor is now 1 + 0.1 - 1.5, which is below zero, so no packet is asked for at all.
  foe.SetStatBaseValue(StatType::Dodge, 1.5f);
  AttackRecord record(&knight, nullptr, &foe);
  EXPECT_FALSE(Ask(R"(<standard effect="stun"/>)", knight, foe, record));
}

TEST_F(SecondaryEffectsTest, SomeNeedCritsOrKills) {
  BattleEntity& knight = Friend();
  BattleEntity& foe = Foe();
  BattleEntity& other = Foe();
  AttackRecord record(&knight, nullptr, &foe);
  // The crits are on a unit that is neither the attacker nor the target of Ask, yet they count: a
  // crit_count of 2 passes and 3 does not. No kill is recorded.
  record.addCritToHero(other, 2);
  const std::pair<const char*, bool> cases[] = {{R"(crit_count="-1")", false}, {R"(crit_count="2")", true},
                                                {R"(crit_count="3")", false},  {R"(kill_count="1")", false},
                                                {R"(kill_count="-1")", false}, {"", true}};
  for (const auto& [attributes, passes] : cases)
    EXPECT_EQ(
        Ask(R"(<standard effect="power_buff" )" + std::string(attributes) + "/>", knight, knight, record).has_value(),
        passes)
        << attributes;
}

TEST_F(SecondaryEffectsTest, AmountsComeFromStatsOrFromTheDamageDone) {
  BattleEntity& knight = Friend();
  BattleEntity& foe = Foe();
  AttackRecord record(&knight, nullptr, &foe);
  // The hits are chosen so that three sums differ: the last hit on the foe is 300, the damage to
  // the foe is 800 and the damage to everyone is 1200.
  record.addDamageToHero(foe, 500);
  record.addDamageToHero(foe, 300);
  record.addDamageToHero(Foe(), 400);
  record.addCritToHero(foe, 2);
  // Heals and shields scale the 800 done to the target, so 0.5 gives 400. A leech takes the last
  // hit, 0.25 * 300 = 75, unless total_damage makes it 0.25 * 800 = 200. For a shield the total
  // means everyone: 0.5 * 1200 = 600. Two crits with a crit_count_mult of 2 make the heal four
  // times as large. A named stat replaces the damage, as in 0.1 * 10000 health of the target for
  // the bomb.
  struct {
    const char* effect;
    EffectType type;
    float amount;
    const char* text;
  } cases[] = {
      {R"(<heal heal_scale="0.5"/>)", EffectType::InstantHeal, 400, ""},
      {R"(<heal heal_scale="0.5" crit_count_mult="2" can_crit="false"/>)", EffectType::InstantHeal, 1600, "nocrit"},
      {R"(<heal heal_scale="0.5" heal_stat="power" can_HOT="false"/>)", EffectType::InstantHeal, 500, "nohot"},
      {R"(<leech data1="0.25"/>)", EffectType::InstantHeal, 75, "nocritnohot"},
      {R"(<leech data1="0.25" total_damage="true" can_crit="true"/>)", EffectType::InstantHeal, 200, "nohot"},
      {R"(<shield shield_scale="0.5"/>)", EffectType::Shield, 400, "false"},
      {R"(<shield shield_scale="0.5" use_total_damage="true" duration_bump_on_damage="true"/>)", EffectType::Shield,
       600, "true"},
      {R"(<bomb damage_stat="hp" damage_stat_source="target" damage_scale="0.1"/>)", EffectType::Bomb, 1000, ""}};
  for (const auto& [effect, type, amount, text] : cases) {
    SCOPED_TRACE(effect);
    const auto packet = Ask(effect, knight, foe, record);
    ASSERT_TRUE(packet);
    EXPECT_EQ(packet->effect.type, type);
    EXPECT_FLOAT_EQ(packet->effect.data1, amount);
    EXPECT_EQ(packet->effect.str1, std::string_view(text));
    EXPECT_EQ(packet->initialPower, 0);
  }
  // Direct damage travels as the power of the packet, 2 * 1000, and not as data1 like the amounts
  // above.
  const auto hit = Ask(R"(<directdamage damage_stat="power" damage_scale="2" no_react="true"/>)", knight, foe, record);
  EXPECT_EQ(hit->initialPower, 2000);
  EXPECT_TRUE(hit->noReact);
  // A dead target gets no heal, although the record still holds the damage done to it.
  foe.Dead = true;
  EXPECT_FALSE(Ask(R"(<heal heal_scale="0.5"/>)", knight, foe, record));
}

TEST_F(SecondaryEffectsTest, DebuffsMoveToAnEnemy) {
  BattleEntity& knight = Friend();
  BattleEntity& ally = Friend();
  BattleEntity& foe = Foe();
  for (const EffectType type : {EffectType::ArmorDebuff, EffectType::PowerDebuff, EffectType::AimDebuff})
    Put(type, ally);
  // The buff must stay behind: of four effects two debuffs leave, so one debuff and this buff
  // remain.
  Put(EffectType::PowerBuff, ally);
  AttackRecord record(&knight, nullptr, &ally);
  // False is the expected answer here, because the transfer moves the debuffs itself and leaves no
  // packet to apply.
  EXPECT_FALSE(Ask(R"(<debufftransfer data1="2" use_aimblock="false"/>)", knight, ally, record));
  EXPECT_EQ(ally.Effects().size(), 2u);
  EXPECT_TRUE(ally.hasEffectOfType(EffectType::PowerBuff));
  EXPECT_EQ(foe.Effects().size(), 2u);
  EXPECT_EQ(record.landedEffectTotalCount(), 2);
  ASSERT_TRUE(record.lastEffectPurgedTransferredOrStolen);

  // This relies on the record of the transfer above: last_stolen refers to the effect which that
  // call stored there.
  Ask(R"(<duplicateeffect data1="1" specific_effects="last_stolen" target_data="self"/>)", knight, knight, record);
  EXPECT_TRUE(knight.hasEffectOfType(record.lastEffectPurgedTransferredOrStolen->type));
}

TEST_F(SecondaryEffectsTest, EffectsAreCopiedAndExchanged) {
  BattleEntity& knight = Friend();
  BattleEntity& foe = Foe();
  BattleEntity& second = Foe();
  Put(EffectType::ArmorDebuff, foe);
  Put(EffectType::PowerBuff, foe);
  AttackRecord record(&knight, nullptr, &foe);
  // A data1 below 1 copies nothing, so 0.9 is not rounded up to one effect.
  Ask(R"(<duplicateeffect data1="0.9" specific_effects="armor_debuff" use_aimblock="false"/>)", knight, foe, record);
  EXPECT_TRUE(second.Effects().empty());
  // Five copies are allowed, but just one effect of the foe matches. It lands on the other foe,
  // and the power buff is not copied.
  Ask(R"(<duplicateeffect data1="5" specific_effects="armor_debuff" use_aimblock="false"/>)", knight, foe, record);
  ASSERT_EQ(second.Effects().size(), 1u);
  EXPECT_EQ(second.Effects()[0]->type, EffectType::ArmorDebuff);

  // Only positive effects are included, so one effect is exchanged although data1 allows two. The
  // armour debuff stays, and the new aim debuff goes to the unit that lost its buff.
  Ask(R"(<transmute data1="2" include_positive_effects="true" use_aimblock="false"><effects>
           <standard effect="aim_debuff" duration="2" use_aimblock="false"/></effects></transmute>)",
      knight, foe, record);
  EXPECT_FALSE(foe.hasEffectOfType(EffectType::PowerBuff));
  EXPECT_TRUE(foe.hasEffectOfType(EffectType::AimDebuff));
  EXPECT_TRUE(foe.hasEffectOfType(EffectType::ArmorDebuff));
}

TEST_F(SecondaryEffectsTest, TransmutedEffectsAreAsStrongAsTheAbility) {
  BattleEntity& foe = Foe();
  Put(EffectType::PowerBuff, foe);
  // The definition includes a base damager because Strike runs the whole ability, whereas Ask
  // applies a single effect.
  Ability& exchange = Give(Friend(), R"(<base_damager><standard/></base_damager><secondary_effects>
      <transmute data1="1" include_positive_effects="true" use_aimblock="false"><effects>
        <standard effect="passive_critbuff" duration="2" data1="0.4"/></effects></transmute>
      </secondary_effects>)");
  // Must be set before the strike. The new buff is scaled by it: 0.4 * 0.5 = 0.2, on top of a crit
  // stat of 0.
  exchange.effectiveness = 0.5f;
  Strike(exchange, foe);
  EXPECT_FLOAT_EQ(foe.getStatValue(StatType::Crit), 0.2f);
}

TEST_F(SecondaryEffectsTest, StatsOfAGroupAreEvenedOut) {
  BattleEntity* const group[] = {&Friend(), &Friend(), &Friend()};
  // Health becomes 2000, 5000 and 8000 with a mean of 5000, and speed 10, 20 and 30 with a mean of
  // 20. The expected initiative of 53.33 is (100 + 40 + 20) / 3, so the first unit's 150 counts as
  // 100, and that unit ends 100 above the others.
  for (int i = 0; i < 3; ++i) {
    group[i]->SetCurrentHP(static_cast<float>(i) * 3000 + 2000);
    group[i]->SetStatBaseValue(StatType::Initiative, std::array{150.0f, 40.0f, 20.0f}[i]);
    group[i]->SetStatBaseValue(StatType::Speed, static_cast<float>(i) * 10 + 10);
  }
  AttackRecord record(group[0], nullptr, group[0]);
  Ask(R"(<normalizehp target="self_team"/>)", *group[0], *group[1], record);
  Ask(R"(<normalizeinit target="self_team"/>)", *group[0], *group[1], record);
  Ask(R"(<normalizestat target="self_team" stat="speed"/>)", *group[0], *group[1], record);
  // Unlike the three calls before it, this one is aimed at a single unit, so only group[1] can no
  // longer be resurrected.
  Ask(R"(<soulcut target="target"/>)", *group[0], *group[1], record);
  for (const BattleEntity* unit : group) {
    EXPECT_NEAR(unit->HP(), 5000, 1);
    EXPECT_NEAR(unit->getStatValue(StatType::Initiative), unit == group[0] ? 153.33f : 53.33f, 0.01f);
    EXPECT_EQ(unit->getStatValue(StatType::Speed), 20);
    EXPECT_EQ(unit->isResurrectable(), unit != group[1]);
  }
}

TEST_F(SecondaryEffectsTest, FindTheirTargets) {
  BattleEntity& knight = Friend();
  BattleEntity& ally = Friend();
  BattleEntity& foe = Foe();
  BattleEntity& weak = Foe();
  BattleEntity& dead = Foe();
  // All and AllNotMe still find the dead unit, while the choices by team leave it out.
  dead.Dead = true;
  dead.SetCurrentHP(0);
  weak.SetCurrentHP(100);
  Put(EffectType::PowerBuff, weak);
  using Units = std::vector<BattleEntity*>;
  AttackRecord record(&knight, nullptr, &foe);
  // The units are compared in order, which is the order they were added in. A count of 0 finds
  // nobody. With a count of 1, sorting by lowest health must pick the weak foe ahead of the one
  // added before it. An unknown word in the data filters nothing.
  struct {
    Targetting targetting;
    std::int32_t count;
    const char* data;
    Units units;
  } cases[] = {{Targetting::All, 9, "", mission.allCharacters},
               {Targetting::AllNotMe, 9, "", {&ally, &foe, &weak, &dead}},
               {Targetting::SelfTeam, 9, "", {&knight, &ally}},
               {Targetting::AttackerTeamNotAttacker, 9, "", {&ally}},
               {Targetting::EnemyTeam, 9, "", {&foe, &weak}},
               {Targetting::TargetTeamNotTarget, 9, "", {&weak}},
               {Targetting::LastEnemyStruck, 9, "", {&foe, &weak}},
               {Targetting::EnemyTeam, 0, "", {}},
               {Targetting::EnemyTeam, 9, "mustHaveBuff", {&weak}},
               {Targetting::EnemyTeam, 9, "mustHaveBuff|speed_buff,aim_buff", {}},
               {Targetting::EnemyTeam, 9, "mustBeHeroType|attack", {&foe, &weak}},
               {Targetting::EnemyTeam, 1, "sort|lowesthealth", {&weak}},
               {Targetting::EnemyTeam, 9, "nonsense", {&foe, &weak}}};
  for (const auto& [targetting, count, data, units] : cases) {
    SCOPED_TRACE(std::string(convertToString(targetting, targettingNames)) + ' ' + data);
    Units found;
    // The target comes before the attacker here, the reverse of the order in Ask.
    getTargets(found, mission, foe, knight, targetting, count, false, TargetData(data), &record);
    EXPECT_EQ(found, units);
  }
}

}  // namespace
}  // namespace corvane
