/*
 * Shows a reward, given by item key or as a store offer, and opens an info dialog when it is
 * clicked. SetRewardByKey and SetRewardAsOfferID record in shown_ what the tile displays, and
 * OnClickReward hands that record to RewardInfoPopUpDialogController. For an item, the dialog
 * fills a RewardItemVis of its own, so tile and dialog follow the same lookup rules. The classes
 * at the end show a list of rewards in cells, each wrapping one such tile.
 */
#include "features/rewards/RewardItemVis.h"

#include "account/ItemManager.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Text.h"
#include "features/store/OfferTexts.h"
#include "foundation/Localized.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/currency/CurrencyTextControl.h"
#include "ui/heroes/StarWidget.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

using engine::Need;

void ShowOfferImage(const engine::Ref<engine::Image>& image, const QxStore_OfferItem& offer) {
  SafeSetActive(image, true);
  SafeSetSpriteAsync(image, GetBundleNameForStoreOffer(offer), GetImageNameForStoreOfferImageString(offer.displayImage),
                     emptyUntilLoaded);
}

}  // namespace

void RewardItemVis::Bind(engine::Binding& bind) {
  bind("rewardIcon", rewardIcon_);
  bind("rewardFragmentIcon", rewardFragmentIcon_, Need::Optional);
  bind("rewardName", rewardName_, Need::Optional);
  bind("rewardNameWithQuantity", rewardNameWithQuantity_, Need::Optional);
  bind("rewardQuantity", rewardQuantity_);
  bind("rewardSubText", rewardSubText_, Need::Optional);
  bind("starsWidget2", starsWidget2_, Need::Optional);
  bind("starsWidget3", starsWidget3_, Need::Optional);
  bind.Value("usePrettyStringForQuantity", usePrettyStringForQuantity_);
  bind.Value("InfoDialog", InfoDialog_, InfoDialog_);
  bind.Action(
      "OnClickReward", [this] { OnClickReward(); }, Need::Optional);
}

// Returns false if the item has no sprite. The icon is then hidden, but texts, stars and tooltip
// are still set.
bool RewardItemVis::SetRewardByKey(const std::string& itemKey, std::int32_t starLevel, std::int32_t quantity,
                                   const std::string& subText) {
  // Keeps the arguments as they were passed, before the lookups below, so that the info dialog can
  // repeat those lookups. The null pointer drops an earlier offer, which would otherwise win on a
  // click.
  shown_ = {itemKey, starLevel, quantity, subText, nullptr};
  const std::string sprite = ItemManager::GetItemAssetName(itemKey);
  const std::string name = ItemManager::GetItemLocalizedName(itemKey, starLevel, quantity);
  // The set bonus fills in when the caller gives no text. If that is empty too, the line is
  // hidden.
  const std::string sub = subText.empty() ? ItemManager::GetSetBonus(itemKey) : subText;
  SafeSetActive(rewardIcon_, !sprite.empty());
  if (!sprite.empty())
    SafeSetSpriteAsync(rewardIcon_, ItemManager::GetItemAssetBundleName(itemKey), sprite, emptyUntilLoaded);
  SafeSetActive(rewardFragmentIcon_, ItemManager::IsCurrencyFragmentItem(itemKey));
  NullSafeSetText(rewardName_, name);
  NullSafeSetTextFromLoc(rewardNameWithQuantity_, "rewardVis_item_with_quantity", {name, quantity});
  if (usePrettyStringForQuantity_)
    NullSafeSetText(rewardQuantity_, CurrencyTextControl::GetPrettyStringForNumber(quantity, false));
  else
    NullSafeSetTextFromLoc(rewardQuantity_, "rewardVis_item_quantity", {quantity});
  NullSafeSetText(rewardSubText_, sub);
  SafeSetActive(rewardSubText_, !sub.empty());
  SafeRequest(toolTip_, name, sub);
  // A negative level means that the item's own stars are looked up, while 0 is taken literally and
  // shows none.
  ShowStars(starLevel >= 0 ? starLevel : ItemManager::GetItemStarLevel(itemKey));
  return !sprite.empty();
}

