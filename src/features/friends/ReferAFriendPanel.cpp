#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "engine/device/Clipboard.h"
#include "engine/device/Device.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "engine/web/Web.h"
#include "features/friends/Contacts.h"
#include "features/friends/ReferralDialogs.h"
#include "features/friends/ReferralPanels.h"
#include "features/friends/events.h"
#include "features/profile/UserAccountsManager.h"
#include "foundation/Localized.h"
#include "foundation/TextTools.h"
#include "net/CommsManager.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/PlayerInfoPanel.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
void ReferAFriendPanel::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("sendEmailsButton", sendEmailsButton_);
  bind("sendSMSButton", sendSMSButton_);
  bind("copyIDButton", copyIDButton_);
  bind("inputFieldGO", inputFieldGO_, Optional);
  bind("pasteReferrerField", pasteReferrerField_);
  bind("submitReferrerButton", submitReferrerButton_);
  bind("friendErrorLabel", friendErrorLabel_);
  bind("alreadyReferredLabel", alreadyReferredLabel_, Optional);
  bind("referrerPlayerInfo", referrerPlayerInfo_);
}

void ReferAFriendPanel::OnCreated() {
  pasteReferrerField_->SetPlaceholder(Localized("refer_a_friend_code_placeholder"));
  sendEmailsButton_->onClick.Add([this] { ShowEnterEmailDialog(); });
  sendSMSButton_->onClick.Add([this] { SendSMSReferral(); });
  copyIDButton_->onClick.Add([this] { CopyIDClicked(); });
  submitReferrerButton_->onClick.Add([this] { SearchFriend(); });
  Listen<ReferralsUpdated>([this](const auto&) { UpdateView(); });
}

void ReferAFriendPanel::UpdateView() {
  const std::string& referrer = LocalPlayer().Get<ReferAFriendManager>().GetReferrer();
  const bool canStillSay = ReferAFriendManager::IsUnderAccountLevelLimitToBeReferred();
  SafeSetActive(inputFieldGO_, referrer.empty());
  SafeSetActive(alreadyReferredLabel_, !referrer.empty());
  SafeSetActive(referrerPlayerInfo_, !referrer.empty());
  pasteReferrerField_->SetInteractable(canStillSay);
  submitReferrerButton_->SetInteractable(canStillSay);
  NullSafeSetText(friendErrorLabel_,
                  referrer.empty() && !canStillSay ? Localized("refer_a_friendError_reachedMaxLevel") : "");
  if (!referrer.empty() && referrerPlayerInfo_->GetAccountID() != referrer)
    referrerPlayerInfo_->setPlayer(referrer, false, false);
}

// --- player's referrer ---

void ReferAFriendPanel::SearchFriend() {
  QxFriends_FindAccountsRequest request;
  request.searchKey = pasteReferrerField_->GetText();
  if (request.searchKey.find_first_not_of(' ') == std::string::npos) return;
  const auto take = [this](ResponseResult result, const QxFriends_FindAccountsResponse* response) {
    if (!response) return TellFailure(result, response);
    if (!response->success || response->accountInfos.empty())
      return NullSafeSetTextFromLoc(friendErrorLabel_, "refer_a_friendError_couldntfind");
    NullSafeSetText(friendErrorLabel_, "");
    const std::string found = response->accountInfos.front().accountSummary.playerID;
    ScreenDirector::Director().PushDialogWithKey(
        "PlayerFound", Bound(this, [=, this](PlayerFoundDialogController& dialog) {
          dialog.SetFriend(found, "friend_found", "friend_referrer_confirm");
          dialog.onConfirmed = Bound(this, [this, found] { RequestSetReferredBy(found); });
        }));
  };
  AskAcrossReconnects(*this, std::move(request), {}, take);
}

void ReferAFriendPanel::RequestSetReferredBy(const std::string& playerID) {
  const std::string refusal = "refer_a_friendError_";
  auto& referrals = LocalPlayer().Get<ReferAFriendManager>();
  if (!ReferAFriendManager::IsUnderAccountLevelLimitToBeReferred())
    return TellPlayer("refusal_title", refusal + "reachedMaxLevel");
  if (!referrals.GetReferrer().empty()) return TellPlayer("refusal_title", refusal + "alreadyReferred");
  referrals.RequestSetReferredBy(playerID, [refusal](bool success, const std::string& reason) {
    if (!success) TellPlayer("refusal_title", refusal + reason);
  });
}

// --- inviting others ---

void ReferAFriendPanel::CopyIDClicked() const {
  engine::CopyToClipboard(LocalPlayer().KesplayerGukey().ToString());
  TellPlayer("refer_a_friend_title", "refer_a_friend_code_copied");
}

void ReferAFriendPanel::SendSMSReferral() const {
  engine::Device::OpenURL("sms:?body=" +
                          engine::Escaped(Localized("refer_a_friend_sms_template", {LocalPlayer().AccountName()})));
}

bool ReferAFriendPanel::AllEmailsValid(std::string_view emails) {
  return std::ranges::all_of(SplitAll(emails, ','), UserAccountsManager::IsValidEmail);
}

void ReferAFriendPanel::ShowEnterEmailDialog() {
  if (Contacts::LoadContactList()) return ScreenDirector::Director().PushDialogWithKey("FriendsContacts");
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "refer_a_friend_send_email_title",
       .message = "refer_a_friend_send_email_message",
       .onTextConfirmed =
           [](const std::string& typed) {
             if (AllEmailsValid(typed)) return SendReferrals(typed);
             TellPlayer("refusal_title", "refer_a_friend_invalid_email_addresses");
           },
       .showsCancelButton = true,
       .confirmButtonTitle = "refer_a_friend_send_email_confirm",
       .showInputText = true},
      [](BasicDialogController& dialog) { dialog.InputField->SetPlaceholder(Localized("account_enter_email")); });
}

}  // namespace corvane
