/*
 * Fights whole battles with the game's real heroes and missions and looks for states that must not
 * occur. A Watcher serves as stagehand, compares all units with what it saw at the previous step
 * and in some battles adds random effects. Other tests strike blows by hand, start with wounded
 * units or repeat a seed. All randomness comes from the seeded global generator, so a failing
 * battle can be repeated from its seed.
 */
#include "battle/flow/ContentBattle.h"

#include <gtest/gtest.h>

#include "battle/abilities/Ability.h"
#include "battle/effects/CombatEffect.h"
#include "battle/effects/EffectKind.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/StatCheck.h"
#include "gamedata/StoredForms.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

/// Checks all units after each step of a battle, and may put random effects on them.
class Watcher : public Stagehand {
 public:
  Watcher(MissionInstance& battle, bool meddles) : battle_(battle), meddles_(meddles) {}

  void Play(std::shared_ptr<ShowGroup>) override {
    for (const BattleEntity* unit : battle_.allCharacters) {
      const std::string who = unit->XmlName() + " in turn " + std::to_string(battle_.characterTurnsTaken);
      const float most = unit->getStatValue(StatType::HP);
      // The margin allows for rounding in large and small values: at a maximum of 1000, up to
      // about 1001.1 is accepted.
      EXPECT_TRUE(std::isfinite(unit->HP()) && unit->HP() <= most * 1.0001f + 1)
          << who << " has " << unit->HP() << " of " << most;
      EXPECT_FALSE(unit->Dead && unit->HP() > 0) << who << " is dead but has health";
      for (const CombatEffect* effect : unit->Effects()) EXPECT_EQ(effect->target, unit) << who;

      LastSeen& before = lastSeen_[unit];
      // Compares with the previous step, so a unit that acts and dies within the same step is
      // fine. Only a unit already dead back then must not have acted since.
      EXPECT_FALSE(before.dead && unit->ActionsTaken > before.actions) << who << " acted while dead";
      before = {unit->Dead, unit->ActionsTaken};
    }
    if (meddles_ && !battle_.allCharacters.empty()) PutAnyEffect();
  }

 private:
  void PutAnyEffect() {
    const auto anyUnit = [this] { return battle_.allCharacters[Random::Index(battle_.allCharacters.size())]; };
    // The two draws are separate statements, which fixes their order, so the same seed picks the
    // same pair. Both may be the same unit.
    BattleEntity& by = *anyUnit();
    BattleEntity& on = *anyUnit();
    const EffectType type = effectTypeNames[Random::Index(std::size(effectTypeNames))].first;
    // Dead units get no effects, and types without an EffectKind are passed over.
    if (on.Dead || !EffectKind::Of(type)) return;
    AttackRecord record(&by, nullptr, &on);
    CombatEffect& effect = CombatEffect::factory(battle_, &by, on, {.type = type, .duration = 2, .data1 = 0.3f});
    if (on.addEffect(battle_, &by, effect, Show::Silent(), &record)) effect.start(battle_, Show::Silent(), &record);
  }

  struct LastSeen {
    bool dead = false;
    std::int32_t actions = 0;
  };
  MissionInstance& battle_;
  const bool meddles_;
  std::map<const BattleEntity*, LastSeen> lastSeen_;
};

TEST(ContentBattleTest, RandomBattlesNeverReachAnImpossibleState) {
  // The switch is global, so it is turned off again after the loop to spare later tests. The loop
  // uses only checks that do not leave the test early.
  StatCheck::isOn = true;
  std::vector<std::string> heroes;
  for (const auto& [key, hero] : GameContent::Data().heroData)
    if (hero.heroType != HeroType::material) heroes.push_back(key);
  std::vector<std::string> missions;
  for (const std::string& name : GameContent::Open("gamedata_xmldata")->Names())
    if (name.starts_with("mission_")) missions.push_back(name);

  std::map<QxMission_MissionResult, int> results;
  // Stops after the first seed that fails, so the log is about one battle.
  for (std::uint64_t seed = 0; seed < 200 && !HasFailure(); ++seed) {
    const LogLines log;
    // Makes the choice of the team repeatable. ContentBattle seeds again with the same number, so
    // the fight does not depend on how many draws were made here.
    Random::Seed(seed);
    ContentBattle::Heroes team;
    // Seed 55 gives five heroes with 5 stars at level 1 + 55 % 50 = 6, ascended with rank 3 as it
    // is odd. It is fought at node level 55 % 48 = 7, with random effects, since 55 % 4 is 3.
    for (int i = 0; i < 5; ++i)
      team.push_back(heroes[Random::Index(heroes.size())] + " 5 " + std::to_string(1 + seed % 50) +
                     (seed % 2 ? " true 3" : " false 1"));
    const std::string& mission = missions[seed % missions.size()];
    ContentBattle battle(seed, team, mission, MissionType::StoryBattle, static_cast<std::int32_t>(seed % 48));
    battle.instance->stagehand = std::make_shared<Watcher>(*battle.instance, seed % 4 == 3);
    ++results[battle.Fight().result];
    // Without its first letter the word matches both "Exception" and "exception".
    EXPECT_FALSE(log.Contain("xception") || log.Contain("out of sync")) << log.Text();
    if (HasFailure()) ADD_FAILURE() << mission << " with seed " << seed;
  }
  StatCheck::isOn = false;
  // Guards against a loop that proves little: there must be real wins and at least one defeat.
  EXPECT_GT(results[QxMission_MissionResult::Victory], 50);
  EXPECT_GT(results[QxMission_MissionResult::Defeat], 0);
  EXPECT_EQ(results[QxMission_MissionResult::Error], 0);
}

