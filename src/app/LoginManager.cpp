#include "app/LoginManager.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "app/DeviceIdentity.h"
#include "assets/AssetBundleManager.h"
#include "battle/flow/MissionManager.h"
#include "engine/files/Files.h"
#include "features/quests/QuestManager.h"
#include "features/store/InAppPurchasesManager.h"
#include "foundation/Clock.h"
#include "foundation/Errors.h"
#include "foundation/Logger.h"
#include "foundation/TextTools.h"
#include "net/CommsManager.h"
#include "services/KestoGPGServices.h"
#include "services/PerformanceTelemetry.h"
#include "services/Telemetry.h"
#include "services/TelemetryManager.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/KeptBoard.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

using Status = QxLogin_LoginStatus;

/// Further attempts would fail in the same way.
bool IsFinal(Status status) {
  return status == Status::STATUS_LOGIN_FAILED_INCOMPATIBLE_VERSION ||
         status == Status::STATUS_LOGGED_OUT_CONNECTED_ELSEWHERE ||
         status == Status::STATUS_DOWNLOAD_PERMISSION_REQUIRED || status == Status::STATUS_NEW_ASSETS_REQUIRED;
}

/// Reports a text such as "login_geoblocked".
void Report(Status status) {
  std::string reason = LowerCase(convertToString(status));
  if (reason.starts_with("status_")) reason.erase(0, 7);
  // Asking for permission to download is not a failure.
  if (status != Status::STATUS_DOWNLOAD_PERMISSION_REQUIRED)
    Telemetry::Track("loginfailure", {{"login_failure_reason", reason}});
  TelemetryManager::Instance().TrackLoginProgressEvent(reason);
}

JsonObject ParseOrEmpty(const std::string& text) {
  try {
    return JsonObject::Parse(text);
  } catch (const Error&) {
    return {};
  }
}

}  // namespace

LoginManager::LoginManager() {
  CommsManager& comms = CommsManager::Instance();
  // A running login also closes connections.
  comms.RegisterOnSocketDisconnectedByClientCallback(Bound(this, [this] {
    if (LoggedIn()) ChangeState(LoginState::LoggedOut);
  }));
  comms.RegisterOnSocketDisconnectedUnexpectedlyCallback(Bound(this, [this] { OnConnectionLost(); }));
  connectStatus_ = comms.AddServerMessageListener<QxLogin_ConnectStatusMessage>(
      [this](const QxLogin_ConnectStatusMessage& message) { OnConnectStatus(message); });
  step_ = engine::Driver::Current().OnStep(engine::Phase::Update, [this] {
    // A sleep is neither a failed attempt nor a reason to distrust the server.
    if (engine::Driver::Current().HasSlept()) hasSlept_ = true, failures_ = 0, reconnected_ = 0;
    ReconnectAfterLeavingBattle();
    if (!TakesRequests()) CommsManager::Instance().CancelWaitingRequests();
  });
}

LoginManager::~LoginManager() = default;

void LoginManager::ChangeState(LoginState state) {
  const LoginState before = std::exchange(state_, state);
  if (before == state || !account_) return;
  if (before == LoginState::LoggedIn) account_->LocalPlayerDidLogout();
  if (state == LoginState::LoggedIn) account_->LocalPlayerDidLogin();
}

// --- attempts ---

engine::Answer<LoginManager::Result> LoginManager::Login(OnLoginProgress progress, DownloadAnswers answers) {
  const char* busy = state_ == LoginState::LoggingIn   ? "error_already_logging_in"
                     : state_ == LoginState::LoggedIn  ? "error_already_logged_in"
                     : state_ != LoginState::LoggedOut ? "error_already_reconnecting"
                                                       : nullptr;
  if (busy) {
    Logger::Log(std::string("Cannot start a login: ") + busy);
    engine::Answer<Result> refused;
    refused.Set(LoginFailure(Status::STATUS_LOGIN_UNABLE_TO_BEGIN, busy));
    return refused;
  }
  auto* bundles = Services::Find<AssetBundleManager>();
  if (bundles && answers == DownloadAnswers::Forget)
    bundles->hasUserPermissionToDownload = bundles->userDeniedFullDownload = false;
  if (account_) Services::OnLogOut();  // the connection was lost on the login screen
  // Closing screens may have left messages for the previous player's account.
  CommsManager::Instance().Disconnect();
  Services::Get<PerformanceTelemetry>().StartLoginMetric();
  shortLived_ = 0;
  hasSlept_ = false;
  return Begin(LoginState::LoggingIn, std::move(progress));
}

