#include "account/AccountRequests.h"

#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "engine/device/Device.h"
#include "foundation/LocalizationService.h"
#include "foundation/Logger.h"
#include "foundation/Utils.h"
#include "net/CommsManager.h"
#include "protocol/account.h"

namespace corvane {
namespace {

template <class Message>
Message WithDeviceData(Message request) {
  request.locale = Services::Get<LocalizationService>().GetCurrentLocale();
  if constexpr (requires { request.channel; }) request.channel = engine::Device::Current().channel;
  return request;
}

/// Passes the reason for a failure to the callback.
template <class Message, class Response>
void Send(Message request, std::string Response::*reason, AccountCallback callback) {
  CommsManager::Instance().Request(
      WithDeviceData(std::move(request)), {}, [reason, callback = std::move(callback)](ResponseResult, auto* response) {
        if (callback) callback(response && response->success, response ? response->*reason : std::string());
      });
}

}  // namespace

void RequestToRegisterEmail(const std::string& email, AccountCallback callback) {
  QxAccount_RegisterEmailRequest request;
  request.email = email;
  const auto take = [callback = std::move(callback)](ResponseResult, const auto* response) {
    callback(response && response->success, response ? response->errorCode : std::string());
  };
  // The server may have saved the address although its answer was lost.
  AskAcrossReconnects(LocalPlayer(), WithDeviceData(std::move(request)), {}, take);
}

void RequestCodeToRecoverAccount(const std::string& email, const std::string& networkId, AccountCallback callback) {
  QxAccount_RecoverAccountCodeRequest request;
  request.email = email;
  request.networkId = networkId;
  Send(std::move(request), &QxAccount_RecoverAccountCodeRequestResponse::errorCode, std::move(callback));
}

void RequestToRecoverAccount(const std::string& email, const std::string& code, const std::string& networkId,
                             AccountCallback callback) {
  QxAccount_RecoverAccountRequest request;
  request.email = email;
  request.code = code;
  request.networkId = networkId;
  Send(std::move(request), &QxAccount_RecoverAccountResponse::failReasonStr, std::move(callback));
}

bool isPlayerNameValid(std::string_view playerName) {
  return !playerName.empty() && playerName.size() <= 24 && IsStringASCIICharset(playerName) &&
         playerName.find_first_of("'\"") == std::string_view::npos;
}

void ClientAccountData::RequestToUpdatePlayerName(const std::string& newPlayerName, AccountCallback callback) {
  // Screens show the new name while the request is running.
  const std::string before = std::exchange(accountName_, newPlayerName);
  QxAccount_UpdateAccountNameRequest request;
  request.newAccountName = newPlayerName;
  const auto takeTrueName = [this](ResponseResult, const QxAccount_AccountLoginDataResponse* response) {
    if (!response || !response->success) return;
    accountName_ = response->loginData.accountName;
    GlobalDataCache::UpdateSummaryOf(*this);
    EventManager::Fire(Updated());
  };
  const auto take = [this, before, takeTrueName, callback = std::move(callback)](
                        ResponseResult result, QxAccount_UpdateAccountNameResponse* response) {
    if (response) {
      if (!response->accountName.empty())
        accountName_ = response->accountName;
      else if (!response->success)
        accountName_ = before;
      GlobalDataCache::UpdateSummaryOf(*this);
      EventManager::Fire(Updated());
    } else {
      Logger::Warning("Unable to update account name", Logger::LocalAndRemote);
      if (result == ResponseResult::FAILURE)  // after a lost connection, the login updates the name
        CommsManager::Instance().Request(QxAccount_AccountLoginDataRequest(), {.shield = TapShieldType::None},
                                         Bound(this, takeTrueName));
    }
    if (callback) callback(response && response->success, response ? response->failReasonStr : std::string());
  };
  CommsManager::Instance().Request(std::move(request), {}, Bound(this, take));
}

}  // namespace corvane
