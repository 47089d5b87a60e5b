#include "protocol/equipment.h"

#include "gamedata/GameData.h"
#include "protocol/EnumNames.h"
#include "protocol/hero.h"
#include "protocol/item.h"
#include "realm/RealmTest.h"

namespace corvane::realm {
namespace {

class EquipmentTest : public RealmTest {
 protected:
  /// The ID of the player's piece with that key.
  QxGukey Piece(const std::string& key) {
    return realm.WithPlayers([&](Players& players) {
      const auto& pieces = players.OfDevice("device").equipment;
      const auto piece = std::ranges::find(pieces, key, &QxItem_EquipmentItem::equipmentKey);
      return piece == pieces.end() ? QxGukey() : piece->uniqueID;
    });
  }
  template <class Item>
  QxGukey Add(Item item) {
    return realm.WithPlayers([&](Players& players) { return players.OfDevice("device").Add(item).uniqueID; });
  }
  std::int64_t Gold() {
    return realm.WithPlayers([](Players& players) { return players.OfDevice("device").Balance("soft_currency"); });
  }
};

TEST_F(EquipmentTest, IsEquippedUpgradedRemovedAndSoldAtItsPrice) {
  RawClient client = Player();
  const QxGukey hero =
      realm.WithPlayers([](Players& players) { return players.OfDevice("device").heroes[3].uniqueID; });
  const QxGukey boots = Piece("speed_boots");
  QxHero_EquipEquipmentRequest equip;
  equip.heroId = hero;
  equip.equipmentId = boots;
  client.Send(equip);
  // The updates of the piece and the hero come before the answer.
  EXPECT_EQ(dynamic_cast<QxEquipment_UpdateMessage&>(*client.Next()).updatedEquipment.equippedHeroID, hero);
  EXPECT_EQ(dynamic_cast<QxHero_UpdateMessage&>(*client.Next()).hero.equippedSlots.at(0).itemID, boots);
  EXPECT_TRUE(dynamic_cast<QxServerResponse&>(*client.Next()).success);

  QxItem_SellItemsRequest sell;
  sell.itemIDs = {boots};
  EXPECT_FALSE(client.Ask(sell)->success);  // a hero wears them

  const std::int64_t before = Gold();
  QxEquipment_UpgradeEquipmentRequest upgrade;
  upgrade.equipmentID = boots;
  EXPECT_TRUE(client.Ask(upgrade)->success);
  EXPECT_EQ(Gold(), before - 220);
  QxHero_UnequipEquipmentRequest unequip;
  unequip.heroId = hero;
  unequip.equipmentId = boots;
  EXPECT_TRUE(client.Ask(unequip)->success);
  EXPECT_EQ(Gold(), before - 620);
  EXPECT_TRUE(client.Ask(sell)->success);
  EXPECT_EQ(Gold(), before - 395);
  EXPECT_FALSE(client.Ask(upgrade)->success);  // they are sold
}

TEST_F(EquipmentTest, ReplacingAPieceDestroysTheOldOne) {
  RawClient client = Player();
  const QxGukey old = Piece("power_weapon");
  QxHero_EquipEquipmentRequest wear;
  wear.heroId = realm.WithPlayers([](Players& players) { return players.OfDevice("device").heroes[0].uniqueID; });
  wear.equipmentId = old;
  EXPECT_TRUE(client.Ask(wear)->success);
  const GameData& data = *realm.WithPlayers([](Players& players) { return &players.OfDevice("device").Data(); });
  const QxGukey jewel = Add(NewJewel(QxEquipment_JewelType::Power));
  const QxGukey rare = Add(NewEquipment(data, "hp_weapon", 2, 1, QxEquipment_Rarity::Rare));
  QxHero_EquipEquipmentMultiRequest equip;
  equip.heroId = wear.heroId;
  equip.equipRecords.emplace_back().equipmentId = rare;
  EXPECT_FALSE(client.Ask(equip)->success);
  equip.equipRecords[0].destroyConfirmed = true;
  QxHero_EquipJewelRecord& record = equip.jewelRecords.emplace_back();
  record.equipmentID = rare;
  record.jewelID = jewel;
  EXPECT_TRUE(client.Ask(equip)->success);
  EXPECT_TRUE(Piece("power_weapon").IsEmpty()) << old.ToString();

  // Jewels are removed with their piece.
  realm.WithPlayers([&](Players& players) {
    class Player& player = players.OfDevice("device");
    player.Remove({rare});
    EXPECT_THROW(player.Jewel(jewel), Refusal);
  });
}

TEST_F(EquipmentTest, OnlyStrongerPiecesAreProposed) {
  RawClient client = Player();
  struct Helm {
    int stars, level;
    int jewelLevel = 0;  // 0 for a helm without a jewel
    QxEquipment_Rarity rarity = QxEquipment_Rarity::Normal;
  };
  const struct {
    const char* name;
    Helm worn, unused;
    bool isProposed;
    const char* key = "hp_helm";
  } cases[] = {{"a star more", {3, 1}, {4, 1}, true},
               {"a star more, but less upgraded", {3, 13}, {4, 1}, false},
               {"equally strong", {3, 5}, {4, 2}, false},
               {"equally strong, but rarer", {3, 5}, {4, 2, 0, QxEquipment_Rarity::Rare}, false},
               {"only the worn one has a jewel", {3, 1, 10}, {4, 1}, false},
               {"only the unused one has a jewel", {3, 1}, {3, 1, 10}, true},
               {"a little stronger, but with fewer stars", {6, 1}, {4, 8}, false},
               {"much stronger, although it has fewer stars", {4, 1}, {3, 13}, true},
               {"a little stronger, but with fewer sockets", {4, 1, 0, QxEquipment_Rarity::Legendary}, {4, 4}, false},
               {"a higher power score, but a lower chance", {1, 7}, {2, 1}, false, "hp_ring"}};
  for (const auto& its : cases) {
    const auto [hero, unused] = realm.WithPlayers([&](Players& players) {
      class Player& player = players.OfDevice("device");
      player.equipment.clear();
      player.jewels.clear();
      const auto add = [&](const Helm& helm) {
        const QxGukey id =
            player.Add(NewEquipment(player.Data(), its.key, helm.stars, helm.level, helm.rarity)).uniqueID;
        if (helm.jewelLevel > 0)
          player.Add(NewJewel(QxEquipment_JewelType::HP, 2, helm.jewelLevel)).equippedEquipmentID = id;
        return id;
      };
      const QxGukey unused = add(its.unused), worn = add(its.worn);
      player.Equipment(worn).equippedHeroID = player.heroes.front().uniqueID;
      return std::pair(player.heroes.front().uniqueID, unused);
    });
    QxEquipment_AutoEquipSetupRequest ask;
    ask.heroID = hero;
    const auto proposed = client.Ask<QxEquipment_AutoEquipSetupResponse>(ask)->proposedEquipment;
    EXPECT_EQ(std::ranges::count(proposed, unused, &QxEquipment_AutoEquipInfo::equipmentID), its.isProposed)
        << its.name;
  }
}

TEST_F(EquipmentTest, SetsArePreferredUnlessOtherPiecesAreMuchStronger) {
  RawClient client = Player();
  struct Piece {
    const char* key;
    int stars = 3, level = 1;
  };
  const struct {
    const char* name;
    int heroStars, heroLevel;
    std::vector<Piece> worn, unused;
    std::size_t proposed;  // the first ones of `unused`
  } cases[] = {
      {"a better piece of the set", 3, 1, {{"hp_helm"}, {"hp_chest"}}, {{"hp_helm", 4, 5}}, 1},
      {"a better piece breaks the set", 3, 1, {{"hp_helm"}, {"hp_chest"}}, {{"crit_helm", 4, 5}}, 0},
      {"the set means little to a weak hero", 1, 1, {{"hp_helm"}, {"hp_chest"}}, {{"crit_helm", 4, 5}}, 1},
      {"another set", 3, 1, {{"hp_helm"}, {"hp_chest"}}, {{"crit_helm", 4, 5}, {"crit_chest", 4, 5}}, 2},
      {"a new set of equal pieces", 6, 60, {{"aim_helm"}, {"crit_chest"}}, {{"hp_helm"}, {"hp_chest"}}, 2},
      {"an upgraded piece would be destroyed", 6, 60, {{"hp_helm"}, {"crit_chest", 3, 5}}, {{"hp_chest"}}, 0},
      {"a third piece completes nothing",
       6,
       60,
       {{"hp_helm"}, {"hp_chest"}, {"hp_weapon"}, {"hp_gloves"}, {"power_ring"}, {"power_boots"}},
       {{"power_gloves", 4, 5}},
       0},
      {"a set of junk", 6, 60, {}, {{"aim_helm", 6}, {"crit_chest", 6}, {"hp_helm", 1}, {"hp_chest", 1}}, 2},
  };
  for (const auto& its : cases) {
    QxEquipment_AutoEquipSetupRequest ask;
    std::vector<QxGukey> best;
    realm.WithPlayers([&](Players& players) {
      class Player& player = players.OfDevice("device");
      player.equipment.clear();
      QxItem_HeroItem& hero = player.heroes.front();
      hero.stars = its.heroStars;
      hero.xp = HeroXp(player.Data(), its.heroStars, its.heroLevel);
      ask.heroID = hero.uniqueID;
      const auto add = [&](const Piece& piece) -> auto& {
        return player.Add(NewEquipment(player.Data(), piece.key, piece.stars, piece.level));
      };
      for (const Piece& piece : its.worn) add(piece).equippedHeroID = ask.heroID;
      for (const Piece& piece : its.unused) best.push_back(add(piece).uniqueID);
    });
    best.resize(its.proposed);
    const auto proposed = client.Ask<QxEquipment_AutoEquipSetupResponse>(ask)->proposedEquipment;
    EXPECT_TRUE(std::ranges::is_permutation(proposed, best, {}, &QxEquipment_AutoEquipInfo::equipmentID)) << its.name;
  }
}

TEST_F(EquipmentTest, NothingIsLeftToProposeAfterAProposal) {
  RawClient client = Player();
  for (int seed = 0; seed < 20; ++seed) {
    QxEquipment_AutoEquipSetupRequest ask;
    realm.WithPlayers([&](Players& players) {
      class Player& player = players.OfDevice("device");
      player.equipment.clear();
      QxItem_HeroItem& hero = player.heroes.front();
      hero.equippedSlots.clear();
      ask.heroID = hero.uniqueID;
      for (const Row row : player.Data().equipmentData)
        if (player.Draw(3) == 0)
          player.Add(NewEquipment(player.Data(), std::string(row.Key()), 1 + static_cast<int>(player.Draw(6)),
                                  1 + static_cast<int>(player.Draw(5)), QxEquipment_Rarity::Uncommon));
    });
    QxHero_EquipEquipmentMultiRequest accept;
    accept.heroId = ask.heroID;
    const auto proposed = client.Ask<QxEquipment_AutoEquipSetupResponse>(ask)->proposedEquipment;
    for (const QxEquipment_AutoEquipInfo& piece : proposed) {
      accept.equipRecords.emplace_back().equipmentId = piece.equipmentID;
      for (std::size_t i = 0; i < piece.jewelIDs.size(); ++i) {
        if (piece.jewelIDs[i].IsEmpty()) continue;
        QxHero_EquipJewelRecord& jewel = accept.jewelRecords.emplace_back();
        jewel.equipmentID = piece.equipmentID;
        jewel.jewelID = piece.jewelIDs[i];
        jewel.slot = static_cast<std::int32_t>(i);
      }
    }
    EXPECT_GE(accept.equipRecords.size(), 6u);
    EXPECT_TRUE(client.Ask(accept)->success);
    EXPECT_TRUE(client.Ask<QxEquipment_AutoEquipSetupResponse>(ask)->proposedEquipment.empty()) << seed;
  }
}

TEST_F(EquipmentTest, AHeroWithoutEquipmentGetsACompleteSetAndRarePieces) {
  RawClient client = Player();
  QxEquipment_AutoEquipSetupRequest ask;
  std::vector<QxGukey> best;
  realm.WithPlayers([&](Players& players) {
    class Player& player = players.OfDevice("device");
    player.equipment.clear();
    ask.heroID = player.heroes.front().uniqueID;
    const auto add = [&](const char* piece, int level, QxEquipment_Rarity rarity = QxEquipment_Rarity::Normal) {
      return player.Add(NewEquipment(player.Data(), piece, 3, level, rarity)).uniqueID;
    };
    add("crit_helm", 2);  // stronger, but belongs to no set
    add("hp_chest", 1);
    best = {add("hp_helm", 1), add("hp_chest", 1, QxEquipment_Rarity::Rare)};
    add("hp_chest", 1);
  });
  const auto proposed = client.Ask<QxEquipment_AutoEquipSetupResponse>(ask)->proposedEquipment;
  EXPECT_TRUE(std::ranges::equal(proposed, best, {}, &QxEquipment_AutoEquipInfo::equipmentID));
}

TEST_F(EquipmentTest, EveryJewelFitsIntoSomeRarePiece) {
  realm.WithPlayers([](Players& players) {
    const GameData& data = players.OfDevice("device").Data();
    std::set<QxEquipment_JewelType> fitting;
    for (const Row row : data.equipmentData)
      for (const auto& socket : NewEquipment(data, std::string(row.Key()), 1, 1, QxEquipment_Rarity::Rare).jewelSlots)
        fitting.insert(socket.jewelType);
    EXPECT_EQ(fitting.size(), std::size(QxEquipment_JewelType_Names));
  });
}

TEST_F(EquipmentTest, TheStrongestJewelIsProposed) {
  RawClient client = Player();
  QxGukey strongest;
  QxEquipment_AutoEquipSetupRequest ask;
  realm.WithPlayers([&](Players& players) {
    class Player& player = players.OfDevice("device");
    player.Add(NewJewel(QxEquipment_JewelType::Speed, 5, 1));  // has a higher power score
    strongest = player.Add(NewJewel(QxEquipment_JewelType::Speed, 4, 2)).uniqueID;
    QxItem_EquipmentItem& helm = player.Add(NewEquipment(player.Data(), "hp_helm", 6));
    helm.jewelSlots = {{}};
    helm.jewelSlots[0].jewelType = QxEquipment_JewelType::Speed;
    ask.heroID = helm.equippedHeroID = player.heroes.front().uniqueID;
  });
  const auto proposed = client.Ask<QxEquipment_AutoEquipSetupResponse>(ask)->proposedEquipment;
  EXPECT_TRUE(std::ranges::any_of(
      proposed, [&](const auto& piece) { return piece.jewelIDs == std::vector<QxGukey>{strongest}; }));
}

TEST_F(EquipmentTest, AKeepsakeIsOnlyProposedWithAnArtifact) {
  RawClient client = Player();
  for (const bool hasArtifact : {false, true}) {
    QxEquipment_AutoEquipSetupRequest ask;
    realm.WithPlayers([&](Players& players) {
      class Player& player = players.OfDevice("device");
      player.equipment.clear();
      player.jewels.clear();
      player.Add(NewJewel(QxEquipment_JewelType::Ability, 3));
      player.Add(NewEquipment(player.Data(), "crown_fire", 3, 1, QxEquipment_Rarity::Legendary)).equippedHeroID =
          ask.heroID = player.heroes.front().uniqueID;
      player.heroes.front().hasArtifact = hasArtifact;
    });
    EXPECT_EQ(client.Ask<QxEquipment_AutoEquipSetupResponse>(ask)->proposedEquipment.size(), hasArtifact ? 1u : 0u);
  }
}

}  // namespace
}  // namespace corvane::realm
