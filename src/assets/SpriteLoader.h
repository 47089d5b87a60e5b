#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "assets/AtlasSegmentsData.h"
#include "assets/SpriteAtlas.h"
#include "engine/Routine.h"
#include "foundation/Loader.h"

namespace corvane {

/// An atlas in use; its bundle is given back with it.
struct SpriteAtlasItem {
  SpriteAtlasPtr atlas;
  std::string bundle;

  SpriteAtlasItem(SpriteAtlasPtr atlas, std::string bundle) : atlas(std::move(atlas)), bundle(std::move(bundle)) {}
  SpriteAtlasItem(const SpriteAtlasItem&) = delete;
  ~SpriteAtlasItem();
};

/// Atlases by name, with or without the "atlas-" of their bundle.
class SpriteAtlasLoader : public Loader<SpriteAtlasItem> {
 public:
  std::int32_t Get(const std::string& key, Callback callback);
  engine::Answer<Item> Get(const std::string& key);
  using Loader::Cached;

 private:
  static engine::Routine Load(std::string bundle, OnLoaded onLoaded);
};

/// The sprite is null when it could not be loaded.
struct SpriteItem {
  engine::SpritePtr sprite;
};

/// Sprites by bundle and name, out of atlases and of the bundles that hold single pictures.
class SpriteLoader : public Loader<SpriteItem> {
 public:
  /// `border` is what keeps its size when a single picture is stretched; sprites of an atlas have their own.
  std::int32_t Get(const std::string& bundle, const std::string& sprite, engine::Sprite::Border border,
                   Callback callback);
  Item GetCached(const std::string& bundle, std::string_view sprite) const;
  void RemoveLoaderCallback(const std::string& bundle, const std::string& sprite, std::int32_t id);
  void ClearCache();
  /// Lets go of the sheets and pictures of which nobody else holds a sprite.
  void ForgetUnused();
  /// All sheets of an atlas.
  engine::Routine LoadAtlas(std::string bundle, std::function<void(bool success)> onLoaded);
  /// Only downloads them.
  engine::Routine FetchAtlas(std::string bundle);

  SpriteAtlasLoader AtlasLoader;

 private:
  engine::Routine LoadPicture(std::string bundle, std::string sprite, engine::Sprite::Border border, OnLoaded onLoaded);
  engine::Routine LoadFromAtlas(std::string bundle, std::string sprite, OnLoaded onLoaded);
  engine::Routine SegmentsAreKnown();
  engine::Routine LoadSegments(engine::Answer<bool> known);
  std::string AtlasOf(std::string_view bundle, std::string_view sprite) const;

  AtlasSegmentsData segments_;
  std::optional<engine::Answer<bool>> segmentsKnown_;  // once somebody asked
};

}  // namespace corvane
