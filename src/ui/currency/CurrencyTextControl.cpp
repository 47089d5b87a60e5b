/*
 * Turns amounts of currency into short texts and keeps a label in step with the player's balance.
 * Account updates lead to Refresh, which compares the balance and maximum with the pair it showed
 * last and writes the label only when one of them differs. Whatever else changes the text, such as
 * a new currency or language, has to reset that pair first. The second control does not follow the
 * account: it shows the amount its caller passes in, next to an icon.
 */
#include "ui/currency/CurrencyTextControl.h"

#include "account/ClientAccountData.h"
#include "account/items/ItemTexts.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Text.h"
#include "foundation/Culture.h"
#include "foundation/Numbers.h"
#include "gamedata/GameData.h"
#include "gamedata/events.h"
#include "protocol/currency.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

// Sorted from the largest unit down, because the first one whose threshold the amount reaches is
// used. Thousands start at 10,000, so smaller amounts, and negative ones too, are written in full.
constexpr struct {
  std::int64_t from;
  float size;
  const char* suffix;
} units[] = {{1'000'000'000, 1e9f, "currency_abbrev_billion"},
             {1'000'000, 1e6f, "currency_abbrev_million"},
             {10'000, 1e3f, "currency_abbrev_thousand"}};

}  // namespace

std::string CurrencyTextControl::GetPrettyStringForNumber(std::int64_t amount, bool roundDown) {
  for (const auto& unit : units) {
    if (amount < unit.from) continue;
    // Single precision, because it determines the last digit of exact tenths.
    float count = static_cast<float>(amount) / unit.size;
    // Taking off half a tenth makes the rounding below act as rounding down. 12,390 gives 12.39,
    // then 12.34, and shows 12.3 instead of 12.4. Likewise 999,999 shows 999.9 thousand and not
    // 1000.
    if (roundDown) count -= 0.05f;
    return Culture::Current().Format("{0}", {RoundHalfEven(double{count} * 10) / 10}) + Localized(unit.suffix);
  }
  return Localized("currency_value", {amount});
}

std::string CurrencyTextControl::GetPrettyStringForNumberWithMax(std::int64_t amount, float max) {
  return Localized("currency_value_with_max", {GetPrettyStringForNumber(amount, true), max});
}

void CurrencyTextControl::Bind(engine::Binding& bind) {
  bind.Value("currencyType", currencyType_);
  bind("currencyImage", currencyImage_, engine::Need::Optional);
  bind.Value("useInlineSprite", useInlineSprite_);
}

void CurrencyTextControl::OnCreated() {
  // Must come before SetCurrencyType, because Refresh does nothing without a label.
  label_ = Object().Get<engine::Text>();
  SetCurrencyType(currencyType_);
  Listen<AccountCurrencyData::Updated>([this](const auto&) { Refresh(); });
  Listen<ClientAccountData::Updated>([this](const auto&) { Refresh(); });  // a new level can raise the maximum
  Listen<LocaleChanged>([this](const auto&) {
    // The numbers are the same after a change of language, so without the reset Refresh would keep
    // the old text.
    shown_.reset();
    Refresh();
  });
}

void CurrencyTextControl::SetCurrencyType(std::string key) {
  currencyType_ = std::move(key);
  shown_.reset();
  // Refresh returns early for an empty key or without a player, so the former balance has to be
  // removed here.
  NullSafeSetText(label_, "");
  if (!currencyType_.empty() && GameData::IsLoaded() && currencyImage_ && currencyImage_->ActiveAndEnabled())
    SafeSetSpriteAsync(currencyImage_, "shared-dynamic",
                       AccountCurrencyData::GetIconSpritePathForCurrencyKey(currencyType_) + "_HUD",
                       {.clearWhenLoading = true, .hidePreviousSpriteWhenLoading = true});
  Refresh();
}

void CurrencyTextControl::Refresh() {
  if (!label_ || currencyType_.empty() || !Session::Current().HasLocalPlayer()) return;
  const ClientAccountData& player = LocalPlayer();
  const std::pair now(player.currency.getCurrency(currencyType_), player.GetMaxForCurrency(currencyType_));
  // Stores the new pair and compares the previous one with it. An empty shown_ equals no pair, so
  // the first call after a reset writes the label.
  if (std::exchange(shown_, now) == now) return;
  const auto& [amount, max] = now;
  label_->SetText((useInlineSprite_ ? CurrencySprite(currencyType_) : "") +
                  (max >= 1 ? GetPrettyStringForNumberWithMax(amount, static_cast<float>(max))
                            : GetPrettyStringForNumber(amount, true)));
}

void CurrencyPairControl::Bind(engine::Binding& bind) {
  bind("amountText", amountText_, engine::Need::Optional);
  bind("icon", icon_);
}

void CurrencyPairControl::SetWithCurrencyPair(const std::string& key, std::int64_t amount) {
  // Writes the whole number with group separators, such as 12,345 in English, where the balance
  // control would show 12.3 thousand.
  NullSafeSetText(amountText_, Culture::Current().Format("{0:N0}", {amount}));
  SafeSetSpriteAsync(icon_, "atlas-items", AccountCurrencyData::GetIconSpritePathForCurrencyKey(key),
                     {.clearWhenLoading = true});
}

void CurrencyPairControl::SetWithCurrencyPair(const QxCurrency_Pair& pair) {
  SetWithCurrencyPair(pair.currencyKey, pair.currencyAmount);
}

}  // namespace corvane
