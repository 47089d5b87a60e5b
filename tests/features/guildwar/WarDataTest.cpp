/*
 * Checks the client's picture of two kinds of guild war: who may attack where, which phase runs,
 * and which heroes and airships are busy. GuildWarDataTest puts a small map into the game data,
 * then creates the player and hands a war record to GuildWarData. GuildWar2DataTest builds on that
 * map but keeps its own record, which a test may change before Take() passes it on. Later changes
 * go through the update methods, and the passing of time is played by replacing the war's times or
 * by moving ClientTime.
 */
#include "features/guildwar/WarData.h"

#include <gtest/gtest.h>

#include "features/guildwar/events.h"
#include "foundation/Services.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"
#include "support/SmallGameData.h"
#include "support/TestPlayer.h"

namespace corvane {
namespace {

// The stranger takes part in no war, and nobody is the default key that marks a territory without
// an owner.
constexpr QxGukey red{0, 1}, blue{0, 2}, yellow{0, 3}, stranger{0, 4}, nobody;

/// Red holds A, and its home is C. Only A and B list their neighbours.
struct GuildWarDataTest : testing::Test {
  GuildWarDataTest() {
    // Links are given from one side only, so the reverse direction has to be worked out by the
    // code under test. The row of the map "other" reuses the position A, which must not mix with
    // the A of map "m".
    const std::string plan =
        "warMapID,mapPositionID,name,canFortify,connectsTo,guildHomeIndex\n"
        "m,A,a,true,\"B,C\",0\n"
        "m,B,b,true,D,0\n"
        "m,C,c,false,,1\n"
        "other,A,far,true,,0\n";
    GameData::SetCurrent(SmallGameData({{"guildwar_territory", plan}, {"guildwar2_territory", plan}}));
    // The player and the war are optional so that they can be created here, after the tables are
    // in place, and not during the construction of the members.
    player.emplace();
    now = DateTime::FromDate(2026, 3, 4, 10);
    ClientTime::Set(now);
    QxGuildWar_War record;
    record.warMapID = "m";
    // Blue and yellow have the same score on purpose, to test the ranking of a tie.
    for (const auto& [guild, score] : {std::pair(red, 5), {blue, 9}, {yellow, 9}}) {
      QxGuildWar_GuildInfo& info = record.guilds.emplace_back();
      info.guildID = guild;
      info.score = score;
    }
    record.territories = {Territory("A", red), Territory("B", nobody), Territory("C", blue), Territory("D", nobody)};
    war.emplace().setWar(record, Times(60, 60));
  }
  ~GuildWarDataTest() override {
    // Members would be destroyed after this body has run. The explicit reset removes the player
    // while the game data and the services still exist.
    player.reset();
    GameData::SetCurrent(nullptr);
    Services::DeleteAll();  // the next test has its own driver
  }

  static QxGuildWar_Territory Territory(const std::string& id, const QxGukey& guild) {
    QxGuildWar_Territory territory;
    territory.territoryID = id;
    territory.controllingGuildID = guild;
    for (const char* number : {"1", "2"}) {
      QxGuildWar_Node& node = territory.nodes.emplace_back();
      node.territoryID = id;
      node.nodeID = id + number;
      node.controllingGuildID = guild;
    }
    return territory;
  }
  /// `since` and `left` are the minutes since the start and until the end.
  WarTimes Times(double since, double left) const {
    WarTimes times;
    // Minutes are turned into whole seconds, so that cases can lie a tenth of a minute, about 6
    // seconds, to either side of a phase change. A negative `since` puts the start into the
    // future.
    times.startTime = now - TimeSpan::FromSeconds(static_cast<std::int64_t>(since * 60));
    times.endTime = now + TimeSpan::FromSeconds(static_cast<std::int64_t>(left * 60));
    times.prepTimeInMins = 30;
    times.postTimeInMins = 20;
    return times;
  }

