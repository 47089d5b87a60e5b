/*
 * Checks what surrounds a battle: how enemies and stages are made from mission data, how a mission
 * is stored and read back, how progress is counted and which heroes may enter. Most tests build a
 * ContentBattle without fighting it, since that loads the game data, seeds the random numbers and
 * creates the stages in one go. The last two cover the averaging of damage summaries and the
 * messages for conquest thresholds.
 */
#include "battle/flow/MissionInfo.h"

#include "account/Team.h"
#include "battle/flow/BattleDetailTracker.h"
#include "battle/flow/ContentBattle.h"
#include "battle/flow/EnemyMaking.h"
#include "battle/flow/GuildConquest.h"
#include "gamedata/StoredForms.h"
#include "protocol/currency.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

TEST(MissionInfoTest, EnemiesMatchTheirNodeAndStage) {
  ContentBattle battle(1, {"knight_fire 3 20 false"}, "mission_story_3_8", MissionType::StoryBattle, 20);
  ASSERT_EQ(battle.info->stages.size(), 3u);
  const auto& enemies = battle.info->stages[2].opposingTeam->getAllEntities();
  EXPECT_EQ(enemies[0]->BaseXMLName, "tidewarden_water");
  EXPECT_TRUE(enemies[0]->IsBoss && enemies[0]->IsLeader);
  EXPECT_FALSE(enemies[1]->IsLeader);
  // The expectations are read from the same table row as the enemies, so new balancing data does
  // not break the test.
  const Row level = GameData::Current().nodeLevelsData[20];
  EXPECT_EQ(enemies[0]->Stars, level.GetOr("bossStars", 0));
  EXPECT_GE(enemies[0]->Level(), level.GetOr("bossMinLvl", 0));
  EXPECT_LE(enemies[0]->Level(), level.GetOr("bossMaxLvl", 0));
  EXPECT_EQ(getSkillLevelFromTag(20, "boss"), level.GetOr("bossSkillLevel", 0));
  EXPECT_EQ(getStarsLevelFromTag(100000, "boss").level, 1) << "no such node";
}

TEST(MissionInfoTest, EnemiesCanHaveAnArtifact) {
  // Not used by name, but its constructor sets the game data and the random seed on which making
  // an enemy relies.
  ContentBattle battle(1, {"knight_fire 3 20 false"}, "mission_story_1_1");
  StageXML::EnemyEntry entry;
  entry.Character = "knight";
  entry.Stars = entry.Level = entry.Rank = 3;
  EXPECT_FALSE(CreateEnemyFromXML(entry, 1)->IsArtifactEquipped);
  entry.ArtifactEquippedOnBackingCharacter = true;
  EXPECT_TRUE(CreateEnemyFromXML(entry, 1)->IsArtifactEquipped);
}

TEST(MissionInfoTest, ThePoolIsDrawnByWeight) {
  ContentBattle battle(5, {"knight_fire 3 20 false"}, "mission_story_3_8");
  std::map<std::string, int> drawn;  // weights: crab 3, rat 1; water 4, light 1
  for (int i = 0; i < 400; ++i) ++drawn[battle.info->GetCharacterFromPool({})->BaseXMLName];
  // Both draws are weighted and independent: 3/4 crab * 4/5 water * 400 = 240, and 1/4 rat * 1/5
  // light * 400 = 20. The margins allow for chance. Two creatures and two elements make the four
  // different names.
  EXPECT_NEAR(drawn["crab_water"], 240, 40);
  EXPECT_NEAR(drawn["rat_light"], 20, 15);
  EXPECT_EQ(drawn.size(), 4u);
}

TEST(MissionInfoTest, SurvivesItsStoredForm) {
  ContentBattle battle(1, {"knight_fire 3 20 false", "rat_dark 3 9 true"}, "mission_story_1_4", MissionType::Arena);
  const auto read = MissionInfo::FactoryFromJson(battle.info->ToJson());
  EXPECT_EQ(read->missionType, MissionType::Arena);
  ASSERT_EQ(read->stages.size(), battle.info->stages.size());
  // Comparing the written text again also covers fields that have no check of their own.
  EXPECT_EQ(read->ToJson().ToJson(), battle.info->ToJson().ToJson());
}

