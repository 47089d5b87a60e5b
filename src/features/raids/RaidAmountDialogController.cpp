#include "features/raids/RaidAmountDialogController.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "foundation/Numbers.h"
#include "gamedata/GameData.h"
#include "protocol/account.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void RaidAmountDialogController::Bind(engine::Binding& bind) {
  BasicDialogController::Bind(bind);
  bind("amountSlider", amountSlider_);
  bind("battlesText", battlesText_);
  bind("amountText", amountText_);
  bind("randomlyChosen", randomlyChosen_, engine::Need::Optional);
}

void RaidAmountDialogController::OnCreated() {
  BasicDialogController::OnCreated();
  amountSlider_->SetWholeNumbers(true);
  amountSlider_->onChanged.Add([this] { ShowAmount(); });
}

void RaidAmountDialogController::Init(std::int32_t currencyPerTick, const std::string& currency,
                                      RaidAmountDelegate result, std::int32_t maxRaids, bool showRandomOpponentText) {
  currencyPerTick_ = currencyPerTick;
  result_ = std::move(result);
  showRandomOpponentText_ = showRandomOpponentText;
  currencyInlineSpriteString_ = GameData::Current().currencyData[currency].InlineSpriteString;

  const ClientAccountData& player = LocalPlayer();
  const float allowed = player.perkManager.getPerkData(QxAccount_PerkType::RaidAmountLimit) +
                        player.perkManager.getPerkData(QxAccount_PerkType::RaidAmountLimitIncrease);
  std::int64_t most = std::max(TruncateToInt32(allowed), 0);
  most = std::min(most, currencyPerTick > 0 ? player.currency.getCurrency(currency) / currencyPerTick : 0);
  if (maxRaids > 0) most = std::min<std::int64_t>(most, maxRaids);
  const auto maximum = static_cast<float>(std::max<std::int64_t>(most, 0));
  amountSlider_->SetRange(std::min(1.0f, maximum), maximum);
  amountSlider_->SetValue(maximum);
  ConfirmButton->SetInteractable(maximum > 0);
  ShowAmount();
}

std::int32_t RaidAmountDialogController::SelectedCurrencyAmount() const {
  return TruncateToInt32(double{RoundHalfEven(amountSlider_->Value())} * currencyPerTick_);
}

void RaidAmountDialogController::ShowAmount() {
  NullSafeSetTextFromLoc(amountText_, "raid_currency_cost_button_label",
                         {currencyInlineSpriteString_, std::to_string(SelectedCurrencyAmount())});
  const std::int32_t raids = TruncateToInt32(amountSlider_->Value());
  NullSafeSetText(battlesText_, std::to_string(raids));
  SafeSetActive(randomlyChosen_, showRandomOpponentText_ && raids > 1);
}

void RaidAmountDialogController::DialogDidConfirm() {
  const std::int32_t raids = TruncateToInt32(amountSlider_->Value());
  Finish(raids > 0, raids);
}

void RaidAmountDialogController::DialogDidCancel() { Finish(false, 0); }

void RaidAmountDialogController::Finish(bool confirmed, std::int32_t amount) {
  const RaidAmountDelegate result = std::exchange(result_, nullptr);
  BasicDialogController::DialogDidCancel();
  if (result) result(confirmed, amount);
}

}  // namespace corvane
