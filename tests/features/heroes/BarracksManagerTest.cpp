/*
 * Checks which heroes the barracks show while the viewed player changes. The local player's heroes
 * are there at once, while those of others come from a server request that may be overtaken by
 * another view. Logging out empties the barracks.
 */
#include "features/heroes/BarracksManager.h"

#include "account/GlobalDataCache.h"
#include "account/ServerTest.h"
#include "battle/units/Character.h"

namespace corvane {
namespace {

class BarracksManagerTest : public ServerTest {
 protected:
  // Joins the sizes of the two groups, so "2 1" means two heroes in RGBOC and one in SE.
  std::string Counts() const {
    return std::to_string(barracks.GetHeroesInBarracks(HeroBarracksType::RGBOC).size()) + ' ' +
           std::to_string(barracks.GetHeroesInBarracks(HeroBarracksType::SE).size());
  }
  BarracksManager& barracks = Services::Set(std::make_shared<BarracksManager>());
};

TEST_F(BarracksManagerTest, ShowsTheHeroesOfTheViewedPlayer) {
  LoginAccountData login;
  login.heroes = {Hero(10), Hero(11, ElementType::Water), Hero(12, ElementType::Shadow)};
  LogIn(std::move(login));
  EXPECT_FALSE(barracks.ViewingLocalPlayer());
  barracks.LoadBarracks();
  EXPECT_TRUE(barracks.ViewingLocalPlayer());
  EXPECT_EQ(Counts(), "2 1");
  EXPECT_EQ(barracks.GetHeroesInBarracks(HeroBarracksType::RGBOC)[0], account().getHeroByID(Key(10)));
  EXPECT_EQ(barracks.GetHeroesInBarracks(ElementType::Shadow).size(), 1u);
  EXPECT_EQ(barracks.GetHeroesInBarracks(ElementType::Fire).size(), 0u);
  EXPECT_EQ(barracks.GetHeroesInBarracks(ElementType::None).size(), 2u);

  QxAccount_PlayerSummary summary;
  summary.playerID = Key(2).ToString();
  summary.accountName = "Bo";
  GlobalDataCache::addPlayerSummary(summary);
  barracks.LoadBarracks(Key(2), false);
  // The previous heroes are gone before the answer arrives, so they are never shown under the
  // other player's name. That name comes from the cached summary.
  EXPECT_EQ(Counts(), "0 0");
  EXPECT_EQ(barracks.GetViewedPlayerName(), "Bo");
  driver.Step();
  QxHero_GetHeroListResponse response;
  QxItem_PlatformHeroItem& shown = response.platformHeroes.emplace_back();
  shown.type = QxItem_InventoryType::Hero;
  // This hero has the same key as one of the local player's. The barracks give it another ID, so
  // the two cannot be confused.
  shown.hero = Hero(10, ElementType::Ethereal);
  response.platformHeroes.emplace_back();  // not a hero
  EXPECT_EQ(Answer<QxHero_GetHeroListRequest>(response).playerGukey, Key(2));
  StepUntil([&] { return Counts() == "0 1"; });
  EXPECT_NE(barracks.GetHeroesInBarracks(HeroBarracksType::SE)[0]->uniqueID, Key(10));

  // A list that arrives too late must not replace another player's heroes.
  barracks.LoadBarracks(Key(2), false);
  driver.Step();
  barracks.LoadBarracks();
  Answer<QxHero_GetHeroListRequest>(response);
  // A discarded answer changes nothing that could be waited for, so the end of the request serves
  // as the signal.
  StepUntil([] { return CommsManager::Instance().TotalInProgressRequests() == 0; });
  EXPECT_EQ(Counts(), "2 1");
  EXPECT_EQ(barracks.GetViewedPlayerName(), "");
  Services::OnLogOut();
  EXPECT_EQ(Counts(), "0 0");
}

}  // namespace
}  // namespace corvane
