#include "app/LoginManager.h"

#include "assets/AssetBundleManager.h"
#include "assets/BundleNames.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/device/Device.h"
#include "engine/files/Files.h"
#include "foundation/Errors.h"
#include "foundation/LocalizationService.h"
#include "foundation/Logger.h"
#include "gamedata/DevNotesManager.h"
#include "gamedata/GameDataManager.h"
#include "gamedata/Localization.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "net/QxPlatformRequest.h"
#include "protocol/login.h"
#include "session/BuildConfig.h"
#include "ui/CorvaneDialogPresenter.h"
#include "ui/ScreenDirector.h"

namespace corvane {
namespace {

using engine::Files;

/// What went wrong, in words for the player or as their key.
struct LoginFailure : Error {
  using Error::Error;
};

std::string Localized(std::string_view key) { return Services::Get<LocalizationService>().GetLocalizedString(key); }

/// By which the server knows this device again.
std::string GetOrCreateUniqueIdentity() {
  const auto file = Files::DataFolder() / "resource0812.pi";
  std::string identity = Files::Read(file).value_or("");
  if (!QxGukey::IsGukey(identity)) {
    identity = QxGukey::NewRandom().ToString();
    Files::Write(file, identity);
  }
  return identity;
}

}  // namespace

LoginManager::LoginManager() {
  CommsManager::Instance().RegisterOnSocketDisconnectedUnexpectedlyCallback(
      Bound(this, [this] { OnConnectionLost(); }));
}

engine::RoutineOf<std::string> LoginManager::Login(OnLoginProgress progress) {
  std::string reason;
  try {
    progress(0, Localized("loginstatus_findingserver"));
    co_await AskForLaunch();
    co_await LoadContent(progress);
    progress(0.8f, Localized("loginstatus_loadinggamedata"));
    co_await GameDataManager::LoadAllGameData();
    engine::Run(DevNotesManager::LoadDevNotes(ContentAddress()));
    progress(0.9f, Localized("loginstatus_loggingin"));
    co_await Connect();
    progress(0.95f, Localized("loginstatus_loading_heroes"));
    co_await LoadAccount();
    // The line may have ended in the same moment in which the last answer came.
    if (!CommsManager::Instance().IsConnected()) throw LoginFailure("error_cannotconnect");
    loggedIn_ = true;
    co_return "";
  } catch (const LoginFailure& failure) {
    reason = failure.what();
  } catch (const std::exception& error) {
    Logger::Exception(error, "The login cannot go on", Logger::LocalAndRemote);
    reason = "error_loginfailed_general_data";
  }
  CommsManager::Instance().Disconnect();
  Logger::Error("Login failed", Logger::LocalAndRemote, {{"reason", reason}});
  co_return reason;
}

engine::Routine LoginManager::AskForLaunch() {
  GameLaunch ask;
  ask.rootUrl = BuildConfig::GetStrConfigValue("PLATFORM_CANVAS_URL");
  ask.fileName = BuildConfig::GetStrConfigValue("PLATFORM_GAME_GUKEY");
  ask.channel = engine::Device::Current().channel;
  ask.uniqueIdentity = GetOrCreateUniqueIdentity();
  const auto reply = co_await QxPlatformRequest::GameLaunchRequest(ask);
  if (!reply) throw LoginFailure("error_pleasecheckconnection");
  launch_.emplace(*reply);
  if (!launch_->Success) throw LoginFailure("error_loginfailed_unknown");
  InitLocale(*launch_);
}

std::string LoginManager::ContentAddress() const {
  return launch_->CDNUrl + std::string(GetPlatformName()) + '/' + launch_->ManifestVersionString + '/';
}

engine::Routine LoginManager::LoadContent(OnLoginProgress progress) {
  AssetBundleManager::StartUp start;
  start.assetServerURL = ContentAddress();
  start.cacheResetVersion = launch_->CacheResetVersion;
  start.assetBundleVersion = launch_->AssetBundleVersion;
  start.buildVersion = engine::Device::Current().buildNumber;
  start.initialBundleDownloads = GameDataManager::initialDownloadBundles();
  start.progressCallback = [progress](float done, const std::string& status) { progress(0.1f + 0.7f * done, status); };
  // One for all attempts: it knows what the player said to downloads.
  if (!Services::Has<AssetBundleManager>()) Services::Set(std::make_shared<AssetBundleManager>());
  AssetBundleManager& bundles = Services::Get<AssetBundleManager>();
  bundles.ActiveVariants = AssetBundleManager::DEFAULT_ACTIVE_VARIANTS;
  bundles.ActiveVariants.push_back(Services::Get<LocalizationService>().GetCurrentLocale());
  const auto started = bundles.InitializeAssetBundleManager(std::move(start));
  const auto failure = co_await started.Arrived();
  if (failure) throw LoginFailure(failure->failedReason);
  // The portraits that the first screen shows get ready meanwhile.
  Services::Get<SpriteLoaderManager>().PreloadAtlasAndCacheAllSprites("atlas-avatars", nullptr);
}

engine::Routine LoginManager::Connect() {
  CommsManager& comms = CommsManager::Instance();
  ProtocolOptions server;
  server.Host = launch_->GameServerAddress;
  server.Port = launch_->GameServerPort;
  server.NoDelay = launch_->TcpNoDelay;
  engine::Answer<std::string> connected;
  comms.Connect(server, [connected](bool success, auto, const std::string& reason, auto*) mutable {
    connected.Set(success ? "" : reason.empty() ? "error_failedtoconnect" : reason);
  });
  const std::string refusal = co_await connected.Arrived();
  if (!refusal.empty()) throw LoginFailure(refusal);

  QxLogin_LoginPlayerRequest login;
  login.userName = launch_->KesplayerGukey;
  login.accessToken = launch_->PlayerAccessToken;
  login.clientInfo.emplace_back();
  const auto reply =
      co_await comms.Request(login, {.shield = TapShieldType::None, .timeout = BuildConfig::LOGIN_REQUEST_TIMEOUT});
  if (!reply) throw LoginFailure("error_cannotconnect");
  if (!reply->success) throw LoginFailure(reply->failReasonStr);
  comms.BeginAllowingAllMessages();
  ClientTime::SyncClientTime();
}

engine::Routine LoginManager::LoadAccount() {
  CommsManager& comms = CommsManager::Instance();
  heroes_.clear();
  const auto batches =
      comms.AddServerMessageListener<QxHero_BatchUpdateMessage>([this](const QxHero_BatchUpdateMessage& batch) {
        heroes_.insert(heroes_.end(), batch.heros.begin(), batch.heros.end());
      });
  const auto reply =
      co_await comms.Request(QxHero_HeroLoginDataRequest(),
                             {.shield = TapShieldType::None, .timeout = BuildConfig::LOAD_PLAYER_ITEMS_TIMEOUT});
  if (!reply) throw LoginFailure("error_loginfailed_hero_data");
}

void LoginManager::OnConnectionLost() {
  if (std::exchange(loggedIn_, false))  // else the login under way finds out by itself
    CorvaneDialogPresenter::PresentBasicConnectionErrorDialog();
}

const GameLaunchData& LoginManager::LaunchData() const {
  if (launch_) return *launch_;
  throw NullError("There was no game launch yet.");
}

ClientAccountData& LoginManager::LocalPlayer() const { throw NullError("The client does not mirror the account yet."); }

void LoginManager::ForceLogout(std::string_view reason) {
  Logger::Log("Logged out: " + std::string(reason));
  loggedIn_ = false;
  heroes_.clear();
  CommsManager::Instance().Disconnect();
  GameDataManager::DataReloadRequired();
  ScreenDirector& director = ScreenDirector::Director();
  director.ReplaceRootScreenWithKey("LoginScreen");
  director.EnableWaitShield(true);
  director.ClearCache();
  Services::OnLogOut();
}

}  // namespace corvane
