#include "features/fusion/CurrencyFusionScreenController.h"

#include "account/ClientAccountData.h"
#include "account/items/ItemTexts.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/store/StorePresenter.h"
#include "foundation/Localized.h"
#include "gamedata/FromGameData.h"
#include "net/CommsManager.h"
#include "protocol/currency.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

std::string TitleOf(const std::string& currency, std::int64_t amount) {
  return Localized(AccountCurrencyData::GetCurrencyTitleForKeyAndAmount(currency, amount));
}

void ShowIcon(const engine::Ref<engine::Image>& image, const std::string& currency) {
  SafeSetSpriteAsync(image, "atlas-items", AccountCurrencyData::GetIconSpritePathForCurrencyKey(currency));
}

}  // namespace

void CurrencyFusionScreenController::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind.List("scrollController", scrollController_).Cells<CurrencyFusionContentCell2>(this);
  bind("sourceCurrencyImage", sourceCurrencyImage_);
  bind("sourceCurrencyText", sourceCurrencyText_);
  bind("sourceCurrencyCountText", sourceCurrencyCountText_);
  bind("destinationCurrencyImage", destinationCurrencyImage_);
  bind("destinationCurrencyText", destinationCurrencyText_);
  bind("destinationCurrencyCountText", destinationCurrencyCountText_);
  bind("goButton", goButton_);
  bind("undeadGoButton", undeadGoButton_);
}

void CurrencyFusionScreenController::OnCreated() {
  goButton_->onClick.Add([this] { OnGoClicked(); });
  undeadGoButton_->onClick.Add([this] { OnUndeadGoClicked(); });
  Listen<AccountCurrencyData::Updated>([this](const auto&) {  // for example after a purchase in the store
    if (!selectedRecipe_.id.empty()) setRecipe(selectedRecipe_);
  });
}

void CurrencyFusionScreenController::BeginScreen() {
  ShowItems(*scrollController_, FromGameData<CurrencyFusionRecipes>()->all);
  if (!Items().empty()) setRecipe(Items().front());
}

void CurrencyFusionScreenController::Show(CurrencyFusionContentCell2& cell, const CurrencyFusionRecipe& recipe) {
  cell.SetCurrencyID(recipe.destinationCurrency);
  cell.SetSelected(recipe.id == selectedRecipe_.id);
}

void CurrencyFusionScreenController::setRecipe(const CurrencyFusionRecipe& recipe) {
  selectedRecipe_ = recipe;
  scrollController_->ReconfigureAllCells();
  ShowIcon(destinationCurrencyImage_, recipe.destinationCurrency);
  NullSafeSetTextFromLoc(destinationCurrencyCountText_, "currency_fusion_dest_will_get_amount",
                         {recipe.destinationCount});
  NullSafeSetText(destinationCurrencyText_, TitleOf(recipe.destinationCurrency, 1));
  const std::int64_t held = LocalPlayer().currency.getCurrency(recipe.sourceCurrency);
  const bool hasEnough = held >= recipe.sourceCount;
  ShowIcon(sourceCurrencyImage_, recipe.sourceCurrency);
  NullSafeSetTextFromLoc(sourceCurrencyCountText_, "currency_fusion_source_amount",
                         {hasEnough ? "00FF00" : "FF0000", held, recipe.sourceCount});
  NullSafeSetText(sourceCurrencyText_, TitleOf(recipe.sourceCurrency, 1));
  const bool canPay = hasEnough && LocalPlayer().currency.getCurrency(recipe.costCurrency) >= recipe.Cost();
  SafeSetActive(goButton_, canPay);
  SafeSetActive(undeadGoButton_, !canPay);
  for (const auto& button : {goButton_, undeadGoButton_})
    NullSafeSetTextFromLoc(GetTextLabel(button), "currency_fusion_button_with_price",
                           {CurrencySprite(recipe.costCurrency), recipe.Cost()});
}

void CurrencyFusionScreenController::OnGoClicked() {
  QxCurrency_CurrencyFusionRequest request;
  request.fusionRecipeID = selectedRecipe_.id;
  CommsManager::Instance().Request(
      std::move(request), {}, Bound(this, [this](ResponseResult result, QxCurrency_CurrencyFusionResponse* response) {
        if (!response || !response->success) return TellFailure(result, response);
        TellPlayer("currency_fusion_success_title", "currency_fusion_success_message");
        setRecipe(selectedRecipe_);
      }));
}

void CurrencyFusionScreenController::OnUndeadGoClicked() const {
  const CurrencyFusionRecipe& recipe = selectedRecipe_;
  if (LocalPlayer().currency.getCurrency(recipe.costCurrency) < recipe.Cost() &&
      PresentStoreContextualDialogForCurrencyID(recipe.costCurrency))
    return;
  TellPlayer("currency_fusion_error_insufficient_items_title",
             Localized("currency_fusion_error_insufficient_items_message", {TitleOf(recipe.sourceCurrency, 2)}));
}

}  // namespace corvane
