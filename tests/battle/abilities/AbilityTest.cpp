/*
 * Builds abilities from small XML rules and checks what follows from them before any blow is
 * struck: derived properties, activation, target filtering, the score given to the AI and the
 * description. The tests either construct an Ability directly for a unit or use Give to attach one
 * to it, which matters where abilities affect each other. Most tests walk a table of rules and
 * expected results, with the rules as the trace that names a failing row.
 */
#include "battle/abilities/AbilityActivationRestriction.h"
#include "battle/abilities/SmallBattle.h"
#include "battle/abilities/TargettingFilter.h"
#include "foundation/LocalizationService.h"

namespace corvane {
namespace {

class AbilityTest : public SmallBattle {};

// The initial cooldown is one more than the XML value but no more than the cooldown itself: with a
// cooldown of 3, an initial value of 1 gives 2, 2 gives 3 and 99 is held at 3. Without the tag it
// is 0.
TEST_F(AbilityTest, DerivesItsPropertiesFromItsDefinition) {
  BattleEntity& knight = Friend();
  constexpr const char* reset = R"(<secondary_effects><standard effect="cooldown_reset"/></secondary_effects>)";
  struct {
    std::string rules;
    std::int32_t initialCooldown;
    // One filter is there by default. An empty targetting tag or passive_effects leaves none,
    // while external_effects also makes the ability passive but keeps the default filter.
    std::size_t filters;
    bool passive;
    // This turns false only for a cooldown together with a cooldown_reset effect; the reset alone,
    // in the last row, still allows modification.
    bool allowsCooldownMod;
  } cases[] = {{"<cooldown>3</cooldown>", 0, 1, false, true},
               {"<cooldown>3</cooldown><cooldown_initial>1</cooldown_initial>", 2, 1, false, true},
               {"<cooldown>3</cooldown><cooldown_initial>2</cooldown_initial>", 3, 1, false, true},
               {"<cooldown>3</cooldown><cooldown_initial>99</cooldown_initial>", 3, 1, false, true},
               {"<passive_effects/>", 0, 0, true, true},
               {"<external_effects/>", 0, 1, true, true},
               {"<targetting/>", 0, 0, false, true},
               {std::string("<cooldown>3</cooldown>") + reset, 0, 1, false, false},
               {reset, 0, 1, false, true}};
  for (const auto& [rules, initialCooldown, filters, passive, allowsCooldownMod] : cases) {
    SCOPED_TRACE(rules);
    const Ability ability(Rules(rules), knight, 0, 0);
    EXPECT_EQ(ability.initialCooldown, initialCooldown);
    EXPECT_EQ(ability.rules().TargettingRestrictions->size(), filters);
    EXPECT_EQ(ability.passive, passive);
    EXPECT_EQ(ability.allowsCooldownMod, allowsCooldownMod);
  }
}

// The second friend is dead, yet the fire minimum of 2 is met, so the dead count towards it. The
// last row combines a restriction that holds with one that fails and is inactive: every
// restriction has to hold.
TEST_F(AbilityTest, IsActiveWhereItsRestrictionsAllowIt) {
  BattleEntity& knight = Friend();
  Friend().Dead = true;
  const Team& team = *mission.playerTeam;
  const std::pair<const char*, bool> cases[] = {{R"(<factor factor="fire" min="2"/>)", true},
                                                {R"(<factor factor="fire" min="3"/>)", false},
                                                {"<factor/>", true},
                                                {"<leader/>", false},
                                                {"<artifact/>", false},
                                                {R"(<area area="pvp"/>)", true},
                                                {R"(<area area="mission"/>)", false},
                                                {"<startinactive/>", false},
                                                {R"(<unlock unlock_stars="5"/>)", true},
                                                {R"(<unlock unlock_stars="5" unlock_level="2"/>)", false},
                                                {R"(<unlock unlock_stars="4" unlock_level="9"/>)", true},
                                                {R"(<area area="pvp"/><leader/>)", false}};
  for (const auto& [restriction, isActive] : cases) {
    SCOPED_TRACE(restriction);
    Ability& ability = Give(knight, "<activate_restrictions>" + std::string(restriction) + "</activate_restrictions>");
    // The activation is decided here from the area and the team, so active must be read after this
    // call.
    ability.missionBegin(mission, AreaRestriction::PvPOnly, team, show);
    EXPECT_EQ(ability.active, isActive);
  }
  // More stars than required make the level irrelevant: 4 stars against 3 unlock the ability at
  // level 1 although level 20 is asked for. With equal stars the level counts, as the rows for 5
  // stars show.
  EXPECT_TRUE(
      Ability(Rules(R"(<activate_restrictions><unlock unlock_stars="3" unlock_level="20"/></activate_restrictions>)"),
              knight, 0, 0)
          .isUnlocked(4, 1));
}

// Rules are handed over at the moment the giving ability is attached, to abilities the unit
// already has. That is why late gets nothing although it is named in the list, and why the order
// of the Give calls matters.
TEST_F(AbilityTest, GivesRulesToEarlierAbilitiesOfItsUnit) {
  BattleEntity& knight = Friend();
  Ability& strike = Give(knight, "<ainame>strike</ainame>");
  Ability& other = Give(knight, "<ainame>other</ainame>");
  Give(knight, R"(<external_effects><standard ability_names="strike,late">
                    <hit_effects><heal/></hit_effects>
                    <passive_effects><init_mod mod="0.5"/></passive_effects>
                  </standard></external_effects>)");
  Ability& late = Give(knight, "<ainame>late</ainame>");
  EXPECT_EQ(strike.rules().HitEffects.size(), 1u);
  ASSERT_EQ(strike.passives.size(), 1u);
  // The passive made from the handed-over rules belongs to the ability that received them, not to
  // the one that gave them.
  EXPECT_EQ(strike.passives[0].ability, &strike);
  EXPECT_EQ(strike.passives[0].owner, &knight);
  EXPECT_TRUE(other.rules().HitEffects.empty());
  EXPECT_TRUE(late.rules().HitEffects.empty());
}

TEST_F(AbilityTest, FiltersItsTargets) {
  BattleEntity& knight = Friend();
  BattleEntity& ally = Friend();
  BattleEntity& foe = Foe();
  BattleEntity& hidden = Foe();
  BattleEntity& dead = Foe();
  dead.Dead = true;
  // This foe cannot be resurrected, and neither dead_filter="all" nor dead_filter="dead" lets it
  // through below. Filters that look only at effects can still keep it, as the max_count="0" row
  // does.
  dead.allowResurrect = false;
  Put(EffectType::Stealth, hidden);
  // The speed of 500 makes the sort rows decidable. A sorting filter leaves a single unit rather
  // than an ordered list, and it works on what the filters before it have left.
  hidden.SetStatBaseValue(StatType::Speed, 500);
  // Filters shrink the list they are given, so each row starts from a fresh copy of this one.
  const std::vector<BattleEntity*> everybody = mission.allCharacters;
  using Units = std::vector<BattleEntity*>;
  const std::pair<const char*, Units> cases[] = {
      {R"(<standard filter="enemy"/>)", {&foe, &hidden}},
      {R"(<standard filter="target_team"/>)", {&foe, &hidden}},
      {R"(<standard filter="self_team"/>)", {&knight}},
      {R"(<standard filter="attacker_team_exclusive"/>)", {&ally}},
      {R"(<standard filter="all" dead_filter="all"/>)", {&knight, &ally, &foe, &hidden}},
      {R"(<standard filter="all" dead_filter="dead"/>)", {}},
      {R"(<standard ai_only="true"/>)", everybody},
      {R"(<requirespecificeffect effect="stealth"/>)", {&hidden}},
      {R"(<requirespecificeffect effect="taunt"/>)", {}},
      {R"(<requirespecificeffect effect="taunt" revert="true"/>)", {&foe, &hidden}},
      {R"(<requirenumberofeffects min_count="1" include_positive_effects="true"/>)", {&hidden}},
      {R"(<requirenumberofeffects max_count="0" include_positive_effects="true"/>)", {&knight, &ally, &foe, &dead}},
      {R"(<standard filter="enemy"/><sortbystat stat="speed" sort="gt"/>)", {&hidden}},
      {R"(<sortbystat stat="speed" sort="lt"/>)", {&knight}}};
  for (const auto& [filters, left] : cases) {
    SCOPED_TRACE(filters);
    Units units = everybody;
    Ability(Rules("<targetting>" + std::string(filters) + "</targetting>"), knight, 0, 0)
        .filterTargets(units, mission, false);
    EXPECT_EQ(units, left);
  }

  // Applies one filter directly to a friend and two enemies. The results below depend on the
  // effects put on the hidden unit so far, so these checks cannot be reordered.
  const auto choose = [&](const TargettingFilter& filter) {
    Units units = {&knight, &foe, &hidden};
    filter.filterTargets(units, knight, false);
    return units;
  };
  EXPECT_EQ(choose(TargettingFilter_RemoveStealthedEnemies()), (Units{&knight, &foe}));
  Put(EffectType::Taunt, hidden);
  // Taunt outweighs stealth: the unit has both effects and can be chosen again.
  EXPECT_EQ(choose(TargettingFilter_RemoveStealthedEnemies()), (Units{&knight, &foe, &hidden}));
  // Only enemies are narrowed down to those taunting; the knight stays in the list.
  EXPECT_EQ(choose(TargettingFilter_EnemiesTaunting()), (Units{&knight, &hidden}));
  Put(EffectType::Stun, hidden);
  // A stunned unit no longer taunts, and with no taunting enemy left the filter removes nobody.
  EXPECT_EQ(choose(TargettingFilter_EnemiesTaunting()), (Units{&knight, &foe, &hidden}));
}

TEST_F(AbilityTest, IsRatedForTheAI) {
  BattleEntity& knight = Friend();
  BattleEntity& foe = Foe();
  BattleEntity& second = Foe();
  Ability& strike = Give(knight, "<base_damager><standard/></base_damager>");
  Ability& sweep = Give(knight, R"(<base_damager><standard aoe="1"/></base_damager>)");
  Ability& heal = Give(knight, R"(<secondary_effects><heal heal_stat="power" heal_scale="0.5"/></secondary_effects>)");
  // With two enemies standing the area attack scores 45 against 30 for the single strike.
  EXPECT_EQ(strike.evaluateTarget(mission, foe), 30);
  EXPECT_EQ(sweep.evaluateTarget(mission, foe), 45);
  // The strike would cost 1000 of 10000 health, which leaves 0.9.
  EXPECT_FLOAT_EQ(strike.EstimatedHealthPerc(mission, knight, foe), 0.9f);
  Put(EffectType::Invincibility, foe);
  EXPECT_EQ(strike.evaluateTarget(mission, foe), 0);
  second.SetCurrentHP(0);
  // With one enemy invincible and the other at no health the area attack scores below zero, so a
  // score can be negative and not just 0.
  EXPECT_EQ(sweep.evaluateTarget(mission, foe), -15);

  // The healing score moves in steps rather than in proportion to the wound: 7900 and 6000 health
  // both give 100, 2500 gives 275, and from 8500 upwards there is nothing to gain.
  const std::pair<float, int> byHealth[] = {{8500, 0}, {2500, 275}, {6000, 100}, {9900, 0}, {7900, 100}};
  for (const auto& [health, score] : byHealth) {
    knight.SetCurrentHP(health);
    EXPECT_EQ(heal.evaluateTarget(mission, knight), score) << health;
  }
}

TEST_F(AbilityTest, DescribesWhatItDoes) {
  // The fallback returns the key itself, with a placeholder for some keys, so the expected texts
  // show which key was looked up and which value was filled in.
  Services::Set(std::make_shared<LocalizationService>()).SetLocalizationFallback([](std::string_view key) {
    return std::string(key) + (key.ends_with("_desc") || key == "hurts" || key == "more" ? " {0}" : "");
  });
  BattleEntity& knight = Friend();
  constexpr const char* upgraded = R"(<description>plain</description><dynamic_description>hurts</dynamic_description>
      <dynamic_description_default>1.5</dynamic_description_default><cooldown>3</cooldown>
      <upgrades><cooldownreduce dynamic_attribute="2.25"/><damagereduction amt="0.157" description="more"/></upgrades>)";
  const Ability fresh(Rules(upgraded), knight, 0, 0);
  const Ability better(Rules(upgraded), knight, 1, 0);
  EXPECT_EQ(fresh.GetDescription(false, false, true), "plain");
  EXPECT_EQ(fresh.GetDescription(false, false, false), "hurts 1.5");
  // The one upgrade supplies 2.25 in place of the default 1.5 and lowers the cooldown from 3 to 2.
  // The second upgrade is not reached.
  EXPECT_EQ(better.GetDescription(true, true, false), "hurts 2.25\nability_cooldown_desc 2");
  EXPECT_EQ(
      Ability(Rules(R"(<passive_effects/><activate_restrictions><leader/></activate_restrictions>)"), knight, 0, 0)
          .GetDescription(true, true, false),
      "\nability_passive_desc {0}\nability_leader_active_desc {0}");
  EXPECT_EQ((*fresh.rules().Upgrades)[0]->getName(), "ability_upgrade_name_cooldown_reduce");
  // The amount is cut to two decimals, not rounded: 0.157 becomes 0.15.
  EXPECT_EQ((*fresh.rules().Upgrades)[1]->getName(), "more 0.15");
}

}  // namespace
}  // namespace corvane