engine::Answer<LoginManager::Result> LoginManager::Begin(LoginState state, OnLoginProgress progress) {
  ++attempts_;
  TelemetryManager::Instance().StartingNewLoginAttempt();
  ChangeState(state);
  result_ = {};
  const auto result = result_;
  attempt_ = engine::Run(Attempt(LoginSteps(std::move(progress)), result), this);
  return result;
}

engine::Routine LoginManager::Attempt(LoginSteps steps, engine::Answer<Result> result) {
  Result failure;
  try {
    co_await GoThroughLogin(steps);
  } catch (const LoginFailure& known) {
    failure = known;
  } catch (const engine::StorageError& error) {
    Logger::Exception(error, "The login failed with an error", Logger::LocalAndRemote);
    failure.emplace(Status::STATUS_DOWNLOAD_INSUFFICIENT_SPACE, "bundles_insufficientSpace");
  } catch (const std::exception& error) {
    Logger::Exception(error, "The login failed with an error", Logger::LocalAndRemote);
    failure.emplace("error_loginfailed_general_data");
  }
  if (failure) {
    if (!CommsManager::Instance().CanConnect()) CommsManager::Instance().Disconnect(true);
    ChangeState(LoginState::LoggedOut);
    Report(failure->status);
  }
  hasSucceeded_ |= !failure;
  result.Set(failure);
  Services::Get<PerformanceTelemetry>().OnLoginFinished(!failure);
}

void LoginManager::CancelLogin() {
  reconnecting_.Stop();
  attempt_.Stop();
  CommsManager::Instance().Disconnect();
  ChangeState(LoginState::LoggedOut);
  if (!result_.IsSet()) result_.Set(LoginFailure("error_pleasetryagain"));
}

// --- lost connections ---

void LoginManager::OnConnectionLost() {
  if (attempt_.Running() || !LoggedIn()) return;  // a running login notices it itself
  const auto* battles = Services::Find<MissionManager>();
  if (battles && battles->currentVisibleInstance()) {
    // A battle asks the player whether to send its result again. The shields would cover this question.
    CommsManager::Instance().EndLostShields();
    AssetBundleManager::ExpectSilence();
  }
  // Count connections that are lost again within this time. Otherwise a server that always disconnects would be
  // contacted forever.
  constexpr double holds = 10;
  shortLived_ = Clock::Seconds() > reconnected_ + holds ? 0 : shortLived_ + 1;
  const bool isHopeless = shortLived_ > MAXIMUM_RETRIES;
  if (hasLoggedInBefore_ && !isHopeless) return BeginReconnecting();
  ChangeState(LoginState::LoggedOut);
  if (hasLoggedInBefore_) GiveUp(LoginFailure("error_cannotconnect"));
  // Otherwise the login screen offers to try again.
}

void LoginManager::BeginReconnecting() {
  ChangeState(LoginState::LoggingInReconnecting);
  reconnecting_ = engine::Run(Reconnect(), this);
}

engine::Routine LoginManager::Reconnect() {
  for (failures_ = 0;; ++failures_) {
    const int inVain = std::max(failures_, shortLived_);
    if (inVain > 1) co_await engine::RealSeconds((inVain - 1) * RETRY_DELAY_COEFFICIENT);
    const auto attempt = Begin(LoginState::LoggingInReconnecting, nullptr);
    const Result failure = co_await attempt.Arrived();
    if (!failure || !hasLoggedInBefore_) co_return;
    if (failures_ == MAXIMUM_RETRIES || IsFinal(failure->status)) co_return GiveUp(*failure);
    ChangeState(LoginState::LoggingInReconnecting);
  }
}

void LoginManager::GiveUp(const LoginFailure& failure) {
  if (failure.status == Status::STATUS_NEW_ASSETS_REQUIRED) return;  // another dialog tells the player
  auto* battles = Services::Find<MissionManager>();
  if (battles && battles->currentVisibleInstance()) return battles->LoginManagerDidAbandonReconnecting();
  if (failure.status == Status::STATUS_LOGIN_FAILED_INCOMPATIBLE_VERSION ||
      failure.status == Status::STATUS_DOWNLOAD_PERMISSION_REQUIRED)
    return CorvaneDialogPresenter::PresentBasicGameUpdatedErrorDialog();
  CorvaneDialogPresenter::PresentBasicConnectionErrorDialogWithLog("error_unabletoreconnect", true,
                                                                   "Client forced to logout", attempts_, hasSucceeded_);
}

