#include "app/ServicesInitialization.h"

#include "app/LoginManager.h"
#include "assets/AssetBundleManager.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/Driver.h"
#include "foundation/LocalizationService.h"
#include "foundation/Logger.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameDataManager.h"
#include "net/Loggly.h"
#include "session/BuildConfig.h"
#include "session/Dialogs.h"
#include "ui/BasicDialogPresenter.h"
#include "ui/CorvaneDialogPresenter.h"

namespace corvane {
namespace {

class ShownDialogs final : public Dialogs {
  void PresentBasicConnectionErrorDialog(const std::string& errorCode, bool forceLogout) override {
    CorvaneDialogPresenter::PresentBasicConnectionErrorDialog(errorCode, forceLogout);
  }
  void PresentMessage(const std::string& title, const std::string& message) override {
    BasicDialogPresenter::PresentDefaultBasicDialog({.title = title, .message = message});
  }
};

std::unique_ptr<Loggly> MakeLoggly() {
  const std::string service = BuildConfig::GetStrConfigValue("LOGGLY_CLIENT_URL");
  if (service.empty()) return nullptr;
  return std::make_unique<Loggly>(service, BuildConfig::GetStrConfigValue("LOGGLY_CUSTOMER_TOKEN"));
}

void OnLowMemoryWarning() {
  if (auto* bundles = Services::Find<AssetBundleManager>()) bundles->UnloadUnusedAssets();
  const Session& session = Session::Current();
  if (!session.LoggedIn() || !session.LaunchData().DisableLowMemoryCacheWipe) Definitions::ClearCache();
}

}  // namespace

ServicesInitialization::ServicesInitialization()
    : loggly_(MakeLoggly()), lowMemory_(engine::Driver::Current().OnLowMemory(OnLowMemoryWarning)) {
  Services::Set(std::make_shared<SpriteLoaderManager>());
  Services::Set(std::make_shared<LocalizationService>());
  Services::Set(std::make_shared<Logger>());
  const auto login = std::make_shared<LoginManager>();
  Services::Set(login);
  Session::SetCurrent(login);
  Dialogs::SetCurrent(std::make_shared<ShownDialogs>());
  GameDataManager::LoadAllResourcesData();
}

ServicesInitialization::~ServicesInitialization() {
  Dialogs::SetCurrent(nullptr);
  Session::SetCurrent(nullptr);
  Services::DeleteAll();
  GameDataManager::DataReloadRequired();  // the texts went with their service
}

}  // namespace corvane
