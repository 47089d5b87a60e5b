#include "account/AccountCurrencyData.h"

#include "account/items/ItemTexts.h"
#include "foundation/Culture.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "gamedata/GameData.h"
#include "protocol/currency.h"

namespace corvane {

AccountCurrencyData::AccountCurrencyData(const std::vector<QxCurrency_Pair>& pairs) {
  amounts_.Reserve(pairs.size());
  for (const QxCurrency_Pair& pair : pairs) alterCurrency(pair.currencyKey, pair.currencyAmount);
}

void AccountCurrencyData::alterCurrency(std::string_view key, std::int64_t amount) {
  const std::int64_t* held = amounts_.Find(key);
  amounts_.Put(key, held ? SaturatingAdd(*held, amount) : amount);
}

AccountCurrencyData& AccountCurrencyData::operator+=(const AccountCurrencyData& other) {
  for (const auto& [key, amount] : other) alterCurrency(key, amount);
  return *this;
}

std::int64_t AccountCurrencyData::getCurrency(std::string_view key) const {
  if (const std::int64_t* held = amounts_.Find(key)) return *held;
  if (!GameData::Current().currencyData.Has(key))
    Logger::Warning("No currency exists for currencyType string: " + std::string(key), Logger::LocalAndRemote);
  return 0;
}

bool AccountCurrencyData::CanAffordCurrencyPair(const QxCurrency_Pair& price) const {
  return getCurrency(price.currencyKey) >= price.currencyAmount;
}

std::string AccountCurrencyData::ToPriceString() const {
  std::string text;
  for (const auto& [key, amount] : amounts_)
    text += (text.empty() ? "" : " ") + CurrencySprite(key) + Culture::Current().Format("{0:N0}", {amount});
  return text;
}

std::string AccountCurrencyData::GetIconSpritePathForCurrencyKey(std::string_view key) {
  const std::string& icon = GameData::Current().currencyData[key].Icon;
  if (icon.empty()) Logger::Warning("No icon for currency with key : " + std::string(key));
  return icon;
}

std::string AccountCurrencyData::GetCurrencyTitleForKeyAndAmount(std::string_view key, std::int64_t amount) {
  const CurrencyData& currency = GameData::Current().currencyData[key];
  return amount > 1 ? currency.TitlePluralKey : currency.TitleSingularKey;
}

std::string AccountCurrencyData::GetCurrencyHintForKey(std::string_view key) {
  return GameData::Current().currencyData[key].Hint;
}

}  // namespace corvane
