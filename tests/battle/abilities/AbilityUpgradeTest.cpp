/*
 * Compares the rules of an ability after a number of upgrades with rules written out by hand. The
 * fixture constructs the ability, copies its resulting rules and turns them back into XML, so that
 * a whole definition is compared at once and an unwanted change to another field shows up too.
 * Further tests cover effects that depend on the number of upgrades, the sharing of upgraded rules
 * between units, and an upgrade that does not fit its ability.
 */
#include "battle/abilities/SmallBattle.h"

namespace corvane {
namespace {

class AbilityUpgradeTest : public SmallBattle {
 protected:
  /// The XML form of the rules that an ability has after that many upgrades.
  static std::string Upgraded(BattleEntity& owner, const std::string& rules, const std::string& upgrades,
                              std::int32_t count = 9) {
    // The default count of 9 is more than the upgrades listed in each case, so all of them are
    // applied; a count beyond the list is accepted.
    const Ability ability(Rules(rules + "<upgrades>" + upgrades + "</upgrades>"), owner, count, 0);
    // This has to be a copy, because units share the upgraded rules and the resets below must not
    // reach them.
    AbilityXML result = ability.rules();
    result.Upgrades.reset();
    // The ability adds a default filter while it is constructed, which the handwritten rules do
    // not have, so the filters are left out of the comparison.
    result.TargettingRestrictions.reset();
    return ToXml(result);
  }
};

TEST_F(AbilityUpgradeTest, EachKindChangesItsRules) {
  BattleEntity& knight = Friend();
  struct {
    // Several rows hold neighbours that must stay as they are: tags are matched with regard to
    // case, so burn changes while Burn and the untagged effect do not, and directdamage reaches
    // the bomb nested in a reaction but not the heal beside it.
    const char* rules;
    // Upgrades in one row add up. The leech is raised by both healscale and leech, 0.5 + 0.25 +
    // 0.25 = 1, while the plain heal gets only the first and ends at 0.75.
    const char* upgrade;
    const char* changed;
  } cases[] = {
      {"<cooldown>4</cooldown>", "<cooldownreduce/><cooldownreduce/>", "<cooldown>2</cooldown>"},
      {R"(<base_damager><standard hits="2"/></base_damager>)",
       R"(<base_damager primary_scale="0.5" armor_penetration="0.25"/><damagerhits/>)",
       R"(<base_damager><standard hits="3" primary_scale="1.5" armor_penetration="0.25"/></base_damager>)"},
      {R"(<base_damager_mods><standard damage_mod="0.5"/><basedonuses crit_mod="0.5" tag="a"/></base_damager_mods>)",
       R"(<base_damager_mod damage_mod="0.25" crit_mod="0.25" proc="-0.5"/>)",
       R"(<base_damager_mods><standard damage_mod="0.75" proc="0.5"/><basedonuses crit_mod="0.75" tag="a" proc="0.5"/></base_damager_mods>)"},
      {R"(<hit_effects><standard data1="0.5" tag="burn"/><standard data1="0.5" tag="Burn"/><standard data1="0.5"/></hit_effects>)",
       R"(<data1 scale="0.25" tags="burn,poison"/>)",
       R"(<hit_effects><standard data1="0.75" tag="burn"/><standard data1="0.5" tag="Burn"/><standard data1="0.5"/></hit_effects>)"},
      {R"(<passive_effects><hitreact tag="x"><effects><bomb/><heal/></effects></hitreact></passive_effects>)",
       R"(<directdamage scale="0.5"/>)",
       R"(<passive_effects><hitreact tag="x"><effects><bomb damage_scale="0.5"/><heal/></effects></hitreact></passive_effects>)"},
      {R"(<secondary_effects><transmute tag="a"><apply_mods><standard tag="b"/></apply_mods><effects><standard tag="b"/></effects></transmute></secondary_effects>)",
       R"(<duration amt="2" tags="b"/>)",
       R"(<secondary_effects><transmute tag="a"><apply_mods><standard tag="b" duration="2"/></apply_mods><effects><standard tag="b" duration="3"/></effects></transmute></secondary_effects>)"},
      {R"(<secondary_effects><leech data1="0.5"/><heal heal_scale="0.5"/><shield/></secondary_effects>)",
       R"(<healscale scale="0.25"/><leech scale="0.25"/><shieldscale scale="0.5"/><targetcount scale="1"/>)",
       R"(<secondary_effects><leech data1="1" target_count="2"/><heal heal_scale="0.75" target_count="2"/><shield shield_scale="0.5" target_count="2"/></secondary_effects>)"},
      {R"(<hit_effects><standard proc="0.5"><proc_mods><artifact mod="0.5"/></proc_mods></standard></hit_effects>)",
       R"(<procchance amt="0.25"/>)",
       R"(<hit_effects><standard proc="0.75"><proc_mods><artifact mod="0.75"/></proc_mods></standard></hit_effects>)"},
      {R"(<passive_effects><statbuff perc="0.5"/><statmod perc="0.5"/><health_threshold tag="z" threshold="0.25"/><damage_reduction/><phoenix health_perc="0.25"/></passive_effects>)",
       R"(<statbuff scale="0.25"/><health_threshold threshold="0.25" tags="none"/><damagereduction amt="0.5"/><effectthreshold amt="0.5"/><phoenix heal_scale="0.25"/>)",
       R"(<passive_effects><statbuff perc="0.75"/><statmod perc="0.75"/><health_threshold tag="z" threshold="0.5"/><damage_reduction amt="0.5" threshold_scale="0.5"/><phoenix health_perc="0.5"/></passive_effects>)"},
      {R"(<hit_effects><heal/></hit_effects>)", R"(<addeffects><hit_effects><shield/></hit_effects></addeffects>)",
       R"(<hit_effects><heal/><shield/></hit_effects>)"}};
  for (const auto& [rules, upgrade, changed] : cases) {
    SCOPED_TRACE(upgrade);
    AbilityXML expected = *Rules(changed);
    // Upgraded rules have a cooldown of at least 0, so a lower value from reading must be raised
    // here before the texts can match. The comparison without upgrades below needs no such step.
    expected.Cooldown = std::max(expected.Cooldown, 0);
    EXPECT_EQ(Upgraded(knight, rules, upgrade), ToXml(expected));
    EXPECT_EQ(Upgraded(knight, rules, upgrade, 0), ToXml(*Rules(rules)));
  }
}

// The minimum is compared with the number of upgrades: 2 upgrades admit only the secondary effect
// with a minimum of 2, and 3 admit both. The hit effect has a minimum of 3 but is present even at
// 0.
TEST_F(AbilityUpgradeTest, SecondaryEffectsWaitForTheirLevelButHitEffectsDoNot) {
  BattleEntity& knight = Friend();
  const std::string rules = R"(<hit_effects><heal upgrade_min="3"/></hit_effects>
                               <secondary_effects><heal upgrade_min="3"/><heal upgrade_min="2"/></secondary_effects>
                               <upgrades><data1/><data1/><data1/><data1/><data1/></upgrades>)";
  const auto xml = Rules(rules);
  const std::pair<int, std::size_t> cases[] = {{0, 0}, {2, 1}, {3, 2}, {9, 2}};
  for (const auto& [upgrades, effects] : cases) {
    const Ability ability(xml, knight, upgrades, 0);
    EXPECT_EQ(ability.rules().SecondaryEffects.size(), effects) << upgrades;
    EXPECT_EQ(ability.rules().HitEffects.size(), 1u);
  }
  // Both temporary abilities live until the comparison is done, so equal addresses mean one shared
  // object and not memory that was used again.
  EXPECT_EQ(&Ability(xml, knight, 2, 0).rules(), &Ability(xml, Foe(), 2, 0).rules()) << "units share the rules";
}

TEST_F(AbilityUpgradeTest, CooldownUpgradesNeedACooldown) {
  // The capture is created before the ability so that messages from its construction are included.
  const LogLines lines;
  const Ability ability(Rules("<upgrades><cooldownreduce/></upgrades>"), Friend(), 1, 0);
  EXPECT_EQ(ability.cooldown(), 0);
  EXPECT_NE(lines.Text().find("cannot be applied to abilities that have no cooldown"), std::string::npos);
}

}  // namespace
}  // namespace corvane
