#include "features/worldmap/heroevents/HeroEventShardSummonCell.h"

#include "account/ClientAccountData.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/store/StoreManager.h"
#include "gamedata/GameData.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/ScreenController.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void HeroEventShardSummonCell::Bind(engine::Binding& bind) {
  bind("heroImage", heroImage);
  bind("statusText", statusText);
  bind("summonButton", summonButton, engine::Need::Optional);
}

void HeroEventShardSummonCell::OnCreated() {
  // Without a place for summons only the number is shown.
  SafeSetActive(summonButton, engine::Templates::Has("Outpost"));
  if (summonButton)
    summonButton->onClick.Add([] {
      ScreenDirector::Director().ReplaceRootScreenWithKey(
          "Outpost", [](ScreenController& outpost) { outpost.NavigateToSubscene("summon", "shardButton", nullptr); });
    });
}

void HeroEventShardSummonCell::SetUp(const std::string& shardKey, const std::string& icon,
                                     const std::string& storeOfferID) {
  const GameData& data = GameData::Current();
  std::string heroKey = shardKey.starts_with("shard_") ? shardKey.substr(6) : std::string();
  if (!data.currencyData.Has(shardKey) || !data.heroData.Has(heroKey)) heroKey.clear();
  ShowPicture(shardKey, heroKey, icon);

  const std::string offerID = storeOfferID.empty() && !heroKey.empty() ? "summon_shard_" + heroKey : storeOfferID;
  const QxStore_OfferItem* offer =
      offerID.empty() ? nullptr : LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID(offerID);
  const QxCurrency_Pair* price = nullptr;
  if (offer)
    for (const QxCurrency_Pair& pair : offer->price.currencyPairs)
      if (!price && pair.currencyKey == shardKey) price = &pair;
  SafeSetActive(statusText, price != nullptr);
  const std::int64_t owned = LocalPlayer().currency.getCurrency(shardKey);
  if (price)
    NullSafeSetTextFromLoc(statusText, "hero_event_shard_count",
                           {' ' + std::to_string(owned) + '/' + std::to_string(price->currencyAmount)});
  if (summonButton) summonButton->SetInteractable(price && owned >= price->currencyAmount);
}

void HeroEventShardSummonCell::ShowPicture(const std::string& shardKey, const std::string& heroKey,
                                           const std::string& icon) const {
  if (!icon.empty()) return SafeSetSpriteAsync(heroImage, "atlas-items", icon);
  const GameData& data = GameData::Current();
  const CurrencyData* shard = data.currencyData.Find(shardKey);
  if (!heroKey.empty())
    SafeSetSpriteAsync(heroImage, "atlas-avatars", data.heroData[heroKey].bundle);
  else if (shard && !shard->AvatarIcon.empty())
    SafeSetSpriteAsync(heroImage, shard->AvatarBundle.empty() ? "atlas-avatars" : shard->AvatarBundle,
                       shard->AvatarIcon);
  else if (shard && !shard->Icon.empty())
    SafeSetSpriteAsync(heroImage, "atlas-items", shard->Icon);
}

}  // namespace corvane
