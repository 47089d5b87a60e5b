/*
 * Checks the orders that CharacterSorter and TeamSorter produce. Each expected order is written as
 * a short text of hero letters or team names, and the same list is sorted again for each style,
 * starting from the previous result.
 */
#include "features/heroes/CharacterSorter.h"

#include "account/Player.h"
#include "account/Team.h"

namespace corvane {
namespace {

class CharacterSorterTest : public PlayerTest {};

TEST_F(CharacterSorterTest, SortsHeroesInEveryStyle) {
  // Hero key, stars, level, ascended and rank. The letters identify the heroes below.
  const std::pair<char, const char*> made[] = {{'a', "knight_fire 5 10 false"},    {'b', "knight_fire 4 30 false"},
                                               {'c', "crab_water 5 10 false 2"},   {'d', "knight_dark 5 10 true"},
                                               {'e', "rankxpmat_small 5 1 false"}, {'f', "rankmat_any 6 1 false 2"}};
  std::vector<std::shared_ptr<Character>> heroes;
  std::map<const Character*, char> names;
  for (const auto& [name, text] : made) {
    heroes.push_back(Character::factoryFromHeroString(text));
    ASSERT_TRUE(heroes.back()) << text;
    heroes.back()->uniqueID = QxGukey::NewRandom();
    names[heroes.back().get()] = name;
  }
  const auto order = [&](CharacterSorter::Style style, std::int32_t direction = 1) {
    // The vector is captured by reference and stays sorted, so ties must be settled by the
    // comparison and not by the order before.
    std::ranges::sort(heroes, CharacterSorter{style, direction});
    std::string text;
    for (const auto& hero : heroes) text += names[hero.get()];
    return text;
  };
  using Sorter = CharacterSorter;
  // Among the heroes with 5 stars, rank 2 puts c first, the ascended d follows, and then comes a.
  // b has 4 stars and comes later. Direction -1 gives the exact reverse.
  EXPECT_EQ(order(Sorter::SortByStars), "cdaebf");
  EXPECT_EQ(order(Sorter::SortByStars, -1), "fbeadc");
  // b leads with level 30, and c, d and a, which share level 10, keep their order by stars.
  EXPECT_EQ(order(Sorter::SortByLevel), "bcdaef");
  EXPECT_EQ(order(Sorter::SortByHero).back(), 'f');
  EXPECT_EQ(order(Sorter::SortByHero, -1).back(), 'f');  // materials stay last
  EXPECT_EQ(order(Sorter::SortByFactor).substr(0, 3), "abc");
  // A value outside the known styles falls back to the order by stars.
  EXPECT_EQ(order(static_cast<Sorter::Style>(9)), "cdaebf");

  // The twin is made from the same text as a. Two separate heroes must still not compare as equal,
  // and swapping them must flip the sign, or sorting would have no fixed result.
  const auto twin = Character::factoryFromHeroString(made[0].second);
  const auto& first = *std::ranges::find(heroes, 'a', [&](const auto& hero) { return names[hero.get()]; });
  for (int style = Sorter::SortByStars; style <= Sorter::SortByRole; ++style) {
    const Sorter sorter{static_cast<Sorter::Style>(style)};
    EXPECT_NE(sorter.Compare(*first, *twin), 0);
    EXPECT_EQ(sorter.Compare(*first, *twin), -sorter.Compare(*twin, *first));
  }
}

TEST_F(CharacterSorterTest, SortsTeamsByTheSumsOfTheirHeroes) {
  const auto make = [](const char* name, std::initializer_list<const char*> heroes) {
    const auto team = std::make_shared<Team>(QxGukey::NewRandom(), name);
    for (const char* hero : heroes) team->addBattleEntity(Character::factoryFromHeroString(hero), false);
    return team;
  };
  // The sums of stars are 8, 4 and 8, those of levels 20, 20 and 30. By stars, C and B tie and C
  // comes first; by level, B and A tie and B's 8 stars put it ahead.
  std::vector<std::shared_ptr<Team>> teams = {make("B", {"knight_fire 5 10 false", "crab_fire 3 10 false"}),
                                              make("A", {"knight_fire 4 20 false"}),
                                              make("C", {"knight_fire 5 20 false", "crab_fire 3 10 false"})};
  const auto order = [&](TeamSorter::Style style) {
    std::ranges::sort(teams, TeamSorter{style});
    return teams[0]->getName() + teams[1]->getName() + teams[2]->getName();
  };
  EXPECT_EQ(order(TeamSorter::SortTeamByName), "ABC");
  EXPECT_EQ(order(TeamSorter::SortTeamByStars), "CBA");
  EXPECT_EQ(order(TeamSorter::SortTeamByLevel), "CBA");  // equal levels are sorted by stars
}

}  // namespace
}  // namespace corvane
