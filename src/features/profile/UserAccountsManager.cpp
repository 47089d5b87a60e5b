#include "features/profile/UserAccountsManager.h"

#include <algorithm>

#include "account/AccountRequests.h"
#include "account/ClientAccountData.h"
#include "engine/device/Device.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "features/store/StoreManager.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "net/CommsManager.h"
#include "protocol/account.h"
#include "session/GameLaunchData.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

/// The address that was registered in this run and waits for verification.
std::string pendingVerificationEmail;

void Restart() { Session::Current().ForceLogout("account_register_email_restart"); }

/// True for letters and digits with single marks between them.
bool IsPlainName(std::string_view text, std::string_view marks) {
  bool afterMark = true;
  for (const char c : text) {
    const bool mark = marks.find(c) != marks.npos;
    if (mark ? afterMark : !std::isalnum(static_cast<unsigned char>(c))) return false;
    afterMark = mark;
  }
  return !afterMark;
}

/// Asks for an e-mail address. The dialog stays open until the address is valid.
void AskForEmail(BasicDialogContent content, std::function<void(const std::string& address)> then,
                 std::function<void(BasicDialogController&)> change = nullptr) {
  content.showsCancelButton = content.showInputText = true;
  content.confirmButtonTitle = "account_register_email_confirm_button";
  BasicDialogPresenter::PresentDefaultBasicDialog(std::move(content), [then, change](BasicDialogController& dialog) {
    dialog.InputField->SetPlaceholder(Localized("account_enter_email"));
    dialog.InputField->SetContent(engine::InputField::Content::Email);
    if (change) change(dialog);
    dialog.onDialogConfirmed.Add([&dialog, then] {
      const std::string address = dialog.InputField->GetText();
      if (UserAccountsManager::IsValidEmail(address)) return then(address);
      TellPlayer("account_register_email_failed_title", "account_email_not_valid");
    });
  });
}

void Register(const std::string& address) {
  RequestToRegisterEmail(address, [address](bool success, const std::string& errorCode) {
    if (!success)
      return TellPlayer("account_register_email_failed_title", Localized("account_register_email_error_" + errorCode));
    pendingVerificationEmail = address;
    BasicDialogPresenter::PresentDefaultBasicDialog({.title = "account_register_email_success_title",
                                                     .message = "account_register_email_success_desc",
                                                     .onConfirmed = Restart,
                                                     .confirmButtonTitle = "account_register_email_restart"});
  });
}

void Recover(const std::string& address, const std::string& code) {
  RequestToRecoverAccount(address, code, Session::Current().NetworkID(), [](bool success, const std::string& reason) {
    if (success) return Session::Current().AccountRecovered();
    if (!reason.empty())
      return TellPlayer("account_recover_account_failed_title", "account_recover_account_code_refused");
    // The device may already have the other account. A new connection finds out.
    TellPlayer("connection_lost_title", "account_recover_account_unclear");
    if (CommsManager::Instance().IsConnected()) CommsManager::Instance().Disconnect(true);
  });
}

void AskForCode(const std::string& address) {
  const std::string message =
      Localized("account_recover_account_enter_code_desc", {UserAccountsManager::MaskEmail(address)});
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "account_recover_account_enter_code_title",
       .message = message,
       .showsCancelButton = true,
       .showInputText = true},
      [address](BasicDialogController& dialog) {
        dialog.InputField->SetPlaceholder(Localized("account_enter_code"));
        dialog.onDialogConfirmed.Add([address, &dialog] { Recover(address, dialog.InputField->GetText()); });
      });
}

/// Asks the player to confirm, then asks the server. The dialog with the name stays open only if the name is refused.
void Rename(const std::string& name, engine::Ref<BasicDialogController> asking) {
  const auto rename = [name, asking] {
    LocalPlayer().RequestToUpdatePlayerName(name, [asking](bool success, const std::string& reason) {
      if (!success && !reason.empty())
        return TellPlayer("account_user_id_rename_failed_title",
                          reason == QxAccount_ErrorConstants::NAME_UNAVAILABLE
                              ? "account_user_id_rename_failed_name_unavailable_message"
                              : "error_pleasetryagain");
      // Without an answer, the server may still have changed the name. The next one may cost more.
      if (asking) asking->CloseDialog();
      LocalPlayer().Get<StoreManager>().RequestOffers();
      if (!success) TellPlayer("label_error", "errormessage_serverfailedrespond");
    });
  };
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "account_user_id_rename_confirm_title",
       .message = Localized("account_user_id_rename_confirm_message", {AsTyped(name)}),
       .onConfirmed = rename,
       .showsCancelButton = true,
       .confirmButtonTitle =
           UserAccountsManager::GetPlayerNameEditText("account_user_id_rename_confirm_confirm_button",
                                                      "account_user_id_rename_confirm_confirm_button_with_price")});
}

}  // namespace

