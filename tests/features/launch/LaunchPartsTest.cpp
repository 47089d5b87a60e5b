#include "account/Player.h"
#include "account/Team.h"
#include "battle/flow/MissionInfo.h"
#include "battle/units/Character.h"
#include "engine/Templates.h"
#include "engine/ui/Canvas.h"
#include "features/launch/PickAttackOrderDialogController.h"
#include "features/launch/PvpMission.h"
#include "features/launch/TeamSlots.h"
#include "gamedata/Definitions.h"
#include "ui/Widgets.h"

namespace corvane {
namespace {

class LaunchPartsTest : public PlayerTest {
 protected:
  static std::shared_ptr<Character> Unit(std::uint64_t id, TeamType team = TeamType::Player) {
    auto hero = Character::fromInventoryItem(Hero(id));
    hero->teamType = team;
    return hero;
  }
};

TEST_F(LaunchPartsTest, ATeamHasAtMostOneHeroOfAFriend) {
  RegisterWidgets();
  engine::Templates::Register<TeamSlots>("TeamSlots");
  engine::SceneObject& canvas = engine::SceneObject::Create("canvas");
  canvas.Add<engine::Canvas>();
  engine::SceneObject& object = engine::Templates::Build("TeamSlots", &canvas);
  object.SetActive(true);
  TeamSlots& slots = *object.Get<TeamSlots>();
  const auto team = [&] {
    std::string places;
    for (const auto& hero : slots.Team()) places += hero ? std::to_string(hero->uniqueID.c1) + ' ' : "- ";
    return places;
  };
  slots.Open(3);
  slots.Put(Unit(1));
  slots.Put(Unit(2, TeamType::Ally));
  slots.Put(Unit(3, TeamType::Ally));
  EXPECT_EQ(team(), "1 3 - ");
  slots.Put(Unit(4));
  EXPECT_FALSE(slots.Put(Unit(5)));
  EXPECT_TRUE(slots.Put(Unit(6, TeamType::Ally)));
  slots.Remove(Key(1));
  EXPECT_EQ(team(), "- 6 4 ");
  slots.Put(Unit(7, TeamType::Ally));
  EXPECT_EQ(team(), "7 - 4 ") << "it takes the first place available to it";
  slots.Open(9);
  EXPECT_EQ(slots.Places(), 5) << "only five portraits exist";
}

TEST_F(LaunchPartsTest, AttackOrdersAreReducedToFitTheMission) {
  const StageEnemies enemies{{{Unit(1), Unit(2)}, {Unit(3)}}};
  EXPECT_EQ(Fitting({{1, 7, 1, 0, -1}}, enemies), (AttackOrders{{1, 0}, {}}));
  EXPECT_EQ(Fitting({{}, {0}, {2}}, enemies), (AttackOrders{{}, {0}})) << "the order was made for a longer mission";
  EXPECT_TRUE(enemies.getEnemiesForStage(-1).empty());
  EXPECT_TRUE(enemies.getEnemiesForStage(2).empty());
}

TEST_F(LaunchPartsTest, AnotherPlayersTeamReplacesTheEnemies) {
  LoginAccountData login;
  login.heroes = {Hero(10), Hero(11)};
  LogIn(std::move(login));
  std::vector<QxItem_PlatformHeroItem> team(3);
  for (std::uint64_t i = 0; i < 2; ++i) {
    team[i].type = QxItem_InventoryType::Hero;
    team[i].hero = Hero(10 + i);  // the same heroes as the player's
  }
  const PvpMission pvp(Key(2).ToString(), "arena", team);
  ASSERT_EQ(pvp.mission->Stages.front().Enemies.size(), 2u) << "the third is not a hero";
  EXPECT_EQ(pvp.mission->Stages.front().Enemies[1].OwnerGukey, Key(2).ToString());
  EXPECT_TRUE(Definitions::Load<MissionXML>("arena")->Stages.front().Enemies.empty())
      << "the shared definition is unchanged";

  const auto battle = pvp.MakeBattle({Key(11), Key(10)}, MissionType::Arena);
  EXPECT_EQ(battle->opponentGukey, Key(2));
  EXPECT_EQ(battle->primaryTeam->getAllEntities().front()->uniqueID, Key(11));
  const auto& enemies = battle->stages.front().opposingTeam->getAllEntities();
  ASSERT_EQ(enemies.size(), 2u);
  EXPECT_TRUE(enemies[0]->IsLeader && !enemies[1]->IsLeader);
  for (const auto& enemy : enemies) {
    EXPECT_EQ(enemy->teamType, TeamType::Opponent);
    EXPECT_FALSE(account().getHeroByID(enemy->uniqueID)) << "no unit may fight on both sides";
  }
  EXPECT_FALSE(PvpMission("", "arena", {}).MakeBattle({Key(10)}, MissionType::Arena)->opponentGukey.IsEmpty());
}

}  // namespace
}  // namespace corvane
