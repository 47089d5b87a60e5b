#include "account/ClientAccountData.h"
#include "battle/abilities/Ability.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "features/friends/FriendsManager.h"
#include "features/fusion/MaterialSlots.h"
#include "features/heroes/CharacterPortraitRankup.h"
#include "features/heroes/HeroViewer.h"
#include "features/heroes/events.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "journeys/Battles.h"
#include "net/CommsManager.h"
#include "protocol/hero.h"
#include "realm/Realm.h"
#include "support/LogLines.h"
#include "ui/heroes/CharacterPortraitKinds.h"
#include "ui/heroes/HeroDialogs.h"

namespace corvane {
namespace {

class FusionJourney : public testing::Test {
 protected:
  void Begin(const std::string& heroes, const char* fault = nullptr) {
    realm.emplace(
        realm::Realm::Options{.content = Game::Content(),
                              .newPlayer = R"({"accountXp": 42000, "currencies": {"energy": 30, "soft_currency": 900000,
                         "shard_hero_rank_wildcard_mythic": 300}, "heroes": [)" +
                                           heroes + R"(,
          {"key": "bellringer_light"}, {"key": "stoker_dark"}, {"key": "pistoleer_light"}]})"});
    if (fault) realm->Disturb(realm::Fault::Parse(fault));
    game.emplace(realm->LaunchRoot());
    ASSERT_TRUE(game->SeesMap()) << log.Text();
    game->driver.RunFor(1);
    ScreenDirector::Director().PushScreenWithKey("Fusion");
    game->driver.RunFor(1);
  }
  /// Taps the first hero of that kind that is not selected yet.
  void Choose(std::string_view key) {
    auto* list = game->Front().Find("characterChooser")->Get<CharacterChooserScrollViewController>();
    auto* cells = list->Object().GetInChildren<ScrollViewContentController>();
    for (auto* cell : cells->GetCells<CharacterChooserScrollViewContentCell>()) {
      const auto& hero = cell->characterPortraitContainer->GetCharacter();
      if (hero->BaseXMLName != key || std::ranges::count(list->SelectedCharacterIDs(), hero->uniqueID) > 0) continue;
      ASSERT_TRUE(engine::Touch::ClickOn(cell->Object())) << key;
      return game->driver.RunFor(0.5);
    }
    FAIL() << key << " is not there";
  }
  void Tap(const char* part) {
    ASSERT_TRUE(game->Tap(part)) << part << '\n' << log.Text();
    game->driver.RunFor(1);
  }
  static std::shared_ptr<Character> Hero(std::string_view key) {
    for (const auto& hero : LocalPlayer().getAllHeroes())
      if (hero->BaseXMLName == key) return hero;
    return nullptr;
  }
  void Lend(std::string_view key) {
    LocalPlayer().Get<FriendsManager>().RequestSetRepresentative(*Hero(key));
    game->driver.RunFor(1);
  }
  static std::size_t Count() { return LocalPlayer().getAllHeroes().size(); }
  bool ButtonWorks() { return game->Front().Find("button")->Get<engine::Button>()->Interactable(); }

  const LogLines log;
  std::optional<realm::Realm> realm;
  std::optional<Game> game;
};

TEST_F(FusionJourney, ThePriceAppearsAsSoonAsTheStoreAnswers) {
  Begin(R"({"key": "knight_fire", "level": 1}, {"key": "xpmat_large"})", "drop:QxStore_AvailableOffersRequest");
  realm->Disturb(realm::Fault::Parse("refuse:QxStore_AvailableOffersRequest"));  // when the game asks again
  Choose("knight_fire");
  Choose("xpmat_large");
  const std::string free = game->Reads("buttonText");
  EXPECT_TRUE(game->Until([&] { return game->Reads("buttonText") != free; })) << log.Text();
}

