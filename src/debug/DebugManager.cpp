/*
 * Looks up the debug menu's option lists and carries the dialogs and the currency request that the
 * options use. The lists are built together on the first lookup and kept until the program ends,
 * so callers may hold references to them. Answers to requests arrive in callbacks, which report
 * through Show or ShowNoAnswer.
 */
#include "debug/DebugManager.h"

#include <map>

#include "foundation/Culture.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "protocol/debug.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/CorvaneDialogPresenter.h"

namespace corvane {

const std::vector<DebugOption>& DebugManager::DebugOptions(std::string_view category) {
  // The keys must equal the tab names that DebugScreenController expects, or a tab shows an empty
  // list. std::less<> lets find take the string_view without building a string.
  static const std::map<std::string, std::vector<DebugOption>, std::less<>> all = {
      {"account", MakeAccountOptions()},
      {"items", MakeItemsOptions()},
      {"other", MakeOtherOptions()},
      {"corvaneRaids", MakeCorvaneRaidOptions()}};
  // Static because the function returns a reference, which a local list would leave dangling.
  static const std::vector<DebugOption> none;
  const auto found = all.find(category);
  return found == all.end() ? none : found->second;
}

std::int32_t DebugManager::ParseIntWithDefault(std::string_view text, std::int32_t otherwise) {
  return ParseInteger<std::int32_t>(text).value_or(otherwise);
}

void DebugManager::RequestCurrencies(const std::string& amount, const std::vector<std::string>& currencies,
                                     const std::string& successMessage) {
  const std::int32_t count = ParseIntWithDefault(amount, 1);
  QxDebug_AwardCurrencyRequest request;
  for (const std::string& key : currencies) {
    // Skips just this key; the other currencies are still requested.
    if (EqualsIgnoringCase(key, "account_xp")) {
      Show("error", "account_xp is not a valid currency, use the level up debug option");
      continue;
    }
    QxCurrency_Pair& pair = request.currencyAmount.emplace_back();
    pair.currencyKey = key;
    pair.currencyAmount = count;
  }
  if (request.currencyAmount.empty()) return;
  CommsManager::Instance().Request(
      std::move(request), {}, [count, successMessage](ResponseResult result, QxDebug_AwardCurrencyResponse* response) {
        // Comes before the check for a missing response, so a cancelled request does not open the
        // connection error.
        if (result == ResponseResult::CANCELLED) return;
        if (!response) return ShowNoAnswer();
        if (!response->success) return Show("error", response->failReasonStr);
        if (!successMessage.empty()) Show("Success", Culture::Current().Format(successMessage, {std::int64_t{count}}));
        CommsManager::Instance().ReceiveForwardedServerMessage(response->currencyUpdateMessage);
      });
}

void DebugManager::Show(const std::string& title, const std::string& message) { TellPlayer(title, message); }

void DebugManager::ShowNoAnswer() {
  CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("errormessage_serverfailedrespond");
}

}  // namespace corvane
