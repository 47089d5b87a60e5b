/*
 * Sells inventory space for one item type through up to two offers at a time. SetInventoryType()
 * must be called once the dialog exists; it stores the type and fills the texts and buttons
 * through Refresh(), which runs again when currency, inventory or store offers change. A tap looks
 * up the option's offer again and either sends the purchase or leads to the store for the missing
 * currency. The reply may arrive after the dialog is gone, so a free function shows the result.
 */
#include "features/inventory/BuyInventoryCapacityDialogController.h"

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/festivals/EventActions.h"
#include "features/store/OfferTexts.h"
#include "features/store/StoreManager.h"
#include "features/store/StorePresenter.h"
#include "foundation/Localized.h"
#include "net/CommsManager.h"
#include "protocol/item.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

using Type = QxItem_InventoryType;

/// `name` and `title` are parts of text keys, such as "buy_inventory_equipment_message".
struct Words {
  Type type;
  std::string_view name;
  // Differs from `name` where types share a title: HeroShadowEthereal uses
  // "buy_inventory_hero_title" but "buy_inventory_hero_se_message".
  std::string_view title;
  bool canFuse;  ///< fusion also frees space
};
constexpr Words allWords[] = {
    {Type::Equipment, "equipment", "equipment", false},
    {Type::Jewel, "jewel", "jewel", false},
    {Type::HeroRegular, "hero", "hero", true},
    {Type::HeroShadowEthereal, "hero_se", "hero", true},
    {Type::HeroRegularInactive, "hero_inactive", "hero_inactive", false},
    {Type::HeroShadowEtherealInactive, "hero_se_inactive", "hero_inactive", false},
};

// Throws for types without an entry in the table, so a new type for sale needs one there first.
const Words& WordsOf(Type type) {
  const auto* found = std::ranges::find(allWords, type, &Words::type);
  if (found == std::end(allWords)) throw ArgumentError("No capacity is for sale for this type of item");
  return *found;
}

std::string Key(std::string_view start, std::string_view name, std::string_view end) {
  return std::string(start).append(name).append(end);
}

/// Tells the player the result of a purchase.
void ShowOutcome(Type type, ResponseResult result, const QxStore_PurchaseOfferResponse* response) {
  // Tested before the response, so that a cancelled request is reported as unclear and not as a
  // plain connection error.
  if (result == ResponseResult::CANCELLED)
    return TellPlayer("connection_lost_title", "store_purchase_contextual_unclear_message");
  if (!response) return CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("");
  if (!response->success) return TellPlayer("store_purchase_failed", response->failReasonStr);
  const std::string_view name = WordsOf(type).name;
  TellPlayer(Key("buy_inventory_success_", name, "_title"),
             Localized(Key("buy_inventory_success_", name, "_message"),
                       {LocalPlayer().GetInventoryData().GetInventoryLimit(type)}));
}

}  // namespace

void BuyInventoryCapacityDialogController::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScreenDialogController::Bind(bind);
  bind("dialogTitleText", dialogTitleText_);
  bind("dialogMessageText", dialogMessageText_);
  // The elements must exist before their members can be bound; the names run from "buy0Button" to
  // "undeadBuy1Text".
  options_.resize(2);
  for (std::size_t i = 0; i < options_.size(); ++i) {
    const std::string number = std::to_string(i);
    bind("buy" + number + "Button", options_[i].buy);
    bind("buy" + number + "Text", options_[i].buyText, Optional);
    bind("undeadBuy" + number + "Button", options_[i].undeadBuy);
    bind("undeadBuy" + number + "Text", options_[i].undeadBuyText, Optional);
  }
  bind("actionButton", actionButton_, Optional);
  bind("action1Text", action1Text_, Optional);
}

void BuyInventoryCapacityDialogController::OnCreated() {
  for (std::size_t i = 0; i < options_.size(); ++i) {
    // The handlers keep the index and not the offer, since Refresh() can put another offer in the
    // same place.
    options_[i].buy->onClick.Add([this, i] { OnBuyButtonClicked(i); });
    options_[i].undeadBuy->onClick.Add([this, i] { OnUndeadBuyButtonClicked(i); });
  }
  if (actionButton_) actionButton_->onClick.Add([] { PerformAction("outpost|fusion"); });
  // The player may have bought space or currency in the meantime.
  const auto refresh = [this](const auto&) {
    // Events may arrive before SetInventoryType() has chosen a type.
    if (inventoryType_ != Type{}) Refresh();
  };
  Listen<AccountCurrencyData::Updated>(refresh);
  Listen<InventoryDataChangeMessage>(refresh);
  Listen<StoreManager::Updated>(refresh);
}