engine::RoutineOf<LoginManager::Result> LoginManager::ReconnectAfterBattle() {
  const auto nobodyTries = [this] { return !attempt_.Running() && !reconnecting_.Running(); };
  co_await engine::Until(nobodyTries);
  if (LoggedIn()) co_return Result();
  // The dialog that would lead to the login was closed with the battle.
  hasLoggedInBefore_ = true;
  shortLived_ = 0;
  failures_ = MAXIMUM_RETRIES;  // gives the launch service the most time
  const auto attempt = Begin(LoginState::LoggingInReconnecting, nullptr);
  co_return co_await attempt.Arrived();
}

/// A battle reconnects when it sends its result, but it may have none, or have sent it before the connection was lost.
void LoginManager::ReconnectAfterLeavingBattle() {
  const auto* battles = Services::Find<MissionManager>();
  if (battles && !battles->currentVisibleInstance()) ReconnectInBattle();
}

void LoginManager::ReconnectInBattle() {
  auto& battles = Services::Get<MissionManager>();
  if (!battles.NeedsReconnectToSendMissionResults) return;
  battles.DidReconnectManually();
  if (state_ != LoginState::LoggedOut || !hasLoggedInBefore_ || !account_) return;
  shortLived_ = 0;
  BeginReconnecting();
}

void LoginManager::OnConnectStatus(const QxLogin_ConnectStatusMessage& message) {
  lastConnectStatus_ = ParseOrEmpty(message.statusString);
  // Otherwise two devices of the same player would log each other out endlessly.
  const bool ends = message.statusCode == Status::STATUS_LOGGED_OUT_SERVER_ERROR ||
                    message.statusCode == Status::STATUS_LOGGED_OUT_CONNECTED_ELSEWHERE;
  if (!ends || !hasLoggedInBefore_) return;
  std::string errorCode = lastConnectStatus_.GetOr("errorCode", "");
  if (errorCode.empty() && !message.statusString.starts_with('{')) errorCode = message.statusString;
  CorvaneDialogPresenter::PresentBasicConnectionErrorDialogWithLog(errorCode, true, "Client forced to logout",
                                                                   attempts_, hasSucceeded_);
}

void LoginManager::GiveUpReconnecting() {
  hasLoggedInBefore_ = false;
  if (state_ == LoginState::LoggingInReconnecting) CancelLogin();
}

// --- logout ---

void LoginManager::ForceLogout(std::string_view reason) {
  Logger::Log("Logged out: " + std::string(reason));
  CancelLogin();
  ScreenDirector& director = ScreenDirector::Director();
  director.ReplaceRootScreenWithKey("LoginScreen");
  KeptBoard::DestroyAll();
  ForgetAccount();  // the old screens may still use it while they close
  director.ClearCache();
  Services::OnLogOut();
}

void LoginManager::ForgetAccount() {
  if (const auto account = std::exchange(account_, nullptr)) account->ShutdownLocalPlayer();
  GlobalDataCache::ClearCache();
}

void LoginManager::AccountRecovered() {
  if (account_) AbandonAccount();
  ForceLogout("account recovered");
}

void LoginManager::AbandonAccount() {
  abandonedAccount_ = account_->KesplayerGukey();
  account_->Get<InAppPurchasesManager>().HandOver();
}

// --- as everyone sees it ---

bool LoginManager::AwaitsReconnect() const {
  const auto* battles = Services::Find<MissionManager>();
  const auto battle = battles ? battles->currentVisibleInstance() : nullptr;
  return (attempt_.Running() || reconnecting_.Running()) && !(battle && battle->IsRunning());
}

const GameLaunchData& LoginManager::LaunchData() const {
  if (launch_) return *launch_;
  throw NullError("No game launch data has arrived yet.");
}

ClientAccountData& LoginManager::LocalPlayer() const {
  if (account_) return *account_;
  throw NullError("No player is logged in.");
}

bool LoginManager::IsReturningPlayer() const {
  return LocalPlayer().Get<QuestManager>().IntroTutorialsCompleted() || LocalPlayer().AccountLevel() > 1;
}

const std::string& LoginManager::NetworkID() {
  // The account linked to the phone's player service has precedence.
  const auto& services = KestoGPGServices::Instance();
  if (networkID_.empty() && services.IsAuthenticated()) networkID_ = services.GetSavedNetworkID();
  if (networkID_.empty()) networkID_ = GetOrCreateUniqueIdentity();
  return networkID_;
}

}  // namespace corvane
