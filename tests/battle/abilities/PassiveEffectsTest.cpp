/*
 * Checks abilities that act by themselves: on being hit, on crossing a health threshold, at the
 * start of a mission, stage or turn, and on a death. Units get passives through Give, the fixture
 * then drives the hooks either with a prepared packet of damage or with the begin calls, and the
 * tests read health, stats, effects and the remaining uses. Since usesLeft goes down by one for
 * each reaction, it serves as the count of reactions. An unlimited passive starts at 100000, which
 * several tests subtract from.
 */
#include "battle/abilities/SmallBattle.h"
#include "battle/units/Passives.h"

namespace corvane {
namespace {

class PassiveEffectsTest : public SmallBattle {
 protected:
  static std::string Passive(const std::string& passive) {
    return "<passive_effects>" + passive + "</passive_effects>";
  }
  // Stat passives and mission buffs take effect with this call, so Give must come first.
  void Begin(BattleEntity& unit) {
    unit.MissionBegin(mission, AreaRestriction::None, *mission.getTeam(unit.teamType), show);
  }
  // Sends a fixed amount of damage through the defending side, without the power calculation of a
  // strike. The order matters: both checks work on the packet before TakeDamage removes the
  // health, so reductions and limits show in the loss.
  void Hit(BattleEntity& unit, BattleEntity& by, float damage, ElementType element = ElementType::None) {
    AttackPacket packet;
    packet.init(by, &unit, element, FactionType::None, nullptr);
    packet.actualDamageDealt = damage;
    unit.CheckDamage(mission, packet, show);
    unit.CheckFinalDamage(mission, packet, show);
    unit.TakeDamage(mission, packet, show, "test");
  }
  static int Count(const BattleEntity& unit, EffectType type) {
    return static_cast<int>(std::ranges::count(unit.Effects(), type, &CombatEffect::type));
  }
};

TEST_F(PassiveEffectsTest, ReactWhenTheirConditionsAreMet) {
  BattleEntity& knight = Friend();
  BattleEntity& foe = Foe();
  // The text ends with the closing tag of the damagereact that the loop opens around the
  // attributes.
  constexpr const char* buff = R"(<effects><standard effect="focuspoint" duration="9"/></effects></damagereact>)";
  struct {
    const char* attributes;
    // The numbers are running totals. With react_threshold="3" the third hit reacts and counting
    // starts again, so the fourth adds nothing. With proc="0" each miss adds 0.5 to the chance,
    // which reaches 1 at the third hit and falls back after the reaction.
    std::vector<int> reactions;  // after each of three hits in one turn, and one in the next
  } cases[] = {{"", {1, 2, 3, 4}},
               {R"(react_threshold="3")", {0, 0, 1, 1}},
               {R"(max_uses="2")", {1, 2, 2, 2}},
               {R"(max_uses_per_turn="1")", {1, 1, 1, 2}},
               {R"(exclude_self="true")", {0, 0, 0, 0}},
               {R"(proc="0" missed_proc_bonus="0.5")", {0, 0, 1, 1}},
               {R"(target_filter="mustHaveDebuff")", {0, 0, 0, 0}},
               {R"(target_team_restrict="enemy_team")", {0, 0, 0, 0}}};
  for (const auto& [attributes, reactions] : cases) {
    SCOPED_TRACE(attributes);
    // Passives of earlier rows would otherwise keep reacting to the hits of this one.
    knight.PassiveAbilities.clear();
    Ability& ability = Give(knight, Passive("<damagereact " + std::string(attributes) + ">" + buff));
    // Taken before the first hit because the starting value differs: it follows max_uses where
    // that is set.
    const std::int32_t all = ability.passives[0].usesLeft;
    for (int blow = 0; blow < 4; ++blow) {
      // The new turn starts before the fourth hit, which lets the row with max_uses_per_turn="1"
      // react a second time.
      if (blow == 3)
        ForEachPassive(knight, Hook::TurnBegin, [&](PassiveUse& use) { use->turnBegin(use, mission, show, nullptr); });
      Hit(knight, foe, 10);
      EXPECT_EQ(all - ability.passives[0].usesLeft, reactions[static_cast<std::size_t>(blow)]) << "blow " << blow + 1;
    }
  }
}

TEST_F(PassiveEffectsTest, AreSilencedByAmnesiaAndByTheirCooldown) {
  BattleEntity& knight = Friend();
  BattleEntity& foe = Foe();
  Ability& ability = Give(knight, "<cooldown>2</cooldown>" + Passive("<damagereact/>"));
  const auto uses = [&] { return 100000 - ability.passives[0].usesLeft; };
  Hit(knight, foe, 1);
  Hit(knight, foe, 1);
  // The first reaction starts the cooldown of the ability, so the second hit goes unanswered.
  EXPECT_EQ(uses(), 1);
  // Clears the cooldown so that amnesia alone can explain the silence after the next hit.
  ability.cooldownRemaining = 0;
  Put(EffectType::Amnesia, knight);
  Hit(knight, foe, 1);
  EXPECT_EQ(uses(), 1);
}

// Health goes from 10000 to 6000, 4000 and 3000. Only the second blow passes the threshold of
// 5000, and being hit again below it does not react.
TEST_F(PassiveEffectsTest, AThresholdOfHealthIsCrossedOnce) {
  BattleEntity& knight = Friend();
  BattleEntity& foe = Foe();
  Ability& ability = Give(knight, Passive(R"(<health_threshold threshold="0.5"/>)"));
  const std::pair<float, int> blows[] = {{4000, 0}, {2000, 1}, {1000, 1}};
  for (const auto& [damage, uses] : blows) {
    Hit(knight, foe, damage);
    EXPECT_EQ(100000 - ability.passives[0].usesLeft, uses);
  }
  // Healing above the threshold arms it again. The next blow ends at exactly 5000, so reaching the
  // threshold counts as crossing it.
  knight.SetCurrentHP(6000);
  Hit(knight, foe, 1000);
  EXPECT_EQ(100000 - ability.passives[0].usesLeft, 2);
}

// A percent_limit of 0.2 allows 2000 of 10000 health per hit. The threshold limit protects a floor
// of 0.3, or 3000 health: from 5000 a hit of 4000 takes only 2000, and from 2500, already under
// the floor, it takes nothing. Without threshold_scale it does not limit the hit.
TEST_F(PassiveEffectsTest, DamageIsReducedAndLimited) {
  struct {
    const char* passive;
    float health;
    float damage;
    float lost;
  } cases[] = {
      {R"(<damage_reduction amt="0.3"/>)", 10000, 1000, 700},
      {R"(<damage_reduction amt="0.3" element_restrict="fire"/>)", 10000, 1000, 700},
      {R"(<damage_reduction amt="0.3" element_restrict="water"/>)", 10000, 1000, 1000},
      {R"(<damage_reduction amt="0.3" target_stat="hppercent" threshold_stat="hppercent"/>)", 10000, 1000, 1000},
      {R"(<damage_limit percent_limit="0.2"/>)", 10000, 5000, 2000},
      {R"(<damage_limit flat_limit="100"/>)", 10000, 5000, 100},
      {R"(<damage_threshold_limit limit="0.3" threshold_scale="1"/>)", 5000, 4000, 2000},
      {R"(<damage_threshold_limit limit="0.3" threshold_scale="1"/>)", 2500, 4000, 0},
      {R"(<damage_threshold_limit limit="0.3"/>)", 5000, 4000, 4000}};
  BattleEntity& foe = Foe();
  for (const auto& [passive, health, damage, lost] : cases) {
    SCOPED_TRACE(passive);
    // Each row takes a new unit, so that passives of different rows do not combine.
    BattleEntity& knight = Friend();
    Give(knight, Passive(passive));
    knight.SetCurrentHP(health);
    Hit(knight, foe, damage, ElementType::Fire);
    EXPECT_NEAR(health - knight.HP(), lost, 0.01f);
  }
}

TEST_F(PassiveEffectsTest, StatsRiseForThePartyAndByOtherStats) {
  BattleEntity& knight = Friend();
  BattleEntity& ally = Friend();
  const char* const passives[] = {
      R"(<statbuff stat="power" perc="0.1"/>)",
      R"(<statbuff stat="power" perc="0.1"/>)",
      R"(<statbuff stat="armor" perc="0.5" party="false" is_additive="true"/>)",
      R"(<statbuff stat="crit" perc="0.05" based_on_xmls="nobody,paladin_fire" use_mult="true"/>)",
      R"(<statbuff stat="aim" perc="0.05" based_on_xmls="nobody"/>)",
      R"(<statmod mod_stat="speed" base_stat="hppercentlost" perc="100"/>)",
      R"(<statmod mod_stat="amp" perc="0.5" max="0.2"/>)",
      R"(<damage_reduction target_char="self" amt="0.25"/>)"};
  // Amp and speed are read before the passives are given, as the later checks are relative to
  // them.
  const float amp = knight.getStatValue(StatType::Amp);
  const float speed = knight.getStatValue(StatType::Speed);
  knight.SetStatBaseValue(StatType::Armor, 100);
  for (const char* passive : passives) Give(knight, Passive(passive));
  Begin(knight);
  // The two buffs compound, 1000 * 1.1 * 1.1 = 1210, and reach the ally too, since party is only
  // switched off for the armor buff.
  EXPECT_NEAR(knight.getStatValue(StatType::Power), 1210, 0.1f);
  EXPECT_NEAR(ally.getStatValue(StatType::Power), 1210, 0.1f);
  EXPECT_NEAR(knight.getStatValue(StatType::Armor), 150, 0.01f);
  // With use_mult the buff counts for each matching unit, here both friends, so 0.05 becomes 0.1.
  // The aim buff names nobody present and stays at 0.
  EXPECT_NEAR(knight.getStatValue(StatType::Crit), 0.1f, 1e-5f);
  EXPECT_EQ(knight.getStatValue(StatType::Aim), 0);
  // The gain is held at the max of 0.2.
  EXPECT_NEAR(knight.getStatValue(StatType::Amp), amp + 0.2f, 1e-5f);
  EXPECT_NEAR(knight.getStatValue(StatType::DamageReduction), 0.25f, 1e-5f);
  EXPECT_NEAR(knight.getStatValue(StatType::Speed), speed, 0.01f);
  knight.SetCurrentHP(4000);
  // This stat follows the current health without another begin call: 60 percent lost times 100 is
  // 0.6 * 100 = 60.
  EXPECT_NEAR(knight.getStatValue(StatType::Speed), speed + 60, 0.01f);
}

TEST_F(PassiveEffectsTest, AddedHealthIsFilledExceptForWoundedUnits) {
  for (const bool isWounded : {false, true}) {
    BattleEntity& knight = Friend();
    Give(knight, Passive(R"(<statmod mod_stat="hp" perc="0.5"/>)"));
    Give(knight, Passive(R"(<statbuff stat="hp" perc="0.1" party="false"/>)"));
    knight.SetCurrentHP(isWounded ? 2000 : 10000);
    // The flag decides whether current health is raised to the new maximum of 10000 * 1.5 * 1.1 =
    // 16500. A wounded unit has it off and keeps its 2000.
    knight.maxHPOnMissionBegin = !isWounded;
    Begin(knight);
    EXPECT_FLOAT_EQ(knight.getStatValue(StatType::HP), 16500);
    EXPECT_FLOAT_EQ(knight.HP(), isWounded ? 2000 : 16500);
  }
}

TEST_F(PassiveEffectsTest, CountersAreShownAndUsedUp) {
  BattleEntity& knight = Friend();
  BattleEntity& foe = Foe();
  Ability& counter = Give(knight, Passive(R"(<counter_hit show_counter="true" counts_down="true" consume_on_react="true"
                                                react_threshold="3"/>)"));
  Ability& strike = Give(foe, R"(<base_damager><standard primary_scale="0.1"/></base_damager>)");
  // Reads the duration of the display effect, which is where the remaining count is shown. The
  // effect must exist, so StageBegin has to run before this is called.
  const auto shown = [&] { return knight.getEffectOfType(EffectType::CounterDisplay)->duration; };
  for (const int stage : {0, 1}) {
    SCOPED_TRACE(stage);
    knight.StageBegin(mission, stage, AreaRestriction::None, show, StageBeginPhase::NeutralBuffs);
    EXPECT_EQ(shown(), 3);
    // The third strike triggers the reaction, which uses up the counter and brings the display
    // back to 3. One reaction in each of the two stages explains the two uses below.
    for (const int left : {2, 1, 3}) {
      Strike(strike, knight);
      EXPECT_EQ(shown(), left);
    }
  }
  EXPECT_EQ(counter.passives[0].usesLeft, 100000 - 2);
}

TEST_F(PassiveEffectsTest, OnlyOnePhoenixIsUsedForADeath) {
  BattleEntity& healer = Friend();
  BattleEntity& knight = Friend();
  BattleEntity& foe = Foe();
  Give(healer, Passive(R"(<phoenix self_only="false" health_perc="0.3"><effects>
                            <standard effect="power_buff" duration="2"/></effects></phoenix>)"));
  Give(healer, Passive(R"(<phoenix self_only="false"/>)"));
  Put(EffectType::ArmorDebuff, knight);
  mission.killCharacter(knight, &foe, show, nullptr);
  // The resurrection is only scheduled at this point. The old debuff is already gone, while the
  // effect of the phoenix waits in PostResurrectEffects.
  EXPECT_TRUE(mission.characterHasSpecialActionType(knight, SpecialActionType::DelayedResurrection));
  EXPECT_TRUE(knight.Effects().empty());
  ASSERT_EQ(knight.PostResurrectEffects.size(), 1u);
  // The second phoenix keeps all its uses, since the first one has already answered this death.
  EXPECT_EQ(healer.PassiveAbilities[1]->passives[0].usesLeft, 100000);
}

TEST_F(PassiveEffectsTest, BuffsAreAppliedInTheirPhase) {
  BattleEntity& knight = Friend();
  BattleEntity& ally = Friend();
  constexpr const char* effects = R"(<effects><standard effect="focuspoint" duration="9"/></effects></buff>)";
  Give(knight, Passive(std::string(R"(<buff target="self_team">)") + effects));
  Give(knight,
       Passive(std::string(R"(<buff target="self" refresh="stage_begin" application_phase="positive">)") + effects));
  Give(knight, Passive(std::string(R"(<buff target="self" refresh="turn_begin">)") + effects));
  Begin(knight);
  EXPECT_EQ(Count(ally, EffectType::FocusPoint), 1);
  const int atBegin = Count(knight, EffectType::FocusPoint);
  // Only the buff without a refresh has been applied so far; the two others wait for a stage or a
  // turn to begin.
  EXPECT_EQ(atBegin, 1);
  knight.StageBegin(mission, 0, AreaRestriction::None, show, StageBeginPhase::Debuffs);
  EXPECT_EQ(Count(knight, EffectType::FocusPoint), 1);
  knight.StageBegin(mission, 0, AreaRestriction::None, show, StageBeginPhase::Buffs);
  // The positive buff arrives with the Buffs phase and not with Debuffs before it. The count stops
  // at 2 because no turn begins here for the third buff.
  EXPECT_EQ(Count(knight, EffectType::FocusPoint), 2);
}

}  // namespace
}  // namespace corvane
