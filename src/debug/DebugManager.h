#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "debug/DebugOption.h"
#include "foundation/Localized.h"
#include "net/CommsManager.h"

namespace corvane {

/// The options of testers by category, and functions that they share.
class DebugManager {
 public:
  /// Returns an empty list for unknown categories. Created on first use.
  static const std::vector<DebugOption>& DebugOptions(std::string_view category);

  static std::int32_t ParseIntWithDefault(std::string_view text, std::int32_t otherwise);
  /// Gives the player an amount of each currency. Invalid numbers count as 1. The message can contain the amount as
  /// {0}.
  static void RequestCurrencies(const std::string& amount, const std::vector<std::string>& currencies,
                                const std::string& successMessage);

  /// Shows a result on the current screen.
  static void Show(const std::string& title, const std::string& message);
  static void ShowNoAnswer();  ///< leads back to the login
  /// Sends a request. Shows the reason for a refusal, otherwise calls `then`.
  template <class Request, class Then>
  static void Ask(Request request, Then then) {
    CommsManager::Instance().Request(std::move(request), {},
                                     [then = std::move(then)](ResponseResult, typename Request::Response* response) {
                                       if (!response) return ShowNoAnswer();
                                       if (!response->success) return Show("error", response->failReasonStr);
                                       then(*response);
                                     });
  }
  /// For cheats whose answer only contains success or a reason.
  template <class Request>
  static void Try(Request request, std::string success, std::string failure) {
    CommsManager::Instance().Request(
        std::move(request), {},
        [success = std::move(success), failure = std::move(failure)](ResponseResult, const auto* response) {
          if (response && response->success) return Show("Success", success);
          Show("Error", response ? failure + '\n' + Localized(response->failReasonStr) : failure);
        });
  }

 private:
  static std::vector<DebugOption> MakeAccountOptions();
  static std::vector<DebugOption> MakeItemsOptions();
  static std::vector<DebugOption> MakeOtherOptions();
  static std::vector<DebugOption> MakeCorvaneRaidOptions();
};

}  // namespace corvane