// With 4 tiles and 2 rewards, the first two tiles are filled and the others hidden. Rewards beyond
// the last tile are dropped.
void ShowRewards(const std::vector<engine::Ref<RewardItemVis>>& tiles, const std::vector<RewardItem>& rewards) {
  for (std::size_t i = 0; i < tiles.size(); ++i) {
    SafeSetActive(tiles[i], i < rewards.size());
    if (i >= rewards.size()) continue;
    const std::string& key = rewards[i].rewardItemKey;
    tiles[i]->SetRewardByKey(key, ItemManager::GetItemStarLevel(key), rewards[i].quantity);
  }
}

void RewardItemVis::SetRewardAsOfferID(const QxStore_OfferItem& offer) {
  // Clearing the record removes the old item key. The offer is copied, so a later click doesn't
  // depend on the caller's object.
  shown_ = {};
  shown_.offer = std::make_shared<QxStore_OfferItem>(offer);
  ShowOfferImage(rewardIcon_, offer);
  HideStarWidgets();
  HideFragmentIcon();
}

void RewardItemVis::ShowStars(std::int32_t stars) {
  // Either widget may be missing from the layout, so each is tested before use.
  for (const auto& row : {starsWidget2_, starsWidget3_})
    if (row) row->SetStars(stars, 1, StarRankWidgetColor::Normal);
}

void RewardItemVis::HideStarWidgets() { ShowStars(0); }
void RewardItemVis::HideFragmentIcon() { SafeSetActive(rewardFragmentIcon_, false); }

void RewardItemVis::OnClickReward() {
  // Nothing has been set yet, so there is nothing to explain.
  if (!shown_.offer && shown_.itemKey.empty()) return;
  // Captures a copy of the record, so the dialog shows what was clicked even if the tile changes
  // or disappears before the dialog is ready.
  ScreenDirector::Director().PushDialogWithKey(InfoDialog_, [shown = shown_](RewardInfoPopUpDialogController& dialog) {
    if (shown.offer)
      dialog.SetInfo(*shown.offer);
    else
      dialog.SetInfo(shown.itemKey, shown.starLevel, shown.quantity, shown.subText);
  });
}

void RewardInfoPopUpDialogController::Bind(engine::Binding& bind) {
  BasicDialogController::Bind(bind);
  bind("offerImage", offerImage_, Need::Optional);
  bind("offerTitleText", offerTitleText_, Need::Optional);
  bind("offerDescriptionText", offerDescriptionText_, Need::Optional);
  bind("rewardVis", rewardVis_);
}

// Each SetInfo overload hides the views of the other one. This one shows the offer's picture and
// texts in place of the item tile.
void RewardInfoPopUpDialogController::SetInfo(const QxStore_OfferItem& offer) {
  SafeSetActive(rewardVis_, false);
  ShowOfferImage(offerImage_, offer);
  NullSafeSetTextFromLoc(offerTitleText_, offer.displayID);
  NullSafeSetTextFromLoc(offerDescriptionText_, offer.displayDesc);
}

// Fills the nested tile, which resolves a star level of -1 and an empty subText by itself.
void RewardInfoPopUpDialogController::SetInfo(const std::string& itemKey, std::int32_t starLevel, std::int32_t quantity,
                                              const std::string& subText) {
  SafeSetActive(offerImage_, false);
  for (const auto& text : {offerTitleText_, offerDescriptionText_}) SafeSetActive(text, false);
  SafeSetActive(rewardVis_, true);
  rewardVis_->SetRewardByKey(itemKey, starLevel, quantity, subText);
}

void RewardItemCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("rewardItemVis", rewardItemVis_);
}

void RewardItemCell::Show(const RewardItem& reward) {
  SetSelectable(false);
  // The star level -1 has the stars looked up by key. An empty description gives way to the set
  // bonus.
  rewardItemVis_->SetRewardByKey(reward.rewardItemKey, -1, reward.quantity, reward.rewardDescription);
}

void RewardItemsDataSource::Bind(engine::Binding& bind) {
  bind.List("rewardsContentController", list_).Cells<RewardItemCell>(this);
}

void RewardItemsDataSource::SetRewards(std::vector<RewardItem> rewards) {
  // The new rewards must be stored before the cells are recreated, or the list would be rebuilt
  // while the old ones are still in place.
  rewards_ = std::move(rewards);
  list_->RecreateAllCells();
}

}  // namespace corvane
