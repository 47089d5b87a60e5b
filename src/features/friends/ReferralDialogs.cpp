#include "features/friends/ReferralDialogs.h"

#include "account/ClientAccountData.h"
#include "engine/drawing/Display.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/friends/Contacts.h"
#include "features/friends/ReferAFriendManager.h"
#include "features/store/InAppPurchasesManager.h"
#include "features/store/OfferTexts.h"
#include "features/store/StoreManager.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/PlayerInfoPanel.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using enum engine::Need;

// --- players ---

void PlayerFoundDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("referrerPlayerInfo", referrerPlayerInfo_);
  bind("titleLabel", titleLabel_);
  bind("messageLabel", messageLabel_, Optional);
}

void PlayerFoundDialogController::SetFriend(const std::string& playerID, const char* titleKey, const char* messageKey) {
  NullSafeSetTextFromLoc(titleLabel_, titleKey);
  NullSafeSetTextFromLoc(messageLabel_, messageKey);
  referrerPlayerInfo_->setPlayer(playerID, true, false);
}

// --- rewards ---

void ReferralRewardInfoDialogController::Bind(engine::Binding& bind) {
  RewardInfoPopUpDialogController::Bind(bind);
  bind("offerWorthText", offerWorthText_, Optional);
}

void ReferralRewardInfoDialogController::SetInfo(const QxStore_OfferItem& offer) {
  RewardInfoPopUpDialogController::SetInfo(offer);
  SafeSetActive(offerWorthText_, true);
  const std::string text = "refer_a_friend_rewardItem_value";
  if (!offer.iapProductID.empty()) {
    const auto* product = LocalPlayer().Get<InAppPurchasesManager>().ProductForProductID(offer.iapProductID);
    if (!product) return;
    const std::string before = GetOriginalPriceForIAP(product->price, product->currencyCode, offer);
    return NullSafeSetTextFromLoc(offerWorthText_, text + "_iap", {before.empty() ? product->priceText : before});
  }
  if (offer.price.currencyPairs.empty()) return;
  const QxCurrency_Pair& price = offer.price.currencyPairs.front();
  const std::int64_t before = GetOriginalPrice(offer);
  NullSafeSetTextFromLoc(offerWorthText_, text,
                         {Localized(GameData::Current().currencyData[price.currencyKey].IconString),
                          before == StoreManager::INVALID_ORIGINAL_PRICE_AMOUNT ? price.currencyAmount : before});
}

// --- invitations ---

void SendReferrals(const std::string& emails) {
  ReferAFriendManager::RequestSendReferrals(emails, [](bool success, const std::string& reason) {
    const std::string outcome = "refer_a_friend_email_";
    BasicDialogPresenter::PresentDefaultBasicDialog(
        success ? BasicDialogContent{.title = outcome + "success_title", .message = outcome + "success_desc"}
                : BasicDialogContent{.title = outcome + "failed_title", .message = outcome + "error" + reason});
  });
}

void ContactCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("contactName", contactName_);
  bind("email", email_);
  bind("contactImage", contactImage_, Optional);
  bind("tick", tick_);
}

void ContactCell::SetContact(const ContactAddress& contact, bool selected, bool interactable) {
  NullSafeSetText(contactName_, AsTyped(contact.name));
  NullSafeSetText(email_, AsTyped(contact.address));
  SafeSetActive(contactImage_, contact.photo != nullptr);
  if (contactImage_) contactImage_->SetSprite(contact.photo);
  SafeSetActive(tick_, selected);
  Button().SetInteractable(interactable);
}

void ContactsDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind.List("contactsScrollView", contactsScrollView_).Cells<ContactCell>(this);
  bind("sendButton", sendButton_);
  bind("currentSelectedCount", currentSelectedCount_, Optional);
}

void ContactsDialogController::OnCreated() {
  ScreenDialogController::OnCreated();
  sendButton_->onClick.Add([this] { OnSelectClicked(); });
}

namespace {

/// Returns null if the image is invalid.
engine::SpritePtr Picture(const std::string& file) {
  if (file.empty()) return nullptr;
  try {
    const auto* bytes = reinterpret_cast<const std::uint8_t*>(file.data());
    const auto picture = std::make_shared<engine::Sprite>();
    const auto texture = std::make_shared<engine::Texture>(engine::ReadImage({bytes, file.size()}));
    picture->texture = texture;
    picture->pixels = {0, 0, texture->Size().x, texture->Size().y};
    return picture;
  } catch (const Error&) {
    return nullptr;
  }
}

}  // namespace

void ContactsDialogController::BeginScreen() {
  ScreenDialogController::BeginScreen();
  maxSelectableCount_ = static_cast<std::size_t>(GameData::Current().gameDefs.GetOr("refer_a_friend_max_invites", 10));
  std::vector<ContactAddress> addresses;
  for (const Contact& contact : Contacts::EmailContactsList) {
    const engine::SpritePtr photo = Picture(contact.Photo);
    for (const Contact::Email& email : contact.Emails) addresses.push_back({contact.Name, email.Address, photo});
  }
  ShowItems(*contactsScrollView_, std::move(addresses));
  ShowCount();
}

void ContactsDialogController::Show(ContactCell& cell, const ContactAddress& contact) {
  const bool isSelected = selected_.contains(contact.address);
  cell.SetContact(contact, isSelected, isSelected || selected_.size() < maxSelectableCount_);
}

void ContactsDialogController::Selected(const ContactAddress& contact) {
  if (selected_.erase(contact.address) == 0 && selected_.size() < maxSelectableCount_)
    selected_.insert(contact.address);
  contactsScrollView_->ReconfigureAllCells();
  ShowCount();
}

void ContactsDialogController::ShowCount() {
  sendButton_->SetInteractable(!selected_.empty());
  NullSafeSetTextFromLoc(currentSelectedCount_, "refer_a_friend_max_invites",
                         {static_cast<std::int64_t>(selected_.size()), static_cast<std::int64_t>(maxSelectableCount_)});
}

void ContactsDialogController::OnSelectClicked() {
  std::string emails;
  for (const std::string& address : selected_) emails += (emails.empty() ? "" : ",") + address;
  DialogDidConfirm();
  SendReferrals(emails);
}

}  // namespace corvane
