/*
 * Checks how balances, refill times and timed perks follow from server messages and game settings.
 * The account tests put perks or a balance into the player's account and compare the derived
 * values, while the last test uses a PerkManager of its own. Times are measured from fixed
 * moments, so the expected numbers can be worked out by hand.
 */
#include "account/AccountBalances.h"

#include "Player.h"
#include "foundation/TimeTools.h"
#include "protocol/currency.h"

namespace corvane {
namespace {

using Perk = QxAccount_PerkType;

class AccountBalancesTest : public PlayerTest {
 protected:
  void GivePerk(Perk type, float data) {
    QxAccount_Perk perk;
    perk.perkType = type;
    perk.mods.emplace_back().data = data;
    account().perkManager.AddPerk(perk);
  }
  void Have(const std::string& key, std::int64_t amount) {
    // Starting from an empty balance makes the amount the exact balance, whatever was held before.
    account().currency = {};
    account().currency.alterCurrency(key, amount);
  }
};

TEST_F(AccountBalancesTest, CurrenciesRefillTickByTick) {
  GivePerk(Perk::MaxEnergy, 30);
  GivePerk(Perk::EnergyPerMin, 0.2f);
  account().LocalPlayerDidLogin();
  QxCurrency_UpdateEnergyTimerMessage tick;
  tick.lastEnergyTickDate = noon;
  Push(tick);

  // At 0.2 energy a minute one point takes 5 minutes. With a maximum of 30, a balance of 25 is
  // full after 5 * 5 = 25 minutes, and 40 has been full for 10 * 5 = 50 minutes.
  const struct {
    std::int64_t held;
    TimeSpan fullAfter;
  } cases[] = {{25, TimeSpan::FromMinutes(25)}, {30, {}}, {40, TimeSpan::FromMinutes(-50)}};
  for (const auto& [held, fullAfter] : cases) {
    Have("energy", held);
    EXPECT_EQ((account().CurrencyFullDate("energy") - noon).TotalMinutes(), fullAfter.TotalMinutes()) << held;
  }
  EXPECT_EQ(account().SecondsPerCurrencyTick("energy"), 300);
  // Perks of one type add up: 0.2 + 0.8 gives 1 a minute, the increase of 0.5 raises that to 1.5,
  // and 60 / 1.5 is 40 seconds.
  GivePerk(Perk::EnergyPerMin, 0.8f);
  GivePerk(Perk::EnergyPerMinIncrease, 0.5f);
  EXPECT_EQ(account().SecondsPerCurrencyTick("energy"), 40);
}

TEST_F(AccountBalancesTest, OtherCurrenciesRefillAsTheSettingsSay) {
  for (const auto& [perMinute, seconds] : std::map<std::string, std::int32_t>{{"0.1", 600}, {"0.5", 119}, {"2", 29}}) {
    GameData::SetCurrent(SmallGameData({{"game_defs", R"({"heroVaultEnergyPerMin": )" + perMinute + "}"}}));
    EXPECT_EQ(account().SecondsPerCurrencyTick("hero_vault_energy"), seconds);
  }
  // At a rate of 0 the currency is never full, and extreme balances must not overflow.
  GameData::SetCurrent(SmallGameData({{"game_defs", R"({"heroVaultEnergyPerMin": 0})"}}));
  EXPECT_EQ(account().CurrencyFullDate("hero_vault_energy"), TimeTools::DEFAULT_TIME);
  Have("hero_vault_energy", std::numeric_limits<std::int64_t>::min());
  EXPECT_EQ(account().CurrencyFullDate("hero_vault_energy"), TimeTools::DEFAULT_TIME);
}

TEST_F(AccountBalancesTest, CurrenciesWithoutARefillAreFullNow) {
  for (const char* key : {"soft_currency", "Energy", ""}) {
    EXPECT_EQ(account().GetMaxForCurrency(key), 0);
    EXPECT_LT(account().CurrencyFullDate(key) - noon, TimeSpan::FromMinutes(1));
  }
}

TEST_F(AccountBalancesTest, BalancesAreReplacedAsAWhole) {
  account().LocalPlayerDidLogin();
  Have("gems", 3);
  int told = 0;
  const Subscription listener = EventManager::Listen<AccountCurrencyData::Updated>([&](const auto&) { ++told; });
  QxAccount_CurrencyUpdateMessage update;
  // Two pairs with the same key are added together, 10 + 5 = 15, and the whole message raises one
  // Updated event.
  for (const std::int64_t amount : {10, 5}) {
    QxCurrency_Pair& pair = update.accountCurrencyData.currencyPairs.emplace_back();
    pair.currencyKey = "soft_currency";
    pair.currencyAmount = amount;
  }
  Push(update);
  EXPECT_EQ(account().currency.getCurrency("soft_currency"), 15);
  EXPECT_EQ(account().currency.getCurrency("energy"), 0);
  EXPECT_EQ(told, 1);
  Push(QxAccount_PerksMessage());
  EXPECT_EQ(told, 2) << "perks determine the maxima";
  // A known currency that the update left out, such as energy, reads as 0 without a warning.
  EXPECT_FALSE(log.Contain("No currency exists"));
  account().currency.getCurrency("pebbles");
  EXPECT_TRUE(log.Contain("No currency exists for currencyType string: pebbles"));
}

TEST(PerkManager, CountsOnlyActivePerks) {
  const DateTime now = DateTime::FromDate(2030, 1, 1);
  ClientTime::Set(now);
  const std::int64_t ms = TimeTools::GetUnixTimeStampUTC(now);
  // Times are in milliseconds and 0 means no limit. At first 0.1 and 0.2 are active, 4 begins a
  // second later and 8 has expired, so the sum is 0.3; two seconds on it is 0.1 + 0.2 + 4 = 4.3.
  const struct {
    float data;
    std::int64_t begins, expires;
  } mods[] = {{0.1f, 0, 0}, {0.2f, 0, ms + 90'000}, {4, ms + 1000, 0}, {8, 0, ms - 1000}};
  PerkManager perks;
  for (const auto& mod : mods) {
    QxAccount_Perk perk;  // perks of the same type are merged
    perk.perkType = Perk::FusionXPIncrease;
    auto& its = perk.mods.emplace_back();
    its.data = mod.data;
    its.begins = mod.begins;
    its.expires = mod.expires;
    perks.AddPerk(perk);
  }
  EXPECT_FLOAT_EQ(perks.getPerkData(Perk::FusionXPIncrease), 0.3f);
  EXPECT_NEAR(static_cast<double>(perks.GetPerkExpirationInSeconds(Perk::FusionXPIncrease)), 90, 1);
  ClientTime::Set(now + TimeSpan::FromSeconds(2));
  EXPECT_FLOAT_EQ(perks.getPerkData(Perk::FusionXPIncrease), 4.3f);
  EXPECT_FALSE(perks.hasPerk(Perk::MaxEnergy));
}

}  // namespace
}  // namespace corvane
