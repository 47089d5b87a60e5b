#pragma once

#include <string>
#include <string_view>

namespace corvane {

/// The dialogs in which players save their account under an e-mail address, find it again on another device, and choose
/// their name.
struct UserAccountsManager {
  static void ShowRegisterEmail();
  static void ShowRecoverAccount();
  static void ShowEditPlayerName();

  /// The offer of the store that says what a new name costs: the first ones may be cheaper.
  static std::string GetRenameOfferID();
  /// For a button that renames. Without a price the first key serves, otherwise the second with the icon of the
  /// currency and the amount. Empty when the store says nothing.
  static std::string GetPlayerNameEditText(std::string_view renameStringID, std::string_view renameWithPriceStringID);

  static bool IsValidEmail(std::string_view address);
  /// "m******y@example.com": enough to know one's own address.
  static std::string MaskEmail(const std::string& address);
};

}  // namespace corvane
