#include "features/launch/LaunchCurrency.h"

#include <cmath>

#include "account/ClientAccountData.h"
#include "features/store/StorePresenter.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "net/CommsManager.h"
#include "protocol/currency.h"
#include "ui/screens/CorvaneDialogPresenter.h"

namespace corvane {
namespace {

using OnRefilled = std::function<void(const QxServerResponse* answer)>;

template <class Request>
void Refill(OnRefilled then) {
  CommsManager::Instance().Request(Request(), {},
                                   [then = std::move(then)](ResponseResult, auto* answer) { then(answer); });
}

struct LaunchCurrency {
  std::string_view key;
  std::string_view priceKey;             // prefix of its settings and texts
  void (*refill)(OnRefilled) = nullptr;  // null if it is not for sale
  const char* noAnswer = "";
  float gemCost = 0;  // default price of one unit in gems
  std::string CurrencyData::*gems = &CurrencyData::TitlePluralKey;
};

constexpr LaunchCurrency currencies[] = {
    {"energy", "energy", Refill<QxCurrency_RefillEnergyRequest>, "Something went wrong trying to purchase Energy"},
    {"temple_key", "temple_key", Refill<QxCurrency_RefillTempleKeyRequest>,
     "Something went wrong trying to purchase Temple Key"},
    {"hero_event_energy", "hero_event_energy", Refill<QxCurrency_RefillHeroEventEnergyRequest>,
     "Something went wrong trying to purchase Energy"},
    {"hero_vault_energy", "hero_vault_energy", Refill<QxCurrency_RefillHeroVaultEnergyRequest>,
     "Something went wrong trying to purchase Energy"},
    {"arena_energy", "arena_energy", Refill<QxCurrency_RefillArenaEnergyRequest>,
     "Something went wrong trying to purchase Arena Energy"},
    {"guild_war_energy", "guildwar_energy", Refill<QxCurrency_RefillGuildWarEnergyRequest>,
     "Something went wrong trying to purchase GW Energy", 1},
    {"coop_dungeon_energy", "coop_dungeon_energy", Refill<QxCurrency_RefillCoopDungeonEnergyRequest>,
     "Something went wrong trying to purchase coop dungeon energy", 0, &CurrencyData::TitleSingularKey},
    {"dungeon_event_key", "dungeon_event_key"},
};

/// Returns the price of a complete refill.
std::int64_t GemCost(const LaunchCurrency& currency) {
  const std::int64_t held = std::max<std::int64_t>(LocalPlayer().currency.getCurrency(currency.key), 0);
  const std::int64_t missing = LocalPlayer().GetMaxForCurrency(currency.key) - held;
  const double each =
      GameData::Current().gameDefs.GetOr(std::string(currency.priceKey) + "_gem_cost_per_currency", currency.gemCost);
  return missing > 0 ? std::llrint(static_cast<double>(missing) * each) : 0;
}

void OfferRefill(const LaunchCurrency& currency, std::function<void()> go) {
  const std::string texts = "worldmap_purchase_" + std::string(currency.priceKey);
  const auto onRefilled = [&currency, texts, go = std::move(go)](const QxServerResponse* answer) {
    if (!answer && !CommsManager::Instance().IsConnected()) return;  // the login restores the connection
    if (!answer)
      CorvaneDialogPresenter::PresentBasicConnectionErrorDialogWithLog(currency.noAnswer, true, currency.noAnswer);
    else if (answer->success)
      go();
    else
      TellPlayer(texts + "_error", answer->failReasonStr);
  };
  const std::string gems = Localized(GameData::Current().currencyData["hard_currency"].*currency.gems);
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = texts + "_title",
       .message = Localized(texts + "_message", {GemCost(currency), gems}),
       .onConfirmed = [&currency, onRefilled] { currency.refill(onRefilled); },
       .showsCancelButton = true});
}

}  // namespace

void CheckCurrencyAndGo(std::string_view currencyKey, std::int64_t cost, std::function<void()> go) {
  const auto* found = std::ranges::find(currencies, currencyKey, &LaunchCurrency::key);
  if (found == std::end(currencies)) throw KeyError("No mission costs the currency " + std::string(currencyKey));
  const LaunchCurrency& currency = *found;
  if (LocalPlayer().currency.getCurrency(currency.key) >= cost) return go();

  const std::string tunables = "mission_launch_" + std::string(currency.key);
  const JsonObject& defs = GameData::Current().gameDefs;
  if (currency.refill && defs.GetOr(tunables + "_refill_enabled", true))
    OfferRefill(currency, std::move(go));
  else if (defs.GetOr(tunables + "_contextual_store_enabled", false))
    PresentStoreContextualDialogForCurrencyID(std::string(currency.key));
}

}  // namespace corvane
