/*
 * Shows one currency conversion recipe and takes the player through it: choose an amount, wait for
 * a progress bar, then let the owner carry it out through onAction. The state goes from READY to
 * PROGRESS to ACTION, and SetData, SetBusy or cancelling brings it back to READY. Refresh draws
 * only in READY, so a running conversion is not disturbed. The owner reports the result through
 * OnActionResponse, which shows what was gained.
 */
#include "features/fusion/CurrencyFusionActionElement2.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/ItemManager.h"
#include "account/items/ItemTexts.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/Driver.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/store/StorePresenter.h"
#include "foundation/Localized.h"
#include "gamedata/FromGameData.h"
#include "gamedata/GameData.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/currency/CurrencyAmountDialogController.h"
#include "ui/currency/CurrencyTextControl.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

std::int64_t Held(const std::string& currency) { return LocalPlayer().currency.getCurrency(currency); }

// The fragment marker may be missing from the layout; where present, it is visible only for
// currencies that are fragment items.
void ShowCurrency(const engine::Ref<engine::Image>& image, const engine::Ref<engine::SceneObject>& fragment,
                  const std::string& currency) {
  SafeSetSpriteAsync(image, "atlas-items", AccountCurrencyData::GetIconSpritePathForCurrencyKey(currency));
  SafeSetActive(fragment, ItemManager::IsCurrencyFragmentItem(currency));
}

}  // namespace

void CurrencyFusionActionElement2::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("sourceCurrencyImage", sourceCurrencyImage_);
  bind("sourceCurrencyFragmentImage", sourceFragment_, Optional);
  bind("sourceCurrencyText", sourceText_, Optional);
  bind("sourceCurrencyCountText", sourceCountText_);
  bind("destinationCurrencyImage", destinationCurrencyImage_);
  bind("destinationCurrencyFragmentImage", destinationFragment_, Optional);
  bind("destinationCurrencyText", destinationText_, Optional);
  bind("destinationCurrencyCountText", destinationCountText_);
  bind("ActionButton", actionButton_);
  // Takes the place of the action button when the conversion is unavailable. It stays clickable so
  // that a click can explain what is lacking.
  bind("UndeadActionButton", undeadActionButton_);
  bind("CancelButton", cancelButton_);
  bind("ProgressBar", progressBar_);
  bind("ProgressValueText", progressValueText_, Optional);
  bind("ProgressText", progressText_, Optional);
  bind("CompleteText", completeText_, Optional);
  bind("ResultsText", resultsText_);
  bind("CanceledText", canceledText_);
}

void CurrencyFusionActionElement2::OnCreated() {
  progressBar_->SetReadOnly(true);
  actionButton_->onClick.Add([this] { AskForAmount(); });
  undeadActionButton_->onClick.Add([this] { OnUndeadButtonClicked(); });
  cancelButton_->onClick.Add([this] { OnCancelButtonClicked(); });
}

// Null hides the whole element. Any other recipe starts afresh, with the messages of the previous
// conversion cleared.
void CurrencyFusionActionElement2::SetData(const CurrencyFusionRecipe* recipe) {
  recipe_ = recipe;
  share_ = FromGameData<CurrencyFusionRecipes>();
  isBusy_ = false;
  // Must be set before Refresh, which returns at once in any other state.
  state_ = State::READY;
  Object().SetActive(recipe != nullptr);
  ShowOutcome(false, false);
  Refresh();
}

// Both values return the state to READY, so this also ends the ACTION state. Result messages stay
// visible, because ShowOutcome is not called.
void CurrencyFusionActionElement2::SetBusy(bool isBusy) {
  isBusy_ = isBusy;
  state_ = State::READY;
  Refresh();
}

bool CurrencyFusionActionElement2::CanPay() const {
  // Tests whether one operation is affordable; holding exactly the needed amount is enough. The
  // recipe must not be null.
  return Held(recipe_->sourceCurrency) >= recipe_->sourceCount && Held(recipe_->costCurrency) >= recipe_->Cost();
}

void CurrencyFusionActionElement2::Refresh() {
  if (!recipe_ || state_ != State::READY) return;
  const CurrencyFusionRecipe& recipe = *recipe_;
  ShowCurrency(destinationCurrencyImage_, destinationFragment_, recipe.destinationCurrency);
  const auto name = [](const engine::Ref<engine::Text>& label, const std::string& currency, std::int64_t count) {
    NullSafeSetTextFromLoc(label, AccountCurrencyData::GetCurrencyTitleForKeyAndAmount(currency, count));
  };
  name(destinationText_, recipe.destinationCurrency, recipe.destinationCount);
  name(sourceText_, recipe.sourceCurrency, recipe.sourceCount);
  NullSafeSetTextFromLoc(destinationCountText_, "currency_fusion_dest_will_get_amount", {recipe.destinationCount});
  ShowCurrency(sourceCurrencyImage_, sourceFragment_, recipe.sourceCurrency);
  const std::int64_t held = Held(recipe.sourceCurrency);
  // The text gets the needed amount first and the held amount second: needing 10 and holding 7
  // picks the insufficient text with 10 and 7.
  NullSafeSetTextFromLoc(sourceCountText_,
                         held < recipe.sourceCount ? "currency_fusion_source_amount_insufficient"
                                                   : "currency_fusion_source_amount_sufficient",
                         {recipe.sourceCount, held});

  // Exactly one of the two buttons is active after this, whatever the reason for refusal: too
  // little currency, a closed recipe or a busy owner.
  const bool canAct = CanPay() && recipe.IsOpen() && !isBusy_;
  SafeSetActive(actionButton_, canAct);
  SafeSetActive(undeadActionButton_, !canAct);
  const char* key = recipe.kind == CurrencyFusionRecipe::Kind::Fission ? "currency_fission_button_with_price"
                                                                       : "currency_fusion_button_with_price";
  // Both buttons carry the same price, so it stays in view when they swap.
  for (const auto& button : {actionButton_, undeadActionButton_})
    NullSafeSetTextFromLoc(GetTextLabel(button), key, {CurrencySprite(recipe.costCurrency), recipe.Cost()});
  ShowProgress(false);
}