TEST(MissionInfoTest, ProgressCountsStagesAndFallenEnemies) {
  ContentBattle battle(1, {"knight_fire 3 20 false"}, "mission_story_3_8");
  MissionInstance& mission = *battle.instance;
  // An empty team must give 0 and not a division by zero.
  mission.opponentTeam = std::make_shared<Team>(QxGukey(), "");
  EXPECT_EQ(mission.GetProgress(), 0) << "there are no enemies yet";
  mission.opponentTeam = battle.info->stages[0].opposingTeam;
  mission.opponentTeam->getAllEntities()[0]->SetCurrentHP(0);
  // One of three stages is a third, and the fallen enemy is a quarter of its stage: 1/3 * 1/4 =
  // 1/12.
  EXPECT_NEAR(mission.GetProgress(), 1 / 12.0, 0.001);
}

TEST(MissionInfoTest, LaunchFiltersAllowOrForbid) {
  const LogLines log;
  const auto water = Character::FromHeroKey("pistoleer_water");
  // One water hero is held against each filter. The first case shows that an allowed value beats
  // the same value under illegal and that case does not matter. Unknown names such as "wine" match
  // nobody, so the hero is turned away.
  for (const auto& [filter, accepts] :
       std::initializer_list<std::pair<const char*, bool>>{{R"(<factor allowed="fire,Water" illegal="water"/>)", true},
                                                           {R"(<factor illegal="water"/>)", false},
                                                           {R"(<factor allowed="wine"/>)", false},
                                                           {R"(<natstars illegal="4,5"/>)", true},
                                                           {R"(<herotype allowed="2"/>)", true},
                                                           {R"(<herotype allowed="support"/>)", false},
                                                           {R"(<archetype allowed="pistoleer"/>)", true},
                                                           {R"(<xmlname allowed="pistoleer_water_a"/>)", false},
                                                           {R"(<ascended/>)", false},
                                                           {R"(<ascended ascended="false"/>)", true}}) {
    const auto mission =
        FromXml<MissionXML>("<mission><launch_filters>" + std::string(filter) + "</launch_filters></mission>", "test");
    std::vector heroes{water};
    // The filter removes heroes from the list itself, so an empty list means the hero was refused.
    mission.Filters.at(0)->filter(heroes);
    EXPECT_EQ(!heroes.empty(), accepts) << filter;
  }
}

TEST(BattleDetailTrackerTest, AveragesBattlesByPlace) {
  const auto summary = [](const char* stats) {
    QxMission_MissionDamageSummary made;
    made.heroDamages.emplace_back().statsJson = stats;
    return made;
  };
  // The empty summary in the middle is left out of the count, and a value that one battle lacks
  // counts as 0. Damage is (7 + 8) / 2 = 7.5, cut to 7, and healing (0 + 5) / 2 = 2.5, cut to 2.
  // Dividing by all three would give 5 and 1.
  const QxMission_MissionDamageSummary battles[] = {
      summary(R"({"DamageDone": 7, "Unheard": 3})"), {}, summary(R"({"DamageDone": 8, "Healing": 5})")};
  const auto average = BattleDetailTracker::AverageSummaries(battles);
  ASSERT_TRUE(average);
  const HeroDamageExtended unit(average->heroDamages.at(0));
  EXPECT_EQ(unit.GetLong(BattleDetail::Type::DamageDone), 7);
  EXPECT_EQ(unit.GetLong(BattleDetail::Type::Healing), 2);
  // No battles at all give no average rather than one full of zeros.
  EXPECT_FALSE(BattleDetailTracker::AverageSummaries({}));
}

TEST(GuildConquestTest, ReportsEachThresholdPassed) {
  GameData::SetCurrent({std::shared_ptr<void>(), &GameContent::Data()});
  std::vector<std::pair<int, bool>> told;
  const auto subscription = EventManager::Listen<GuildConquestThresholdReached>(
      [&](const auto& event) { told.emplace_back(event.entry, event.isLast); });
  const auto win = [&](std::int64_t before, std::int64_t points) {
    // Clears the earlier messages, so each call returns only what it caused itself.
    told.clear();
    QxCurrency_Pair pair;
    pair.currencyKey = "conquest_points";
    pair.currencyAmount = points;
    GuildConquest{before, "global_arena"}.TellThresholds({pair});
    return told.size();
  };
  // A previous score of -1 reports nothing, however many points are won.
  EXPECT_EQ(win(-1, 1000000), 0u);
  // 1 + 8 = 9 stays below the first threshold, while 1 + 9 = 10 in the next line reaches it.
  EXPECT_EQ(win(1, 8), 0u);
  EXPECT_EQ(win(1, 9), 1u);
  // Enough points to pass all thresholds at once: each is reported, in order, and only the final
  // one may be marked as last.
  win(0, 1000000000);
  EXPECT_TRUE(told.back().second);
  EXPECT_FALSE(told.front().second);
}

}  // namespace
}  // namespace corvane
