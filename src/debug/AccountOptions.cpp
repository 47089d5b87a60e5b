/*
 * Provides the developer menu entries that change or show the player's account. Each entry pairs a
 * title with an action that receives the typed text, which some actions ignore. Changes on the
 * server go out as requests, and their callbacks then update local data or show a dialog.
 * Callbacks run after the action has returned, so they capture copies or look up the player again.
 */
#include "account/ClientAccountData.h"
#include "debug/DebugManager.h"
#include "engine/device/Clipboard.h"
#include "engine/files/Preferences.h"
#include "features/pathoftheancients/PathOfTheAncientsData.h"
#include "features/profile/UserAccountsManager.h"
#include "features/quests/QuestManager.h"
#include "features/rewards/DailyLoginRewardsManager.h"
#include "features/store/StoreManager.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/LocalizationService.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "protocol/account.h"
#include "protocol/debug.h"
#include "session/BuildConfig.h"
#include "ui/screens/BasicDialogPresenter.h"

namespace corvane {
namespace {

using engine::Preferences;

LocalizationService& Texts() { return Services::Get<LocalizationService>(); }

void ResetAccount(const std::string&) {
  // The order matters: the player's permission is read only once a local player is known to exist.
  // A configured forced identity blocks the reset even for players with the permission.
  if (!Session::Current().HasLocalPlayer() || !LocalPlayer().HasQAPermissions ||
      !BuildConfig::GetStrConfigValue("FORCE_DEVICE_IDENTITY").empty())
    return DebugManager::Show(
        "Not allowed", "Your account does not have permission to reset itself or you are using a forced identity.");
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "Confirm Reset",
       .message = "Are you sure you want to clear all progress and reset your account?",
       .onConfirmed =
           [] {
             // Delete local data only after the server has agreed.
             DebugManager::Ask(QxAccount_ResetAccountRequest(), [](const auto&) {
               // The preferences are deleted before the logout, so none of the old settings remain
               // when it starts.
               Preferences::DeleteAll();
               Session::Current().ForceLogout("account reset");
             });
           },
       .showsCancelButton = true});
}

// The request type selects the action, and its response must carry the story regions, which
// replace guesswork about the new state. The callback keeps only the pointer to the final message,
// so pass a string literal or other text that outlives the request.
template <class Request>
void SetStories(const char* done) {
  DebugManager::Ask(Request(), [done](const auto& response) {
    LocalPlayer().Get<WorldMap>().DebugUpdateStoryRegions(response.storyRegions);
    DebugManager::Show("Success", done);
  });
}

void UnlockAllStories(const std::string& typed) {
  // Only the exact text "lock" locks the stories. Anything else, including an empty input or
  // "Lock", unlocks them.
  if (typed == "lock")
    SetStories<QxDebug_LockAllStoryRegionsRequest>("All Story Regions Locked");
  else
    SetStories<QxDebug_UnlockAllStoryRegionsRequest>("All Story Regions Unlocked");
}

void AddDoubleXP(const std::string& typed) {
  // Text that does not parse as a 32-bit integer ends here with a dialog, and no request is sent.
  const auto minutes = ParseInteger<std::int32_t>(typed);
  if (!minutes)
    return DebugManager::Show("Invalid duration",
                              "Please enter a valid integer representing the minutes you want the double xp to last");
  QxDebug_CheatDoubleXPRequest request;
  request.durationInMinutes = *minutes;
  // The typed text is captured by value, because the reference would no longer be valid when the
  // response arrives.
  DebugManager::Ask(std::move(request), [typed](const auto&) {
    DebugManager::Show("Success", "Added Double XP for " + typed + " minutes");
  });
}

/// Successes show their own dialog, so only report failures.
template <class Request>
void LevelUp(Request request) {
  // Two failures are told apart: without a response there is only a general message, while a
  // refused request brings its own reason.
  CommsManager::Instance().Request(std::move(request), {}, [](ResponseResult, typename Request::Response* response) {
    if (!response) return DebugManager::Show("Error", "Error trying to cheat level up account");
    if (!response->success) DebugManager::Show("Error", response->failReasonStr);
  });
}

void LevelUpAccount(const std::string& typed) {
  QxDebug_CheatLevelUpAccountRequest request;
  // Falls back to one level if the text gives no number, so the input is optional here.
  request.numLevels = DebugManager::ParseIntWithDefault(typed, 1);
  LevelUp(std::move(request));
}

void LevelUpVIP(const std::string& typed) {
  // There is no default as in LevelUpAccount: without a valid number, nothing is sent.
  const auto levels = ParseInteger<std::int32_t>(typed);
  if (!levels)
    return DebugManager::Show("Invalid duration",
                              "Please enter a valid integer representing the amount of VIP XP you want");
  QxDebug_CheatVIPLevelRequest request;
  request.levels = *levels;
  LevelUp(std::move(request));
}

