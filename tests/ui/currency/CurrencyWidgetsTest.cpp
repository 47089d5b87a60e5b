/*
 * Checks how currency balances reach the player: as shortened text, refill timers, full marks, HUD
 * entries, a fusion dialog and named items. The fixture installs words, a small set of game data
 * and the widgets, and `With` makes the login data from which a test player takes its balances.
 * Widgets are built from templates while that player exists. Where a balance changes later, the
 * test fires the update event itself before reading the widget again. The destructor clears the
 * game data and services that the tests share.
 */
#include "engine/Templates.h"
#include "engine/files/Preferences.h"
#include "engine/templates/Template.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Text.h"
#include "engine/ui/Touch.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"
#include "protocol/currency.h"
#include "support/LogLines.h"
#include "support/SmallGameData.h"
#include "support/TestPlayer.h"
#include "ui/StandardScreens.h"
#include "ui/StoryProgress.h"
#include "ui/Widgets.h"
#include "ui/Words.h"
#include "ui/currency/CurrencyAmountDialogController.h"
#include "ui/currency/CurrencyFullIndicator.h"
#include "ui/currency/CurrencyHudController.h"
#include "ui/currency/CurrencyItem.h"
#include "ui/currency/CurrencyTextControl.h"
#include "ui/currency/CurrencyTimer.h"

namespace corvane {
namespace {

class CurrencyWidgetsTest : public engine::Stage {
 protected:
  CurrencyWidgetsTest() {
    SpeakWords({{"currency_value", "{0:N0}"},
                {"currency_value_with_max", "{0}/{1:N0}"},
                {"currency_abbrev_thousand", "K"},
                {"currency_abbrev_million", "M"},
                {"currency_abbrev_billion", "B"},
                {"currency_energy_maxed", "Full"},
                {"inline_sprite", "[{0}]"},
                {"mark", "Mark"},
                {"marks", "Marks"},
                {"squire_name", "Squire"},
                {"multifusion_currency_cost_button_label", "{0} {1}"}});
    // Gold has titles for one and for many, while the other two rows end before theirs. A rate of
    // 0.2 a minute makes one unit of vault energy in 1 / 0.2 = 5 minutes, up to 10, and the HUD
    // keys unlock at node 5 of "story_1".
    GameData::SetCurrent(SmallGameData({
        {"currencies",
         "currencyKey,icon,inlineSpriteString,titleSingular,titlePlural\n"
         "gold,icon_gold,gold,mark,marks\ngems,icon_gems,gem\nhero_vault_energy,icon_vault,vault"},
        {"heroes", "heroKey,heroName\nsquire,squire_name"},
        {"game_defs", R"({"maxHeroVaultEnergy": 10, "heroVaultEnergyPerMin": 0.2,
                          "main_hud_keys_unlock_story_key": "story_1", "main_hud_keys_unlock_node_index": 5})"},
    }));
    RegisterWidgets();
    RegisterStandardScreens();
  }
  ~CurrencyWidgetsTest() override {
    GameData::SetCurrent(nullptr);
    Services::DeleteAll();
  }

