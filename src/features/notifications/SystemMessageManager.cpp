#include "features/notifications/SystemMessageManager.h"

#include "engine/files/Preferences.h"
#include "net/CommsManager.h"
#include "protocol/systemmessage.h"

namespace corvane {

void SystemMessageManager::LocalPlayerDidLogin() {
  WhileLoggedIn(CommsManager::Instance().AddServerMessageListener<QxSystem_AssetBundleVersionChanged>(
      [this](const auto& message) { lastKnownAssetBundleVersion_ = message.assetBundleVersion; }));
}

bool SystemMessageManager::HasNewerContent() const {
  return engine::Preferences::GetInt("AssetBundleVersion") < lastKnownAssetBundleVersion_;
}

}  // namespace corvane
