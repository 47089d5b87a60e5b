#include "ui/ScreenCache.h"

#include "assets/Assets.h"
#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "foundation/Logger.h"
#include "ui/BasicDialogPresenter.h"
#include "ui/ScreenDirector.h"

namespace corvane {
namespace {

using engine::Templates;

constexpr const char* SCREEN_KEY_PREFIX = "scn_";

}  // namespace

void ScreenCache::Load(const std::string& screenKey, TapShieldType shield, OnLoaded then) {
  if (const auto kept = templates_.find(screenKey); kept != templates_.end())
    return then(Wake(screenKey, Templates::Build(*kept->second, nullptr)));
  if (Templates::Has(screenKey)) return then(Wake(screenKey, Templates::Build(screenKey, nullptr)));
  if (!loadingScreens_.insert(screenKey).second) {
    Logger::Warning(
        "Screen Requested from ScreenCache while it was in the process of loading.  This is unsupported currently.",
        Logger::LocalAndRemote, {{"screenKey", screenKey}});
    return then(nullptr);
  }
  engine::Run(LoadFromBundle(screenKey, shield, std::move(then)), this);
}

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

engine::Routine ScreenCache::LoadFromBundle(std::string screenKey, TapShieldType shield, OnLoaded then) {
  ShieldHold hold = ScreenDirector::Director().RequestWaitingShield(shield);
  const auto answer = Assets::Load(SCREEN_KEY_PREFIX + screenKey, screenKey);
  const Loaded<AssetData> loaded = co_await answer.Arrived();
  hold.reset();
  loadingScreens_.erase(screenKey);

  std::string error = loaded.error;
  try {
    if (loaded) templates_[screenKey] = engine::Template::Parse(screenKey, loaded.asset.Text());
  } catch (const std::exception& fault) {
    error = fault.what();
  }
  if (error.empty()) co_return Load(screenKey, shield, std::move(then));
  Logger::Error("Failed to load screen", Logger::LocalAndRemote, {{"screenKey", screenKey}, {"assetError", error}});
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "connection_error_please_try_again", .message = "cant_load_asset_error_please_try_again"});
  then(nullptr);
}

}  // namespace corvane
