#pragma once

#include <functional>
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

/// Receives null if loading failed. Images ask again later, and then call it again.
using OnSpriteLoadedAsyncCallback = std::function<void(const engine::SpritePtr& sprite)>;

struct SpriteOptions {
  OnSpriteLoadedAsyncCallback callback = nullptr;
  engine::Color targetColor = {};  ///< applied when the sprite appears
  bool clearWhenLoading = false;   ///< show nothing while loading
  bool hidePreviousSpriteWhenLoading = false;
  engine::Sprite::Border border = {};  ///< only for single pictures
};
inline const SpriteOptions emptyUntilLoaded{.clearWhenLoading = true, .hidePreviousSpriteWhenLoading = true};

/// Loads the sprites of images in the background, and finds those that templates and texts name:
///
///   SafeSetSpriteAsync(icon_, "atlas-items", "gold");
///   { "components": { "Image": { "sprite": "atlas-items/gold" } } }
///
/// Texts can omit the atlas of sprites in "InlineSprites". Main thread only.
class SpriteLoaderManager : public IService, public Tracked {
 public:
  static constexpr std::size_t MAX_SIMULTANEOUS_LOADS = 10;

  SpriteLoaderManager();
  ~SpriteLoaderManager() override;
  void OnLogout() override { ClearCache(); }

  /// Replaces earlier requests for this image.
  void LoadSpriteAsyncToTarget(engine::Image* target, std::string_view bundleName, std::string_view assetName,
                               SpriteOptions options);
  /// Calls back immediately if the sprite is loaded.
  void GetSprite(std::string_view bundleName, std::string_view assetName, OnSpriteLoadedAsyncCallback callback);
  void stopLoadersFor(const engine::Image* target);
  bool isCurrentlyLoadingSprites() const { return !waitingToLoadSprites_.empty() || !loadingSprites_.empty(); }

  /// For screens that must not appear before all their sprites.
  void PreloadAtlasAndCacheAllSprites(const std::string& atlasName, std::function<void(bool success)> onLoaded);
  /// Downloads an atlas before it is needed.
  void FetchAtlas(const std::string& atlasName) { engine::Run(loader_.FetchAtlas(atlasName), this); }
  SpriteAtlasLoader& AtlasLoader() { return loader_.AtlasLoader; }
  /// Images keep their current sprites.
  void ClearCache();
  /// Releases sheets that are not visible. They are loaded again when needed.
  void ForgetUnused();

 private:
  struct TargetSpriteInfo {
    engine::Ref<engine::Image> target;
    std::string bundleName;
    std::string spriteName;
    SpriteOptions options;
    std::int32_t loaderID = 0;
    bool loaded = false;
    double askAgainAt = 0;  // after a failure

    void OnGotSprite(const SpriteLoader::Item& item);
  };
  using Info = std::shared_ptr<TargetSpriteInfo>;

  void Get(const Info& info);
  void Step();
  void AskAgain();
  engine::Routine ForgetLater(std::string key);
  engine::SpritePtr Find(std::string_view sheet, std::string_view name);

  SpriteLoader loader_;
  std::list<Info> waitingToLoadSprites_;
  std::list<Info> loadingSprites_;
  std::list<Info> failedSprites_;  // of images, in the order of their next try
  /// Keyed by "sheet/name". Null while loading, and for a while after a failure.
  std::map<std::string, engine::SpritePtr, std::less<>> named_;
  bool finding_ = false;
  std::shared_ptr<void> step_;
  Subscription reset_;
};

/// Loads a sprite into an image. Does nothing if the image is null.
void SafeSetSpriteAsync(const engine::Ref<engine::Image>& image, std::string_view bundleName,
                        std::string_view assetName, SpriteOptions options = {});

}  // namespace corvane
