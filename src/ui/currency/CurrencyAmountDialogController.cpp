/*
 * Lets the player choose a number of purchases with a slider and reports it to a callback. Init
 * derives the range from the balances and prices, and each change of the slider refreshes both
 * texts. Confirming and cancelling both end in Finish. Init must be called to supply the callback
 * and the price.
 */
#include "ui/currency/CurrencyAmountDialogController.h"

#include "account/ClientAccountData.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "foundation/Culture.h"
#include "foundation/Numbers.h"
#include "gamedata/GameData.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

std::string WithSeparators(std::int32_t amount) { return Culture::Current().Format("{0:N0}", {amount}); }

constexpr std::int64_t Unlimited = std::numeric_limits<std::int64_t>::max();

/// A price of 0 sets no limit.
std::int64_t TimesAffordable(const std::string& currency, std::int32_t perTime) {
  // A balance of 250 at a price of 100 allows 2 times. A negative balance counts as 0.
  return perTime > 0 ? std::max<std::int64_t>(LocalPlayer().currency.getCurrency(currency) / perTime, 0) : Unlimited;
}

}  // namespace

void CurrencyAmountDialogController::Bind(engine::Binding& bind) {
  BasicDialogController::Bind(bind);
  bind("amountSlider", amountSlider_);
  bind("amountText", amountText_);
  bind("currencyText", currencyText_);
}

void CurrencyAmountDialogController::OnCreated() {
  BasicDialogController::OnCreated();
  amountSlider_->onChanged.Add([this] { ShowAmount(); });
}

void CurrencyAmountDialogController::Init(std::int32_t currencyPerTick, const std::string& currency,
                                          std::int32_t costPerTick, const std::string& costCurrency,
                                          CurrencyAmountDelegate result) {
  result_ = std::move(result);
  costPerTick_ = costPerTick;
  constexpr std::int64_t most = 1 << 24;  // largest number that the slider stores exactly
  // The scarcer currency decides: 2 times for one and 5 for the other give 2. Unlimited is the
  // largest value, so a price of 0 leaves the decision to the other currency.
  const std::int64_t times =
      std::min(TimesAffordable(currency, currencyPerTick), TimesAffordable(costCurrency, costPerTick));
  // If neither price sets a limit, the choice is fixed at 1.
  const auto maximum = static_cast<float>(times == Unlimited ? 1 : std::min(times, most));
  // If nothing is affordable, the range is 0 to 0, and confirming then reports failure.
  amountSlider_->SetRange(std::min(1.0f, maximum), maximum);
  amountSlider_->SetValue(maximum);
  currencyInlineSpriteString_ = GameData::Current().currencyData[costCurrency].InlineSpriteString;
  // The sprite string was set after the slider moved, so the texts must be refreshed once more.
  ShowAmount();
}

std::int32_t CurrencyAmountDialogController::SelectedCurrencyAmount() const {
  // The product is computed as double because float cannot hold every whole number above 16777216.
  return TruncateToInt32(double{RoundHalfEven(amountSlider_->Value())} * costPerTick_);
}

void CurrencyAmountDialogController::ShowAmount() {
  NullSafeSetTextFromLoc(amountText_, "multifusion_currency_cost_button_label",
                         {currencyInlineSpriteString_, WithSeparators(SelectedCurrencyAmount())});
  NullSafeSetText(currencyText_, WithSeparators(TruncateToInt32(amountSlider_->Value())));
}

void CurrencyAmountDialogController::DialogDidConfirm() {
  const std::int32_t times = TruncateToInt32(amountSlider_->Value());
  Finish(times > 0, times);
}

void CurrencyAmountDialogController::DialogDidCancel() { Finish(false, 0); }

void CurrencyAmountDialogController::Finish(bool success, std::int32_t amount) {
  // The callback is taken out before it is called, so a second confirmation or cancellation, even
  // from inside it, does not report again.
  if (const auto result = std::exchange(result_, nullptr)) result(success, amount);
  // The base version is named explicitly, since the override in this class would call Finish again
  // without end.
  BasicDialogController::DialogDidCancel();
}

}  // namespace corvane
