#pragma once

#include <string>

#include "foundation/Errors.h"
#include "protocol/login.h"

namespace corvane {

/// Why a login ended. The status decides what the player is offered; the reason is a key of the language tables or a
/// text, and may be empty.
class LoginFailure : public Error {
 public:
  LoginFailure(QxLogin_LoginStatus status, const std::string& reason) : Error(reason), status(status) {}
  explicit LoginFailure(const std::string& reason)
      : LoginFailure(QxLogin_LoginStatus::STATUS_LOGIN_FAILED_GENERAL_ERROR, reason) {}

  QxLogin_LoginStatus status;
};

}  // namespace corvane
