#include "features/store/StoreOfferNewCountControl.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "features/store/ContextualOffers.h"
#include "features/store/StoreManager.h"
#include "foundation/TimeTools.h"
#include "net/ClientTime.h"
#include "session/Session.h"

namespace corvane {
namespace {

bool IsNew(const StoreManager& store, const std::string& offerID) {
  const QxStore_OfferItem* offer = store.GetStoreOfferForOfferID(offerID);
  return offer && offer->showBadge &&
         (offer->endTime <= TimeTools::javaStartDate || offer->endTime > ClientTime::CurrentTime());
}

bool IsOnSale(const StoreManager& store, const std::string& offerID) {
  const QxStore_OfferItem* offer = store.GetStoreOfferForOfferID(offerID);
  if (!offer || (store.IsLimitedOffer(offerID) && !store.CanRedeemLimitedOffer(offerID))) return false;
  if (!offer->isContextual) return true;
  const QxStore_ContextualOffer* its = store.GetContextualOfferForOfferID(offerID);
  return its && its->endTime >= ClientTime::CurrentTime() &&
         !LocalPlayer().Get<ContextualOffers>().IsScheduled(its->contextualOfferID);
}

}  // namespace

void StoreOfferNewCountControl::Bind(engine::Binding& bind) {
  CountControl::Bind(bind);
  bind.Value("storeKey", storeKey_);
  bind.Value("countsWholeShop", countsWholeShop_);
}

std::int32_t StoreOfferNewCountControl::GetCount() {
  if (!Session::Current().HasLocalPlayer()) return 0;
  const auto& store = LocalPlayer().Get<StoreManager>();
  auto count = std::ranges::count_if(offerIDs, [&](const auto& id) { return IsNew(store, id); });
  if (const auto* shop = storeKey_.empty() ? nullptr : store.GetShopForShopKey(storeKey_, false))
    for (const QxStore_CategoryLayout& category : *shop)
      if (countsWholeShop_ || std::ranges::count(categoryNames, category.categoryKey) > 0)
        count += std::ranges::count_if(category.offerIDs,
                                       [&](const auto& id) { return IsOnSale(store, id) && IsNew(store, id); });
  return static_cast<std::int32_t>(count);
}

}  // namespace corvane
