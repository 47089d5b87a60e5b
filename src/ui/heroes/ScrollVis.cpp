/*
 * Fills one cell of a reward or summon list from a CurrencyItem. setScroll writes the quantity,
 * switches the fragment icon, and then looks the key up in the currency, emblem and hero tables to
 * choose the name and the picture. Sprites load asynchronously, and a key found in no table leaves
 * a cell with an empty name and no picture. Cells can be reused, so each call sets every part
 * again.
 */
#include "ui/heroes/ScrollVis.h"

#include "account/ItemManager.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Text.h"
#include "gamedata/GameData.h"
#include "gamedata/Lookups.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/currency/CurrencyItem.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;

void ScrollVis::Bind(engine::Binding& bind) {
  bind("scrollImage", scrollImage_);
  bind("nameText", nameText_, Need::Optional);
  bind("quantityText", quantityText_, Need::Optional);
  bind("rewardFragmentIcon", rewardFragmentIcon_, Need::Optional);
}

void ScrollVis::setScroll(const CurrencyItem& scroll) {
  const std::string& key = scroll.scrollCurrencyKey;
  const GameData& data = GameData::Current();
  // A bonus of 0 selects the short text; otherwise the text receives the total, the part without
  // bonus and the bonus, in that order.
  if (scroll.bonusQuantity)
    NullSafeSetTextFromLoc(quantityText_, "scrollvis_quantity_and_bonus_breakdown",
                           {scroll.quantity, scroll.quantityWithoutBonus(), scroll.bonusQuantity});
  else
    NullSafeSetTextFromLoc(quantityText_, "scrollvis_quantity", {scroll.quantity});
  SafeSetActive(rewardFragmentIcon_, ItemManager::IsCurrencyFragmentItem(key));

  // Has to come before the lookup, because an earlier item with an unknown key may have left the
  // image switched off.
  SafeSetActive(scrollImage_, true);
  const auto show = [this](std::string_view bundle, std::string_view sprite) {
    SafeSetSpriteAsync(scrollImage_, bundle, sprite, {.clearWhenLoading = true, .hidePreviousSpriteWhenLoading = true});
  };
  // The first table that knows the key wins, so a currency takes precedence over an emblem or hero
  // with the same key.
  if (data.currencyData.Has(key)) {
    ShowName(scroll);
    show(ItemManager::GetItemAssetBundleName(key), ItemManager::GetItemAssetName(key));
  } else if (const Row emblem = data.emblemsData.Find(key)) {
    NullSafeSetTextFromLoc(nameText_, emblem.GetOr("titleTextId", ""));
    show("atlas-avatars", emblemIDToPath(key, false));
  } else if (const HeroData* hero = data.heroData.Find(key)) {
    NullSafeSetTextFromLoc(nameText_, hero->heroNameKey);
    show("atlas-avatars", hero->bundle);
  } else {
    NullSafeSetText(nameText_, "");  // clears the text of a reused cell
    SafeSetActive(scrollImage_, false);
  }
}

void ScrollVis::ShowName(const CurrencyItem& scroll) {
  if (scroll.bonusQuantity)
    NullSafeSetTextFromLoc(
        nameText_, "scrollvis_name_quantity_and_bonus_breakdown",
        {scroll.localizedName(), scroll.quantity, scroll.quantityWithoutBonus(), scroll.bonusQuantity});
  else
    NullSafeSetTextFromLoc(nameText_, "scrollvis_name", {scroll.localizedName(), scroll.quantity});
}

}  // namespace corvane
