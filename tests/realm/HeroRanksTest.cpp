#include "gamedata/GameData.h"
#include "protocol/hero.h"
#include "realm/RealmTest.h"

namespace corvane::realm {
namespace {

using Ask = QxHero_RankUpRequest;
using Owner = class Player;

class HeroRanksTest : public RealmTest {
 protected:
  template <class Action>
  auto With(Action action) {
    return realm.WithPlayers([&](Players& players) { return action(players.OfDevice("device")); });
  }
};

TEST_F(HeroRanksTest, RankingUpNeedsEverythingInTheRecipe) {
  RawClient client = Player();
  const Ask complete = With([](Owner& player) {
    QxItem_HeroItem& hero = player.heroes[0];  // a fire hero
    hero.stars = 6;
    hero.xp = HeroXp(player.Data(), 6, 60);
    hero.isAscended = true;
    hero.abilityUpgradeCount.assign(4, 9);
    hero.rankXP = 1000;
    player.Earn("soft_currency", 1'000'000);
    player.Earn("shard_hero_rank_wildcard_mythic", 50);
    Ask ask;
    ask.targetHeroId = hero.uniqueID;
    ask.recipeID = "nat" + std::to_string(player.Data().heroData[hero.heroKey].natStars) + "_r2";
    ask.wildcardedParts = {0};
    for (const std::size_t place : {4, 1, 2}) {  // the first one is a fire hero, too
      player.heroes[place].stars = 4;
      ask.heroIds.push_back(player.heroes[place].uniqueID);
    }
    return ask;
  });

  const struct {
    const char* what;
    void (*spoil)(Ask& ask, Owner& player);
  } cases[] = {{"not ascended", [](Ask&, Owner& player) { player.heroes[0].isAscended = false; }},
               {"below its level", [](Ask&, Owner& player) { player.heroes[0].xp = 0; }},
               {"has more to learn", [](Ask&, Owner& player) { player.heroes[0].abilityUpgradeCount[0] = 0; }},
               {"too little experience", [](Ask&, Owner& player) { player.heroes[0].rankXP = 999; }},
               {"one is locked", [](Ask&, Owner& player) { player.heroes[1].isLocked = true; }},
               {"one has too few stars", [](Ask&, Owner& player) { player.heroes[2].stars = 3; }},
               {"none of the element", [](Ask& ask, Owner&) { std::swap(ask.heroIds[0], ask.heroIds[1]); }},
               {"one is missing", [](Ask& ask, Owner&) { ask.heroIds.pop_back(); }},
               {"one comes twice", [](Ask& ask, Owner&) { ask.heroIds[2] = ask.heroIds[1]; }},
               {"no wildcard for that slot", [](Ask& ask, Owner&) { ask.wildcardedParts = {3}; }},
               {"no wildcards", [](Ask&, Owner& player) { player.currencies["shard_hero_rank_wildcard_mythic"] = 0; }},
               {"another recipe", [](Ask& ask, Owner&) { ask.recipeID = "nat3_r3"; }},
               {"no drummer", [](Ask& ask, Owner&) { ask.recipeID = "rankwisp_r2"; }}};
  for (const auto& its : cases) {
    Ask ask = complete;
    const auto before = With([&](Owner& player) {
      const auto kept = std::pair(player.heroes, player.currencies);
      its.spoil(ask, player);
      return kept;
    });
    EXPECT_FALSE(client.Ask<QxHero_RankUpResponse>(ask)->success) << its.what;
    With([&](Owner& player) { std::tie(player.heroes, player.currencies) = before; });
  }

  Ask ask = complete;
  EXPECT_TRUE(client.Ask<QxHero_RankUpResponse>(ask)->success);
  With([](Owner& player) {
    EXPECT_EQ(player.heroes[0].rank, 2);
    EXPECT_EQ(player.heroes[0].rankXP, 0);
    EXPECT_EQ(player.heroes.size(), 4u);
    EXPECT_LT(player.Balance("shard_hero_rank_wildcard_mythic"), 50);
  });
}

TEST_F(HeroRanksTest, TheReserveTakesIdleHeroesWhileThereIsRoom) {
  RawClient client = Player();
  QxHero_ActivateRequest ask;
  With([&](Owner& player) {
    ask.heroIds = {player.heroes[0].uniqueID, player.heroes[1].uniqueID};
    player.map.regions.emplace_back().explorationTask.participantIDs = {ask.heroIds[1]};
    player.heroes.back().heroKey = "no longer in the content";
  });
  EXPECT_FALSE(client.Ask<QxHero_ActivateResponse>(ask)->success) << "one hero is away";
  With([](Owner& player) {
    EXPECT_TRUE(player.heroes[0].isActive);
    player.map.regions.pop_back();
    for (int i = 0; i < 49; ++i) {  // of 50 places
      QxItem_HeroItem hero = player.heroes[2];
      hero.uniqueID = player.NewKey();
      hero.isActive = false;
      player.heroes.push_back(hero);
    }
  });
  EXPECT_FALSE(client.Ask<QxHero_ActivateResponse>(ask)->success) << "there is room for only one";
  ask.heroIds.pop_back();
  EXPECT_TRUE(client.Ask<QxHero_ActivateResponse>(ask)->success);
  QxHero_GetHeroCollectionRequest collection;
  EXPECT_TRUE(client.Ask(collection)->success);
}

}  // namespace
}  // namespace corvane::realm
