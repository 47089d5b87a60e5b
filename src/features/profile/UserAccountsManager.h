#pragma once

#include <string>
#include <string_view>

namespace corvane {

/// Dialogs for registering an e-mail address, recovering an account on another device, and renaming the player.
struct UserAccountsManager {
  static void ShowRegisterEmail();
  static void ShowRecoverAccount();
  static void ShowEditPlayerName();

  /// Returns the store offer with the price of a new name. The first changes can be cheaper.
  static std::string GetRenameOfferID();
  /// Returns the label of a rename button. Uses the second key, with currency icon and amount, if a new name costs
  /// something. Empty if the store has no such offer.
  static std::string GetPlayerNameEditText(std::string_view renameStringID, std::string_view renameWithPriceStringID);

  static bool IsValidEmail(std::string_view address);
  /// Returns a text such as "m******y@example.com", which players recognise as their own address.
  static std::string MaskEmail(const std::string& address);
};

}  // namespace corvane