TEST_F(FusionJourney, AHeroIsTrainedToItsHighestLevelAndEvolves) {
  Begin(R"({"key": "knight_fire", "stars": 3, "level": 28}, {"key": "xpmat_large"}, {"key": "xpmat_large"},
           {"key": "evomat_3"}, {"key": "evomat_3"}, {"key": "evomat_3"}, {"key": "reedbow_nature"})");
  QxHero_LockHeroRequest lock;
  lock.heroID = Hero("reedbow_nature")->uniqueID;
  lock.isLocked = true;
  CommsManager::Instance().Request(std::move(lock), {}, [](ResponseResult, auto*) {});
  game->driver.RunFor(1);

  Choose("knight_fire");
  EXPECT_FALSE(ButtonWorks()) << "no material is selected yet";
  Choose("reedbow_nature");
  EXPECT_NE(game->Reads("DialogMessage").find("locked"), std::string::npos);
  Tap("CancelButton");  // the other button leads to the barracks

  Choose("xpmat_large");
  Choose("xpmat_large");
  EXPECT_EQ(game->Reads("levelChangeText"), "Highest level");
  realm->Disturb({.request = &QxHero_FusionRequest::Class, .reason = "Not today"});
  Tap("button");
  EXPECT_EQ(game->Reads("DialogMessage"), "Not today");
  Tap("ConfirmButton");
  EXPECT_FALSE(game->Front().Find("fusion_loop")->ActiveInTree());
  Tap("button");  // the selected heroes are kept
  EXPECT_EQ(Hero("knight_fire")->Level(), 30);
  EXPECT_FALSE(Hero("xpmat_large"));

  const std::size_t before = Count();
  const float health = Hero("knight_fire")->getBaseValue(StatType::HP);
  Choose("evomat_3");
  Choose("evomat_3");
  Tap("button");
  EXPECT_EQ(game->Reads("DialogMessage"), "Some heroes are still missing.");
  Tap("ConfirmButton");
  Choose("evomat_3");
  Tap("button");
  EXPECT_EQ(Hero("knight_fire")->Stars, 4);
  EXPECT_EQ(Count(), before - 3);
  EXPECT_NE(Hero("knight_fire")->getBaseValue(StatType::HP), health);
  EXPECT_EQ(game->Reads("levelText"), "1") << "it starts again at level 1";
}

TEST_F(FusionJourney, AFullyTrainedHeroCanOnlyEvolve) {
  Begin(R"({"key": "knight_fire", "stars": 3, "level": 30, "skills": 9}, {"key": "knight_light", "stars": 4},
           {"key": "evomat_3"})");
  Choose("knight_fire");
  Choose("knight_light");
  Tap("ConfirmButton");  // closes the refusal, since there is nothing left to teach
  Choose("evomat_3");
  EXPECT_EQ(game->Reads("buttonText").find("Evolve"), 0u) << game->Reads("buttonText");
}

TEST_F(FusionJourney, AFullyTrainedHeroRisesInRank) {
  Begin(R"({"key": "reedbow_nature", "stars": 6, "level": 60, "ascended": true, "skills": 9, "rankXp": 500},
           {"key": "rankxpmat_large"}, {"key": "rankmat_any"}, {"key": "knight_fire", "stars": 4},
           {"key": "mossback_nature", "stars": 4}, {"key": "knight_light", "stars": 5})");
  std::int32_t told = 0;
  const auto news = EventManager::Listen<HeroNews>([&](const HeroNews& its) { told = its.reached; });
  Choose("reedbow_nature");
  Choose("rankxpmat_large");
  Tap("button");
  const auto hero = Hero("reedbow_nature");
  ASSERT_TRUE(hero->IsMaxRankXP()) << hero->RankXP;

  // A drummer can replace the other heroes, but the player removes it again.
  const auto slots = [&] {
    std::vector<engine::SceneObject*> shown;
    for (engine::SceneObject* slot : game->Front().Find("materials")->Children())
      if (slot->ActiveSelf()) shown.push_back(slot);
    return shown;
  };
  EXPECT_EQ(slots().size(), 4u);
  Choose("rankmat_any");
  ASSERT_EQ(slots().size(), 1u);
  EXPECT_TRUE(ButtonWorks());
  ASSERT_TRUE(engine::Touch::ClickOn(*slots()[0]));
  game->driver.RunFor(0.5);
  ASSERT_EQ(slots().size(), 4u);
  EXPECT_FALSE(ButtonWorks());

  Choose("mossback_nature");
  Choose("knight_fire");
  Choose("knight_light");  // asks first, since she has more stars than needed
  Tap("ConfirmButton");
  EXPECT_FALSE(ButtonWorks());
  Lend("stoker_dark");  // changes nothing here
  ASSERT_TRUE(engine::Touch::ClickOn(*slots()[0]->Find("h_useWildcardButton")));
  Tap("button");
  EXPECT_EQ(Hero("reedbow_nature")->Rank, 2);
  EXPECT_EQ(told, 2);
  EXPECT_EQ(LocalPlayer().currency.getCurrency("shard_hero_rank_wildcard_mythic"), 280);
  EXPECT_FALSE(Hero("knight_light"));
  EXPECT_TRUE(Hero("rankmat_any"));
  EXPECT_TRUE(SeeInBattle(*game, hero->uniqueID, [](const Character& unit) {
    EXPECT_EQ(std::ranges::count(unit.Abilities, "Practised Hand", [](const auto& its) { return its->name(); }), 1);
  })) << log.Text();
}

