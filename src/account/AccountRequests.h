#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace corvane {

// Registering an account under an e-mail address, and getting it back on another device. The reason of a failure ends
// the key of the text to show, or is the server's own; it is empty when there was no answer. `networkId` is the
// identity of this device.

using AccountCallback = std::function<void(bool success, const std::string& failReason)>;

void RequestToRegisterEmail(const std::string& email, AccountCallback callback);
void RequestCodeToRecoverAccount(const std::string& email, const std::string& networkId, AccountCallback callback);
void RequestToRecoverAccount(const std::string& email, const std::string& code, const std::string& networkId,
                             AccountCallback callback);

/// 24 plain characters at most, and no quotation marks.
bool isPlayerNameValid(std::string_view playerName);

}  // namespace corvane
