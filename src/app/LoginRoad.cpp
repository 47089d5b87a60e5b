#include <algorithm>

#include "account/AccountEvents.h"
#include "account/AccountLevels.h"
#include "account/ClientAccountData.h"
#include "app/LoginAccountLoading.h"
#include "app/LoginConnection.h"
#include "app/LoginManager.h"
#include "app/MissedChanges.h"
#include "app/events.h"
#include "assets/AssetBundleManager.h"
#include "assets/BundleNames.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/effects/CombatEffect.h"
#include "battle/flow/MissionManager.h"
#include "battle/units/StatCheck.h"
#include "engine/device/Device.h"
#include "engine/files/Files.h"
#include "engine/files/Preferences.h"
#include "foundation/Clock.h"
#include "foundation/LocalizationService.h"
#include "foundation/Logger.h"
#include "foundation/TimeTools.h"
#include "gamedata/DevNotesManager.h"
#include "gamedata/GameDataManager.h"
#include "gamedata/Localization.h"
#include "net/CommsManager.h"
#include "net/QxPlatformRequest.h"
#include "net/ServerLatencyProbe.h"
#include "protocol/systemmessage.h"
#include "services/AdSDKManager.h"
#include "services/PerformanceTelemetry.h"
#include "services/TelemetryManager.h"
#include "session/BuildConfig.h"
#include "ui/SoundManager.h"
#include "ui/screens/LastingDialog.h"