// --- conversion ---

void CurrencyFusionActionElement2::ShowProgress(bool shown) {
  SafeSetActive(progressBar_, shown);
  SafeSetActive(progressText_, shown);
  // Cancelling is possible only while the bar is filling. In ACTION the bar stays visible but this
  // button goes.
  SafeSetActive(cancelButton_, shown && state_ == State::PROGRESS);
  if (!shown) progressBar_->SetValue(0);
}

void CurrencyFusionActionElement2::ShowOutcome(bool isComplete, bool isCanceled) {
  SafeSetActive(completeText_, isComplete);
  SafeSetActive(resultsText_, isComplete);
  SafeSetActive(canceledText_, isCanceled);
}

void CurrencyFusionActionElement2::AskForAmount() {
  ScreenDirector::Director().PushDialogWithKey(
      "CurrencyFusionAmount", Bound(this, [this](CurrencyAmountDialogController& dialog) {
        // The dialog receives the amounts for a single operation and returns how many times to
        // perform it.
        dialog.Init(recipe_->sourceCount, recipe_->sourceCurrency, recipe_->Cost(), recipe_->costCurrency,
                    Bound(this, [this](bool isConfirmed, std::int32_t times) {
                      if (isConfirmed) BeginProgress(times);
                    }));
      }));
}

void CurrencyFusionActionElement2::BeginProgress(std::int32_t operationCount) {
  operationCount_ = operationCount;
  // Set before ShowProgress, which shows the cancel button only in this state.
  state_ = State::PROGRESS;
  SafeSetActive(actionButton_, false);
  SafeSetActive(undeadActionButton_, false);
  ShowOutcome(false, false);
  // The bar counts elapsed seconds, so its maximum is the duration: one second if the game data
  // has no entry.
  progressBar_->SetRange(0, GameData::Current().gameDefs.GetOr("currency_fusion_progress_duration_seconds", 1.0f));
  ShowProgress(true);
  onProgress();
}

void CurrencyFusionActionElement2::OnStep() {
  if (state_ != State::PROGRESS) return;
  const float most = progressBar_->Maximum();
  const float value = progressBar_->Value() + static_cast<float>(engine::Driver::Current().DeltaTime());
  // The bar is clamped, but the unclamped value decides below whether the time is up.
  progressBar_->SetValue(std::min(value, most));
  // With a maximum of 2 seconds, 1.5 elapsed and a step of 0.1, the value is 1.6 and the text gets
  // 80. A maximum of zero gives 100 without dividing, and the conversion finishes in this same
  // step.
  NullSafeSetTextFromLoc(progressValueText_, "currency_fusion_progress_value_text",
                         {most > 0 ? std::min(value / most, 1.0f) * 100 : 100.0f});
  if (value < most) return;
  // Changed before onAction is called, so later steps return early and the action is started only
  // once.
  state_ = State::ACTION;
  // Called again only to hide the cancel button, now that the state has changed.
  ShowProgress(true);
  if (onAction) onAction(*recipe_, operationCount_);
}

// Since onAction has not run yet, nothing has been converted. The action buttons are not redrawn
// here; that happens at the next Refresh, for example through SetBusy.
void CurrencyFusionActionElement2::OnCancelButtonClicked() {
  state_ = State::READY;
  ShowOutcome(false, true);
  onCancel();
}

void CurrencyFusionActionElement2::OnActionResponse(bool success) {
  if (!success || !recipe_) return;
  // Widened to 64 bits before multiplying, so large batches do not overflow: 100,000 operations of
  // 50,000 give 5,000,000,000. The total also picks the currency's title, which depends on the
  // amount.
  const std::int64_t gained = std::int64_t{operationCount_} * recipe_->destinationCount;
  const std::string& currency = recipe_->destinationCurrency;
  NullSafeSetTextFromLoc(resultsText_, "currency_fusion_result_success",
                         {gained, Localized(AccountCurrencyData::GetCurrencyTitleForKeyAndAmount(currency, gained))});
  ShowOutcome(true, false);
}

void CurrencyFusionActionElement2::OnUndeadButtonClicked() {
  if (isBusy_ || !recipe_) return;
  // Missing source currency is reported first. If only the cost is short, the store dialog is
  // tried, and the plain message appears only when that returns false. With enough of both, as for
  // a closed recipe, the click shows nothing.
  if (Held(recipe_->sourceCurrency) < recipe_->sourceCount)
    TellPlayer("currency_fusion_error_insufficient_materials_title",
               "currency_fusion_error_insufficient_materials_message");
  else if (Held(recipe_->costCurrency) < recipe_->Cost() &&
           !PresentStoreContextualDialogForCurrencyID(recipe_->costCurrency))
    TellPlayer("currency_fusion_error_insufficient_items_title", "store_insufficient_currency");
}

}  // namespace corvane
