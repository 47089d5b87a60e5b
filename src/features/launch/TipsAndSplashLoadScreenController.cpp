#include "features/launch/TipsAndSplashLoadScreenController.h"

#include "account/ConditionsChecker.h"
#include "assets/AssetBundleManager.h"
#include "assets/Assets.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/Driver.h"
#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "foundation/Logger.h"
#include "foundation/Random.h"
#include "gamedata/GameData.h"
#include "session/Session.h"
#include "ui/heroes/StarWidget.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

constexpr const char* bundleName = "ui_loadingscreens";

/// Returns a random row whose condition is met, or an empty row.
Row AnyThatSuits(const Table& rows) {
  std::vector<Row> suiting;
  for (const Row row : rows)
    if (ConditionsChecker::HasMetAllConditions(row.GetOr("condition", ""))) suiting.push_back(row);
  return suiting.empty() ? Row() : suiting[Random::Index(suiting.size())];
}

Row SplashNamed(const std::string& assetName) {
  const Table& splashes = GameData::Current().loadingScreensData;
  for (const Row row : splashes)
    if (row.GetOr("assetBundle", "") == assetName) return row;
  return AnyThatSuits(splashes);
}

void ShowHero(engine::SceneObject& splash, const Row& row) {
  if (const engine::SceneObject* name = splash.Find("HeroName"))
    NullSafeSetTextFromLoc(name->Get<engine::Text>(), row.GetOr("heroName", ""));
  engine::SceneObject* stars = splash.Find("Stars");
  if (auto* widget = stars ? stars->Get<StarWidget>() : nullptr)
    widget->SetStars(row.GetOr("natStars", 1), 1,
                     row.GetOr("isAscended", false) ? StarRankWidgetColor::HighRank : StarRankWidgetColor::Normal);
}

/// Waits for the pictures, so that the screen does not appear empty.
engine::Routine PicturesOf(engine::SceneObject& splash) {
  const auto* sprites = Services::Find<SpriteLoaderManager>();
  constexpr float longest = 1;
  splash.ForEachInChildren<engine::Image>([](engine::Image& image) { image.GetMesh({1, 1}, 1, 1); });  // starts loading
  const double latest = engine::Driver::Current().UnscaledTime() + longest;
  while (sprites && sprites->isCurrentlyLoadingSprites() && engine::Driver::Current().UnscaledTime() < latest)
    co_await engine::NextFrame();
}

}  // namespace

void TipsAndSplashLoadScreenController::Bind(engine::Binding& bind) {
  LoadScreenController::Bind(bind);
  bind("loadingScreenPrefab", loadingScreenPrefab_);
}

void TipsAndSplashLoadScreenController::InitWithAssetNamed(corvane::LoadingDestination destination,
                                                           const std::string& assetName,
                                                           std::function<void()> onFinished) {
  LoadingDestination = destination;
  engine::Run(ShowSplash(assetName, std::move(onFinished)), this);
}

engine::Routine TipsAndSplashLoadScreenController::ShowSplash(std::string assetName, std::function<void()> onFinished) {
  const GameData::Share data = GameData::CurrentShare();  // keeps the row's data alive
  if (const Row row = SplashNamed(assetName)) {
    using TemplatePtr = std::shared_ptr<const engine::Template>;
    const auto request = Assets::Load<TemplatePtr>(bundleName, row.GetOr("assetBundle", ""));
    const auto isReady = [&request, began = engine::Driver::Current().UnscaledTime()] {
      // Without a connection, the picture may not arrive for a long time.
      constexpr double longest = 4;
      const bool isLost = !Session::Current().LoggedIn();
      return request.IsSet() || (isLost && engine::Driver::Current().UnscaledTime() > began + longest);
    };
    if (!isReady()) co_await engine::Until(isReady);
    if (request.IsSet() && request.Get()) {
      CleanupLoadingScreen();
      loadingScreen_ = &engine::Templates::Build(*request.Get().asset, loadingScreenPrefab_.Get());
      co_await PicturesOf(*loadingScreen_);
      loadingScreen_->SetActive(true);
      ShowHero(*loadingScreen_, row);
    }
    for (engine::SceneObject* child : loadingScreenPrefab_->Children())
      if (!loadingScreen_ || child != loadingScreen_.Get()) child->SetActive(false);
    if (auto* bundles = Services::Find<AssetBundleManager>()) bundles->UnloadAssetBundle(bundleName);
  }
  if (onFinished) onFinished();
}

void TipsAndSplashLoadScreenController::CleanupLoadingScreen() {
  if (loadingScreen_) loadingScreen_->Destroy();
}

void TipsAndSplashLoadScreenController::SetLoadingTipText(std::string_view tipText) {
  if (!LoadingDescriptionText) return;
  LoadingDescriptionText->Object().SetActive(true);
  if (!tipText.empty()) return NullSafeSetTextFromLoc(LoadingDescriptionText, tipText);
  const Row tip = AnyThatSuits(GameData::Current().loadingScreensTipData);
  if (!tip)
    Logger::Log("Not showing loading tip because none of the conditions were satisfied.", Logger::LocalAndRemote);
  NullSafeSetTextFromLoc(LoadingDescriptionText, tip ? tip.GetOr("stringId", "") : "");
}

}  // namespace corvane
