#include "features/vouchers/VoucherCell.h"

#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/vouchers/VoucherClaims.h"
#include "features/vouchers/VoucherContent.h"
#include "foundation/Localized.h"
#include "foundation/TimeTools.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/PlayerInfoPanel.h"
#include "ui/heroes/StarWidget.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using enum engine::Need;

void VoucherCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("redeemButton", redeemButton_);
  bind("subjectText", subjectText_);
  bind("expirationText", expirationText_, Optional);
  bind("expirationContainer", expirationContainer_, Optional);
  bind("itemText", itemText_, Optional);
  bind("rewardTitle", rewardTitle_, Optional);
  bind("rewardImage", rewardImage_, Optional);
  bind("rewardFragmentIcon", rewardFragmentIcon_, Optional);
  bind("stars", stars_, Optional);
}

void VoucherCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
  redeemButton_->onClick.Add([this] {
    if (voucher_) ClaimVoucher(voucher_);
  });
}

void VoucherCell::SetVoucher(const VoucherManager::Record& voucher) {
  voucher_ = voucher;
  shownSecond_ = 0;
  const VoucherContent content(*voucher);
  const QxItem_VoucherItem& its = *voucher;
  const std::string offer = its.offerDisplayID.empty() ? std::string() : Localized(its.offerDisplayID);
  NullSafeSetText(subjectText_,
                  its.offerDisplayID == "specialCSItemGrant"  // sent by support
                      ? AsTyped(its.subjectStringID)
                      : Localized(its.subjectStringID,
                                  {AsTyped(its.senderAccountName), content.name, its.accountLevel, content.quantity,
                                   offer, its.vipLevel, its.numRecurringDeliveriesDelivered, its.numRecurringDeliveries,
                                   its.leaderboardLevel, its.corvaneRaidVipLevel}));
  NullSafeSetText(rewardTitle_, content.name);
  SafeSetActive(itemText_, content.quantity > 0 && !content.name.empty());  // an airship is only in the subject
  NullSafeSetTextFromLoc(itemText_, "giftbox_item_quantity", {content.quantity});
  SafeSetActive(rewardFragmentIcon_, content.isFragment);
  SafeSetActive(stars_, content.stars > 0);
  if (stars_) stars_->SetStars(content.stars, 0, StarRankWidgetColor::Normal);
  // If the content has no picture, the voucher can name an icon. Ids of players are not icons.
  const bool hasIcon = !its.iconName.empty() && !QxGukey::IsGukey(its.iconName);
  SafeSetSpriteAsync(rewardImage_, content.image.empty() ? "atlas-items" : content.bundle,
                     !content.image.empty() ? content.image
                     : hasIcon              ? its.iconName
                                            : std::string("inboxStorePurchase"),
                     {.clearWhenLoading = true, .hidePreviousSpriteWhenLoading = true});
  const TimeSpan left = its.expirationTime - ClientTime::CurrentTime();
  SafeSetActive(expirationContainer_,
                left < TimeSpan::FromDays(GameData::Current().gameDefs.GetOr("voucher_show_expiration_days", 99)));
  UpdateTimeSensitiveContent();
}

void VoucherCell::UpdateTimeSensitiveContent() {
  const std::int64_t second = ClientTime::CurrentTime().ticks / TimeSpan::TicksPerSecond;
  if (!voucher_ || std::exchange(shownSecond_, second) == second) return;
  NullSafeSetTextFromLoc(expirationText_, "gitfbox_time_remaining",
                         {TimeTools::GetPrettyStringForTime(voucher_->expirationTime - ClientTime::CurrentTime())});
}

void GiftVoucherCell::Bind(engine::Binding& bind) {
  VoucherCell::Bind(bind);
  bind("playerInfo", playerInfo_, Optional);
}

void GiftVoucherCell::SetVoucher(const VoucherManager::Record& voucher) {
  VoucherCell::SetVoucher(voucher);
  if (playerInfo_) playerInfo_->setPlayer(voucher->senderAccountGukey.ToString(), false, false);
}

}  // namespace corvane
