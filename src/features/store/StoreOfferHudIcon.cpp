#include "features/store/StoreOfferHudIcon.h"

#include "account/ClientAccountData.h"
#include "account/ConditionsChecker.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/store/OfferPurchase.h"
#include "features/store/StoreManager.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "ui/texts/TextLocalizationController.h"

namespace corvane {
namespace {

constexpr std::size_t mostIcons = 3;  // quests and events need room, too

/// An offer can have several rows, each for a time or condition of its own.
bool ShowsOfferNow(const Row& row) {
  return AreAnyTimesWithinTimespan(row.GetOr("activeTimespan", ""), false) &&
         LocalPlayer().Get<StoreManager>().IsStoreOfferPurchasable(row.GetOr("offerID", ""), true) &&
         ConditionsChecker::HasMetAllConditions(row.GetOr("condition", ""));
}

}  // namespace

std::vector<std::string> StoreOfferHudIcon::OfferIDs() {
  std::vector<std::string> ids;
  if (!LocalPlayer().Get<StoreManager>().HasAvailableOffers()) return ids;
  for (const Row row : GameData::Current().storeOfferIconData) {
    const std::string id = row.GetOr("offerID", "");
    if (id.empty() || ids.size() == mostIcons) break;
    if (ShowsOfferNow(row)) ids.push_back(id);
  }
  return ids;
}

void StoreOfferHudIcon::Bind(engine::Binding& bind) {
  bind("icon", icon_, engine::Need::Optional);
  bind("caption", label_, engine::Need::Optional);
}

void StoreOfferHudIcon::Init(const std::string& offerID) {
  Object().GetOrAdd<engine::Button>().onClick.Add([offerID] {
    const QxStore_OfferItem* offer = LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID(offerID);
    if (!offer) return;
    DisplayConfirmOfferDialogWithOfferAndName(*offer, "PopupOffer", {.onConfirmed = [offer = *offer] {
      CheckEligibilityAndBuy(offer, {.onResponse = [](bool) { LocalPlayer().Get<StoreManager>().RequestOffers(); }});
    }});
  });
  for (const Row row : GameData::Current().storeOfferIconData) {
    if (row.GetOr("offerID", "") != offerID || !ShowsOfferNow(row)) continue;
    SafeSetSpriteAsync(icon_, "shared", row.GetOr("icon", ""));
    if (!label_) return;
    auto& caption = label_->Object().GetOrAdd<TextLocalizationController>();
    caption.textId = row.GetOr("text", "");
    return caption.Localize();
  }
}

}  // namespace corvane
