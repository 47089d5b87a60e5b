/*
 * Lets the player pay for the next level of a building. `SetData` finds the building and the
 * store's offer for its next level, fills the texts, image and price from it, and `ShowButtons`
 * picks the button that fits the player's currency. Confirming sends a request, whose answer
 * closes the dialog or reports a failure. The other button leads to the missing currency. The
 * methods share just the building's key and look up the offer again each time, since the store and
 * the level can change while the dialog is open.
 */
#include "features/outpost/BuildingUpgradeDialogController.h"

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "account/items/Building.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/store/StoreManager.h"
#include "features/store/StorePresenter.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "net/CommsManager.h"
#include "protocol/building.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void BuildingUpgradeDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  using enum engine::Need;
  bind("DialogTitleText", DialogTitleText);
  bind("DialogSubTitleText", DialogSubTitleText, Optional);
  bind("DialogMessage", DialogMessage);
  bind("DialogImage", DialogImage, Optional);
  bind("CancelButton", CancelButton, Optional);
  bind("ConfirmButton", ConfirmButton);
  bind("ConfirmButtonText", ConfirmButtonText, Optional);
  bind("UndeadConfirmButton", UndeadConfirmButton);
  bind("UndeadConfirmButtonText", UndeadConfirmButtonText, Optional);
}

void BuildingUpgradeDialogController::OnCreated() {
  if (CancelButton) CancelButton->onClick.Add([this] { DialogDidCancel(); });
  ConfirmButton->onClick.Add([this] { OnConfirmButtonClicked(); });
  UndeadConfirmButton->onClick.Add([this] { OnUndeadConfirmButtonClicked(); });
  // The answer was lost, but the building was built.
  Listen<BuildingChangeMessage>([this](const BuildingChangeMessage& message) {
    // While a request is running, its answer closes the dialog and tells the result, so this
    // listener must not close it first.
    if (!isAsking_ && message.building->GetBuildingKey() == buildingKey_) Director().Close(*this);
  });
  // The player may have bought the missing currency.
  Listen<AccountCurrencyData::Updated>([this](const auto&) { ShowButtons(); });
  Listen<StoreManager::Updated>([this](const auto&) {
    // The offer may have changed with the store, so all is filled in again. Before the first
    // `SetData` there is no key and nothing to refresh.
    if (!buildingKey_.empty()) SetData(buildingKey_);
  });
}

std::shared_ptr<Building> BuildingUpgradeDialogController::FindBuilding() const {
  auto building = LocalPlayer().GetBuildingByBuildingKey(buildingKey_);
  if (!building) Logger::Error("invalid building key", Logger::LocalAndRemote);
  return building;
}

const QxStore_OfferItem* BuildingUpgradeDialogController::OfferFor(const Building& building) {
  // The offer's ID is in the row of the next level. Without an ID that the store knows, the result
  // is null.
  const Row next = GameData::Current().buildingLevelsData[building.GetUpgradeLevelKey()];
  return LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID(next.GetOr("upgradeOffer", ""));
}