  engine::SceneObject& Build(const char* json) {
    engine::SceneObject& object = engine::Templates::Build(*engine::Template::Parse("Test", json), &root);
    object.SetActive(true);
    return object;
  }
  // Takes a text on the object or below it; there must be one, as the result is dereferenced.
  static std::string Reads(const engine::SceneObject& object) {
    return object.GetInChildren<engine::Text>()->GetText();
  }
  /// The vault regains one energy every five minutes.
  static LoginAccountData With(std::int64_t energy, std::int64_t secondsSinceTick = 0) {
    LoginAccountData login;
    // The fixed 10 gold and 100 gems are what the amounts and limits expected below are worked out
    // from.
    for (const auto& [key, amount] : {std::pair("gold", 10l), {"gems", 100l}, {"hero_vault_energy", energy}}) {
      auto& pair = login.currencies.accountCurrencyData.currencyPairs.emplace_back();
      pair.currencyKey = key;
      pair.currencyAmount = amount;
    }
    // The last tick then lies half a second further back: 9 seconds become 9.5, and a test may run
    // a little late without the shown second changing.
    constexpr TimeSpan half{TimeSpan::TicksPerSecond / 2};  // keeps the test away from the next full second
    login.currencies.lastHeroVaultEnergyTickDate =
        ClientTime::CurrentTime() - TimeSpan::FromSeconds(secondsSinceTick) - half;
    return login;
  }
};

TEST_F(CurrencyWidgetsTest, LargeAmountsAreShortened) {
  // `down` and `nearest` are the texts with the flag true and false. Amounts below 10,000 are
  // written in full. The unit is chosen before rounding, so 999,999 reads "1000K" to the nearest
  // and not "1M". Rounding down also lowers round amounts: 10,000 gives "9.9K" and 1,000,000 gives
  // "0.9M".
  const struct {
    std::int64_t amount;
    const char *down, *nearest;
  } cases[] = {{9'999, "9,999", "9,999"},
               {10'000, "9.9K", "10K"},
               {10'050, "10K", "10.1K"},
               {12'345, "12.3K", "12.3K"},
               {999'999, "999.9K", "1000K"},
               {1'000'000, "0.9M", "1M"},
               {1'250'000, "1.2M", "1.2M"},
               {123'456'789, "123.4M", "123.5M"},
               {999'999'999, "1000M", "1000M"},
               {5'000'000'000, "4.9B", "5B"},
               {0, "0", "0"},
               {-5, "-5", "-5"}};
  for (const auto& c : cases) {
    EXPECT_EQ(CurrencyTextControl::GetPrettyStringForNumber(c.amount, true), c.down);
    EXPECT_EQ(CurrencyTextControl::GetPrettyStringForNumber(c.amount, false), c.nearest);
  }
  // The balance is shortened, but the maximum is written out.
  EXPECT_EQ(CurrencyTextControl::GetPrettyStringForNumberWithMax(12'345, 120), "12.3K/120");
}

TEST_F(CurrencyWidgetsTest, ATextShowsTheCurrentBalance) {
  // The "?" must vanish, which shows that the control writes an empty text without a player
  // instead of leaving the template's.
  const auto& text = Build(R"({"components": {"Text": {"text": "?"}, "CurrencyTextControl": {
    "currencyType": "gold", "useInlineSprite": true}}})");
  EXPECT_EQ(Reads(text), "") << "nobody is logged in";
  const TestPlayer player(With(3));
  EventManager::Fire(AccountCurrencyData::Updated());
  EXPECT_EQ(Reads(text), "[gold]10");
  // 10 + 20,000 = 20,010, which one decimal place shortens to 20K.
  player->currency.alterCurrency("gold", 20'000);
  EventManager::Fire(AccountCurrencyData::Updated());
  EXPECT_EQ(Reads(text), "[gold]20K");
  // A new type is shown at once, without the event. Vault energy has a maximum in the game data,
  // so it reads as amount and limit.
  text.Get<CurrencyTextControl>()->SetCurrencyType("hero_vault_energy");
  EXPECT_EQ(Reads(text), "[vault]3/10");
  text.Get<CurrencyTextControl>()->SetCurrencyType("");
  EXPECT_EQ(Reads(text), "");
}

TEST_F(CurrencyWidgetsTest, ATimerCountsToTheNextUnit) {
  // A unit takes 300 seconds. After 9.5 of them 290.5 remain, rounded up to 291 or 4m51s. After
  // 310.5 the unit is overdue and the timer stops at 0. At the maximum of 10 or above it no longer
  // counts.
  const struct {
    std::int64_t energy, secondsSinceTick;
    const char* shows;
  } cases[] = {{3, 9, "4m51s"}, {3, 310, "0"}, {10, 10, "Full"}, {12, 10, "Full"}};
  for (const auto& c : cases) {
    const TestPlayer player(With(c.energy, c.secondsSinceTick));
    // The "." makes the timer write to the text on its own object.
    auto& timer = Build(R"({"components": {"Text": {}, "CurrencyTimer": {
      "currencyType": "hero_vault_energy", "parts": {"textControl": "."}}}})");
    EXPECT_EQ(Reads(timer), c.shows);
    timer.Destroy();
  }
}

TEST_F(CurrencyWidgetsTest, ATapSwitchesBetweenAmountAndTimer) {
  const TestPlayer player(With(3, 9));
  // The chosen side is kept in the preferences, so a choice from an earlier run would spoil the
  // first check.
  engine::Preferences::DeleteAll();
  const auto build = [&](const char* currency) -> engine::SceneObject& {
    engine::SceneObject& object = engine::Templates::Build("CurrencyTimerToggle", &root);
    object.SetActive(true);
    object.Get<CurrencyTimerToggle>()->SetCurrencyType(currency);
    object.Get<CurrencyTimerToggle>()->OnInitState();
    return object;
  };
  // Also checks that exactly one of the two containers is visible, whichever side is asked for.
  const auto showsTimer = [](engine::SceneObject& object) {
    EXPECT_NE(object.Find("timerContainer")->ActiveSelf(), object.Find("textControlContainer")->ActiveSelf());
    return object.Find("timerContainer")->ActiveSelf();
  };
  engine::SceneObject& vault = build("hero_vault_energy");
  EXPECT_FALSE(showsTimer(vault));
  EXPECT_EQ(Reads(*vault.Find("textControlContainer")), "3/10");
  EXPECT_TRUE(engine::Touch::ClickOn(vault));
  EXPECT_TRUE(showsTimer(vault));
  EXPECT_EQ(Reads(*vault.Find("timerContainer")), "4m51s");
  vault.Destroy();
  // A new object with the same currency, so the timer side can only come from what was stored.
  engine::SceneObject& again = build("hero_vault_energy");
  EXPECT_TRUE(showsTimer(again)) << "the choice is remembered";
  again.Destroy();

  engine::SceneObject& gold = build("gold");
  EXPECT_TRUE(engine::Touch::ClickOn(gold));
  EXPECT_FALSE(showsTimer(gold)) << "gold does not refill";
}

// Unlocks nodes up to 5 in the regions up to `region`. The names are compared as text, which
// orders "story_1" to "story_5" properly, and an empty `region` sorts before them and unlocks
// none.
class SomeProgress : public StoryProgress {
 public:
  bool HasStoryNodeUnlocked(std::string_view region, std::int32_t node) const override {
    return region <= this->region && node <= 5;
  }
  std::string region;
};

TEST_F(CurrencyWidgetsTest, CurrenciesAppearAsTheStoryProgresses) {
  auto& bar = Build(R"({"components": {"CurrencyHudController": {}}, "children": [
    {"name": "TempleKeys"}, {"name": "LostDungeonKeys"}, {"name": "ArenaTokens"}, {"name": "HeroVault"}, {"name": "GuildWar"},
    {"name": "TutorialLockedCurrencies", "children": [{"name": "gems"}]}]})");
  // The bar decides what to show when it is activated, so it is switched off and on after each
  // change of progress.
  const auto shown = [&] {
    bar.SetActive(false);
    bar.SetActive(true);
    std::string names;
    for (const char* name : {"TempleKeys", "LostDungeonKeys", "ArenaTokens", "HeroVault", "GuildWar", "gems"})
      if (bar.Find(name)->ActiveSelf()) names += std::string(name) + " ";
    return names;
  };
  // No story progress is registered yet, and then the entries stay hidden.
  EXPECT_EQ(shown(), "");
  const auto progress = std::make_shared<SomeProgress>();
  Services::Set<StoryProgress>(progress);
  progress->region = "story_1";
  EXPECT_EQ(shown(), "TempleKeys ");
  bool war = true;
  // The war entry depends on this function, which the bar asks again at each activation: it
  // appears while `war` is true and is gone in the next check.
  CurrencyHudController::ShowOnlyWhile("GuildWar", [&] { return war; });
  progress->region = "story_3";
  EXPECT_EQ(shown(), "TempleKeys ArenaTokens GuildWar gems ");
  war = false;
  progress->region = "story_5";
  EXPECT_EQ(shown(), "TempleKeys LostDungeonKeys ArenaTokens gems ");
  // The condition is kept outside the bar and refers to the local `war`, so it has to be removed
  // before the test returns.
  CurrencyHudController::ShowOnlyWhile("GuildWar", nullptr);
}

TEST_F(CurrencyWidgetsTest, AnIndicatorShowsWhenACurrencyIsFull) {
  const LogLines log;
  const TestPlayer player(With(9));
  auto& mark = *Build(R"({"components": {"CurrencyFullIndicator": {"currencyType": "hero_vault_energy"}}})")
                    .Get<CurrencyFullIndicator>();
  const auto shows = [&] {
    EventManager::Fire(AccountCurrencyData::Updated());
    return mark.IsActive();
  };
  // 9 + 1 reaches the maximum of 10, yet the mark stays off until its feature is unlocked.
  player->currency.alterCurrency("hero_vault_energy", 1);
  EXPECT_FALSE(shows()) << "its feature is locked";
  mark.SetUnlocked(true);
  EXPECT_TRUE(shows());
  player->currency.alterCurrency("hero_vault_energy", -1);
  EXPECT_FALSE(shows());

  auto& gold =
      *Build(R"({"components": {"CurrencyFullIndicator": {"currencyType": "gold"}}})").Get<CurrencyFullIndicator>();
  gold.SetUnlocked(true);
  EventManager::Fire(AccountCurrencyData::Updated());
  // Gold has no refill to complete, so the mark stays off even when unlocked, and the log says
  // why.
  EXPECT_FALSE(gold.IsActive());
  EXPECT_TRUE(log.Contain("currency for full indicator does not tick"));
}

TEST_F(CurrencyWidgetsTest, TheAmountDialogIsLimitedByBothCurrencies) {
  const TestPlayer player(With(0));
  // The player holds 10 gold and 100 gems, and the scarcer one sets the limit. At 3 gold and 20
  // gems that is min(10 / 3, 100 / 20) = 3 fusions for 60 gems; at 1 and 50 it is min(10, 2) = 2
  // for 100. A price of 0 sets no limit, so 0 and 20 give 5. At 11 gold not one is possible.
  const struct {
    std::int32_t gold, gems;  // price of one fusion
    const char *times, *cost;
    bool success;
  } cases[] = {{3, 20, "3", "gem 60", true},
               {1, 50, "2", "gem 100", true},
               {11, 20, "0", "gem 0", false},
               {0, 20, "5", "gem 100", true},
               {3, 0, "3", "gem 0", true}};
  for (const auto& c : cases) {
    auto& dialog = *engine::Templates::Build("CurrencyFusionAmount", &root).Get<CurrencyAmountDialogController>();
    dialog.Object().SetActive(true);
    std::string told;
    dialog.Init(c.gold, "gold", c.gems, "gems",
                [&](bool success, int times) { told += (success ? "yes " : "no ") + std::to_string(times); });
    EXPECT_EQ(dialog.Object().Find("currencyText")->Get<engine::Text>()->GetText(), c.times);
    EXPECT_EQ(dialog.Object().Find("amountText")->Get<engine::Text>()->GetText(), c.cost);
    // Keeps the dialog after the confirmation, so that cancelling it as well can show that the
    // callback runs just once.
    dialog.DismissAutomatically = false;
    dialog.DialogDidConfirm();
    dialog.DialogDidCancel();
    // Confirming an amount of 0 reports failure, as in the case with 11 gold.
    EXPECT_EQ(told, (c.success ? "yes " : "no ") + std::string(c.times));
    dialog.Object().Destroy();
  }
}

TEST_F(CurrencyWidgetsTest, CurrenciesCanBeShownAsItems) {
  EXPECT_EQ(CurrencyItem("gold", 1, 0).localizedName(), "Mark");
  EXPECT_EQ(CurrencyItem("gold", 5, 2).localizedName(), "Marks");
  // The third argument is the bonus contained in the quantity: 5 - 2 = 3.
  EXPECT_EQ(CurrencyItem("gold", 5, 2).quantityWithoutBonus(), 3);
  // "squire" is no currency but a hero, and its name is taken from there; a key found in neither
  // table gives an empty name.
  EXPECT_EQ(CurrencyItem("squire", 1, 0).localizedName(), "Squire");
  EXPECT_EQ(CurrencyItem("air", 1, 0).localizedName(), "");
}

}  // namespace
}  // namespace corvane
