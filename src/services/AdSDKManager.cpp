/*
 * Reports the player's progress to a tracking service. The constructor subscribes to client
 * events; a login adds the server listeners and fills dovrinUser_, the user data that later
 * updates and deposits send along. CurrentSessionClientInfo and LastSessionClientInfo must be set
 * before the login event, because TrackSignedInEvent reads them there. Each report asks Tracker
 * for a client of its own, and without a tracker URL it is dropped after an error in the log.
 */
#include "services/AdSDKManager.h"

#include <algorithm>

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/events.h"
#include "engine/device/Device.h"
#include "engine/files/Preferences.h"
#include "engine/web/Web.h"
#include "features/quests/events.h"
#include "foundation/Clock.h"
#include "foundation/EnumTable.h"
#include "foundation/LocalizationService.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/Socket.h"
#include "foundation/TimeTools.h"
#include "net/CommsManager.h"
#include "protocol/dovrinadinfo.h"
#include "protocol/inapppurchases.h"
#include "session/GameLaunchData.h"

namespace corvane {
namespace {

using Reason = TrackerUserUpdateReason;

constexpr std::int32_t dovrinAppID = 140, dovrinNetID = 30;

/// Names for error messages.
constexpr std::pair<Reason, std::string_view> reasonNames[] = {
    {Reason::None, "None"},
    {Reason::Deposit, "Deposit"},
    {Reason::BasicWizardCompleted, "BasicWizardCompleted"},
    {Reason::PortalDemoUserRegistered, "PortalDemoUserRegistered"},
    {Reason::Registration, "Registration"},
    {Reason::Entrance, "Entrance"},
    {Reason::DayOneRetention, "DayOneRetention"},
    {Reason::StartNowQuestCompleted, "StartNowQuestCompleted"},
    {Reason::Level5, "Level5"},
    {Reason::EquipFirst3Days, "EquipFirst3Days"},
    {Reason::TenMinGameplay, "TenMinGameplay"},
    {Reason::ArenaBattlesFirst3Days, "ArenaBattlesFirst3Days"},
    {Reason::JoinGuildFirst3Days, "JoinGuildFirst3Days"},
    {Reason::RiftBattleCountFirst3Days, "RiftBattleCountFirst3Days"},
    {Reason::GoldSpendFirst3Days, "GoldSpendFirst3Days"},
    {Reason::SessionCountFirst3Days, "SessionCountFirst3Days"},
    {Reason::RegActionInviterAdded, "RegActionInviterAdded"},
    {Reason::BattleCountTotal, "BattleCountTotal"},
    {Reason::ThreeSessions, "ThreeSessions"},
    {Reason::EndSession, "EndSession"},
    {Reason::FirstOpeningWindowBank, "FirstOpeningWindowBank"},
    {Reason::JoinedClan, "JoinedClan"},
    {Reason::SocketAnItem, "SocketAnItem"},
    {Reason::Level10, "Level10"},
    {Reason::AscendHero, "AscendHero"},
    {Reason::TournamentBattle, "TournamentBattle"},
    {Reason::SecondSignInOnRegDay, "SecondSignInOnRegDay"},
    {Reason::FiveBattlesInSession, "FiveBattlesInSession"},
    {Reason::TwentyFiveBattlesInSession, "TwentyFiveBattlesInSession"},
    {Reason::Level40, "Level40"},
};

/// Milestones that the server reports with these words.
constexpr std::pair<std::string_view, Reason> milestones[] = {
    {"ASC", Reason::AscendHero},
    {"TB", Reason::TournamentBattle},
    {"5B", Reason::FiveBattlesInSession},
    {"25B", Reason::TwentyFiveBattlesInSession},
    {"SCK", Reason::SocketAnItem},
    {"2S", Reason::SecondSignInOnRegDay},
    {"GS3D", Reason::GoldSpendFirst3Days},
    {"10MIN", Reason::TenMinGameplay},
    {"EQ3D", Reason::EquipFirst3Days},
    {"JG3D", Reason::JoinGuildFirst3Days},
    {"SC3D", Reason::SessionCountFirst3Days},
    {"AB3D", Reason::ArenaBattlesFirst3Days},
    {"BT", Reason::BattleCountTotal},
    {"RB3D", Reason::RiftBattleCountFirst3Days},
};

/// Retries until it receives an answer.
engine::RoutineOf<std::string> AskForPublicAddress(std::string service) {
  // In seconds. The number of tries has no limit.
  constexpr double retryDelay = 5;
  while (true) {
    engine::WebRequest request;
    request.address = service;
    const engine::WebCall call = engine::Web::Send(std::move(request));
    const engine::WebReply reply = co_await call.Reply().Arrived();
    // A reply counts only if it succeeded and its trimmed body is an IP address, so an error page
    // sent as a success leads to another try.
    const auto address = reply.Succeeded() ? AsIpAddress(std::string(Trim(reply.body))) : std::nullopt;
    if (address) co_return *address;
    co_await engine::RealSeconds(retryDelay);
  }
}

// Compares the exact words: "ios" and "aos" select a platform, and other texts, even "iOS", give
// Unknown.
ClientInfoDto DovrinClientInfoFromLoginClientInfo(const QxLogin_ClientInfo& info) {
  ClientInfoDto client;
  client.PlatformId = info.os == "ios"   ? TrackerPlatformId::iOS
                      : info.os == "aos" ? TrackerPlatformId::Android
                                         : TrackerPlatformId::Unknown;
  client.PlatformVersion = info.osVersion;
  client.DeviceName = info.deviceClass;
  return client;
}

/// Invalid dates from the server must not stop a purchase.
DateTime Date(std::int64_t milliseconds) {
  // Stays the result if the conversion throws, because the assignment happens only after it has
  // returned.
  DateTime date = TimeTools::javaStartDate;
  Logger::Guard([&] { date = TimeTools::JavaMillisecondsToDateTime(milliseconds); });
  return date;
}

// The returned function owns its copy of the reason, since the answer can arrive after the
// caller's text is gone. It logs nothing on success.
TrackerClient::WhenDone ReportingFailure(std::string reason) {
  return [reason = std::move(reason)](const std::optional<std::string>& error) {
    if (error)
      Logger::Error("Dovrin Tracker Event Failed", Logger::LocalAndRemote, {{"reason", reason}, {"exception", *error}});
  };
}

}  // namespace

AdSDKManager::AdSDKManager(const std::string& addressService) {
  // Event is deduced from the parameter of the handler, so that type alone decides which event is
  // subscribed. These subscriptions last as long as the manager, unlike those in whileLoggedIn_.
  const auto on = [this]<class Event>(std::function<void(const Event&)> handle) {
    subscriptions_.push_back(EventManager::Listen<Event>(std::move(handle)));
  };
  on(std::function([this](const PlayerDidLoginMessage&) {
    // Only appends to whileLoggedIn_, so the list must be empty here, or a level or milestone
    // would be reported twice. The logout handler empties it.
    ListenToServer();
    TrackSignedInEvent();
  }));
  // dovrinUser_ survives the logout and is replaced at the next login.
  on(std::function([this](const PlayerDidLogoutMessage&) { whileLoggedIn_.clear(); }));
  on(std::function([this](const IntroTutorialCompletedEvent&) { Update(Reason::BasicWizardCompleted); }));
  on(std::function([this](const GuildMembershipChanged& change) {
    // The leader of the guild is left out: joining is reported only for a player whose identity
    // differs from the leader's.
    const bool leads =
        LocalPlayer().Get<AccountGuild>().guildLeaderGukey() == LocalPlayer().KesplayerGukey().ToString();
    if (change.added && !leads) Update(Reason::JoinedClan);
  }));
  // clientIP_ then remains "n/a".
  if (addressService.empty()) return;
  // The lambda captures nothing on purpose. Its parameters are copied into the coroutine, while
  // captures would live in the temporary lambda, which is gone after this statement although the
  // routine still waits for its answer. The service text is therefore passed by value.
  engine::Run(
      [](AdSDKManager& self, std::string service) -> engine::Routine {
        self.clientIP_ = co_await AskForPublicAddress(std::move(service));
      }(*this, addressService),
      this);
}

void AdSDKManager::ListenToServer() {
  CommsManager& comms = CommsManager::Instance();
  whileLoggedIn_.push_back(comms.AddServerMessageListener<QxAccount_AccountLevelUpMessage>(
      [this](const auto& message) { TrackAccountLevelEvent(message.newLevel); }));
  whileLoggedIn_.push_back(
      comms.AddServerMessageListener<QxDovrinAdInfo_ReportEvent>([this](const QxDovrinAdInfo_ReportEvent& message) {
        // Keys must match exactly. "5B" gives FiveBattlesInSession, while a key that is not in the
        // table, for example "7B", is still reported, with Reason::None.
        const auto* milestone =
            std::ranges::find(milestones, message.eventKey, &std::pair<std::string_view, Reason>::first);
        Update(milestone == std::end(milestones) ? Reason::None : milestone->second);
      }));
}

std::optional<TrackerClient> AdSDKManager::Tracker() const {
  // The launch data is read only while logged in. Events outside a login therefore get an empty
  // URL and end in the error below.
  const std::string url = Session::Current().LoggedIn() ? Session::Current().LaunchData().DovrinTrackerURL : "";
  if (!url.empty()) return TrackerClient(url);
  Logger::Error("Dovrin Tracker URL not established before DovrinTracker was requested.", Logger::LocalAndRemote);
  return std::nullopt;
}

void AdSDKManager::TrackSignedInEvent() {
  const ClientAccountData& player = LocalPlayer();
  const engine::Device& device = engine::Device::Current();
  // Decides about LastVisitDate below: the registration date while the stored number is 0, the
  // current time otherwise.
  const bool hasReportedBefore = engine::Preferences::GetInt("dv_ret_event") != 0;
  // Discards the data of an earlier login, so that fields not set below, such as ClientInfoPrev on
  // a first login, keep no old values.
  TrackerUserDto& user = dovrinUser_.emplace();
  user.App = dovrinAppID;
  user.Net = dovrinNetID;
  user.Uid = player.KesplayerGukey().ToString();
  user.Level = player.AccountLevel();
  user.ClientInfo = DovrinClientInfoFromLoginClientInfo(CurrentSessionClientInfo);
  user.Os = device.clientType + ' ' + device.osVersion;
  user.Locale = Services::Get<LocalizationService>().GetCurrentLocale();
  user.RegDate = player.FirstLoadCompleteDate;
  // Takes the address as known now. If the answer of the address service comes later, this login
  // keeps "n/a" and only the next one sends the address.
  user.LastVisitIp = clientIP_;
  user.LastVisitDate = hasReportedBefore ? Clock::UtcNow() : Session::Current().LaunchData().RegistrationDate;
  user.LastVisitDatePrev = player.PreviousLastSessionStartDate;
  // Without a previous login the list is empty, and front() must not be called.
  if (!LastSessionClientInfo.empty())
    user.ClientInfoPrev = DovrinClientInfoFromLoginClientInfo(LastSessionClientInfo.front());

  TrackerUserSignedInDto signIn;
  signIn.User = user;
  signIn.UrlParams = "";
  if (const auto tracker = Tracker()) tracker->TrackUserSignedIn(signIn, ReportingFailure("SignIn"));
}

// Sends dovrinUser_ as it was filled at login, with the level as its only later change. The reason
// goes into the report and, as a name, into the error text if sending fails.
void AdSDKManager::Update(Reason reason) {
  TrackerUserUpdatedDto update;
  update.User = dovrinUser_;
  update.Reason = reason;
  if (const auto tracker = Tracker())
    tracker->TrackUserUpdated(update, ReportingFailure(std::string(convertToString(reason, reasonNames))));
}

void AdSDKManager::TrackAccountLevelEvent(std::int32_t accountLevel) {
  // Must come before the updates, which send dovrinUser_ and would otherwise report the old level.
  if (dovrinUser_) dovrinUser_->Level = accountLevel;
  // Exact comparisons report a level once, when it is reached: going from 9 to 10 sends Level10,
  // and going on to 11 sends nothing.
  if (accountLevel == 5) Update(Reason::Level5);
  if (accountLevel == 10) Update(Reason::Level10);
  if (accountLevel == 40) Update(Reason::Level40);
}

// --- purchases ---

void AdSDKManager::OnTransactionHistoryLoaded(const std::vector<QxInAppPurchases_TransactionHistory>& history) {
  // The history replaces the list, so a purchase added earlier by TrackRevenueEvent remains only
  // if the history contains it. The order is taken over unchanged and must be newest first.
  dovrinDeposits_.clear();
  for (const QxInAppPurchases_TransactionHistory& purchase : history)
    dovrinDeposits_.push_back({.Time = Date(purchase.dateCreatedMsTs),
                               .CurrencyIsoCode = purchase.currencyCode,
                               .Amount = purchase.price,
                               .TransactionId = purchase.transactionId});
}

void AdSDKManager::TrackRevenueEvent(const std::string& currency, float revenue, const std::string& transactionID,
                                     std::int64_t dateCreatedMsTs) {
  const TrackerDepositDto purchase{
      .Time = Date(dateCreatedMsTs), .CurrencyIsoCode = currency, .Amount = revenue, .TransactionId = transactionID};
  // Goes to the front to keep the newest first, and before the report is built, because a deposit
  // sends the whole list and not just the new purchase. The purchase stays in the list even if
  // there is no tracker.
  dovrinDeposits_.insert(dovrinDeposits_.begin(), purchase);
  TrackerUserUpdatedDto deposit;
  deposit.User = dovrinUser_;
  deposit.Deposits = dovrinDeposits_;
  deposit.Reason = Reason::Deposit;
  if (const auto tracker = Tracker()) tracker->TrackUserDeposit(deposit, ReportingFailure("Deposit"));
}

}  // namespace corvane