/// A hero who never fell would hold up every battle until its time limit.
TEST(ContentBattleTest, TheDarkKnightSurvivesOneDeadlyHit) {
  ContentBattle battle(1, {"knight_dark 5 30 false"}, "mission_story_1_1");
  MissionInstance& mission = *battle.instance;
  mission.beginMission();
  BattleEntity& knight = *mission.playerTeam->getAllEntities().at(0);
  BattleEntity& enemy = *mission.opponentTeam->getAllEntities().at(0);
  const auto hit = [&] {
    AttackPacket& packet = mission.GetOrCreatePacket(enemy, &knight, ElementType::None, FactionType::None, nullptr);
    // Far more than the knight's health, so only his passive can keep him at 1.
    packet.initialPower = 1e7f;
    mission.evaluateAttack(enemy, knight, packet, Show::Silent(), nullptr);
  };
  hit();
  EXPECT_FALSE(knight.Dead);
  EXPECT_EQ(knight.HP(), 1);
  // A whole turn of his own passes between the blows, and the second one must still kill him: the
  // rescue does not come back with a new turn.
  knight.selfTurnBegin(mission, *mission.playerTeam, Show::Silent());
  knight.TurnEnds(mission, Show::Silent());
  hit();
  EXPECT_TRUE(knight.Dead);
}

/// Passives that raise the health of a whole side also fill it up, which must not heal earlier wounds.
TEST(ContentBattleTest, WoundsFromBeforeTheBattleStay) {
  ContentBattle battle(1, {"knight_fire 5 30 false", "knight_light 5 30 false"}, "mission_story_1_1");
  const auto& heroes = battle.info->primaryTeam->getAllEntities();
  const auto& enemies = battle.info->stages.front().opposingTeam->getAllEntities();
  const auto health = std::make_shared<const AbilityXML>(FromXml<AbilityXML>(
      R"(<ability><passive_effects><statbuff stat="hp" perc="0.5"/></passive_effects></ability>)", "test"));
  // The last unit of each side gets the passive, while the first one is wounded, so the passive of
  // one unit meets the wound of another.
  for (BattleEntity* last : {heroes.back().get(), enemies.back().get()}) {
    last->Abilities.push_back(std::make_shared<Ability>(health, *last, 0, 9));
    last->PassiveAbilities.push_back(last->Abilities.back());
    // The passive is entered in both lists first, and only then is the unit told that its passives
    // changed.
    last->PassivesChanged();
  }
  // Heroes are given by their ID and enemies by position, each with the share of health left. The
  // second hero is not mentioned and starts full.
  battle.instance->beginMission({{heroes.front()->uniqueID, 0.5f}}, {0.25f});
  EXPECT_FLOAT_EQ(heroes.front()->getStatValue(StatType::HPPercent), 0.5f);
  EXPECT_FLOAT_EQ(heroes.back()->getStatValue(StatType::HPPercent), 1);
  EXPECT_FLOAT_EQ(enemies.front()->getStatValue(StatType::HPPercent), 0.25f);
}

TEST(ContentBattleTest, TheSameSeedGivesTheSameBattle) {
  const auto fight = [](std::uint64_t seed) {
    ContentBattle battle(seed, {"stoker_fire 5 30 false", "knight_light 4 30 false", "mothseer_shadow 5 30 false"},
                         "mission_story_3_8", MissionType::StoryBattle, 20);
    battle.Fight();
    // The number of turns and the final health of each hero stand for the course of the fight; a
    // different random draw would almost surely show in them.
    std::string course = std::to_string(battle.instance->characterTurnsTaken);
    for (const auto& unit : battle.info->primaryTeam->getAllEntities()) course += ' ' + std::to_string(unit->HP());
    return course;
  };
  const std::string first = fight(11);
  // Runs in the same process after the first fight, so state left behind by a battle would show up
  // here too.
  EXPECT_EQ(fight(11), first);
  EXPECT_NE(fight(12), first);
}

}  // namespace
}  // namespace corvane
