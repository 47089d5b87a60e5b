#include "protocol/hero.h"
#include "realm/game/Players.h"

#include "engine/files/Files.h"
#include "gamedata/ItemLevels.h"
#include "realm/Realm.h"

namespace corvane::realm {
namespace {

TEST(Players, EveryPresetPlayerIsValid) {
  for (const std::string& file : engine::Files::List("realm/players")) {
    Realm realm({.newPlayer = *engine::Files::Read("realm/players/" + file)});
    realm.WithPlayers([&](Players& players) {
      const Player& player = players.OfDevice("device");
      const bool isExperienced = file == "experienced.json";  // far enough to try everything
      EXPECT_GE(player.heroes.size(), isExperienced ? 60u : 1u) << file;
      EXPECT_EQ(players.guilds.Find(player.guild) != nullptr, isExperienced) << file;
      for (const QxItem_EquipmentItem& piece : player.equipment)
        EXPECT_TRUE(FindEquipmentLevel(piece.stars, piece.level, false, player.Data())) << piece.equipmentKey;
    });
  }
}

TEST(Players, NewPlayersHaveTheBonusesOfTheirLevels) {
  Realm realm({.newPlayer = R"({"vipXp": 400, "currencies": {"corvane_raid_vip_points": 700}})"});
  realm.WithPlayers([](Players& players) {
    EXPECT_EQ(players.OfDevice("device").Perk(QxAccount_PerkType::RaidAmountLimitIncrease), 6);
    EXPECT_EQ(players.OfDevice("device").Perk(QxAccount_PerkType::CorvaneRaidVIP_MaxBounty), 3);
  });
}

TEST(Players, InhabitantsAreAlwaysTheSame) {
  const auto ids = [] {
    Realm realm;
    return realm.WithPlayers([](Players& players) {
      std::vector<QxGukey> all;
      for (const Player* player : players.Inhabitants()) all.push_back(player->id);
      return all;
    });
  };
  const auto first = ids();
  EXPECT_EQ(first.size(), 12);
  EXPECT_EQ(first, ids());
}

TEST(Players, DevicesNeverShareAnAccount) {
  Realm realm;
  realm.WithPlayers([](Players& players) {
    const QxGukey first = players.OfDevice("first").id, second = players.OfDevice("second").id;
    players.Move("second", players.OfDevice("first"));
    EXPECT_EQ(players.OfDevice("first").id, second);
    EXPECT_EQ(players.OfDevice("second").id, first);
    players.Forget(players.OfDevice("second"));
    EXPECT_NE(players.OfDevice("second").id, second);
    players.Move("unknown", players.OfDevice("first"));
    EXPECT_EQ(players.OfDevice("unknown").id, second);
    EXPECT_NE(players.OfDevice("first").id, second);
  });
}

TEST(Players, AnInvalidTableCreatesNobody) {
  Realm realm({.newPlayer = R"({"storyRegions": [{"key": "nowhere"}]})"});
  realm.WithPlayers([](Players& players) {
    EXPECT_ANY_THROW(players.OfDevice("device"));
    EXPECT_EQ(players.World().GetArray("players").Size(), players.Inhabitants().size());
  });
}

}  // namespace
}  // namespace corvane::realm
