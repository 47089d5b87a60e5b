#include "app/ServicesInitialization.h"

#include "account/events.h"
#include "app/GameAroundBattles.h"
#include "app/LoginConnection.h"
#include "app/LoginManager.h"
#include "app/events.h"
#include "assets/AssetBundleManager.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/flow/MissionManager.h"
#include "battleview/replays/ReplayManager.h"
#include "engine/Driver.h"
#include "engine/device/Alarms.h"
#include "engine/device/Device.h"
#include "engine/device/PlayerServices.h"
#include "engine/drawing/Display.h"
#include "engine/files/Files.h"
#include "engine/scene/SceneObject.h"
#include "engine/space/Camera.h"
#include "features/festivals/TimedModifierManager.h"
#include "features/heroes/BarracksManager.h"
#include "features/heroes/CommanderSkillsWalletManager.h"
#include "foundation/Clock.h"
#include "foundation/Json.h"
#include "foundation/LocalizationService.h"
#include "foundation/Logger.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameDataManager.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "net/Loggly.h"
#include "protocol/pushnotification.h"
#include "services/AdSDKManager.h"
#include "services/AddressBookStandIn.h"
#include "services/AlarmsStandIn.h"
#include "services/KestoGPGServices.h"
#include "services/LocalNotificationsManager.h"
#include "services/PerformanceTelemetry.h"
#include "services/PlayerServicesStandIn.h"
#include "services/TelemetryFields.h"
#include "services/TelemetryManager.h"
#include "session/BuildConfig.h"
#include "session/Dialogs.h"
#include "ui/CameraService.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/CorvaneDialogPresenter.h"

