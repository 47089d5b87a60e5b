/*
 * Tests the rules that adjust an effect before it is applied. Apply mods change the packet they
 * are given, adding to its value, duration, texts and stats, while proc mods only return a number
 * to add to a chance. Both are read from short texts through the Mods struct. They are judged
 * against one prepared fight between hero and enemy, whose record and active effects the fixture
 * sets up. The tables then give one rule text per case together with its expected result.
 */
#include "battle/effects/EffectApplyMod.h"
#include "battle/effects/EffectProcMod.h"
#include "battle/effects/SmallFight.h"
#include "support/DefinitionForms.h"

namespace corvane {
namespace {

// Gives both lists a common root, so that one description serves reading from XML and JSON as well
// as the test that stores them.
struct Mods {
  static constexpr const char* XmlRoot = "mods";
  Rules<EffectApplyMod> apply;
  Rules<EffectProcMod> proc;
  void Describe(Fields& f) {
    f.List("apply_mods", apply, effectApplyModKinds);
    f.List("proc_mods", proc, effectProcModKinds);
  }
};

class EffectModsTest : public SmallFight {
 protected:
  static Mods Read(const std::string& apply, const std::string& proc = "") {
    return FromXml<Mods>("<mods><apply_mods>" + apply + "</apply_mods><proc_mods>" + proc + "</proc_mods></mods>",
                         "mods");
  }
  /// The hero has struck the enemy twice, once critically, with a stun that landed and a silence that did not.
  EffectModsTest() {
    // Landed effects are counted apart from those the enemy carries. The 0 for Silence marks one
    // that did not land, although the enemy carries a Silence from the lines below.
    record.addDamageToHero(enemy(), 5000);
    record.addCritToHero(enemy(), 1);
    record.addEffectToHero(enemy(), EffectType::Stun, 1);
    record.addEffectToHero(enemy(), EffectType::Silence, 0);
    Put(enemy(), EffectType::Stun);
    Put(enemy(), EffectType::Silence);
    // Being persistent keeps it out of the count of negative effects, which is 2 in the tables
    // below and not 3.
    Put(enemy(), EffectType::Weakened)->persistent = true;
    Put(hero(), EffectType::PowerBuff);
  }
  AttackRecord record{&hero(), nullptr, &enemy()};
};

TEST_F(EffectModsTest, SurviveBothStoredForms) {
  for (const Form form : {Form::Xml, Form::Json}) ExpectKept<Mods>(form);
}

TEST_F(EffectModsTest, AJsonLimitOfZeroAllowsNothing) {
  // The second kind counts landed effects. JSON records cannot limit it, so it adds up to 1.
  const std::pair<int, float> cases[] = {{3, 0.5f}, {6, 1.5f}};
  // Both start from 0.5. The limit of 0 leaves the first kind there, while one landed stun times 9
  // is cut to 1 for the second and gives 1.5.
  for (const auto& [kind, data1] : cases) {
    SCOPED_TRACE(kind);
    const Mods mods = FromJson<Mods>(R"({"apply_mods": [{"binder_type": )" + std::to_string(kind) +
                                         R"(, "data1Scale": 9, "data1Max": 0, "includeNegative": true}]})",
                                     "mods");
    AttackPacket packet;
    packet.effect.data1 = 0.5f;
    mods.apply.at(0)->apply(&hero(), enemy(), packet, &record);
    EXPECT_FLOAT_EQ(packet.effect.data1, data1);
  }
}

TEST_F(EffectModsTest, ChangeTheValueAndDurationOfEffects) {
  // Gains are added to a value of 0.5 and a duration of 1. Damage of 5000 * 0.0001 adds 0.5. Two
  // negative effects at 0.1 add 0.2, or 0.15 with that limit, but only the stun has landed, which
  // adds 0.1. The stat case adds 0.125 because the hero's power is 1250 with its buff; the enemy's
  // 1000 would add 0.1. Rules whose condition fails leave the packet alone.
  struct {
    const char* mod;
    float data1;
    std::int32_t duration;
  } cases[] = {
      {R"(<standard data1="0.1"/><standard data1="0.2" duration="2"/>)", 0.8f, 3},
      {R"(<standard data1="0.1" proc="0"/>)", 0.5f, 1},
      {R"(<standard data1="0.1" crit_count="3"/>)", 0.6f, 1},
      {R"(<standard data1="0.1" kill_count="1"/>)", 0.5f, 1},
      {R"(<artifact data1="0.1"/>)", 0.5f, 1},
      {R"(<basedonlevel min_level="2" data1="0.1"/>)", 0.5f, 1},
      {R"(<basedoneffect effect="stun" duration="1"/>)", 0.5f, 2},
      {R"(<basedoneffect effect="stun" duration="1" target_char="attacker"/>)", 0.5f, 1},
      {R"(<basedoneffect_landed effect="stun" duration="1"/>)", 0.5f, 2},
      {R"(<basedoneffect_landed effect="silence" duration="1"/>)", 0.5f, 1},
      {R"(<basedondamage data1_scale="0.0001"/>)", 1, 1},
      {R"(<basedondamage data1_scale="0.001"/>)", 1.5f, 1},  // one at most
      {R"(<basedoneffectcount include_negative_effects="true" data1_scale="0.1"/>)", 0.7f, 1},
      {R"(<basedoneffectcount include_negative_effects="true" data1_scale="0.1" data1_max="0.15"/>)", 0.65f, 1},
      {R"(<basedoneffectcount specific_effects="stun" data1_scale="0.1"/>)", 0.6f, 1},
      {R"(<basedoneffectcount_landed include_negative_effects="true" data1_scale="0.1"/>)", 0.6f, 1},
      {R"(<basedonstat target_stat="power" target_char="self" data1_scale="0.0001"/>)", 0.625f, 1},
      {R"(<basedonuses data1="0.1"/>)", 0.5f, 1}};  // there is no ability
  for (const auto& [mod, data1, duration] : cases) {
    AttackPacket packet;
    packet.effect = {.type = EffectType::Stun, .duration = 1, .data1 = 0.5f};
    // Rules work on the same packet one after another, so the two in the first case add up: 0.5 +
    // 0.1 + 0.2 = 0.8.
    for (const auto& rule : Read(mod).apply) rule->apply(&hero(), enemy(), packet, &record);
    EXPECT_FLOAT_EQ(packet.effect.data1, data1) << mod;
    EXPECT_EQ(packet.effect.duration, duration) << mod;
  }
}

TEST_F(EffectModsTest, TextsAreAdded) {
  AttackPacket packet;
  // Starts as true to show that a rule overwrites the flag. The second rule does not set
  // force_crit, so the last word is false.
  packet.effect.forceCrit = true;
  const Mods mods = Read(R"(<standard str1="a" str2="b" force_crit="true"/><standard str1="c" str2="d" aim="0.5"/>)");
  for (const auto& rule : mods.apply) rule->apply(&hero(), enemy(), packet, &record);
  // The first text gets a comma before each addition, even at the start, whereas the second has
  // commas only between its parts.
  EXPECT_EQ(packet.effect.str1.Text(), ",a,c");
  EXPECT_EQ(packet.effect.str2.Text(), "b,d");
  EXPECT_FALSE(packet.effect.forceCrit);
  EXPECT_EQ(packet.getStatValue(StatType::Aim), 0.5f);
}

TEST_F(EffectModsTest, ChangeTheChanceOfEffects) {
  // The mod is multiplied by the count where there is one: 0.1 * 2 effects * 2 = 0.4, or 0.1 when
  // the count stops at 1. The enemy has full health, which passes a threshold of 1 but not of 0.5.
  // Its power of 1000 is below the hero's 1250, so "lt" holds. The last case has no mod and
  // returns 1000 * 0.001. A condition that fails gives 0.
  struct {
    const char* mod;
    float value;
  } cases[] = {
      {R"(<basedoneffect mod="0.3" effect="stun"/>)", 0.3f},
      {R"(<basedoneffect mod="0.3" effect="stun" kill_count="1"/>)", 0},
      {R"(<basedoneffect mod="0.3" effect="stun" target_char="self"/>)", 0},
      {R"(<basedoneffectcount mod="0.1" include_negative_effects="true" count_mult="2"/>)", 0.4f},
      {R"(<basedoneffectcount mod="0.1" include_negative_effects="true" count_max="1"/>)", 0.1f},
      {R"(<basedonstat mod="0.2" target_stat="hppercent" abs="0.5"/>)", 0},
      {R"(<basedonstat mod="0.2" target_stat="hppercent" abs="1"/>)", 0.2f},
      // both stats are the attacker's
      {R"(<basedonstat mod="0.2" target_char="attacker" target_stat="power" threshold_stat="power" threshold_compare="eq"/>)",
       0.2f},
      {R"(<basedonstat mod="0.2" target_stat="power" threshold_char="attacker" threshold_stat="power" threshold_compare="lt"/>)",
       0.2f},
      {R"(<basedonteammembercount mod="0.2"/>)", 0.2f},
      {R"(<basedonteammembercount mod="0.2" min_count="3"/>)", 0},
      {R"(<basedonteammembercount mod="0.2" min_count="2" max_count="2"/>)", 0.2f},
      {R"(<basedoneffect_landed mod="0.2" effect="stun"/>)", 0.2f},
      {R"(<basedoneffect_landed mod="0.2" effect="silence"/>)", 0},
      {R"(<basedoneffectcount_landed mod="0.2" include_negative_effects="true"/>)", 0.4f},
      {R"(<basedoneffectcount_landed mod="0.2" include_negative_effects="true" use_mult="false"/>)", 0.2f},
      {R"(<basedoneffectcount_landed mod="0.2" effect="stun" include_enemies="false" include_allies="true"/>)", 0},
      {R"(<artifact mod="0.2"/>)", 0},
      {R"(<guardedally mod="0.2"/>)", 0},
      {R"(<immunetoeffect mod="0.2" effect="stun"/>)", 0},
      {R"(<scaleonstat target_stat="power" target_scale="0.001"/>)", 1}};
  // Only the first rule of each text is asked, and the result is returned without touching a
  // packet.
  for (const auto& [mod, value] : cases)
    EXPECT_FLOAT_EQ(Read("", mod).proc.at(0)->getAppliedMod(*mission, &hero(), enemy(), &record), value) << mod;

  // The same rule gave 0.3 in the first case. Amnesia on the attacker switches it off because it
  // is marked as sensitive to disenchanting.
  Put(hero(), EffectType::Amnesia);
  const Mods forgotten = Read("", R"(<basedoneffect mod="0.3" effect="stun" disenchant_sensitive="true"/>)");
  EXPECT_EQ(forgotten.proc.at(0)->getAppliedMod(*mission, &hero(), enemy(), &record), 0);
}

}  // namespace
}  // namespace corvane
