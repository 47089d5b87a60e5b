#include "assets/SpriteLoaderManager.h"

#include "assets/Assets.h"
#include "assets/BundleNames.h"
#include "assets/events.h"
#include "engine/Driver.h"
#include "engine/drawing/Texture.h"
#include "engine/space/Puppet.h"
#include "foundation/Clock.h"
#include "foundation/Logger.h"
#include "foundation/QxGukey.h"

namespace corvane {
namespace {

/// The network may come back, but missing sprites must not cause constant requests.
constexpr double secondsUntilNextTry = 10;

/// An image without a sprite draws a plain box, but this empty sprite draws nothing.
engine::SpritePtr Nothing() {
  static const auto clear = std::make_shared<const engine::Texture>(engine::Pixels{1, 1, {0, 0, 0, 0}});
  return std::make_shared<const engine::Sprite>(clear, engine::Rect{0, 0, 1, 1});
}

}  // namespace

SpriteLoaderManager::SpriteLoaderManager()
    : step_(engine::Driver::Current().OnStep(engine::Phase::Update, [this] { Step(); })),
      reset_(EventManager::Listen<AssetBundlesReset>([this](const auto&) { ClearCache(); })) {
  engine::Sprites::SetSource([this](std::string_view sheet, std::string_view name) { return Find(sheet, name); });
  engine::Puppet::SetReader([](std::string_view name) {
    const std::size_t slash = name.rfind('/');
    return std::string(Assets::Read(name.substr(0, slash), name.substr(slash + 1)).Text());
  });
}

SpriteLoaderManager::~SpriteLoaderManager() {
  // A newer manager may have replaced this one.
  if (!Services::Has<SpriteLoaderManager>()) engine::Sprites::SetSource(nullptr);
}

void SpriteLoaderManager::LoadSpriteAsyncToTarget(engine::Image* target, std::string_view bundleName,
                                                  std::string_view assetName, SpriteOptions options) {
  stopLoadersFor(target);
  if (!target) return;
  if (options.targetColor.a == 0) Logger::Error("going to display a blank sprite!");
  if (options.hidePreviousSpriteWhenLoading) target->SetSprite(Nothing());
  if (options.clearWhenLoading) target->SetColor({0, 0, 0, 0});
  Get(std::make_shared<TargetSpriteInfo>(target, FixAssetBundleName(bundleName, assetName), std::string(assetName),
                                         std::move(options)));
}

void SpriteLoaderManager::GetSprite(std::string_view bundleName, std::string_view assetName,
                                    OnSpriteLoadedAsyncCallback callback) {
  Get(std::make_shared<TargetSpriteInfo>(nullptr, FixAssetBundleName(bundleName, assetName), std::string(assetName),
                                         SpriteOptions{std::move(callback)}));
}

void SpriteLoaderManager::Get(const Info& info) {
  if (QxGukey::IsGukey(info->spriteName)) {
    Logger::Error("Trying to load a sprite with a gukey", Logger::LocalAndRemote);
    info->OnGotSprite(nullptr);
  } else if (const auto item = loader_.GetCached(info->bundleName, info->spriteName)) {
    info->OnGotSprite(item);
  } else {
    waitingToLoadSprites_.push_back(info);
  }
}

void SpriteLoaderManager::TargetSpriteInfo::OnGotSprite(const SpriteLoader::Item& item) {
  const engine::SpritePtr sprite = item ? item->sprite : nullptr;
  if (target) {
    target->SetColor(options.targetColor);
    target->SetSprite(sprite ? sprite : Nothing());
  }
  loaded = true;
  if (!sprite) askAgainAt = Clock::Seconds() + secondsUntilNextTry;
  if (options.callback) options.callback(sprite);
}

void SpriteLoaderManager::stopLoadersFor(const engine::Image* target) {
  const auto stop = [&](const Info& info) {
    if (!info->target || info->target != target) return false;
    loader_.RemoveLoaderCallback(info->bundleName, info->spriteName, info->loaderID);
    return true;
  };
  std::erase_if(waitingToLoadSprites_, stop);
  std::erase_if(loadingSprites_, stop);
  std::erase_if(failedSprites_, stop);
}

void SpriteLoaderManager::Step() {
  std::erase_if(loadingSprites_, [this](const Info& info) {
    if (info->loaded && info->askAgainAt > 0 && info->target) failedSprites_.push_back(info);
    return info->loaded;
  });
  AskAgain();
  while (!waitingToLoadSprites_.empty() && loadingSprites_.size() < MAX_SIMULTANEOUS_LOADS) {
    const Info info = waitingToLoadSprites_.front();
    loadingSprites_.splice(loadingSprites_.end(), waitingToLoadSprites_, waitingToLoadSprites_.begin());
    info->loaderID = loader_.Get(info->bundleName, info->spriteName, info->options.border,
                                 [info](const SpriteLoader::Item& item) { info->OnGotSprite(item); });
  }
}

void SpriteLoaderManager::AskAgain() {
  while (!failedSprites_.empty() && Clock::Seconds() > failedSprites_.front()->askAgainAt) {
    const Info info = failedSprites_.front();
    failedSprites_.pop_front();
    info->loaded = false;
    info->askAgainAt = 0;
    if (info->target) waitingToLoadSprites_.push_back(info);
  }
}

void SpriteLoaderManager::PreloadAtlasAndCacheAllSprites(const std::string& atlasName,
                                                         std::function<void(bool success)> onLoaded) {
  // Sprites of a loaded atlas are found without loading them.
  engine::Run(loader_.LoadAtlas(
                  atlasName, onLoaded ? std::move(onLoaded) : [](bool) {}),
              this);
}

void SpriteLoaderManager::ClearCache() {
  loader_.ClearCache();
  named_.clear();
}

void SpriteLoaderManager::ForgetUnused() {
  // The next look-up finds them again.
  std::erase_if(named_, [](const auto& entry) { return entry.second != nullptr; });
  loader_.ForgetUnused();
}

/// Called while pictures are drawn, and after each load.
engine::SpritePtr SpriteLoaderManager::Find(std::string_view sheet, std::string_view name) {
  const std::string key = std::string(sheet) + '/' + std::string(name);
  if (named_.try_emplace(key).second) {
    finding_ = true;
    GetSprite(sheet.empty() ? "InlineSprites" : sheet, name, [this, key](const engine::SpritePtr& sprite) {
      named_[key] = sprite;
      if (!sprite) engine::Run(ForgetLater(key), this);
      if (sprite && !finding_) engine::Sprites::Arrived();
    });
    finding_ = false;
  }
  return named_[key];
}

/// Lets pictures and texts look for a missing sprite again.
engine::Routine SpriteLoaderManager::ForgetLater(std::string key) {
  co_await engine::RealSeconds(secondsUntilNextTry);
  named_.erase(key);
  engine::Sprites::Arrived();
}

void SafeSetSpriteAsync(const engine::Ref<engine::Image>& image, std::string_view bundleName,
                        std::string_view assetName, SpriteOptions options) {
  SpriteLoaderManager* manager = Services::Find<SpriteLoaderManager>();
  if (bundleName.empty())
    Logger::Warning("Empty bundleName requested for SafeSetSpriteAsync");
  else if (assetName.empty())
    Logger::Warning("Empty assetName requested for SafeSetSpriteAsync");
  else if (image && manager)
    manager->LoadSpriteAsyncToTarget(image.Get(), bundleName, assetName, std::move(options));
}

}  // namespace corvane
