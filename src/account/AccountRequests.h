#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace corvane {

// Link an account to an e-mail address and recover it on another device. The reason for a failure is the end of a text
// key or the server's own text. It is empty if there was no answer. `networkId` identifies this device.

using AccountCallback = std::function<void(bool success, const std::string& failReason)>;

void RequestToRegisterEmail(const std::string& email, AccountCallback callback);
void RequestCodeToRecoverAccount(const std::string& email, const std::string& networkId, AccountCallback callback);
void RequestToRecoverAccount(const std::string& email, const std::string& code, const std::string& networkId,
                             AccountCallback callback);

/// 1 to 24 ASCII characters without quotation marks.
bool isPlayerNameValid(std::string_view playerName);

}  // namespace corvane
