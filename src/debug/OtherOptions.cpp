/*
 * Supplies the menu's mixed options: tools for this device, cheats that the server carries out,
 * and shortcuts to screens and dialogs. MakeOtherOptions at the end ties titles to the functions
 * above it or to short lambdas. Local actions take effect directly, while server options send a
 * request or message and, where there is an answer to show, do so in a callback. The list is built
 * only once, so titles with {0} come with a function that reads the current value whenever a cell
 * is drawn.
 */
#include <algorithm>

#include "account/AccountEvents.h"
#include "account/ClientAccountData.h"
#include "account/ConditionsChecker.h"
#include "battle/units/Character.h"
#include "debug/DebugConsole.h"
#include "debug/DebugManager.h"
#include "debug/DebugOverlay.h"
#include "debug/FPSCounter.h"
#include "debug/TestLaunches.h"
#include "engine/Driver.h"
#include "engine/Templates.h"
#include "engine/device/Alarms.h"
#include "engine/device/Device.h"
#include "engine/device/Mail.h"
#include "engine/files/Preferences.h"
#include "features/festivals/EventActions.h"
#include "features/festivals/EventDialog.h"
#include "features/festivals/TimedDialogManager.h"
#include "features/friends/Contacts.h"
#include "features/leaderboards/GenericEventLeaderboardScreenController.h"
#include "features/notifications/NotificationsManager.h"
#include "features/quests/QuestConvoDialogController.h"
#include "features/rewards/TimedRewards.h"
#include "features/store/StoreManager.h"
#include "features/store/StorePurchaseConfirmDialog.h"
#include "features/worldmap/board/events.h"
#include "foundation/Clock.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "foundation/TimeTools.h"
#include "protocol/debug.h"
#include "services/KestoGPGServices.h"
#include "services/LocalNotificationsManager.h"
#include "session/BuildConfig.h"
#include "ui/screens/Examples.h"

