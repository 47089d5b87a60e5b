/*
 * Dresses knights in equipment and checks the stats, power score, set bonuses and abilities they
 * get from it. The fixture replaces the tables of levels and sets with small ones, so the expected
 * numbers come from there. Each piece counts by itself, full sets add their bonus on top, and
 * taking a piece off has to undo both. The last test reads a hero record where equipment is given
 * only by the IDs of the items.
 */
#include "account/items/Equipment.h"
#include "battle/abilities/Ability.h"
#include "battle/units/EnhancementBonus.h"
#include "battle/units/SmallHeroes.h"
#include "protocol/hero.h"

namespace corvane {
namespace {

using Set = QxEquipment_SetType;
using Slot = QxEquipment_SlotType;

class CharacterEquipmentTest : public SmallHeroes {
 protected:
  CharacterEquipmentTest() {
    // Percentages are whole numbers here, so 10 means 0.1. Some rows are incomplete on purpose: hp
    // has no piece count and vamp has 0, and neither may give a bonus.
    Use({{"equipment_levels", "starsAndLevel,powerPercent,powerScore\n5_1,10,50"},
         {"equipment_sets",
          "setKey,equipmentCountRequired,setBonusVar,setBonusVar2,setBonusVar3\npower,2,12,,\naim,2,12,5,\nhp,,15,,\n"
          "vamp,0,15,,\nsupercrit,4,10,10,200\nheal,4,10,,20\ndodge,2,10,,20\ncounter,4,10,5,25\nancientblock,2,10,,"
          "20\nguardian,4,,,25\nbulwark,4,,,25\ngarb,4,,,25"}});
  }
  // Puts on a piece of 5 stars and level 1, which is the row 5_1: 10% power and 50 score. As
  // equipEquipment is called with false here, the abilities are reloaded in a separate step; the
  // tests that take a piece off pass true and make no such call.
  static void Wear(Character& hero, Slot slot, Set set, const char* artifact = "") {
    QxItem_EquipmentItem record;
    record.stars = 5;
    record.level = 1;
    record.statType = QxEquipment_StatType::powerPercent;
    record.slotType = slot;
    record.setType = set;
    record.artifactKey = artifact;
    hero.equipEquipment(std::make_shared<Equipment>(record), slot, false);
    hero.ReloadAbilities();
  }
};

TEST_F(CharacterEquipmentTest, GivesStatsAndPower) {
  const auto knight = Knight();  // with a power of 1500 and a score of 152
  Wear(*knight, Slot::helm, Set::none);
  Wear(*knight, Slot::boots, Set::none);
  // Both pieces raise the base, 1500 * (1 + 0.1 + 0.1), and the score grows by 50 each, from 152
  // to 252.
  EXPECT_FLOAT_EQ(knight->getStatValue(StatType::Power), 1800);
  EXPECT_EQ(knight->GetPowerScore(), 252);

  Wear(*knight, Slot::helm, Set::none);  // replaces the first helm
  EXPECT_EQ(knight->GetEquipmentCount(), 2);
  // A null piece empties the slot.
  knight->equipEquipment(nullptr, Slot::boots, true);
  EXPECT_FALSE(knight->getEquipmentInSlot(Slot::boots));
  EXPECT_EQ(knight->GetPowerScore(), 202);
}

TEST_F(CharacterEquipmentTest, FullSetsGiveBonuses) {
  // A bonus is given for each full set: with 2 pieces needed, 3 pieces make one set and 4 make
  // two.
  struct {
    Set set;
    int pieces, bonuses;
  } cases[] = {{Set::power, 1, 0}, {Set::power, 3, 1}, {Set::power, 4, 2}, {Set::hp, 6, 0},
               {Set::vamp, 4, 0},  {Set::salvo, 4, 0}, {Set::none, 6, 0}};  // the last two have no row
  for (const auto& [set, pieces, bonuses] : cases) {
    const auto knight = Knight();
    // The slots are taken by their numbers, from 1 up to the number of pieces, so each piece gets
    // a slot of its own and replaces none.
    for (int i = 1; i <= pieces; ++i) Wear(*knight, static_cast<Slot>(i), set);
    EXPECT_EQ(knight->EnhancementBonusOfTypeCount(set), bonuses);
    // Pieces and bonuses add up before they multiply the base: four pieces of power give 1500 * (1
    // + 0.4 + 0.24) = 2460.
    EXPECT_FLOAT_EQ(knight->getStatValue(StatType::Power),
                    1500 * (1 + 0.1f * static_cast<float>(pieces) + 0.12f * static_cast<float>(bonuses)));
  }

  const auto knight = Knight();
  Wear(*knight, Slot::helm, Set::aim);
  Wear(*knight, Slot::chest, Set::aim);
  // One set can raise two stats: the first variable of the row, 12, goes to the aim and the
  // second, 5, to the penetration.
  EXPECT_FLOAT_EQ(knight->getStatValue(StatType::Aim), 0.12f);
  EXPECT_FLOAT_EQ(knight->getStatValue(StatType::ArmorPenetration), 0.05f);
  // One piece left is no full set, so the whole bonus goes.
  knight->equipEquipment(nullptr, Slot::chest, true);
  EXPECT_EQ(knight->getStatValue(StatType::Aim), 0);
}

TEST_F(CharacterEquipmentTest, SomeSetsGiveAnAbility) {
  // Only the first entry spells out the pair; the type deduced from it serves for the others.
  for (const auto& [set, hook] : {std::pair{Set::counter, Hook::ReactToHit},
                                  {Set::guardian, Hook::ReactToHit},
                                  {Set::bulwark, Hook::ReactToHit},
                                  {Set::garb, Hook::ReactToAttack}}) {
    const auto knight = Knight();
    for (const Slot slot : {Slot::helm, Slot::chest, Slot::boots, Slot::weapon}) Wear(*knight, slot, set);
    // Has to be an ASSERT, because the next line takes the first ability.
    ASSERT_EQ(knight->PassiveAbilities.size(), 1u) << int(set);
    // The third variable of each of these rows is 25, which becomes a chance of 0.25.
    EXPECT_EQ(knight->PassiveAbilities[0]->passives.at(0).proc, 0.25f) << "the chance comes from the table of sets";
    EXPECT_TRUE(knight->Answers(hook)) << int(set);
    // Three of the four pieces needed are left, so the ability has to go without a separate
    // reload.
    knight->equipEquipment(nullptr, Slot::boots, true);
    EXPECT_TRUE(knight->PassiveAbilities.empty());
  }
}

TEST_F(CharacterEquipmentTest, AnArtifactCountsWhileItIsWorn) {
  const auto knight = Knight();
  Wear(*knight, Slot::ring, Set::none, "horn");
  EXPECT_TRUE(knight->IsArtifactEquipped);
  // The artifact adds 0.05 to the knight's own 0.5.
  EXPECT_FLOAT_EQ(knight->getStatValue(StatType::Crit), 0.55f);
  // A copy has to keep the flag.
  EXPECT_TRUE(static_cast<Character&>(*knight->Clone()).IsArtifactEquipped);
  knight->equipEquipment(nullptr, Slot::ring, true);
  EXPECT_FALSE(knight->IsArtifactEquipped);
}

TEST_F(CharacterEquipmentTest, OtherPlayersEquipmentIsKnownOnlyByID) {
  QxItem_HeroItem record;
  record.heroKey = "paladin_fire";
  record.stars = 5;
  record.hasArtifact = true;
  record.ownerGukey = QxGukey::NewRandom();
  // The record names a slot and an item's ID but holds no stats of the item, so nothing can be
  // loaded from it.
  record.equippedSlots.resize(2);
  record.equippedSlots[0].slotType = Slot::helm;
  record.equippedSlots[0].itemID = QxGukey::NewRandom();
  record.equippedSlots[1].slotType = Slot::ring;  // an empty slot
  const auto knight = Character::fromInventoryItem(record);
  EXPECT_FALSE(knight->HasLoadedEquipment());
  // Only the slot with an item counts; the empty ring slot does not.
  EXPECT_EQ(knight->GetEquipmentCount(), 1);
  // This comes from the record's own flag, as no item is there to tell.
  EXPECT_TRUE(knight->IsArtifactEquipped);
}

}  // namespace
}  // namespace corvane
