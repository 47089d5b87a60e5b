#include "features/fusion/CurrencyFusionScreenController2.h"

#include "account/ClientAccountData.h"
#include "account/ItemManager.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Text.h"
#include "features/fusion/CurrencyFusionActionElement2.h"
#include "gamedata/FromGameData.h"
#include "net/CommsManager.h"
#include "protocol/currency.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/currency/CurrencyTextControl.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using enum engine::Need;

// --- cells ---

void CurrencyFusionContentCell2::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("currencyImage", currencyImage_);
  bind("currencyTotalCountText", currencyTotalCountText_, Optional);
  bind("checkMark", checkMark_);
  bind("rewardFragmentIcon", rewardFragmentIcon_, Optional);
  bind("lockImage", lockImage_, Optional);
}

void CurrencyFusionContentCell2::SetCurrencyID(const std::string& currency) {
  NullSafeSetTextFromLoc(
      currencyTotalCountText_, "currency_fusion_source_cell_amount",
      {CurrencyTextControl::GetPrettyStringForNumber(LocalPlayer().currency.getCurrency(currency), true)});
  SafeSetSpriteAsync(currencyImage_, "atlas-items", AccountCurrencyData::GetIconSpritePathForCurrencyKey(currency));
  SafeSetActive(rewardFragmentIcon_, ItemManager::IsCurrencyFragmentItem(currency));
  SafeSetActive(lockImage_, !FromGameData<CurrencyFusionRecipes>()->IsOpen(currency));
}

void CurrencyFusionContentCell2::SetSelected(bool selected) { checkMark_->SetActive(selected); }

// --- screen ---

void CurrencyFusionScreenController2::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("FissionElement", fissionElement_);
  bind("FusionElement", fusionElement_);
  bind.List("scrollController", scrollController_).Cells<CurrencyFusionContentCell2>(this);
}

void CurrencyFusionScreenController2::OnCreated() {
  for (const auto& element : {fissionElement_, fusionElement_}) {
    element->onProgress.Add([this, element] { SetBusy(true, element.Get()); });
    element->onCancel.Add([this] { SetBusy(false); });
    element->onAction = [this, element](const CurrencyFusionRecipe& recipe, std::int32_t operationCount) {
      OnAction(*element, recipe, operationCount);
    };
  }
  Listen<AccountCurrencyData::Updated>([this](const auto&) {
    scrollController_->ReconfigureAllCells();
    fissionElement_->Refresh();
    fusionElement_->Refresh();
  });
}

void CurrencyFusionScreenController2::BeginScreen() {
  ShowItems(*scrollController_, FromGameData<CurrencyFusionRecipes>()->SourceCurrencies());
  if (!Items().empty()) SetCurrencyID(Items().front());
}

void CurrencyFusionScreenController2::Show(CurrencyFusionContentCell2& cell, const std::string& currency) {
  cell.SetCurrencyID(currency);
  cell.SetSelected(currency == selectedCurrencyID_);
}

void CurrencyFusionScreenController2::SetCurrencyID(const std::string& currency) {
  selectedCurrencyID_ = currency;
  scrollController_->ReconfigureAllCells();
  const auto& recipes = *FromGameData<CurrencyFusionRecipes>();
  const bool isOpen = recipes.IsOpen(currency);
  using Kind = CurrencyFusionRecipe::Kind;
  fissionElement_->SetData(isOpen ? recipes.Find(currency, Kind::Fission) : nullptr);
  fusionElement_->SetData(isOpen ? recipes.Find(currency, Kind::Fusion) : nullptr);
  if (!isOpen) TellPlayer("Locked", currency + "_material_lab_locked");
}

void CurrencyFusionScreenController2::SetBusy(bool isBusy, const CurrencyFusionActionElement2* except) {
  for (const auto& element : {fissionElement_, fusionElement_})
    if (element.Get() != except) element->SetBusy(isBusy);
}

void CurrencyFusionScreenController2::OnAction(CurrencyFusionActionElement2& element,
                                               const CurrencyFusionRecipe& recipe, std::int32_t operationCount) {
  QxCurrency_CurrencyFusionRequest request;
  request.fusionRecipeID = recipe.id;
  request.operationCount = operationCount;
  CommsManager::Instance().Request(
      std::move(request), {},
      Bound(this, [this, &element](ResponseResult result, QxCurrency_CurrencyFusionResponse* response) {
        if (result == ResponseResult::FAILURE) CorvaneDialogPresenter::PresentBasicConnectionErrorDialog();
        const bool success = response && response->success;
        if (response && !success) TellPlayer("refusal_title", response->failReasonStr);
        element.OnActionResponse(success);
        SetBusy(false);
        scrollController_->ReconfigureAllCells();
      }));
}

}  // namespace corvane
