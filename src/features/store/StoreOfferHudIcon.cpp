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

constexpr std::size_t mostIcons = 3;  // leaves room for quests and events

std::vector<std::string> StoreOfferHudIcon::CurrentRows() {
  std::vector<std::string> current;
  const auto& store = LocalPlayer().Get<StoreManager>();
  if (!store.HasAvailableOffers()) return current;
  const Table& rows = GameData::Current().storeOfferIconData;
  for (std::size_t i = 0; i < rows.Size() && current.size() < mostIcons; ++i) {
    const Row row = rows[i];
    const std::string id = row.GetOr("offerID", "");
    if (id.empty()) break;
    if (AreAnyTimesWithinTimespan(row.GetOr("activeTimespan", ""), false) && store.IsStoreOfferPurchasable(id, true) &&
        ConditionsChecker::HasMetAllConditions(row.GetOr("condition", "")))
      current.push_back(std::to_string(i));
  }
  return current;
}

void StoreOfferHudIcon::Bind(engine::Binding& bind) {
  bind("icon", icon_, engine::Need::Optional);
  bind("caption", label_, engine::Need::Optional);
}

void StoreOfferHudIcon::Init(const std::string& rowNumber) {
  const Row row = GameData::Current().storeOfferIconData[std::stoul(rowNumber)];
  SafeSetSpriteAsync(icon_, "shared", row.GetOr("icon", ""));
  if (label_) {
    auto& caption = label_->Object().GetOrAdd<TextLocalizationController>();
    caption.textId = row.GetOr("text", "");
    caption.Localize();
  }
  Object().GetOrAdd<engine::Button>().onClick.Add([offerID = std::string(row.GetOr("offerID", ""))] {
    const QxStore_OfferItem* offer = LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID(offerID);
    if (!offer) return;
    DisplayConfirmOfferDialogWithOfferAndName(*offer, "PopupOffer", {.onConfirmed = [offer = *offer] {
      CheckEligibilityAndBuy(offer, {.onResponse = [](bool) { LocalPlayer().Get<StoreManager>().RequestOffers(); }});
    }});
  });
}

}  // namespace corvane
