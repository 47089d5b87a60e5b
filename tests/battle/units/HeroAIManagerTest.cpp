/*
 * Checks how a unit picks its ability and target, and how a scripted AI steers that choice.
 * ChooseAction is asked again and again in the same small battle while effects, marks and orders
 * are added, so a step often relies on what earlier steps left behind. The second fixture puts a
 * CharacterAI built from XML on the same hero: its states move on turnBegin, its weights act
 * within ChooseAction, and its triggers run on characterDied.
 */
#include "battle/units/HeroAIManager.h"

#include "battle/abilities/SmallBattle.h"
#include "battle/units/CharacterAI.h"
#include "battle/units/CharacterAIXML.h"

namespace corvane {
namespace {

class HeroAIManagerTest : public SmallBattle {
 protected:
  // The references below are initialised before this body runs, so the hero exists when it gets
  // its first ability.
  HeroAIManagerTest() { Give(hero, "<ainame>blow</ainame><base_damager><standard/></base_damager>"); }

  CharacterActionInfo Choose(BattleEntity* preferred = nullptr) {
    return HeroAIManager::ChooseAction(mission, ShowGroup::Silent(), hero, preferred).value_or(CharacterActionInfo());
  }
  BattleEntity* Target(BattleEntity* preferred = nullptr) { return Choose(preferred).baseTarget; }

