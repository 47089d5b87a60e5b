// Heroes grow, come and go while the server or the connection fails at the worst moment.
#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "features/heroes/BarracksManager.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "session/Session.h"
#include "support/LogLines.h"
#include "support/Weekday.h"
#include "ui/heroes/CharacterPortraitContainer.h"

namespace corvane {
namespace {

std::shared_ptr<Character> Hero(std::string_view key) {
  for (const auto& hero : LocalPlayer().getAllHeroes())
    if (hero->BaseXMLName == key) return hero;
  return nullptr;
}
std::int64_t Held(std::string_view currency) { return LocalPlayer().currency.getCurrency(currency); }

/// Selects the first hero of that kind that is not selected yet.
void Choose(Game& game, std::string_view key) {
  auto* list = game.Front().GetInChildren<CharacterChooserScrollViewController>();
  for (const auto& hero : list ? list->GetDisplayedCharacters() : BarracksManager::Heroes())
    if (hero->BaseXMLName == key && std::ranges::count(list->SelectedCharacterIDs(), hero->uniqueID) == 0)
      return list->SelectCharacter(hero, true), game.driver.RunFor(0.5);
}

/// An action, the fault that disturbs it, and what the player must have in the end.
struct Case {
  const char* screen;
  const char* fault;
  void (*tryIt)(Game& game);
  bool (*isDone)();
  const char* currency;
  std::int64_t left;   ///< balance in the end
  std::size_t heroes;  ///< number of heroes in the end
};
void PrintTo(const Case& its, std::ostream* out) { *out << its.fault; }

void Grow(Game& game, const char* who, const char* material) {
  if (!game.Front().Find("materials")->ActiveInTree()) Choose(game, who);
  for (int i = 0; i < 3; ++i) Choose(game, material);
  game.Tap("button");
}
void Train(Game& game) { Grow(game, "reedbow_nature", "xpmat_large"); }
bool IsTrained() { return !Hero("xpmat_large"); }
void Evolve(Game& game) { Grow(game, "mossback_nature", "evomat_3"); }
bool HasEvolved() { return Hero("mossback_nature")->Stars == 4; }
void Ascend(Game& game) {
  Choose(game, "pistoleer_light");
  game.Tap("ascendTab");
  game.driver.RunFor(0.5);
  game.Tap("awakenButton");
}
bool HasAscended() { return Hero("pistoleer_light")->IsAscended; }
void Craft(Game& game) {
  game.Tap("Shadow");
  game.driver.RunFor(0.5);
  game.Tap("craftHeroButton");
  game.driver.RunFor(1);
  for (const char* given : {"mossback_shadow", "kitewing_shadow", "inkwitch_dark", "knight_fire"}) Choose(game, given);
  game.Tap("evolvePanelEvolveButton");
}
bool IsCrafted() { return Hero("mothseer_shadow") != nullptr; }
void Summon(Game& game) { game.Tap("summon1Button"); }
bool HasSummoned() { return Held("basic_scroll") < 3; }

constexpr Case cases[] = {
    {"Fusion", "garble:QxHero_FusionRequest", Train, IsTrained, "soft_currency", 898800, 10},
    {"Fusion", "hangup=done:QxHero_FusionRequest", Train, IsTrained, "soft_currency", 898800, 10},
    {"Fusion", "drop:QxHero_EvolveRequest", Evolve, HasEvolved, "soft_currency", 882000, 8},
    {"Fusion", "hangup=done:QxHero_EvolveRequest", Evolve, HasEvolved, "soft_currency", 882000, 8},
    {"Barracks", "garble:QxHero_AscendStatRequest", Ascend, HasAscended, "essence_light_small", 280, 11},
    {"Barracks", "hangup=done:QxHero_AscendStatRequest", Ascend, HasAscended, "essence_light_small", 280, 11},
    {"HeroCraftingRecipes", "garble:QxInventory_CraftHeroRequest", Craft, IsCrafted, "soft_currency", 400000, 8},
    {"HeroCraftingRecipes", "hangup:QxInventory_CraftHeroRequest", Craft, IsCrafted, "soft_currency", 400000, 8},
    {"Summon", "drop:QxStore_PurchaseOfferRequest", Summon, HasSummoned, "basic_scroll", 2, 12},
    {"Summon", "hangup=done:QxStore_PurchaseOfferRequest", Summon, HasSummoned, "basic_scroll", 2, 12}};

class GrowthAtABadMoment : public testing::TestWithParam<Case> {};

TEST_P(GrowthAtABadMoment, HappensOnceAndIsSeen) {
  const Case& its = GetParam();
  const LogLines log;
  SkipTo(DayOfWeek::Wednesday);  // when no sale changes the prices
  realm::Realm realm{
      {.content = Game::Content(), .newPlayer = R"({"accountXp": 42000, "guild": {"name": "Lamplighters"},
    "perks": {"MaxAscensionLevel": 2, "MaxEnergy": 60, "EnergyPerMin": 1, "HeroCoreMultiOpenCount": 5},
    "currencies": {"soft_currency": 900000, "essence_light_small": 300, "essence_light_medium": 200,
                   "essence_light_large": 20, "basic_scroll": 3},
    "heroes": [{"key": "reedbow_nature", "stars": 3, "level": 20}, {"key": "xpmat_large"}, {"key": "evomat_3"},
               {"key": "evomat_3"}, {"key": "evomat_3"}, {"key": "mossback_nature", "stars": 3, "level": 30},
               {"key": "mossback_shadow", "stars": 5, "level": 50}, {"key": "kitewing_shadow", "stars": 6},
               {"key": "inkwitch_dark", "stars": 5, "level": 50, "ascended": true},
               {"key": "knight_fire", "stars": 5, "level": 50, "ascended": true}, {"key": "pistoleer_light"}]})"}};
  Game game{realm.LaunchRoot()};
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  game.driver.RunFor(1);
  ScreenDirector& director = ScreenDirector::Director();
  realm.Disturb(realm::Fault::Parse(its.fault));
  bool isDone = false;
  for (int i = 0; i < 200 && !isDone; ++i) {
    game.driver.RunFor(0.5);
    engine::OutsideWork::AwaitOne(0.01);
    const std::string screen = director.CurrentScreen()->ScreenKey();
    if (director.CurrentDialog()) {
      if (!game.Tap("ConfirmButton")) director.PopAllDialogs();
    } else if (screen == "LoginScreen") {
      game.Tap("PlayButton");
    } else if (screen == "WorldMap") {
      director.PushScreenWithKey(its.screen);
    } else if (Session::Current().LoggedIn() && !(isDone = its.isDone())) {
      its.tryIt(game);
    }
  }
  ASSERT_TRUE(isDone) << director.CurrentScreen()->ScreenKey();
  game.driver.RunFor(12);  // by then every request has been given up
  while (director.CurrentDialog() && game.Tap("ConfirmButton")) game.driver.RunFor(1);
  EXPECT_EQ(Held(its.currency), its.left) << "neither lost nor doubled";
  EXPECT_EQ(LocalPlayer().getAllHeroes().size(), its.heroes);
  game.Front().ForEachInChildren<CharacterPortraitContainer>([](const CharacterPortraitContainer& portrait) {
    const auto hero = portrait.Object().ActiveInTree() ? portrait.GetCharacter() : nullptr;
    EXPECT_TRUE(!hero || hero->NotOwnedByLocalPlayer() || LocalPlayer().FindAnyHero(hero->uniqueID))
        << hero->XmlName() << " is shown but no longer exists";
  });
}

INSTANTIATE_TEST_SUITE_P(, GrowthAtABadMoment, testing::ValuesIn(cases));

}  // namespace
}  // namespace corvane
