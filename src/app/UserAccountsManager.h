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

  static bool IsValidEmail(std::string_view address);
  /// "m******y@example.com": enough to know one's own address.
  static std::string MaskEmail(const std::string& address);
};

}  // namespace corvane
