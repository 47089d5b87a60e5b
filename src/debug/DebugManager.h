#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "debug/DebugOption.h"
#include "foundation/Localized.h"
#include "net/CommsManager.h"

namespace corvane {

/// What testers can do, by categories, and what their options share.
class DebugManager {
 public:
  /// Empty for an unknown category. Made when first asked for.
  static const std::vector<DebugOption>& DebugOptions(std::string_view category);

  static std::int32_t ParseIntWithDefault(std::string_view text, std::int32_t otherwise);
  /// Gives the player so much of each; 1 of a text that is no number. The message may name the amount: {0}.
  static void RequestCurrencies(const std::string& amount, const std::vector<std::string>& currencies,
                                const std::string& successMessage);

  /// The answer is shown to whoever typed the option, wherever they are by then.
  static void Show(const std::string& title, const std::string& message);
  static void ShowNoAnswer();  ///< the way leads back to the login
  /// Asks the server, says why when it refuses, and otherwise goes on.
  template <class Request, class Then>
  static void Ask(Request request, Then then) {
    CommsManager::Instance().Request(std::move(request), {},
                                     [then = std::move(then)](ResponseResult, typename Request::Response* response) {
                                       if (!response) return ShowNoAnswer();
                                       if (!response->success) return Show("error", response->failReasonStr);
                                       then(*response);
                                     });
  }
  /// For a cheat of which the server only says whether it worked, or why not.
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
