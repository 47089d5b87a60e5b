#include "ui/screens/KeptBoard.h"

#include "assets/AssetBundleManager.h"
#include "assets/Assets.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/Templates.h"
#include "foundation/Logger.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

std::vector<KeptBoard*>& Boards() {
  static std::vector<KeptBoard*> boards;
  return boards;
}

void Release(const std::string& bundle) {
  if (auto* manager = Services::Find<AssetBundleManager>()) manager->UnloadAssetBundle(bundle);
}

engine::Routine LoadAtlas(std::string atlas) {
  auto* sprites = Services::Find<SpriteLoaderManager>();
  if (!sprites) co_return;
  engine::Answer<bool> isDone;
  sprites->PreloadAtlasAndCacheAllSprites(atlas, [isDone](bool) mutable { isDone.Set(true); });
  co_await isDone.Arrived();
}

}  // namespace

KeptBoard::KeptBoard(std::string bundle, std::string asset, std::string screenKey, std::vector<std::string> atlases)
    : bundle_(std::move(bundle)),
      asset_(std::move(asset)),
      screenKey_(std::move(screenKey)),
      atlases_(std::move(atlases)) {
  Boards().push_back(this);
}

KeptBoard::~KeptBoard() { std::erase(Boards(), this); }

void KeptBoard::Load(std::function<void()> then) {
  if (object_) {
    if (then) then();
    return;
  }
  const bool isLoading = loading_.Running();
  if (!isLoading) waiting_.clear();  // callbacks of a load that was interrupted
  if (then) waiting_.push_back(std::move(then));
  if (!isLoading) loading_ = engine::Run(LoadAsset());
}

engine::Routine KeptBoard::LoadAsset() {
  const auto loaded = co_await Assets::Load<std::shared_ptr<const engine::Template>>(bundle_, asset_).Arrived();
  if (loaded) {
    for (const std::string& atlas : atlases_) co_await LoadAtlas(atlas);
    object_ = &engine::Templates::Build(*loaded.asset, nullptr);
    object_->SetName(asset_);
  } else {
    Logger::Error("Failed to load board", Logger::LocalAndRemote, {{"asset", asset_}, {"assetError", loaded.error}});
  }
  const auto tell = [waiting = std::exchange(waiting_, {})] {
    for (const auto& then : waiting) Logger::Guard([&] { then(); });
  };
  if (object_ || !IsInFront()) co_return tell();
  BasicDialogPresenter::PresentDefaultBasicDialog({.title = "label_error",
                                                   .message = "bundles_unableToReachCDN",
                                                   .onConfirmed =
                                                       [this, tell] {
                                                         AssetBundleManager::ForgetSilence();
                                                         Load(tell);
                                                       },
                                                   .onCancelled = tell,
                                                   .showsCancelButton = true,
                                                   .confirmButtonTitle = "retry"});
}

bool KeptBoard::IsInFront() const {
  if (!ScreenDirector::ScreenDirectorIsInitialized()) return false;
  const ScreenController* screen = ScreenDirector::Director().CurrentScreen();
  return screen && screen->ScreenKey() == screenKey_;
}

void KeptBoard::Show(bool shown) {
  if (object_) object_->SetActive(shown);
}

void KeptBoard::Destroy() {
  if (!object_ || !ScreenDirector::ScreenDirectorIsInitialized() || IsInFront()) return;
  object_->Destroy();
  Release(bundle_);
  wasDestroyed_ = true;
}

void KeptBoard::DestroyAll() {
  for (KeptBoard* board : Boards()) board->Destroy();
}

engine::Routine KeptBoard::LoadDestroyed() {
  const std::vector<KeptBoard*> boards = Boards();
  for (KeptBoard* board : boards) {
    if (!std::exchange(board->wasDestroyed_, false)) continue;
    board->Load();
    co_await board->loading_.Finished();
  }
}

}  // namespace corvane