namespace corvane {
namespace {

using Status = QxLogin_LoginStatus;

constexpr RequestOptions duringLogin = {.shield = TapShieldType::None, .belongsToLogin = true};

LoginFailure RefusedLaunch(std::string_view errorCode) {
  struct Known {
    std::string_view code;
    Status status;
    const char* reason;
  };
  constexpr Known all[] = {
      {"maintenance", Status::STATUS_LOGIN_FAILED_USER_MAINTENANCE, "login_maintenance"},
      {"banned", Status::STATUS_LOGIN_FAILED_SUSPENDED, "error_accountsuspended"},
      {"unsupportedClientVersion", Status::STATUS_LOGIN_FAILED_INCOMPATIBLE_VERSION, "update_required_message"},
      {"geoblocked", Status::STATUS_LOGIN_GEOBLOCKED, "error_geoblocked_message"}};
  const auto known = std::ranges::find(all, errorCode, &Known::code);
  return known == std::end(all) ? LoginFailure(Status::STATUS_LOGGED_OUT_SERVER_ERROR, "")
                                : LoginFailure(known->status, known->reason);
}

Status StatusOfBundles(AssetBundleManagerStatus status) {
  switch (status) {
    case AssetBundleManagerStatus::CDN_SERVICE_UNAVAILABLE:
      return Status::STATUS_LOGIN_FAILED_SERVICE_UNAVAILABLE;
    case AssetBundleManagerStatus::FULL_DOWNLOAD_PERMISSION_REQUIRED:
      return Status::STATUS_FULL_DOWNLOAD_PERMISSION_REQUIRED;
    case AssetBundleManagerStatus::FULL_DOWNLOADING_ENABLE_REQUEST_REQUIRED:
      return Status::STATUS_FULL_DOWNLOADING_ENABLE_REQUEST_REQUIRED;
    default:
      return Status::STATUS_DOWNLOAD_INSUFFICIENT_SPACE;
  }
}

bool ShouldOfferFullDownloads(const GameLaunchData& launch) {
  return engine::Device::Connection() == engine::Reachability::LocalNetwork &&
         LastKnownClientCachedAccountLevel() >= launch.MinimumFullDownloadingRequestLevel &&
         !DoNotOfferEnablingFullDownloadsAgain();
}

/// Also true while the player looks at the results.
bool IsInBattle() {
  const auto* battles = Services::Find<MissionManager>();
  return battles && battles->currentVisibleInstance();
}

/// Does the work. Unexpected errors end the login with this reason.
engine::Routine OrFail(engine::Routine work, const char* reason) {
  try {
    co_await work;
  } catch (const LoginFailure&) {
    throw;
  } catch (const engine::StorageError&) {
    throw;
  } catch (const std::exception& error) {
    Logger::Exception(error, "The login failed with an error", Logger::LocalAndRemote);
    throw LoginFailure(reason);
  }
}

}  // namespace

engine::Routine LoginManager::GoThroughLogin(LoginSteps& steps) {
  const bool reconnects = state_ == LoginState::LoggingInReconnecting;
  auto& performance = Services::Get<PerformanceTelemetry>();
  GameDataManager::LoadAllResourcesData();
  performance.OnGameResourcesFinished();
  TelemetryManager::Instance().TrackFirstEverAppOpen();
  steps.Take("starting", "");
  if (BuildConfig::OVERRIDE_PARSE_FAILURE()) throw LoginFailure("error_loginfailed_general_data");
  steps.Take("finding_server", "loginstatus_findingserver");
  co_await AskForLaunch(steps);
  // The player has recovered another account, but the answer was lost.
  if (reconnects && account_ && QxGukey(launch_->KesplayerGukey) != account_->KesplayerGukey()) {
    AbandonAccount();
    throw LoginFailure(Status::STATUS_LOGGED_OUT_CONNECTED_ELSEWHERE, "error_unabletoreconnect");
  }
  TelemetryManager::Instance().TrackLoginProgressEvent("checking_asset_bundles");
  if (!reconnects) co_await PrepareContent(steps);
  performance.OnGameAssetsDownloaded();
  steps.Take("loading_game_data", "loginstatus_loadinggamedata");
  co_await OrFail(GameDataManager::LoadAllGameData(), "error_pleasetryagain");
  performance.OnGameDataLoaded();
  CombatEffect::CheckTables();
  engine::Run(DevNotesManager::LoadDevNotes(ContentAddress()));

  co_await OrFail(ConnectToGameServer(*launch_, hostWithoutUdp_), "error_failedtoconnect");
  steps.Take("logging_in", "loginstatus_loggingin");
  const bool isAwaited = reconnects && !IsInBattle();  // battles go on meanwhile
  serverRegion_ =
      co_await LogPlayerIn(*launch_, abandonedAccount_, isAwaited ? TapShieldType::Show : TapShieldType::None);
  abandonedAccount_ = {};
  if (reconnects)
    ReuseAccount();
  else
    co_await MakeAccount(steps);
  CommsManager::Instance().BeginAllowingAllMessages();

  const auto ready = co_await CommsManager::Instance().Request(QxLogin_ClientReadyRequest(), duringLogin);
  // The connection may have ended together with the last answer.
  if (!ready || !CommsManager::Instance().IsConnected())
    throw LoginFailure(Status::STATUS_LOGGED_OUT_SERVER_ERROR, "error_cannotconnect");
  if (reconnects) {
    account_->Get<AccountEvents>().RefreshTimetables();
    TellMissedChanges();
  } else if (SoundManager::instance) {
    SoundManager::instance->changeMusicTrack("mainmusic");
  }
  steps.Take("logged_in", "loginstatus_logged_in");
}

engine::Routine LoginManager::AskForLaunch(LoginSteps& steps) {
  const bool reconnects = state_ == LoginState::LoggingInReconnecting;
  if (!reconnects) networkID_.clear();  // the player may have signed in since
  GameLaunch ask;
  ask.rootUrl = BuildConfig::GetStrConfigValue("PLATFORM_CANVAS_URL");
  ask.fileName = BuildConfig::GetStrConfigValue("PLATFORM_GAME_GUKEY");
  ask.channel = engine::Device::Current().channel;
  ask.uniqueIdentity = NetworkID();
  ask.sessionId = TelemetryManager::Instance().SessionID().ToString();
  if (reconnects && launch_) ask.accessToken = launch_->PlayerAccessToken;
  ask.awaitsNetwork = reconnects;
  // While reconnecting, a short first attempt soon notices a network that has come back. Later ones are for slow
  // services.
  const double longest = reconnects ? 10 + 5 * failures_ : QxPlatformRequest::WWW_TIMEOUT;
  std::optional<JsonObject> reply = co_await QxPlatformRequest::GameLaunchRequest(ask, longest);
  Services::Get<PerformanceTelemetry>().OnGameLaunchFinished();
  if (!reply) throw LoginFailure("error_pleasecheckconnection");

  steps.Take("connecting_to_server", "loginstatus_connectingtoserver");
  if (reply->GetObject("clientvars").GetOr("gameServerLatencyProbeEnabled", false) &&
      BuildConfig::GetStrConfigValue("FORCE_SERVER_IP").empty())
    co_await ServerLatencyProbe::Run(*reply);
  GameLaunchData launch(*reply);  // if it is invalid, the previous one remains
  launch_ = std::move(launch);
  if (!launch_->Success) throw RefusedLaunch(launch_->ErrorCode);
  TelemetryManager::Instance().TrackInstallEvent();
  StatCheck::isOn = launch_->ValidateCachedCharacterStats;
  InitLocale(*launch_);
}

std::string LoginManager::ContentAddress() const {
  if (BuildConfig::GetBoolConfigValue("LOCALHOST_SERVER_DEVELOPMENT"))
    return "http://127.0.0.1:7888/" + std::string(GetPlatformName()) + '/';
  return launch_->CDNUrl + std::string(GetPlatformName()) + '/' + launch_->ManifestVersionString + '/';
}

engine::Routine LoginManager::PrepareContent(LoginSteps& steps) {
  AssetBundleManager::StartUp start;
  start.assetServerURL = ContentAddress();
  start.cacheResetVersion = launch_->CacheResetVersion;
  start.assetBundleVersion = launch_->AssetBundleVersion;
  start.buildVersion = engine::Device::Current().buildNumber;
  start.initialBundleDownloads = GameDataManager::initialDownloadBundles();
  start.shouldOfferToEnableFullDownloads = ShouldOfferFullDownloads(*launch_);
  start.onDownloadScreenRequested = [](std::int32_t megabytes) {
    EventManager::Fire(RequestShowLoginLoadingScreens(megabytes));
  };
  start.progressCallback = [steps](float done, const std::string& status) { steps.Show(status, done); };
  // Shared by all attempts, because it stores the player's answers about downloads.
  if (!Services::Has<AssetBundleManager>()) Services::Set(std::make_shared<AssetBundleManager>());
  AssetBundleManager& bundles = Services::Get<AssetBundleManager>();
  bundles.ActiveVariants = AssetBundleManager::DEFAULT_ACTIVE_VARIANTS;
  const std::string& locale = Services::Get<LocalizationService>().GetCurrentLocale();
  if (!std::ranges::count(bundles.ActiveVariants, locale)) bundles.ActiveVariants.push_back(locale);
  const auto ready = bundles.InitializeAssetBundleManager(std::move(start));
  const auto failure = co_await ready.Arrived();
  if (failure) throw LoginFailure(StatusOfBundles(failure->statusCode), failure->failedReason);
  // Meanwhile load the portraits of the first screen and the sprites in texts.
  for (const char* atlas : {"atlas-avatars", "atlas-inlinesprites"})
    Services::Get<SpriteLoaderManager>().PreloadAtlasAndCacheAllSprites(atlas, nullptr);
}

engine::Routine LoginManager::MakeAccount(LoginSteps& steps) {
  CommsManager& comms = CommsManager::Instance();
  LoginAccountData data = co_await LoadAccountData(steps);
  if (data.account.firstLoadCompleteDate <= TimeTools::javaStartDate) {
    const auto reply = co_await comms.Request(QxAccount_SetFirstLoadCompleteDateMessage(), duringLogin);
    if (!reply) throw LoginFailure(Status::STATUS_LOGGED_OUT_SERVER_ERROR, "error_cannotconnect");
    data.account.firstLoadCompleteDate = reply->firstLoadCompleteDate;
  }
  AdSDKManager::Instance().LastSessionClientInfo = data.account.lastClientInfo;
  QxAccount_CurrencyUpdateMessage balances;
  balances.accountCurrencyData = data.currencies.accountCurrencyData;

  ForgetAccount();
  account_ = std::make_shared<ClientAccountData>(QxGukey(launch_->KesplayerGukey), FeatureManager::All());
  co_await account_->Init(std::move(data));
  ChangeState(LoginState::LoggedIn);
  comms.ReceiveForwardedServerMessage(balances);  // notifies the listeners for balances
}

void LoginManager::ReuseAccount() {
  if (!account_) {
    Logger::Error("Unable to relogin without new data.  Old data is empty.", Logger::LocalAndRemote);
    throw LoginFailure("error_unabletoreconnect");
  }
  const bool isOutdated = engine::Preferences::GetInt("AssetBundleVersion") < launch_->AssetBundleVersion;
  if (isOutdated && !IsInBattle()) {
    ShowNeedsAssetBundleUpdate();
    throw LoginFailure(Status::STATUS_NEW_ASSETS_REQUIRED, "new_asset_bundles_required");
  }
  reconnected_ = Clock::Seconds();
  AssetBundleManager::ForgetSilence();  // the content server was probably silent because of the outage
  ChangeState(LoginState::LoggedIn);
  if (isOutdated) {  // the battle can still send its result, and the map then asks for the new login
    QxSystem_AssetBundleVersionChanged news;
    news.assetBundleVersion = launch_->AssetBundleVersion;
    CommsManager::Instance().ReceiveForwardedServerMessage(news);
  }
}

void LoginManager::ShowNeedsAssetBundleUpdate() {
  Logger::Error("The client's content is older than the server's");
  PresentLastingDialog({.title = "update_required",
                        .message = "new_asset_bundles_required",
                        .onConfirmed = Bound(this, [this] { ForceLogout("update_required"); })});
}

}  // namespace corvane
