#pragma once

#include <string>

#include "foundation/Errors.h"
#include "protocol/login.h"

namespace corvane {

/// The reason why a login ended. The status decides which options the player has. The text is a localisation key or
/// plain text, and can be empty.
class LoginFailure : public Error {
 public:
  LoginFailure(QxLogin_LoginStatus status, const std::string& reason) : Error(reason), status(status) {}
  explicit LoginFailure(const std::string& reason)
      : LoginFailure(QxLogin_LoginStatus::STATUS_LOGIN_FAILED_GENERAL_ERROR, reason) {}

  QxLogin_LoginStatus status;
};

}  // namespace corvane