  BattleEntity& hero = Friend();
  BattleEntity& first = Foe();
  BattleEntity& second = Foe();
};

// The steps build on one another. The second unit stays the weakest throughout, so a result of
// first shows that something outranked health.
TEST_F(HeroAIManagerTest, ChoosesTheBestTarget) {
  second.SetCurrentHP(4000);
  EXPECT_EQ(Target(), &second) << "the unit with the least health";
  EXPECT_EQ(Target(&first), &first) << "the unit that the player marked";
  mission.lastStageAttackOrder = {{0, 1}};
  EXPECT_EQ(Target(), &first) << "the player's order";
  mission.lastStageAttackOrder = {{7, 0}};
  EXPECT_EQ(Target(), &second) << "an order without valid targets is ignored";
  Put(EffectType::DeathMark, first);
  EXPECT_EQ(Target(), &first) << "the unit marked for death";
  Put(EffectType::Stealth, first);
  EXPECT_EQ(Target(&first), &second) << "hidden units come last";
  Put(EffectType::Taunt, second);
  // Clearing the first unit removes its stealth and death mark, so the taunt alone draws the hero
  // away from the marked unit.
  first.ClearEffects(mission, show, false);
  EXPECT_EQ(Target(&first), &second) << "the taunting unit";
  Put(EffectType::Stun, second);
  EXPECT_EQ(Target(&first), &first) << "stunned units do not taunt";
}

TEST_F(HeroAIManagerTest, ProvocationAndConfusionDecideTheTarget) {
  CombatEffect& provoked = CombatEffect::factory(mission, &first, hero, {.type = EffectType::Provoke, .duration = 2});
  hero.AppendEffect(provoked);
  EXPECT_EQ(Choose().creatorEffect, EffectType::Provoke);
  EXPECT_EQ(Target(&second), &first);
  // Choosing a target is what notices the death and removes the effect, so the check for Provoke
  // has to come after Target().
  first.Dead = true;
  EXPECT_EQ(Target(), &second);
  EXPECT_FALSE(hero.hasEffectOfType(EffectType::Provoke)) << "the effect ends when the provoker dies";

  // The ended effect is used again, so its duration is set anew; its creator is still dead.
  provoked.duration = 2;
  hero.AppendEffect(provoked);
  hero.AppendEffect(
      CombatEffect::factory(mission, &second, hero, {.type = EffectType::ProvokeEmpowered, .duration = 2}));
  EXPECT_EQ(Choose().creatorEffect, EffectType::ProvokeEmpowered);
  EXPECT_EQ(Target(), &second) << "only the dead unit's provocation ends";
  hero.ClearEffects(mission, show, false);

  Put(EffectType::Confuse, hero);
  // One enemy is still alive, yet confusion turns the hero against its own side, where this ally
  // is the other unit.
  BattleEntity& ally = Friend();
  EXPECT_EQ(Target(), &ally);
}

TEST_F(HeroAIManagerTest, APlayersOrderIsCarriedOutOnce) {
  Ability& other = Give(hero, "<base_damager><standard/></base_damager>");
  // ChooseAction takes the order and clears it, so a further call would choose freely again.
  hero.CachedAction = std::make_shared<CharacterActionInfo>(CharacterActionInfo{&first, &other, 10000});
  const CharacterActionInfo ordered = Choose();
  EXPECT_EQ(ordered.ability, &other);
  EXPECT_EQ(ordered.baseTarget, &first);
  EXPECT_EQ(hero.CachedAction, nullptr);
}

TEST_F(HeroAIManagerTest, UrgentAbilitiesComeFirstIfTheyCanBeUsed) {
  Ability& urgent = Give(hero, "<ai_priority>high</ai_priority><base_damager><standard/></base_damager>");
  Give(hero, "<ai_priority>never</ai_priority><base_damager><standard/></base_damager>");
  EXPECT_EQ(Choose().ability, &urgent);
  urgent.cooldownRemaining = 1;
  EXPECT_EQ(Choose().ability, hero.Abilities[0].get());
  urgent.cooldownRemaining = 0;
  Put(EffectType::Silence, hero);
  EXPECT_EQ(Choose().ability, hero.Abilities[0].get()) << "silenced units can use only their first ability";
}

class CharacterAITest : public HeroAIManagerTest {
 protected:
  // Replaces any earlier AI with a new one, so states and trigger counts start afresh.
  void Script(std::string_view text) {
    hero.ai = std::make_shared<CharacterAI>(
        std::make_shared<const CharacterAIXML>(FromXml<CharacterAIXML>(std::string(text), "test")));
  }
};

TEST_F(CharacterAITest, MovesFromStateToState) {
  Script(R"(<ai><states>
    <state name="calm"><transitions>
      <stateturns state="nowhere" threshold="9" threshold_compare="gte"/>
      <basedonstat state="hurt" target_stat="currenthp" threshold_compare="lt" threshold_stat="hp" threshold_scale="0.5"/>
      <stateturns state="wild" threshold="2" threshold_compare="gte"/></transitions></state>
    <state name="hurt"><transitions><basedoneffect state="calm" effects="taunt,stun"/></transitions></state>
    <state name="wild"><transitions><statetotalsturns state="calm" threshold="2" threshold_compare="gte"/></transitions></state>
  </states></ai>)");
  // One call is one turn. Calm counts turns 1 and 2, which meets its threshold of 2 and leads to
  // wild; the entry turn is left out there, so wild lasts through turn 3 and ends on turn 4. At
  // most one transition happens per turn: the last call stops at calm although health is still
  // below half, which would lead on to hurt.
  const auto next = [&] {
    hero.ai->turnBegin(mission, hero);
    return hero.ai->currentState().Name;
  };
  EXPECT_EQ(next(), "calm");
  EXPECT_EQ(next(), "wild");
  EXPECT_EQ(next(), "wild") << "the turn in which a state is entered does not count";
  EXPECT_EQ(next(), "calm");
  hero.SetCurrentHP(4000);
  EXPECT_EQ(next(), "hurt");
  EXPECT_EQ(next(), "hurt");
  Put(EffectType::Stun, hero);
  EXPECT_EQ(next(), "calm");
}

TEST_F(CharacterAITest, ChoosesAbilitiesByWeight) {
  Ability& kick = Give(hero, "<ainame>kick</ainame><base_damager><standard/></base_damager>");
  const auto kicks = [&](int blow, int kickWeight) {
    Script("<ai><states><state name='only'><abilities><abilityref ainame='blow' weight='" + std::to_string(blow) +
           "'/><abilityref ainame='kick' weight='" + std::to_string(kickWeight) +
           "'/></abilities></state></states></ai>");
    int count = 0;
    for (int i = 0; i < 400; ++i) count += Choose().ability == &kick;
    return count;
  };
  // 400 draws at 3 to 1 give 100 kicks on average with a standard deviation near 9, so chance
  // alone hardly ever breaks the margin of 40.
  EXPECT_NEAR(kicks(3, 1), 100, 40);
  EXPECT_EQ(kicks(1, 0), 0);
  EXPECT_EQ(kicks(5, -1), 400) << "-1 excludes all others";
  EXPECT_NEAR(kicks(-1, -1), 200, 50);
}

TEST_F(CharacterAITest, DeathsSetOffItsTriggers) {
  Ability& secret = Give(hero, "<ainame>secret</ainame><base_damager><standard/></base_damager>");
  secret.active = false;
  Script(R"(<ai><states><state name="only"/></states><triggers>
    <basedondeath max_trigger_count="1"><results><activate_ability ability_ainame="secret"/></results></basedondeath>
    <basedondeath include_enemies="false" include_allies="true"><results><add_effect><effects>
      <standard effect="taunt" duration="2"/></effects></add_effect></results></basedondeath></triggers></ai>)");
  hero.ai->characterDied(mission, hero, first, show);
  EXPECT_TRUE(secret.active);
  EXPECT_FALSE(hero.hasEffectOfType(EffectType::Taunt));
  secret.active = false;
  hero.ai->characterDied(mission, hero, second, show);
  EXPECT_FALSE(secret.active) << "only once";
  // The second trigger leaves out enemies, so it takes an ally's death to bring the taunt.
  hero.ai->characterDied(mission, hero, Friend(), show);
  EXPECT_TRUE(hero.hasEffectOfType(EffectType::Taunt));
}

}  // namespace
}  // namespace corvane
