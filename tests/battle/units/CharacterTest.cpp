/*
 * Checks how a Character comes into being, from a key, a one-line description, a server record or
 * its stored JSON, and how it keeps up with later server records. It also checks that a clone
 * shares neither stats nor health with its source, and how teams and names are compared.
 * SmallHeroes supplies the tables, so levels and limits here come from its rows.
 */
#include "battle/units/SmallHeroes.h"
#include "foundation/Json.h"
#include "protocol/hero.h"

namespace corvane {
namespace {

class CharacterTest : public SmallHeroes {};

TEST_F(CharacterTest, IsCreatedFromItsKey) {
  const auto knight = Character::FromHeroKey("paladin_fire_a");
  ASSERT_TRUE(knight);
  EXPECT_EQ(knight->BaseXMLName, "paladin_fire");
  EXPECT_EQ(knight->XmlName(), "paladin_fire_a");
  EXPECT_EQ(knight->Stars, 5);
  EXPECT_EQ(knight->Level(), 1);
  EXPECT_EQ(knight->Archetype, "paladin");
  EXPECT_EQ(knight->Element, ElementType::Fire);
  EXPECT_EQ(knight->Faction, FactionType::Fae);

  EXPECT_EQ(Character::FromHeroKey("egg_fire")->Level(), 2) << "material heroes start at their highest level";
  EXPECT_FALSE(Character::FromHeroKey("nobody"));
  EXPECT_TRUE(log.Contain("Exception creating character"));
}

TEST_F(CharacterTest, IsCreatedFromADescription) {
  // The words are key, stars, level, ascended and an optional rank, which is 1 when left out. The
  // flag is case-sensitive: TRUE counts as false but is not rejected, whereas a missing fourth
  // word or a spelled-out number gives no hero. Stars of 0 stand for that outcome.
  struct {
    const char* text;
    std::int32_t stars, level, rank;
    bool ascended;
  } cases[] = {{"paladin_fire 5 3 true", 5, 3, 1, true},
               {"paladin_fire 6 4 TRUE 3", 6, 4, 3, false},
               {"paladin_fire 5 3", 0, 0, 0, false},
               {"paladin_fire five 3 true", 0, 0, 0, false},
               {"", 0, 0, 0, false}};
  for (const auto& [text, stars, level, rank, ascended] : cases) {
    const auto hero = Character::factoryFromHeroString(text);
    ASSERT_EQ(hero != nullptr, stars > 0) << text;
    if (!hero) continue;
    EXPECT_EQ(hero->Stars, stars) << text;
    EXPECT_EQ(hero->Level(), level) << text;
    EXPECT_EQ(hero->Rank, rank) << text;
    EXPECT_EQ(hero->IsAscended, ascended) << text;
  }
}

TEST_F(CharacterTest, FollowsTheServer) {
  QxItem_HeroItem record;
  record.heroKey = "paladin_fire";
  record.uniqueID = QxGukey::NewRandom();
  record.stars = 5;
  const auto knight = Character::fromInventoryItem(record);

  record.stars = 6;
  record.xp = 50;
  record.rank = 0;
  record.abilityUpgradeCount = {2, 1};
  record.statAscensionCount.resize(1);
  record.statAscensionCount[0].key = "hp";
  // The count arrives as a float and is cut to 2, not rounded to 3.
  record.statAscensionCount[0].value = 2.9f;
  knight->updateFromInventoryItem(record);
  EXPECT_EQ(knight->prevStars, 5);
  EXPECT_EQ(knight->prevLevel, 1);
  EXPECT_EQ(knight->Level(), 3);
  EXPECT_EQ(knight->Rank, 1);
  EXPECT_EQ(knight->UpgradesForAbilityByIndex(0), 2);
  EXPECT_EQ(knight->getAscensionLevelForStat(StatType::HP), 2);
  EXPECT_EQ(knight->HP(), knight->getStatValue(StatType::HP));

  // Summing two such minima would leave the 32-bit range. Negative counts are therefore taken as
  // no upgrades used, which leaves the full total.
  record.abilityUpgradeCount.assign(2, std::numeric_limits<std::int32_t>::min());
  knight->updateFromInventoryItem(record);
  EXPECT_EQ(knight->SkillupsLeft(), knight->GetTotalAbilityUpgrades()) << "a hostile count must not overflow";

  QxHero_XpUpdateMessage message;
  // Experience can also fall: the hero drops back to level 1, and its current health is matched to
  // the maximum again.
  message.newXp = 0;
  knight->updateFromServerXpMessage(message);
  EXPECT_EQ(knight->Level(), 1);
  EXPECT_EQ(knight->HP(), knight->getStatValue(StatType::HP));
}

TEST_F(CharacterTest, SurvivesItsStoredForm) {
  const auto knight = Knight({.stars = 6, .level = 3, .rank = 2, .ascended = true});
  // Too large for 32 bits, so a narrower type on the way would show.
  knight->XP = 3'000'000'000;
  knight->IsBoss = true;
  knight->VisualScale = 1.5f;
  knight->AbilityUpgradeCount = {1, 2, 3};
  knight->SetOwnerGukey(QxGukey::NewRandom());

  const auto back = Character::FactoryFromJson(JsonObject::Parse(knight->ToJson().ToJson()));
  EXPECT_EQ(back->uniqueID, knight->uniqueID);
  EXPECT_EQ(back->OwnerGukey(), knight->OwnerGukey());
  // Comparing the texts covers what ToJson writes without listing it. A new field is put to the
  // test only if it gets an unusual value above.
  EXPECT_EQ(back->ToJson().ToJson(), knight->ToJson().ToJson());
}

TEST_F(CharacterTest, AClonesStatsAreItsOwn) {
  const auto knight = Knight();
  knight->AddPassiveMod(StatType::Power, 0.1f, false);
  knight->IsLeader = true;
  knight->SetCurrentHP(4000);
  const auto clone = knight->Clone();
  EXPECT_EQ(clone->uniqueID, knight->uniqueID);
  EXPECT_TRUE(clone->IsLeader);
  EXPECT_EQ(clone->HP(), 4000);
  EXPECT_EQ(clone->getStatValue(StatType::Power), knight->getStatValue(StatType::Power));

  // The knight has 1500 * 1.1 = 1650; a shared modifier would let the clone's extra 1 raise it.
  clone->SetCurrentHP(1);
  clone->AddPassiveMod(StatType::Power, 1, false);
  EXPECT_EQ(knight->HP(), 4000);
  EXPECT_FLOAT_EQ(knight->getStatValue(StatType::Power), 1650);
}

TEST_F(CharacterTest, TeamsAndNames) {
  using enum TeamType;
  // Ally counts as the player's side, and None belongs to no team, not even with itself.
  struct {
    TeamType a, b;
    bool same;
  } cases[] = {{Player, Ally, true},      {Ally, Player, true},    {Opponent, Opponent, true}, {None, None, false},
               {Player, Opponent, false}, {Opponent, None, false}, {Player, None, false}};
  for (const auto& [a, b, same] : cases) EXPECT_EQ(BattleEntity::IsSameTeam(a, b), same);

  const auto knight = Knight();
  // Case is ignored, and the second argument is the answer for an empty name.
  EXPECT_TRUE(knight->IsElement("FIRE", false));
  EXPECT_TRUE(knight->IsElement("", true));
  EXPECT_FALSE(knight->IsRole("", false));
  EXPECT_EQ(knight->GetName(), "paladin");
  EXPECT_EQ(knight->GetName(true), "paladin_fire_a");
  EXPECT_EQ(Knight({.stars = 5, .ascended = true})->GetName(false, true), "paladin");
}

}  // namespace
}  // namespace corvane