  const engine::Driver driver{{.offScreen = true}};
  std::optional<TestPlayer> player;
  DateTime now;
  std::optional<GuildWarData> war;
};

TEST_F(GuildWarDataTest, NeighboursAreMutual) {
  using Names = std::vector<std::string>;
  // A lists both of its neighbours itself. B lists just D, and its link to A comes from A's row; D
  // lists nothing and still knows B. An unknown territory has an empty list.
  EXPECT_EQ(war->getAdjacencyListForTerritory("A"), (Names{"B", "C"}));
  EXPECT_EQ(war->getAdjacencyListForTerritory("B"), (Names{"A", "D"}));
  EXPECT_EQ(war->getAdjacencyListForTerritory("D"), Names{"B"});
  EXPECT_EQ(war->getAdjacencyListForTerritory("?"), Names());
}

TEST_F(GuildWarDataTest, AGuildAttacksFromItsHomeAndItsTerritories) {
  const struct {
    QxGukey guild;
    // Red holds A and reaches B and C from it. Blue holds C and reaches A, although only A's row
    // names that link. Yellow is in the war but holds nothing, and nobody must not gain access
    // through B and D, which have no owner.
    std::string_view territories;
  } cases[] = {{red, "ABC"}, {blue, "AC"}, {yellow, ""}, {stranger, ""}, {nobody, ""}};
  for (const auto& its : cases) {
    std::string found;
    for (const char* id : {"A", "B", "C", "D"})
      if (war->guildCanAttackTerritory(its.guild, id)) found += id;
    EXPECT_EQ(found, its.territories) << its.guild.ToString();
  }
}

TEST_F(GuildWarDataTest, GuildsHaveRanksAndFrames) {
  std::vector<QxGukey> order;
  for (const auto& score : war->scoresByRank()) {
    order.push_back(score.guildID);
    // Ranks count up from 1 without being shared: blue and yellow both have 9 points but get ranks
    // 1 and 2, in the order of the record.
    EXPECT_EQ(score.rank, std::ssize(order));
  }
  EXPECT_EQ(order, (std::vector{blue, yellow, red}));
  EXPECT_EQ(war->getSpriteFrameNameForGuild(blue), "frameblue");
  // A guild outside the war still gets the name of a frame, so callers have one to show.
  EXPECT_EQ(war->getSpriteFrameNameForGuild(stranger), "frameyellow");
}

TEST_F(GuildWarDataTest, PhasesFollowWithoutGaps) {
  const struct {
    double since, left;
    // The names of the phases that apply are joined, so an overlap would show up as "prepbattle"
    // and a gap as an empty text. Preparation lasts until 30 minutes after the start and also
    // covers the time before it. The last 20 minutes are the post phase, which goes on after the
    // end.
    std::string_view phase;
  } cases[] = {{-1, 200, "prep"},    {29.9, 200, "prep"}, {30.1, 200, "battle"},
               {99, 20.1, "battle"}, {99, 19.9, "post"},  {99, -1, "post, ended"}};
  for (const auto& its : cases) {
    const WarTimes times = Times(its.since, its.left);
    const std::string phase = std::string(times.inPrepPhase() ? "prep" : "") + (times.inBattlePhase() ? "battle" : "") +
                              (times.inPostPhase() ? "post" : "") + (times.hasEnded() ? ", ended" : "");
    EXPECT_EQ(phase, its.phase) << its.since << " " << its.left;
  }
}

TEST_F(GuildWarDataTest, HeroesAreFreeAfterTheBattlePhase) {
  war->SetOccupiedIDs({red});
  EXPECT_TRUE(war->IsItemOccupied(red));
  EXPECT_FALSE(war->IsItemOccupied(blue));
  // With 19 minutes left, the post phase of 20 minutes has begun. The occupied IDs were not taken
  // back, so the result has to depend on the phase.
  war->times = Times(99, 19);
  EXPECT_FALSE(war->IsItemOccupied(red));
  EXPECT_TRUE(war->GetOccupiedItemIDs().empty());
}

TEST_F(GuildWarDataTest, ReportsNodesThatChangedHands) {
  std::vector<std::string> attacked;
  const auto listener =
      EventManager::Listen<GuildWarNodeAttackedMessage>([&](const auto& event) { attacked.push_back(event.nodeID); });
  QxGuildWar_Territory changed = Territory("A", red);
  // The same owners as before must not raise an event.
  war->updateTerritory(changed);
  EXPECT_TRUE(attacked.empty());
  changed.nodes[1].controllingGuildID = blue;
  // This node is unknown to the war so far. It is added without an event, as nobody lost it.
  changed.nodes.emplace_back().nodeID = "A3";
  war->updateTerritory(changed);
  EXPECT_EQ(attacked, std::vector<std::string>{"A2"}) << "a new node had no owner";
  EXPECT_EQ(war->getTerritoryByID("A")->nodes.size(), 3u);

  QxGuildWar_Node node = changed.nodes[0];
  node.controllingGuildID = yellow;
  war->updateNode(node);
  EXPECT_EQ(war->getTerritoryByID("A")->nodes[0].controllingGuildID, yellow)
      << "the board and dialogs read it from the territory";
}

// --- the second war ---

/// Red holds A. B is next to A, and D is next to B.
struct GuildWar2DataTest : GuildWarDataTest {
  GuildWar2DataTest() {
    record.warMapID = "m";
    for (const QxGukey& guild : {red, blue}) record.guilds.emplace_back().guildID = guild;
    // C is part of the map but missing from this record. B and D keep the default owner, so red's
    // A is the only territory held.
    for (const char* id : {"A", "B", "D"}) {
      QxGuildWar2_Territory& territory = record.territories.emplace_back();
      territory.territoryID = id;
      QxGuildWar2_Node& node = territory.nodes.emplace_back();
      node.territoryID = id;
      node.nodeID = std::string(id) + "1";
    }
    record.territories[0].controllingGuildID = red;
  }
  /// Returns an airship with two heroes.
  template <class Task>
  static Task Flight(const QxGukey& player, std::uint64_t airship) {
    // Airship n has the ID {7, n} and the heroes {8, n} and {9, n}, so each flight occupies three
    // items. A template serves both the tasks under way and those that have arrived, since they
    // share these fields.
    Task task;
    task.playerID = player;
    task.airshipID = {7, airship};
    task.participantIDs = {{8, airship}, {9, airship}};
    return task;
  }
  void Take() { second.setWar(record, Times(60, 60)); }

