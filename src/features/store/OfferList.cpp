/*
 * Fills a shop category's list from the catalogue of StoreManager. Counting the cells rebuilds the
 * filtered list of offer IDs, and configuring a cell reads from that list by index, so the count
 * must come first. Screens can use OnceOffersAreThere to delay their content until the catalogue
 * is loaded.
 */
#include "features/store/OfferList.h"

#include "account/ClientAccountData.h"
#include "features/store/ContextualOffers.h"
#include "features/store/StoreManager.h"
#include "net/ClientTime.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

bool OfferList::Shows(const std::string& offerID) const {
  const auto& store = LocalPlayer().Get<StoreManager>();
  const QxStore_OfferItem* offer = store.GetStoreOfferForOfferID(offerID);
  if (!offer) return false;
  // A contextual offer needs a running record; one that ends exactly now is still shown.
  if (offer->isContextual && !showsAllContextual) {
    const QxStore_ContextualOffer* its = store.GetContextualOfferForOfferID(offerID);
    if (!its || its->endTime < ClientTime::CurrentTime()) return false;
  }
  if (const auto* its = offer->isContextual ? store.GetContextualOfferForOfferID(offerID) : nullptr;
      its && LocalPlayer().Get<ContextualOffers>().IsScheduled(its->contextualOfferID))
    return false;
  // A used-up offer disappears only if it is limited, exclusive and without a refresh; otherwise
  // its cell stays.
  const bool comesAgain = offer->refreshType != QxStore_OfferRefreshType::none || !store.IsExclusiveOffer(offerID);
  return comesAgain || !store.IsLimitedOffer(offerID) || store.GetRedeemsRemainingForLimitedOffer(offerID) > 0;
}

int OfferList::NumberOfCellsInTable() {
  offerIDs_.clear();
  if (category.empty()) return 0;
  // Layouts that share the category key are joined in shop order.
  if (const auto* shop = LocalPlayer().Get<StoreManager>().GetShopForShopKey(shopKey))
    for (const QxStore_CategoryLayout& its : *shop)
      if (its.categoryKey == category)
        std::ranges::copy_if(its.offerIDs, std::back_inserter(offerIDs_), [this](const auto& id) { return Shows(id); });
  return static_cast<int>(offerIDs_.size());
}

void OfferList::ConfigureCellForIndex(StoreOfferCell& cell, int index) {
  const std::string& id = offerIDs_.at(static_cast<std::size_t>(index));
  cell.fireEventWhenReady = id == waitForOfferID;
  // If the offer has left the catalogue since the count, the cell is not refilled.
  if (const QxStore_OfferItem* offer = LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID(id))
    cell.SetOffer(*offer);
}

void OfferList::CellSelected(StoreOfferCell& cell, int) {
  const QxStore_OfferItem offer = cell.Offer();  // copied, because the tap may fill the cell again
  if (onSelected) onSelected(offer);
}

void OnceOffersAreThere(ScreenController& screen, std::function<void()> show) {
  auto& store = LocalPlayer().Get<StoreManager>();
  if (store.HasAvailableOffers()) return show();
  // The callback holds the waiting shield until it is destroyed, and its reference to the screen
  // is checked because the screen may be gone by then.
  store.RequestOffers([shield = ScreenDirector::Director().RequestWaitingShield(), screen = engine::Ref(&screen),
                       show = std::move(show)](bool success) {
    if (!screen) return;
    if (success) return show();
    ScreenDirector::Director().Close(*screen);
    CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("Unable to load store offers. Please try again.", false);
  });
}

}  // namespace corvane
