#include "ui/screens/ScreenCache.h"

#include "assets/AssetBundleManager.h"
#include "assets/Assets.h"
#include "engine/Templates.h"
#include "engine/scene/Scene.h"
#include "foundation/Logger.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

using engine::Templates;
using TemplatePtr = std::shared_ptr<const engine::Template>;

std::string GetAssetBundleNameForScreenKey(const std::string& screenKey) { return "scn_" + screenKey; }

}  // namespace

/// Activates the screen on this object without showing it.
ScreenController* ScreenCache::Wake(const std::string& screenKey, engine::SceneObject& object) {
  auto* screen = object.Get<ScreenController>();
  if (!screen) {
    Logger::Error("Could get component on screen", Logger::LocalAndRemote, {{"screenKey", screenKey}});
    object.Destroy();
    return nullptr;
  }
  screen->screenKey_ = screenKey;
  object.SetActive(true);
  return screen;
}

void ScreenCache::Load(const std::string& screenKey, TapShieldType shield, OnLoaded then) {
  if (Templates::Has(screenKey)) return then(Wake(screenKey, Templates::Build(screenKey, nullptr)));
  if (!loadingScreens_.insert(screenKey).second) {
    Logger::Warning(
        "Screen Requested from ScreenCache while it was in the process of loading.  This is unsupported currently.",
        Logger::LocalAndRemote, {{"screenKey", screenKey}});
    return then(nullptr);
  }
  engine::Run(LoadFromBundle(screenKey, shield, std::move(then)), this);
}

engine::Routine ScreenCache::LoadFromBundle(std::string screenKey, TapShieldType shield, OnLoaded then) {
  const std::string bundle = GetAssetBundleNameForScreenKey(screenKey);
  AssetBundleManager::ForgetSilence();  // the player may try again after a failure
  const auto answer = Assets::Load<TemplatePtr>(bundle, screenKey);
  ShieldHold hold = ScreenDirector::Director().RequestWaitingShield(shield);
  const Loaded<TemplatePtr> loaded = co_await answer.Arrived();
  hold.reset();
  loadingScreens_.erase(screenKey);
  if (loaded) {
    bundles_.insert(bundle);
    co_return then(Wake(screenKey, Templates::Build(*loaded.asset, nullptr)));
  }
  Logger::Error("Failed to load screen", Logger::LocalAndRemote,
                {{"screenKey", screenKey}, {"assetError", loaded.error}});
  TellPlayer("connection_error_please_try_again", "cant_load_asset_error_please_try_again");
  then(nullptr);
}

float ScreenCache::GetScreenDownloadingProgress() const {
  const auto* manager = Services::Find<AssetBundleManager>();
  float sum = 0;
  int count = 0;
  for (const std::string& screenKey : loadingScreens_) {
    const float progress =
        manager ? manager->GetAssetBundleDownloadProgressForAssetBundleName(GetAssetBundleNameForScreenKey(screenKey))
                : 0;
    if (progress > 0) sum += progress, ++count;
  }
  return count > 0 ? sum / static_cast<float>(count) : 0;
}

void ScreenCache::ClearCache() {
  for (engine::SceneObject* object : engine::Scene::Current().Roots())
    if (object->Get<ScreenController>()) object->Destroy();  // open screens have the director as a parent
  const auto bundles = std::exchange(bundles_, {});
  if (auto* manager = Services::Find<AssetBundleManager>())
    for (const std::string& bundle : bundles) manager->UnloadAssetBundle(bundle);
}

}  // namespace corvane