  // The base class has already created the player when this member is initialised, so the local
  // key can be read here.
  const QxGukey self = LocalPlayer().KesplayerGukey();
  QxGuildWar2_War record;
  GuildWar2Data second;
};

TEST_F(GuildWar2DataTest, NeighboursCanOnlyBeReachedByAirship) {
  Take();
  const auto can = [&](const char* id) {
    return std::string(second.PlayerCanAttackTerritory(self, red, id) ? "attack" : "") +
           (second.CanDeployToTerritory(red, id) ? "fly" : "");
  };
  EXPECT_EQ(can("A"), "attack");
  EXPECT_EQ(can("B"), "fly");
  EXPECT_EQ(can("D"), "");
  // Red gains no territory; an airship of the local player merely arrives at B. That is enough to
  // attack there, and B can still be flown to.
  second.updateTerritory([&] {
    QxGuildWar2_Territory territory = record.territories[1];
    territory.deployedAirships = {Flight<QxGuildWar2_DeployedAirshipTask>(self, 1)};
    return territory;
  }());
  EXPECT_EQ(can("B"), "attackfly");
}

TEST_F(GuildWar2DataTest, HeroesAndAirshipsInTheWarAreBusyFromTheFirstLoad) {
  record.deployingAirships = {Flight<GuildWar2Data::DeployingTask>(self, 1),
                              Flight<GuildWar2Data::DeployingTask>(blue, 2)};
  record.territories[1].deployedAirships = {Flight<QxGuildWar2_DeployedAirshipTask>(self, 3)};
  QxGuildWar2_Node& node = record.territories[0].nodes[0];
  node.controllingPlayerID = self;
  node.controllingAirshipID = {7, 4};
  node.controllingTeamIDs = {{8, 4}};
  Take();
  // The flights 1 and 3 of the local player count three items each, and the node adds its airship
  // and one hero: 3 + 3 + 2 = 8. Blue's flight adds nothing.
  EXPECT_EQ(second.GetOccupiedItemIDs().size(), 8u);
  EXPECT_FALSE(second.IsItemOccupied({7, 2})) << "belongs to another player";
  // An empty list means that no airship is under way any more. This frees the items of flight 1
  // but not those of flight 3, which has already arrived.
  second.UpdateDeployingAirships({});
  EXPECT_FALSE(second.IsItemOccupied({8, 1}));
  EXPECT_TRUE(second.IsItemOccupied({8, 3}));
  // Once blue holds the node, the hero who held it for the local player is free again.
  node.controllingPlayerID = blue;
  second.updateNode(node);
  EXPECT_FALSE(second.IsItemOccupied({8, 4}));
}

TEST_F(GuildWar2DataTest, FallenHeroesRecoverInTime) {
  const auto hurt = [&](const QxGukey& player, std::uint64_t hero, float health, std::int64_t secondsUntilBack) {
    auto& damage = record.warCharacterDamageData.emplace_back();
    damage.playerID = player;
    damage.characterDamageData.characterID = {0, hero};
    damage.characterDamageData.healthPerc = health;
    damage.characterDamageData.respawnDate = now + TimeSpan::FromSeconds(secondsUntilBack);
  };
  // Hero 1 is hurt but not fallen, so the respawn date in the past does not heal them. Hero 2 is
  // at 0 and returns after 60 seconds.
  hurt(self, 1, 0.25f, -1000);
  hurt(self, 2, 0, 60);
  hurt(blue, 3, 0.5f, 0);
  Take();
  EXPECT_EQ(second.GetHealthFractionForCharacter({0, 1}), 0.25f);
  EXPECT_EQ(second.GetHealthFractionForCharacter({0, 2}), 0);
  EXPECT_EQ(second.GetHealthFractionForCharacter({0, 3}), 1) << "belongs to another player";
  EXPECT_EQ(second.GetHealthFractionsForPlayerCharacters().size(), 2u);
  ClientTime::Set(now + TimeSpan::FromSeconds(61));
  EXPECT_EQ(second.GetHealthFractionForCharacter({0, 2}), 1);
  // One second after the respawn, hero 2 counts as healthy and drops out of the list, which leaves
  // hero 1.
  EXPECT_EQ(second.GetHealthFractionsForPlayerCharacters().size(), 1u);
}

}  // namespace
}  // namespace corvane