namespace corvane {
namespace {

void Show(const std::string& title, const std::string& message) { DebugManager::Show(title, message); }

// --- settings and tools of this device ---

std::string OnOrOff(bool is) { return is ? "On" : "Off"; }

/// An option of earlier builds.
DebugOption Gone(const char* title, const char* why) {
  // Keeps the line in the menu, but a tap only explains why it does nothing, and its {0} reads
  // "Off". The pointer `why` is stored, so it must be a literal.
  return {title, [why](const std::string&) { Show("Not in this build", why); }, [] { return OnOrOff(false); }};
}

// Serves three lines of the menu: "Simulate Memory Warning", "Sim Mem Warn" and "Clear Cache".
void ReportLowMemory(const std::string&) { engine::Driver::Current().ReportLowMemory(); }

void ToggleInstantExplores(const std::string&) {
  // Flips the value in BuildConfig, which the option's title also reads. The same state goes into
  // the preferences under a different key, so both writes have to stay together.
  const bool isOn = !BuildConfig::GetBoolConfigValue("INSTANT_EXPLORES");
  BuildConfig::Set("INSTANT_EXPLORES", isOn);
  engine::Preferences::SetInt("InstantExplore", isOn ? 1 : 0);
  if (isOn)
    Show("Instant Explores",
         "Explorations need no time here. The server still waits for their end: \"Set time offset\" moves its clock.");
}

void PrintTimedDialogs(const std::string& typed) {
  if (typed.empty())
    return Show("Invalid Parameter",
                "Please enter 'true' to list only available dialogs or 'false' to print all dialogs");
  // "true" in any letter case lists only the available dialogs. Any other text, not just "false",
  // lists all of them.
  LocalPlayer().Get<TimedDialogManager>().Debug_ListAllDialogs(EqualsIgnoringCase(typed, "true"));
}

void SendMail(const std::string& typed) {
  // Turns a typed backslash followed by "n" into a real line break, so one line of input can give
  // a mail with several.
  engine::WriteMail("Play Corvane it's awesome!", ReplaceAll(typed, "\\n", "\n"));
}

void TestLocalNotification(const std::string&) {
  // Null on devices without reminders, so it has to be checked before scheduling.
  engine::Alarms* const alarms = engine::Alarms::Current();
  if (!alarms) return Show("Error", "This device has no reminders.");
  // Due five seconds from now; the log line below gives the same moment in Unix seconds.
  const DateTime due = Clock::UtcNow() + TimeSpan::FromSeconds(5);
  alarms->Schedule({"testNotif", "testBody", due});
  Logger::Log("Notif Scheduled for : " + std::to_string(TimeTools::GetUnixTimeStampUTCSeconds(due)));
}

void TestNotification(const std::string& typed) {
  // Empty text keeps the ID that was set before.
  if (typed.empty()) return;
  Services::Get<LocalNotificationsManager>().testNotifID = typed;
  Show("Success", "notifcation set to " + Localized(typed));
}

void DeleteSavedGame(const std::string&) {
  // Has to come first, as the instance is only used where the service is available.
  if (!KestoGPGServices::IsAvailable()) return Show("Error", "This device has no service for players.");
  KestoGPGServices::Instance().DeleteGameData();
}

void ShowOverlay(const std::string& typed) {
  // False means that the text is unknown. Numbers and listed topics pass without a message,
  // although they switch nothing.
  if (!DebugOverlay::ShowTextToType(typed))
    Show("Error", "invalid debugoverlayx type (try 'test' or 'coop'), or 'off'/'on' to dis/enable it altogether");
}

void TestCondition(const std::string& typed) {
  Show("Condition result",
       typed + "\nresult is\n" + (ConditionsChecker::HasMetAllConditions(typed) ? "True" : "False"));
}

/// Prints the equipment of all heroes and their size in recorded battles as a table for spreadsheets.
void PrintHeroMetrics(const std::string&) {
  // Index i counts the heroes that wear i pieces of equipment, from 0 to 7. Any other count makes
  // at() throw instead of writing outside the array.
  std::array<int, 8> wearing = {};
  std::size_t all = 0, bare = 0;
  // Counts two for each char of the JSON text, so 500 chars give 1000.
  const auto sizeOf = [](const JsonObject& json) { return 2 * json.ToJson().size(); };
  for (const auto& hero : LocalPlayer().getAllHeroes()) {
    ++wearing.at(static_cast<std::size_t>(hero->GetEquipmentCount()));
    all += sizeOf(hero->ToJson());
    bare += sizeOf(hero->ToJsonWithoutEquipment());
  }
  std::string line = LocalPlayer().AccountName();
  // Puts a tab before each number, which separates the columns. After the account name come the
  // number of heroes, the eight counts from `wearing`, the size with equipment, the size without
  // it, and the difference: 13 columns.
  const auto add = [&](std::size_t number) { line += '\t' + std::to_string(number); };
  add(LocalPlayer().getAllHeroes().size());
  for (const int heroes : wearing) add(static_cast<std::size_t>(heroes));
  for (const std::size_t size : {all, bare, all - bare}) add(size);
  Logger::Error(line);
}

// --- server ---

void SpawnRegions(std::initializer_list<std::pair<QxWorldMap_RiftRegionType, std::string>> regions) {
  // Collects all regions in one request, so there is one answer and one dialog, however many
  // regions are spawned.
  QxDebug_SpawnRegionRequest request;
  for (const auto& [type, key] : regions) {
    QxDebug_RiftInfo& rift = request.regions.emplace_back();
    rift.type = type;
    rift.regionKey = key;
  }
  DebugManager::Ask(std::move(request), [](const auto&) { Show("Success", "Region Spawned"); });
}

void SpawnRifts(const std::string&) {
  using enum QxWorldMap_RiftRegionType;
  // The key is made a std::string here because SpawnRegions takes pairs with strings; a deduced
  // pair would otherwise hold a const char*.
  const std::pair epic(EpicRegion, std::string("region_rift_dark"));
  const std::pair rift(RiftRegion, std::string("region_rift_water"));
  // Five epic and eight normal rifts, 13 regions in total.
  SpawnRegions({epic, epic, epic, epic, epic, rift, rift, rift, rift, rift, rift, rift, rift});
}

void QueuePlayer(const std::string& typed) {
  QxDebug_CheatTestQueueRequest request;
  request.queueName = typed;
  DebugManager::Try(std::move(request), "You have been queued", "Not sure why, but you didnt get queued");
}

void GrantWarPlace(const std::string& typed) {
  const auto pieces = Split(typed, ' ');
  // Both values must be present, but each may be unreadable: "3 abc" sends place 3 and score
  // 25000.
  if (pieces.size() != 2) return Show("Error", "Must provide Place and Score");
  QxDebug_CheatGuildWarPlacementRewardsRequest request;
  request.place = DebugManager::ParseIntWithDefault(pieces[0], 1);
  request.score = DebugManager::ParseIntWithDefault(pieces[1], 25000);
  DebugManager::Try(std::move(request), "Refresh your inbox", "Something went wrong");
}

void SetGuildLevel(const std::string& typed) {
  const auto level = ParseInteger<std::int32_t>(typed);
  if (!level) return Show("Set Guild Level", "Enter the level you would like your guild to be.");
  QxDebug_SetGuildLevelMessage message;
  message.level = *level;
  // Sent as a message without a callback, so the player sees no confirmation.
  CommsManager::Instance().SendServerMessage(std::move(message));
}

void EnableContextualOffer(const std::string& typed) {
  const auto pieces = Split(typed, ' ');
  if (pieces.empty()) return;
  // A missing duration is sent as 0, while one that is no integer, such as "1h", shows the
  // expected format.
  const auto duration = pieces.size() > 1 ? ParseInteger<std::int32_t>(pieces[1]) : std::optional(0);
  if (!duration) return Show("Invalid Input", "<offer_id> [duration]");
  QxDebug_Store_Enable_ContextualOffer request;
  request.offerId = pieces[0];
  request.duration = *duration;
  CommsManager::Instance().Request(std::move(request), {}, [](ResponseResult, const auto*) {
    // The player may have logged out before the answer came, and LocalPlayer() is needed below.
    if (!Session::Current().HasLocalPlayer()) return;
    // Loads the offers again, so that the store can learn of the newly enabled one. The dialog
    // opens whatever the result, which is why its text is conditional.
    LocalPlayer().Get<StoreManager>().RequestOffers(
        [](bool) { Show("Success", "If the offer is spelt correctly and all is well it was enabled."); });
  });
}

// --- screens ---

void ShowOffer(const std::string& typed) {
  const StoreManager& store = LocalPlayer().Get<StoreManager>();
  // The text can be the ID of a contextual offer, which is translated into its store offer, or a
  // store offer's ID, which is used directly.
  const QxStore_ContextualOffer* its = store.GetContextualOfferByID(typed);
  const std::string id = its ? store.OfferIDOf(*its) : typed;
  const QxStore_OfferItem* offer = store.GetStoreOfferForOfferID(id, true);
  if (!offer) return Show("error", "can't find offer for '" + id + "'");
  // A contextual offer names its own dialog; others use "PopupOffer". The callback holds a copy of
  // the offer, so it does not depend on the store keeping the pointer valid.
  ScreenDirector::Director().PushDialogWithKey(
      its ? its->dialogName : "PopupOffer",
      [offer = *offer](StorePurchaseConfirmDialog& dialog) { dialog.SetOffer(offer); });
}

void ShowContacts(const std::string&) {
  if (!Contacts::LoadContactList()) return Show("emails", "This device opens no address book.");
  Show("emails", std::to_string(Contacts::EmailContactsList.size()) + " found");
}

void ShowAnyScreen(const std::string& typed) {
  // Checked first, so that a mistyped name gives a message instead of reaching Examples::Open.
  if (!engine::Templates::Has(typed)) return Show("Error", "There is no screen or dialog '" + typed + "'.");
  Examples::Open(typed);
}

void ShowEvents(const std::string& typed) {
  const auto pieces = Split(typed, ' ');
  // Stops at the first ID that fails: if the second of three is unknown, the first dialog has been
  // opened, the third is not tried, and the usage appears.
  if (!std::ranges::all_of(pieces, [](auto id) { return EventDialog::SpawnFromData(std::string(id), true); }))
    Show("Usage", "use an id from dynamic_events.csv: \"gem_bonus_special march_madness_d14\"");
}

void ShowBoards(const std::string& typed) {
  // The group name is captured by value, so the callback does not rely on the caller's string
  // still existing.
  ScreenDirector::Director().PushScreenWithKey(
      "GenericEventLeaderboard",
      [typed](GenericEventLeaderboardScreenController& screen) { screen.initFromGroup(typed); });
}

// For screens that open without any input; the typed text is ignored. screenKey is kept as a
// pointer and must be a literal.
DebugOption Opens(const char* title, const char* screenKey) {
  return {title, [screenKey](const std::string&) { ScreenDirector::Director().PushScreenWithKey(screenKey); }};
}

}  // namespace

std::vector<DebugOption> DebugManager::MakeOtherOptions() {
  // The menu shows the options in this order. A line without an action, such as the build number,
  // ignores taps because RunDebugOption checks for an empty function.
  return {
      {"Set time offset", TestLaunches::SetTimeOffset},
      {"Simulate Memory Warning", ReportLowMemory},
      {.Title = "Build Number: {0}", .TitleArgument = [] { return engine::Device::Current().buildNumber; }},
      {"Print Timed Dialogs", PrintTimedDialogs},
      {"send email", SendMail},
      {"send sms", [](const auto& typed) { engine::Device::OpenURL("sms:" + typed + "&body=abd"); }},
      {"Instant Explores: {0}", ToggleInstantExplores,
       [] { return OnOrOff(BuildConfig::GetBoolConfigValue("INSTANT_EXPLORES")); }},
      Gone("Instant Region Completes: {0}", "Regions are completed by winning their battles."),
      Gone("Always Win Battles: {0}", "Battles are won by fighting. \"Award a Hero\" gives a team that does."),
      {"Play Mission", TestLaunches::PlayMission},
      {"Toggle FPS Counter: {0}", [](const auto&) { FPSCounter::SetShown(!FPSCounter::IsShown()); },
       [] { return OnOrOff(FPSCounter::IsShown()); }},
      {"Spawn Region",
       [](const auto& typed) {
         // Sends the typed text as the region key, with no check on this side.
         SpawnRegions({{QxWorldMap_RiftRegionType::RiftRegion, typed}});
       }},
      {"Spawn Rifts", SpawnRifts},
      {"Cheat Queue Player", QueuePlayer},
      {"Show Debug Console", [](const auto&) { EventManager::Fire(ToggleDebugConsoleMessage()); }},
      Opens("Show Server Debug", "ServerDebug"),
      Gone("Network Debug: {0}", "There is no panel for the network. The console shows what goes wrong there."),
      {"Cause Memory Crash", TestLaunches::CauseMemoryCrash},
      {"Test Local Notif", TestLocalNotification},
      {"print perks", [](const auto&) { LocalPlayer().perkManager.DEBUG_PrintAllPerks(); }},
      {"print events", [](const auto&) { LocalPlayer().Get<AccountEvents>().DEBUG_PrintEvents(); }},
      {"enable contextual offer", EnableContextualOffer},
      {"show offer", ShowOffer},
      {"trigger rate dialog",
       [](const auto&) {
         LocalPlayer().Get<ClientNotificationsManager>().AddNotif(std::make_shared<RateGameEvent>());
       }},
      Opens("show friends screen", "Friends"),
      {"show contacts", ShowContacts},
      Gone("Character Text: {0}", "Units carry no text. COMBAT_DEBUG writes into the log what happens to them."),
      {"Sim Mem Warn", ReportLowMemory},
      {"Delete GPG Saved Game", DeleteSavedGame},
      {"Show Convo", [](const auto& typed) { QuestConvoDialogController::ShowNPCConvo(typed, true); }},
      {"Cheat GW Placement Rewards", GrantWarPlace},
      {"GW Rebuild Territories",
       [](const auto&) {
         // Try is found without a qualifier because this lambda is inside a member function of
         // DebugManager; the free functions above have to write DebugManager::Try.
         Try(QxDebug_GuildWarRebuildTerritoriesRequest(), "Go check out the fresh map", "Something went wrong");
       }},
      {"Clear Coop Regions",
       [](const auto&) { CommsManager::Instance().SendServerMessage(QxDebug_ClearCoopRegionsRequest()); }},
      {"Test Coop", TestLaunches::TestCoop},
      {"Show DebugOverlayX Text", ShowOverlay},
      {"Test GO Link", [](const auto& typed) { PerformAction(typed); }},
      {"Test condition validator", TestCondition},
      {"show screen/dialog", ShowAnyScreen},
      {"spawn event dialog(s)", ShowEvents},
      {"show leaderboard", ShowBoards},
      {"start timed reward group",
       [](const auto& typed) { MainHudTimedRewardsController::StartRewardGroup(typed, nullptr, true); }},
      {"Test Notification", TestNotification},
      {"Print Hero Metrics", PrintHeroMetrics},
      {"Clear Cache", ReportLowMemory},
      {"Set Guild Level", SetGuildLevel},
  };
}

}  // namespace corvane
