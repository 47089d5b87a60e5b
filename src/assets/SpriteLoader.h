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

/// A loaded atlas. Destroying it releases its bundle.
struct SpriteAtlasItem {
  SpriteAtlasPtr atlas;
  std::string bundle;

  SpriteAtlasItem(SpriteAtlasPtr atlas, std::string bundle) : atlas(std::move(atlas)), bundle(std::move(bundle)) {}
  SpriteAtlasItem(const SpriteAtlasItem&) = delete;
  ~SpriteAtlasItem();
};

/// Loads atlases by name, with or without the "atlas-" of their bundle.
class SpriteAtlasLoader : public Loader<SpriteAtlasItem> {
 public:
  std::int32_t Get(const std::string& key, Callback callback);
  engine::Answer<Item> Get(const std::string& key);
  using Loader::Cached;

 private:
  static engine::Routine Load(std::string bundle, OnLoaded onLoaded);
};

/// The sprite is null if loading failed.
struct SpriteItem {
  engine::SpritePtr sprite;
};

/// Loads sprites from atlases and from bundles with single pictures.
class SpriteLoader : public Loader<SpriteItem> {
 public:
  /// `border` is the part of a single picture that does not stretch. Sprites of an atlas have their own.
  std::int32_t Get(const std::string& bundle, const std::string& sprite, engine::Sprite::Border border,
                   Callback callback);
  Item GetCached(const std::string& bundle, std::string_view sprite) const;
  void RemoveLoaderCallback(const std::string& bundle, const std::string& sprite, std::int32_t id);
  void ClearCache();
  /// Releases sheets and pictures whose sprites nobody uses.
  void ForgetUnused();
  /// Loads all sheets of an atlas.
  engine::Routine LoadAtlas(std::string bundle, std::function<void(bool success)> onLoaded);
  /// Only downloads the sheets.
  engine::Routine FetchAtlas(std::string bundle);

  SpriteAtlasLoader AtlasLoader;

 private:
  engine::Routine LoadPicture(std::string bundle, std::string sprite, engine::Sprite::Border border, OnLoaded onLoaded);
  engine::Routine LoadFromAtlas(std::string bundle, std::string sprite, OnLoaded onLoaded);
  engine::Routine SegmentsAreKnown();
  engine::Routine LoadSegments(engine::Answer<bool> known);
  std::string AtlasOf(std::string_view bundle, std::string_view sprite) const;

  AtlasSegmentsData segments_;
  std::optional<engine::Answer<bool>> segmentsKnown_;  // set by the first request
};

}  // namespace corvane