void BuildingUpgradeDialogController::SetData(const std::string& buildingKey) {
  buildingKey_ = buildingKey;
  const auto building = FindBuilding();
  if (!building) return;
  const QxStore_OfferItem* offer = OfferFor(*building);
  // The image belongs to the offer and is hidden without one.
  SafeSetActive(DialogImage, offer != nullptr);
  if (!offer) {  // without an offer, the building cannot be upgraded
    NullSafeSetTextFromLoc(DialogTitleText, GameData::Current().buildingsData[buildingKey].GetOr("displayNameID", ""));
    // Hides both buttons, as there is nothing to pay for.
    return ShowButtons();
  }
  NullSafeSetTextFromLoc(DialogTitleText, offer->displayID);
  NullSafeSetTextFromLoc(DialogSubTitleText, offer->displaySubtitle);
  NullSafeSetTextFromLoc(DialogMessage, offer->displayDesc);
  // An offer can name its own bundle. An empty name means the bundle with the outpost's pictures.
  const std::string bundle = offer->displayImageBundle.empty() ? "outpost-dynamic" : offer->displayImageBundle;
  SafeSetSpriteAsync(DialogImage, bundle, offer->displayImage);
  if (!offer->price.currencyPairs.empty()) {
    // The button has room for one price, so the first currency is shown.
    const QxCurrency_Pair& price = offer->price.currencyPairs.front();
    const CurrencyData* currency = GameData::Current().currencyData.Find(price.currencyKey);
    if (currency && !currency->IconString.empty())
      for (const auto& text : {ConfirmButtonText, UndeadConfirmButtonText})
        NullSafeSetTextFromLoc(text, "building_build_button_with_price",
                               {Localized(currency->IconString), price.currencyAmount});
  }
  ShowButtons();
}

void BuildingUpgradeDialogController::ShowButtons() {
  // Does not use `FindBuilding`, because a currency change can arrive before `SetData`, and the
  // empty key would then be logged as an error.
  const auto building = LocalPlayer().GetBuildingByBuildingKey(buildingKey_);
  const QxStore_OfferItem* offer = building ? OfferFor(*building) : nullptr;
  const bool canPay = offer && LocalPlayer().Get<StoreManager>().CanAffordStoreOffer(offer->offerID);
  SafeSetActive(ConfirmButton, canPay);
  // Without an offer both buttons are hidden, otherwise exactly one is visible.
  SafeSetActive(UndeadConfirmButton, offer && !canPay);
}

void BuildingUpgradeDialogController::OnConfirmButtonClicked() {
  const auto building = FindBuilding();
  if (!building) return;
  QxBuilding_UpgradeRequest request;
  request.targetId = building->uniqueID;
  // Set before the request is sent, so that a building change arriving ahead of the answer does
  // not close the dialog.
  isAsking_ = true;
  CommsManager::Instance().Request(
      std::move(request), {}, Bound(this, [this](ResponseResult result, QxBuilding_UpgradeResponse* response) {
        // Reset first, for each outcome. After a lost answer, the listener in `OnCreated` can then
        // close the dialog when the building changes.
        isAsking_ = false;
        if (result == ResponseResult::CANCELLED) return;  // the game connects again
        if (!response) {
          Logger::Log("upgrade timeout");
          return CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("", true);
        }
        // After a failure the dialog stays open, so that the player can try again.
        if (response->success) Director().Close(*this);
        TellPlayer(response->success ? "building_build_success_title" : "building_build_failure_title",
                   response->success ? "building_build_success_message" : "building_build_failure_message");
      }));
}

void BuildingUpgradeDialogController::OnUndeadConfirmButtonClicked() {
  const auto building = FindBuilding();
  const QxStore_OfferItem* offer = building ? OfferFor(*building) : nullptr;
  if (!offer || offer->price.currencyPairs.empty()) return;
  const QxCurrency_Pair& price = offer->price.currencyPairs.front();
  // The currency may have arrived since the button was shown. This also keeps the difference below
  // above zero.
  if (LocalPlayer().currency.getCurrency(price.currencyKey) >= price.currencyAmount) return;
  // The store's dialog comes first. The plain message is for currencies where it returns false.
  if (PresentStoreContextualDialogForCurrencyID(price.currencyKey)) return;
  const CurrencyData* currency = GameData::Current().currencyData.Find(price.currencyKey);
  // Names the missing amount, not the price: with a price of 500 and 350 owned, it tells 150. A
  // currency without data is named by its key.
  TellPlayer("building_too_dear_title",
             Localized("building_too_dear_message",
                       {currency ? Localized(currency->TitlePluralKey) : price.currencyKey,
                        price.currencyAmount - LocalPlayer().currency.getCurrency(price.currencyKey)}));
}

}  // namespace corvane