void BuyInventoryCapacityDialogController::SetInventoryType(Type type) {
  // Called for its exception, so that an unsupported type is rejected before it is stored.
  WordsOf(type);
  inventoryType_ = type;
  Refresh();
}

void BuyInventoryCapacityDialogController::Refresh() {
  const Words& words = WordsOf(inventoryType_);
  NullSafeSetTextFromLocOverride(dialogTitleText_, Key("buy_inventory_", words.title, "_title"));
  std::string message = Localized(Key("buy_inventory_", words.name, "_message"));
  // This line is left out while no capacity has been added.
  if (const std::int32_t added = LocalPlayer().GetInventoryData().GetInventoryAddedCapacity(inventoryType_))
    message += '\n' + Localized("buy_inventory_buy_button_label", {added});
  NullSafeSetText(dialogMessageText_, message);

  const auto offers = LocalPlayer().GetInventoryData().GetInventoryUpgradeOffers(inventoryType_);
  for (std::size_t i = 0; i < options_.size(); ++i) {
    Option& option = options_[i];
    // With one offer the second option gets an empty ID and hides both its buttons; offers beyond
    // the second are not shown.
    option.offerID = i < offers.size() ? offers[i] : "";
    const QxStore_OfferItem* offer = OfferOf(option);
    // An offer without a price is free. `isFree` is tested first below, so currencyPairs[0] is not
    // read from an empty list.
    const bool isFree = offer && offer->price.currencyPairs.empty();
    const bool canPay =
        isFree || (offer && LocalPlayer().currency.CanAffordCurrencyPair(offer->price.currencyPairs[0]));
    SafeSetActive(option.buy, offer && canPay);
    SafeSetActive(option.undeadBuy, offer && !canPay);
    if (!offer) continue;
    const std::string price = GetCurrencyPriceStringForOffer(*offer);
    NullSafeSetText(option.buyText, price);
    NullSafeSetText(option.undeadBuyText, price);
  }
  // The button's action leads to fusion in the outpost, so it needs that template as well.
  SafeSetActive(actionButton_, words.canFuse && engine::Templates::Has("Outpost"));
  NullSafeSetTextFromLoc(action1Text_, "buy_inventory_fuse_heroes_label");
}

const QxStore_OfferItem* BuyInventoryCapacityDialogController::OfferOf(const Option& option) {
  return option.offerID.empty() ? nullptr : LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID(option.offerID);
}

void BuyInventoryCapacityDialogController::OnBuyButtonClicked(std::size_t option) {
  const QxStore_OfferItem* offer = OfferOf(options_[option]);
  if (!offer) return;
  QxStore_PurchaseOfferRequest purchase;
  purchase.offerID = offer->offerID;
  purchase.transactionType = QxItem_TransactionType::InventoryCapacityUpgrade;
  purchase.telemetryContext = QxTelemetry_TelemetryPurchaseContext::CUSTOM;
  // The callback holds the type by value and a Ref to the dialog, so it can report the result
  // without the dialog.
  CommsManager::Instance().Request(
      std::move(purchase), {},
      [type = inventoryType_, dialog = engine::Ref(this)](ResponseResult result,
                                                          QxStore_PurchaseOfferResponse* response) {
        if (dialog) dialog->DialogDidConfirm();
        // A failed purchase can bring new offers too, so they are applied whenever there is a
        // response, before the result is shown.
        if (response) LocalPlayer().Get<StoreManager>().HandleStoreOffersUpdatedMessage(response->updatedOffersMessage);
        ShowOutcome(type, result, response);
      });
}

// Refresh() shows this button for an offer that the player cannot pay, which excludes free ones,
// so a first currency pair exists.
void BuyInventoryCapacityDialogController::OnUndeadBuyButtonClicked(std::size_t option) const {
  if (const QxStore_OfferItem* offer = OfferOf(options_[option]))
    PresentStoreContextualDialogForCurrencyID(offer->price.currencyPairs[0].currencyKey);
}

}  // namespace corvane
