/*
 * Checks how bounty constraints, stored as small JSON texts, are matched against heroes, sorted
 * and used to suggest a team. Wants and Unit build the two sides from a few values. BountyCheck
 * remembers which heroes it has counted, so the order of calls on one object matters, while a new
 * object starts afresh. The last test compares the raid bosses in the game content with their
 * table.
 */
#include "features/corvaneraids/BountyConstraints.h"

#include "account/Player.h"
#include "battle/flow/MissionXML.h"
#include "battle/units/Character.h"
#include "features/corvaneraids/CorvaneRaidInfo.h"
#include "features/launch/StageEnemies.h"
#include "gamedata/Definitions.h"

namespace corvane {
namespace {

class BountyConstraintsTest : public PlayerTest {
 protected:
  static BountyConstraint Wants(const std::string& json) {
    QxCorvaneRaid_Constraint record;
    record.jsonData = json;
    return BountyConstraint(record);
  }
  static std::shared_ptr<Character> Unit(ElementType element, std::int32_t stars, std::int32_t rank = 1) {
    // Static, so that every hero gets an id of its own and two equal heroes can still be told
    // apart.
    static std::uint64_t id = 100;
    auto hero = Character::fromInventoryItem(Hero(++id, element));
    hero->Stars = stars;
    hero->Rank = rank;
    return hero;
  }
  static constexpr ElementType Fire = ElementType::Fire, Water = ElementType::Water;
};

TEST_F(BountyConstraintsTest, OneHeroMustMeetTheWholeConstraint) {
  const auto fire5 = Unit(Fire, 5), water6 = Unit(Water, 6);
  const struct {
    const char* json;
    // Fire with six stars fails because no single hero has both. Element names ignore case, and
    // numbers may be text, so "06" is 6. Zero, negative and oversized numbers are not met and do
    // not throw. An empty object asks for nothing and is met, but "[]" and an empty text are no
    // constraint.
    bool isMet;
  } cases[] = {
      {R"({"ELEMENT": "FIRE"})", true},
      {R"({"ELEMENT": "dark"})", false},
      {R"({"ELEMENT": "fire", "EVO_STAR": "5"})", true},
      {R"({"ELEMENT": "fire", "EVO_STAR": 6})", false},
      {R"({"EVO_STAR": "06"})", true},
      {R"({"EVO_STAR": 0})", false},
      {R"({"EVO_RANK": "-1"})", false},
      {R"({"EVO_STAR": "99999999999999"})", false},
      {"{}", true},
      {"[]", false},
      {"", false},
  };
  for (const auto& its : cases) EXPECT_EQ(BountyCheck().Meets(Wants(its.json), {fire5, water6}), its.isMet) << its.json;
  // Even a constraint that asks for nothing needs at least one hero.
  EXPECT_FALSE(BountyCheck().Meets(Wants("{}"), BountyCheck::Heroes()));
}

TEST_F(BountyConstraintsTest, AHeroCountsOnceForEachKindOfConstraint) {
  const auto strong = Unit(Fire, 6), weak = Unit(Fire, 5);
  BountyCheck check;
  // Were the six-star hero used up here, nobody would be left for the next constraint.
  EXPECT_TRUE(check.Meets(Wants(R"({"EVO_STAR": 5})"), {strong, weak})) << "met by the weaker one";
  EXPECT_TRUE(check.Meets(Wants(R"({"EVO_STAR": 6})"), {strong, weak}));
  // Stars and rank are one kind, and both heroes are already counted for it. Element is another
  // kind, so each can count once more below, and the third request fails.
  EXPECT_FALSE(check.Meets(Wants(R"({"EVO_RANK": 1})"), {strong, weak}));
  EXPECT_TRUE(check.Meets(Wants(R"({"ELEMENT": "fire"})"), {strong, weak}));
  EXPECT_TRUE(check.Meets(Wants(R"({"ELEMENT": "fire"})"), {strong, weak}));
  EXPECT_FALSE(check.Meets(Wants(R"({"ELEMENT": "fire"})"), {strong, weak}));
}

TEST_F(BountyConstraintsTest, ConstraintsAreSortedByDifficulty) {
  std::vector<QxCorvaneRaid_Constraint> constraints;
  for (const char* json : {R"({"ROLE": "attack"})", R"({"ELEMENT": "fire"})", "what?", R"({"EVO_STAR": 3})",
                           R"({"EVO_RANK": 2})", R"({"EVO_STAR": 5, "ELEMENT": "fire"})"})
    constraints.push_back(Wants(json).record);
  Order(constraints);
  std::string order;
  for (const auto& constraint : constraints) order += constraint.jsonData + ' ';
  // Rank comes first, then stars from high to low, element and role, with unreadable text last.
  // The constraint with both stars and element is placed by its stars.
  EXPECT_EQ(order, R"({"EVO_RANK": 2} {"EVO_STAR": 5, "ELEMENT": "fire"} {"EVO_STAR": 3} {"ELEMENT": "fire"} )"
                   R"({"ROLE": "attack"} what? )");
}

TEST_F(BountyConstraintsTest, ATeamIsFilledWithHeroesForTheBounty) {
  const auto first = Unit(Water, 6), second = Unit(Water, 6), fire = Unit(Fire, 3), there = Unit(Fire, 6);
  const BountyConstraint wantsFire = Wants(R"({"ELEMENT": "fire"})"), wantsStars = Wants(R"({"EVO_STAR": 3})");
  const auto team = SuggestCharacters({&wantsFire, &wantsStars}, {there}, {there, first, second, fire}, 3);
  // The size of 3 includes the hero already there, which leaves two places and keeps that hero out
  // of the result.
  EXPECT_EQ(std::set(team.begin(), team.end()), (std::set{fire, first}))
      << "one hero for both constraints, and the first of the others";
  // Two heroes already fill a team of two, so nobody is suggested although the candidate would
  // fit.
  EXPECT_TRUE(SuggestCharacters({&wantsFire}, {there, first}, {fire}, 2).empty());
}

/// The health in battles must match the table, or damage is lost.
TEST_F(BountyConstraintsTest, BossesHaveTheHealthOfTheTable) {
  for (const Row row : GameContent::Data().corvaneRaidData) {
    QxCorvaneRaid_RaidBoss boss;
    boss.raidId = row.Key();
    const auto mission = Definitions::Load<MissionXML>(GetMissionXMLName(boss));
    // Stops the test here, because the mission is dereferenced in the next statement.
    ASSERT_TRUE(mission) << boss.raidId;
    const auto unit = StageEnemies::Of(*mission, mission->Stages.front(), row.Get<std::int32_t>("nodeLevel")).front();
    // The row's modifiers have to be applied before the health is read, since maxHp is the value
    // with them.
    unit->applyNPCStatMods_FromCSVData(row);
    EXPECT_EQ(static_cast<std::int64_t>(unit->getStatValue(StatType::HP)), row.Get<std::int64_t>("maxHp"))
        << boss.raidId;
    const auto portrait = GetCharacterForBoss(boss);
    EXPECT_EQ(portrait->Stars, 6);
    EXPECT_EQ(portrait->Level(), row.Get<std::int32_t>("bossLevel"));
  }
}

}  // namespace
}  // namespace corvane
