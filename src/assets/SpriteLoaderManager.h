#pragma once

#include <functional>
#include <limits>
#include <list>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "assets/SpriteLoader.h"
#include "engine/ui/Image.h"
#include "foundation/EventManager.h"
#include "foundation/Services.h"

namespace corvane {

using OnSpriteLoadedAsyncCallback = std::function<void(const engine::SpritePtr& sprite)>;  ///< null when it failed

struct SpriteOptions {
  OnSpriteLoadedAsyncCallback callback = nullptr;
  engine::Color targetColor = {};  ///< once it is there
  bool clearWhenLoading = false;   ///< nothing shows until then
  bool hidePreviousSpriteWhenLoading = false;
  engine::Sprite::Border border = {};  ///< for single pictures
};
inline const SpriteOptions emptyUntilLoaded{.clearWhenLoading = true, .hidePreviousSpriteWhenLoading = true};

/// Gives images their sprites, loaded in the background, and serves those that templates and texts name:
///
///   SafeSetSpriteAsync(icon_, "atlas-items", "gold");
///   { "components": { "Image": { "sprite": "atlas-items/gold" } } }
///
/// Texts may name one without its atlas: it comes from "InlineSprites". Main thread only.
class SpriteLoaderManager : public IService, public Tracked {
 public:
  static constexpr std::size_t MAX_SIMULTANEOUS_LOADS = 10;

  SpriteLoaderManager();
  ~SpriteLoaderManager() override;
  void OnLogout() override { ClearCache(); }

  /// An earlier request for that image is forgotten.
  void LoadSpriteAsyncToTarget(engine::Image* target, std::string_view bundleName, std::string_view assetName,
                               SpriteOptions options);
  /// The callback comes at once when the sprite is here.
  void GetSprite(std::string_view bundleName, std::string_view assetName, OnSpriteLoadedAsyncCallback callback);
  void stopLoadersFor(const engine::Image* target);
  bool isCurrentlyLoadingSprites() const { return !waitingToLoadSprites_.empty() || !loadingSprites_.empty(); }

  /// For screens that want all at hand before they show.
  void PreloadAtlasAndCacheAllSprites(const std::string& atlasName, std::function<void(bool success)> onLoaded);
  /// Downloads an atlas ahead of need, so that its sprites come at once later.
  void FetchAtlas(const std::string& atlasName) { engine::Run(loader_.FetchAtlas(atlasName), this); }
  SpriteAtlasLoader& AtlasLoader() { return loader_.AtlasLoader; }
  /// Images keep what they show.
  void ClearCache();
  /// Gives back the memory of sheets that nobody shows; they load again when they are wanted.
  void ForgetUnused();

 private:
  struct TargetSpriteInfo {
    engine::Ref<engine::Image> target;
    std::string bundleName;
    std::string spriteName;
    SpriteOptions options;
    std::int32_t loaderID = 0;
    bool loaded = false;

    void OnGotSprite(const SpriteLoader::Item& item);
  };
  using Info = std::shared_ptr<TargetSpriteInfo>;
  struct Named {
    engine::SpritePtr sprite;  // null while it is loading, and when that failed
    double askAgainAt = std::numeric_limits<double>::infinity();
  };

  void Get(const Info& info);
  void Step();
  engine::SpritePtr Find(std::string_view sheet, std::string_view name);

  SpriteLoader loader_;
  std::list<Info> waitingToLoadSprites_;
  std::list<Info> loadingSprites_;
  std::map<std::string, Named, std::less<>> named_;  // by "sheet/name"
  bool finding_ = false;
  std::shared_ptr<void> step_;
  Subscription reset_;
};

/// The usual way to show a sprite that may still have to come. Without an image nothing happens.
void SafeSetSpriteAsync(const engine::Ref<engine::Image>& image, std::string_view bundleName,
                        std::string_view assetName, SpriteOptions options = {});

}  // namespace corvane