TEST_F(FusionJourney, AFullyGrownHeroHasNothingToLearn) {
  Begin(R"({"key": "reedbow_nature", "stars": 6, "level": 60, "ascended": true, "skills": 9, "rank": 3,
            "rankXp": 4900}, {"key": "rankxpmat_large"}, {"key": "rankxpmat_large"})");
  Choose("reedbow_nature");
  Choose("rankxpmat_large");
  Tap("button");
  Choose("rankxpmat_large");
  EXPECT_EQ(game->Reads("DialogMessage"), "Fenn Larkstring has nothing left to learn.");
  Tap("ConfirmButton");
  Tap("heroViewer");  // makes room for another hero
  Choose("reedbow_nature");
  EXPECT_EQ(game->Reads("DialogMessage"), "Fenn Larkstring has nothing left to learn.");
}

TEST_F(FusionJourney, AnotherHeroCanBeTrainedFromItsSummary) {
  Begin(R"({"key": "knight_fire", "stars": 3, "level": 28}, {"key": "reedbow_nature", "stars": 2, "level": 7})");
  Choose("knight_fire");
  PresentCharacterSummaryDialogForCharacter(Hero("reedbow_nature"));
  game->driver.RunFor(1);
  Tap("powerUpButton");
  EXPECT_EQ(game->Reads("levelText"), "7");
  ScreenDirector::Director().PopScreen();
  EXPECT_FALSE(ScreenDirector::Director().IsScreenActive("Fusion")) << "its heroes may no longer exist";
}

TEST_F(FusionJourney, MaterialsMustBeChosenHereAndNeitherLockedNorLent) {
  Begin(R"({"key": "knight_fire", "stars": 3, "level": 2}, {"key": "xpmat_large"}, {"key": "reedbow_nature"})");
  Choose("knight_fire");
  Choose("xpmat_large");
  Choose("reedbow_nature");
  const auto& materials = *game->Front().Find("materials")->Get<MaterialSlots>();
  ASSERT_EQ(materials.fodderCharacters().size(), 2u);
  PresentCharacterSummaryDialogForCharacter(Hero("reedbow_nature"));
  game->driver.RunFor(1);
  Tap("lockedToggle");
  Tap("close");
  EXPECT_EQ(materials.fodderCharacters(), std::vector{Hero("xpmat_large")}) << log.Text();
  Choose("bellringer_light");
  ASSERT_EQ(materials.fodderCharacters().size(), 2u);
  Lend("bellringer_light");
  EXPECT_EQ(materials.fodderCharacters(), std::vector{Hero("xpmat_large")}) << log.Text();

  ScreenDirector::Director().PushScreenWithKey("Equipment");
  game->driver.RunFor(1);
  PresentCharacterSummaryDialogForCharacter(Hero("stoker_dark"));
  game->driver.RunFor(1);
  Tap("powerUpButton");
  EXPECT_EQ(game->Front().Find("heroViewer")->Get<HeroViewer>()->LoadedHero(), Hero("stoker_dark"));
  EXPECT_EQ(materials.fodderCharacters(), std::vector{Hero("xpmat_large")}) << "the covered screen is unchanged";
}

}  // namespace
}  // namespace corvane