void SetPathProgress(const std::string& typed) {
  // The pieces are used by position. "pota_01_19 survival1 survival" gives the path "pota_01_19",
  // the phase "survival1" and the type "survival". More or fewer pieces are rejected before a
  // request is built.
  const auto pieces = Split(typed, ' ');
  if (pieces.size() != 3)
    return DebugManager::Show("Error",
                              "Invalid number of arguments. Expecting 'pathID phaseID phaseType' as the input. an "
                              "Example for rank1 pota level 19 is 'pota_01_19 survival1 survival'");
  QxDebug_SetPOTAProgressRequest request;
  request.pathID = pieces[0];
  request.phaseID = pieces[1];
  request.phaseType = pieces[2];
  // The callback does not look at the result, so the dialog only shows that the request is over.
  CommsManager::Instance().Request(std::move(request), {}, [](ResponseResult, const auto*) {
    DebugManager::Show("Success(?)", "That should have worked");
  });
}

void ResetPath(const std::string&) {
  const auto& path = LocalPlayer().Get<PathOfTheAncientsData>();
  // The current path is read from local data, which must have been loaded before. With known data
  // but no current path there is nothing to reset, and the action ends silently.
  if (!path.IsKnown()) return DebugManager::Show("no data", "open pota screen first to load data");
  if (path.GetCurrentPathID().empty()) return;
  const auto reset = [] {
    DebugManager::Ask(QxPathOfTheAncients_DebugResetRequest(), [](const auto&) {
      // Requests the state again, because the local data still describes the progress before the
      // reset.
      LocalPlayer().Get<PathOfTheAncientsData>().RequestState(TapShieldType::None);
      DebugManager::Show("reset", "pota reset success");
    });
  };
  BasicDialogPresenter::PresentDefaultBasicDialog({.title = Localized("pota_reset_confirm_title", {1}),
                                                   .message = Localized("pota_reset_confirm_message", {1}),
                                                   .onConfirmed = reset});
}

void SetLocale(const std::string& typed) {
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "change_locale_confirmation_dialog_title",
       .message = "change_locale_confirmation_dialog_message",
       .onConfirmed =
           [typed] {
             // The locale is requested first and then read back, since the one in effect may
             // differ from the typed one.
             Texts().RequestSetLocale(typed);
             const std::string& current = Texts().GetCurrentLocale();
             // Stores the locale in effect rather than the typed text, so an unsuitable input is
             // not kept. An empty input is stored as it is. This happens before the logout, so the
             // choice is already saved by then.
             Preferences::SetString("user_locale", typed.empty() ? typed : current);
             Logger::Log("set locale: desired '" + typed + "'  valid '" + current + "'");
             Session::Current().ForceLogout("change_locale");
           },
       .showsCancelButton = true});
}

void ClearPurchases(const std::string&) {
  // The offers are requested again whatever the result was. The player is checked first, because a
  // logout may have happened before the response arrived.
  CommsManager::Instance().Request(QxDebug_ClearStorePurchasesRequest(), {}, [](ResponseResult, const auto*) {
    if (Session::Current().HasLocalPlayer()) LocalPlayer().Get<StoreManager>().RequestOffers();
  });
}

}  // namespace

// Builds a new list on each call. The actions look up the player when they are chosen, so building
// the list needs no local player.
std::vector<DebugOption> DebugManager::MakeAccountOptions() {
  return {
      {.Title = "Reset Account", .OptionAction = ResetAccount, .Color = engine::Color{255, 110, 96}},
      {"Unlock All Stories", UnlockAllStories},
      {"Add Double XP (in minutes)", AddDoubleXP},
      {"Set POTA progress", SetPathProgress},
      {"Level Up Account", LevelUpAccount},
      {"VIP Level Up", LevelUpVIP},
      {"Copy Account ID for Paste",
       [](const auto&) { engine::CopyToClipboard(LocalPlayer().KesplayerGukey().ToString()); }},
      {"Reset Quests", [](const auto&) { LocalPlayer().Get<QuestManager>().DebugResetQuests(); }},
      {"Reset Daily Login Rewards",
       [](const auto&) { LocalPlayer().Get<DailyLoginRewardsManager>().DebugResetRewards(); }},
      {"edit player name", [](const auto&) { UserAccountsManager::ShowEditPlayerName(); }},
      {"set locale", SetLocale},
      {"show locale", [](const auto&) { Logger::Log("current locale: '" + Texts().GetCurrentLocale() + "'"); }},
      {"reset pota", ResetPath},
      {"Clear purchases", ClearPurchases},
      {"Clear Timed Dialogs",
       [](const auto&) { CommsManager::Instance().SendServerMessage(QxDebug_ClearHistoryRequest()); }},
  };
}

}  // namespace corvane