namespace corvane {
namespace {

class ShownDialogs final : public Dialogs {
  void PresentBasicConnectionErrorDialog(const std::string& errorCode, bool forceLogout) override {
    CorvaneDialogPresenter::PresentBasicConnectionErrorDialog(errorCode, forceLogout);
  }
  void PresentMessage(const std::string& title, const std::string& message) override { TellPlayer(title, message); }
};

std::unique_ptr<Loggly> MakeLoggly() {
  const std::string service = BuildConfig::GetStrConfigValue("LOGGLY_CLIENT_URL");
  if (service.empty()) return nullptr;
  return std::make_unique<Loggly>(service, BuildConfig::GetStrConfigValue("LOGGLY_CUSTOMER_TOKEN"));
}

void OnLowMemoryWarning() {
  TelemetryManager::Instance().TrackDidReceiveMemoryWarning(false);
  static double lastUnload = 0;  // the system sends many warnings at once
  if (Clock::Seconds() < lastUnload + 1) return;
  if (auto* sprites = Services::Find<SpriteLoaderManager>()) sprites->ForgetUnused();
  if (auto* bundles = Services::Find<AssetBundleManager>()) bundles->UnloadUnusedAssets();
  const auto* login = Services::Find<LoginManager>();
  if (!login || !login->HasLaunchData() || !login->LaunchData().DisableLowMemoryCacheWipe) Definitions::ClearCache();
  lastUnload = Clock::Seconds();
}

/// Gets the server's time again, because the process clock may stand still while the device sleeps.
engine::Routine Synchronise() {
  for (bool synchronised = false; !synchronised;) {
    engine::Answer<bool> answer;
    ClientTime::SyncClientTime([answer](bool success) mutable { answer.Set(success); });
    synchronised = co_await answer.Arrived();
    if (!Session::Current().LoggedIn()) co_return;  // the next login synchronises
    if (!synchronised) co_await engine::RealSeconds(1);
  }
}

void OnFocus(bool focused) {
  if (focused) engine::Run(Synchronise());
}

/// The camera for the map and other boards. Battles have their own.
engine::Camera& MakeMainCamera() {
  engine::SceneObject& object = engine::SceneObject::Create("MainCamera");
  object.Survive();
  object.Add<engine::Spot>();
  return object.Add<engine::Camera>();
}

LoginFacts WhatTheLoginKnows() {
  const LoginManager* login = Services::Find<LoginManager>();
  if (!login) return {};
  return {.launch = login->HasLaunchData() ? &login->LaunchData() : nullptr,
          .attempts = login->LoginAttemptsSinceAppLaunch(),
          .hasSucceeded = login->HasLoggedInSuccessfullySinceAppLaunch(),
          .serverRegion = login->ServerRegion(),
          .networkProtocol = LastProtocol()};
}

/// Identifies the player in error reports.
void AddAdditionFields(JsonObject& record) {
  const LoginManager* login = Services::Find<LoginManager>();
  record.Put("canvasURL", BuildConfig::GetStrConfigValue("PLATFORM_CANVAS_URL"));
  record.Put("server", "n/a");
  record.Put("networkProtocol", LastProtocol() == ProtocolType::ENet ? "ENet" : "TCP");
  if (const auto* telemetry = Services::Find<TelemetryManager>())
    record.Put("sessionID", telemetry->SessionID().ToString());
  if (!login) return;
  for (const auto& [name, value] : login->LastConnectStatus())
    if (!value.IsNull()) record.Put(name, value.ToOr<std::string>(""));
  if (!login->HasLaunchData()) return;
  record.Put("kesPlayer", login->LaunchData().KesplayerGukey);
  record.Put("country", login->LaunchData().CountryCode);
  if (login->LoggedIn()) record.Put("server", login->LaunchData().GameServerAddress);
}

}  // namespace

ServicesInitialization::ServicesInitialization()
    : loggly_(MakeLoggly()),
      lowMemory_(engine::Driver::Current().OnLowMemory(OnLowMemoryWarning)),
      focus_(engine::Driver::Current().OnFocus(OnFocus)) {
  TelemetryFields::login = WhatTheLoginKnows;
  if (loggly_) loggly_->addAdditionalLogglyData = AddAdditionFields;
  engine::Alarms::SetCurrent(std::make_unique<AlarmsStandIn>());
  if (const std::string folder = BuildConfig::GetStrConfigValue("PLAYER_SERVICES_FOLDER"); !folder.empty())
    engine::PlayerServices::SetCurrent(std::make_unique<PlayerServicesStandIn>(folder));
  if (const auto book = engine::Files::Read(BuildConfig::GetStrConfigValue("ADDRESS_BOOK")))
    engine::Device::Current().contacts = ReadAddressBook(*book);
  Services::Set(std::make_shared<SpriteLoaderManager>());
  Services::Set(std::make_shared<LocalizationService>());
  Services::Set(std::make_shared<Logger>());
  Services::Set(std::make_shared<TelemetryManager>(BuildConfig::GetStrConfigValue("TELEMETRY_ENDPOINT_URL")));
  Services::Set(std::make_shared<PerformanceTelemetry>());
  Services::Set(std::make_shared<AdSDKManager>(BuildConfig::GetStrConfigValue("CLIENT_ADDRESS_URL")));
  Services::Set(std::make_shared<CameraService>()).SetMainCamera(&MakeMainCamera());
  Services::Set(std::make_shared<MissionManager>());
  Services::Set(std::make_shared<CommanderSkillsWalletManager>());
  Services::Set(std::make_shared<BarracksManager>());
  Services::Set(std::make_shared<ReplayManager>());
  Services::Set(std::make_shared<TimedModifierManager>());
  Services::Set(std::make_shared<KestoGPGServices>());
  Services::Set(std::make_shared<LocalNotificationsManager>());
  BattleHost::SetCurrent(std::make_shared<GameAroundBattles>());
  const auto login = std::make_shared<LoginManager>();
  Services::Set(login);
  Session::SetCurrent(login);
  Dialogs::SetCurrent(std::make_shared<ShownDialogs>());
  GameDataManager::LoadAllResourcesData();
  deviceToken_ = EventManager::Listen<DeviceTokenReceived>([this](const DeviceTokenReceived& received) {
    deviceTokenToUpdate_ = received.deviceToken;
    UpdateDeviceToken();
  });
  login_ = EventManager::Listen<PlayerDidLoginMessage>([this](const auto&) { UpdateDeviceToken(); });
}

void ServicesInitialization::UpdateDeviceToken() {
  if (deviceTokenToUpdate_.empty() || !Session::Current().LoggedIn()) return;
  QxPushNotification_UpdateDeviceTokenRequest update;
  update.deviceToken = std::exchange(deviceTokenToUpdate_, {});
  update.platform = engine::Device::Current().channel;
  CommsManager::Instance().SendServerMessage(std::move(update));
}

ServicesInitialization::~ServicesInitialization() {
  Dialogs::SetCurrent(nullptr);
  BattleHost::SetCurrent(nullptr);
  Session::SetCurrent(nullptr);
  Services::DeleteAll();
  engine::PlayerServices::SetCurrent(nullptr);
  engine::Alarms::SetCurrent(nullptr);
  GameDataManager::DataReloadRequired();  // the texts were destroyed with their service
}

}  // namespace corvane
