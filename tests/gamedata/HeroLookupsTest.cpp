/*
 * Checks the lookups that combine hero rows with game settings, time spans and localized texts.
 * These lookups read the current GameData, so a test installs its tables before it asks. The sale
 * and the localization service live outside those tables and are changed separately, which is why
 * the tests also deal with them at their end.
 */
#include "gamedata/GameData.h"
#include "gamedata/HeroLookups.h"

#include <gtest/gtest.h>

#include "foundation/LocalizationService.h"
#include "gamedata/Timespans.h"
#include "protocol/copy.h"
#include "support/SmallGameData.h"

namespace corvane {
namespace {

TEST(HeroLookups, RanksDependOnTheVersionOfTheRules) {
  // Version 0 stops at rank 2 without experience, version 1 allows rank 6 with it, and -1 allows
  // rank 6 but no experience.
  for (const auto& [version, maxRank, hasXp] : {std::tuple{"0", 2, false}, {"1", 6, true}, {"-1", 6, false}}) {
    GameData::SetCurrent(SmallGameData({{"game_defs", R"({"rankup_version": )" + std::string(version) + '}'},
                                        {"rank_stats", "key,hp\nnat3_r4,1\nnat5_r2,2"}}));
    EXPECT_EQ(RANK_HERO_MAX_RANK(), maxRank) << version;
    EXPECT_EQ(RANK_XP_AVAILABLE(), hasXp) << version;
    EXPECT_EQ(RANK_BONUS_IS_STAT_MOD(), hasXp) << version;
  }
  // The tables of the last round are still current here. A hero with one star gets the row for
  // three stars, while a rank without a row gives an empty result.
  EXPECT_EQ(FindRankStats(1, 4).Key(), "nat3_r4");
  EXPECT_EQ(FindRankStats(5, 2).Key(), "nat5_r2");
  EXPECT_FALSE(FindRankStats(5, 3));
}

TEST(HeroLookups, HeroesAreFoundByTheirNamesInMissions) {
  GameData::SetCurrent(SmallGameData({{"heroes", "heroKey\nknight_fire\nodd_name\nOdd_Name"}}));
  EXPECT_EQ(FindHero("knight_Fire")->heroKey, "knight_fire");
  // An exact match wins over one that ignores case: 'odd_name' stands earlier in the table but is
  // not taken.
  EXPECT_EQ(FindHero("Odd_Name")->heroKey, "Odd_Name");
  EXPECT_FALSE(FindHero("nobody"));
}

TEST(HeroLookups, AscensionIsCheaperDuringASale) {
  GameData::SetCurrent(SmallGameData({{"game_defs", R"({"ascension_sale_timespans": "sale"})"},
                                      {"hero_ascension_costs",
                                       "rowID,ascensionCostTable,cost,saleCost\n"
                                       "1,fire,9 dust,7 dust\n2,fire,\"20 dust, 3 gems\",15 dust\n3,water,1 dust,"}}));
  // The second argument counts the rows of one cost table from zero, so 1 is the row with two
  // currencies and 2 is past the end.
  EXPECT_EQ(GetAscensionCost("fire", 1)[1].currencyKey, "gems");
  EXPECT_EQ(GetAscensionCost("water", 0)[0].currencyAmount, 1);
  EXPECT_THROW(GetAscensionCost("fire", 2), KeyError);

  QxTimeSpanData sale;
  sale.key = "sale";
  sale.startTime = "20200101-00";
  sale.endTime = "29990101-00";
  SetTimeSpan(sale);
  // With the sale running, the price comes from saleCost: 15 dust instead of 20.
  EXPECT_EQ(GetAscensionCost("fire", 1)[0].currencyAmount, 15);
  EXPECT_THROW(GetAscensionCost("water", 0), FormatError);  // a missing price must not make it free
  sale.endTime.clear();
  SetTimeSpan(sale);
}

TEST(HeroLookups, TheCollectionIsSorted) {
  auto& texts = Services::Set(std::make_shared<LocalizationService>());
  // Texts equal their keys except for 'class_z', which makes the shown class name differ from the
  // stored one.
  texts.SetLocalizationFallback([](std::string_view key) { return std::string(key == "class_z" ? "Archer" : key); });
  GameData::SetCurrent(SmallGameData(
      {{"heroes",
        "heroKey,element,natStars,collectibleTimespanStartOrBool,collectionSortingPriority,className,ascendedXmlName\n"
        "four,fire,4,true,1,a,\n"
        "late,fire,3,true,,b,\n"
        "wizard,fire,3,true,5,Wizard,archmage\n"
        "archer,fire,3,true,5,class_z,wizard\n"
        "hidden,fire,3,false,1,a,\n"
        "wet,water,3,true,1,a,\n"}}));
  std::string order;
  for (const HeroData* hero : GetHeroCollectionTemplates(ElementType::Fire)) order += hero->heroKey + ' ';
  // Fewer stars come first, so 'four' is last despite its priority of 1. An empty priority counts
  // as the highest number and puts 'late' behind 5. The tie at 5 is settled by the shown names
  // 'Archer' and 'Wizard'.
  EXPECT_EQ(order, "archer wizard late four ");

  const auto found = [](std::string_view name) {
    const HeroData* hero = GetHeroCollectionTemplate(name);
    return hero ? hero->heroKey : "none";
  };
  EXPECT_EQ(found("late_a"), "late");
  EXPECT_EQ(found("archmage"), "wizard");
  // 'wizard' is also the ascended name of 'archer', but a hero's own key takes precedence.
  EXPECT_EQ(found("wizard"), "wizard");
  // The search by name also finds heroes that the sorted collection leaves out.
  EXPECT_EQ(found("hidden"), "hidden");
  EXPECT_EQ(found("nobody"), "none");
  EXPECT_EQ(heroesForNatStars(4), std::vector<std::string>{"four"});
  Services::Delete<LocalizationService>();
}

}  // namespace
}  // namespace corvane