bool UserAccountsManager::IsValidEmail(std::string_view address) {
  const std::size_t at = address.find('@');
  if (address.size() > 254 || at == address.npos || at > 64) return false;
  const std::string_view domain = address.substr(at + 1);
  const std::size_t point = domain.rfind('.');
  const auto isLetter = [](char c) { return std::isalpha(static_cast<unsigned char>(c)) != 0; };
  return IsPlainName(address.substr(0, at), "_.-+") && IsPlainName(domain, ".-") && point != domain.npos &&
         domain.size() - point > 2 && std::ranges::all_of(domain.substr(point + 1), isLetter);
}

std::string UserAccountsManager::MaskEmail(const std::string& address) {
  const std::size_t at = address.find('@');
  if (at == address.npos || at < 3) return address;
  return address[0] + std::string(std::min<std::size_t>(at - 2, 10), '*') + address.substr(at - 1);
}

std::string UserAccountsManager::GetRenameOfferID() {
  constexpr const char* limited = "account_change_name_limited";
  return LocalPlayer().Get<StoreManager>().CanRedeemLimitedOffer(limited) ? limited : "account_change_name";
}

std::string UserAccountsManager::GetPlayerNameEditText(std::string_view renameStringID,
                                                       std::string_view renameWithPriceStringID) {
  const QxStore_OfferItem* offer = LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID(GetRenameOfferID());
  if (!offer || offer->price.currencyPairs.empty()) {
    Logger::Warning(offer ? "Player Name - Rename offer's price is null" : "Player Name - Rename offer is null",
                    Logger::LocalAndRemote);
    return {};
  }
  const QxCurrency_Pair& price = offer->price.currencyPairs[0];
  const CurrencyData* currency = GameData::Current().currencyData.Find(price.currencyKey);
  if (!currency || currency->IconString.empty()) return {};
  return Localized(price.currencyAmount < 1 ? renameStringID : renameWithPriceStringID,
                   {Localized(currency->IconString), price.currencyAmount});
}

void UserAccountsManager::ShowRegisterEmail() {
  const GameLaunchData& launch = Session::Current().LaunchData();
  BasicDialogContent content{.title = "account_register_email_title", .message = "account_register_email_desc"};
  if (!launch.RegisteredEmail.empty()) {
    content.message = Localized("account_register_email_already_registered_desc", {MaskEmail(launch.RegisteredEmail)});
    content.onConfirmed = [page = launch.SupportURL] { engine::Device::OpenURL(page); };
    content.showsCancelButton = true;
    content.confirmButtonTitle = "default_dialog_contact_support_button_title";
    return BasicDialogPresenter::PresentDefaultBasicDialog(std::move(content));
  }
  if (pendingVerificationEmail.empty()) return AskForEmail(std::move(content), Register);
  content.message =
      Localized("account_register_email_pending_verification_desc", {MaskEmail(pendingVerificationEmail)});
  AskForEmail(std::move(content), Register, [](BasicDialogController& dialog) {
    dialog.MiddleButton->Object().SetActive(true);
    NullSafeSetTextFromLoc(dialog.MiddleButtonText, "account_register_email_restart");
    dialog.MiddleButton->onClick.Add(Restart);
  });
}

void UserAccountsManager::ShowRecoverAccount() {
  const BasicDialogContent content{.title = "account_recover_account_title", .message = "account_recover_account_desc"};
  AskForEmail(content, [](const std::string& address) {
    RequestCodeToRecoverAccount(
        address, Session::Current().NetworkID(), [address](bool success, const std::string& errorCode) {
          if (success) return AskForCode(address);
          Logger::Log("Could not send a code for account recovery", Logger::LocalAndRemote, {{"errorCode", errorCode}});
          TellPlayer("account_recover_account_failed_title",
                     "account_recover_account_error_" + (errorCode.empty() ? "kError" : errorCode));
        });
  });
}

void UserAccountsManager::ShowEditPlayerName() {
  const std::string current = LocalPlayer().AccountName();
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "edit_player_name_title",
       .message = "edit_player_name_desc",
       .showsCancelButton = true,
       .confirmButtonTitle = "account_user_id_rename_confirm_confirm_button",
       .showInputText = true},
      [current](BasicDialogController& dialog) {
        dialog.CancelOnDialogDividerClick = false;
        dialog.ConfirmButton->SetInteractable(false);
        dialog.InputField->SetPlaceholder(current);
        dialog.InputField->filter = [](const std::string& text, std::size_t at, char32_t letter) -> char32_t {
          std::string longer = text;
          if (letter < 128) longer.insert(at, 1, static_cast<char>(letter));
          return letter < 128 && isPlayerNameValid(longer) ? letter : 0;
        };
        dialog.InputField->onChanged.Add(
            [&dialog](const std::string& text) { dialog.ConfirmButton->SetInteractable(isPlayerNameValid(text)); });
        dialog.onDialogConfirmed.Add([&dialog, current] {
          const std::string name = dialog.InputField->GetText();
          if (name != current && isPlayerNameValid(name))
            Rename(name, &dialog);
          else
            dialog.InputField->SetText(current);
        });
      });
}

}  // namespace corvane
