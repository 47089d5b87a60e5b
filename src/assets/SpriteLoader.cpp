#include "assets/SpriteLoader.h"

#include <algorithm>

#include "assets/AssetBundleManager.h"
#include "assets/Assets.h"
#include "assets/BundleNames.h"
#include "engine/Background.h"
#include "engine/drawing/Texture.h"
#include "foundation/Logger.h"
#include "foundation/QxGukey.h"

namespace corvane {
namespace {

constexpr std::string_view start = "atlas-";

/// Bundles that contain single pictures instead of an atlas.
constexpr std::string_view ofPictures[] = {"shared",   "shared-dynamic",  "events", "guild-town",
                                           "level-up", "outpost-dynamic", "startup"};

bool HoldsPictures(std::string_view bundle) { return std::ranges::count(ofPictures, bundle) > 0; }

std::string KeyForSprite(const std::string& bundle, std::string_view sprite) {
  return "SPRITE_" + bundle + std::string(sprite);
}

std::string WithoutStart(std::string_view bundle) {
  std::string name(bundle);
  for (std::size_t at; (at = name.find(start)) != name.npos;) name.erase(at, start.size());
  return name;
}

/// The first screens request sprites before the list of bundles is loaded.
engine::Routine BundlesAreReady() {
  for (;;) {
    const AssetBundleManager* manager = Services::Find<AssetBundleManager>();
    if (!manager || manager->Initialized()) co_return;
    co_await engine::RealSeconds(0.1);
  }
}

void ReportMissing(const char* message, std::string_view bundle, const std::string& sprite, const std::string& error) {
  Logger::Error(message, Logger::LocalAndRemote,
                {{"atlas", std::string(bundle)},
                 {"sprite", sprite},
                 {"resolvedAtlas", FixAssetBundleName(bundle, sprite)},
                 {"error", error}});
}

}  // namespace

SpriteAtlasItem::~SpriteAtlasItem() {
  if (AssetBundleManager* manager = Services::Find<AssetBundleManager>()) manager->UnloadAssetBundle(bundle);
}

std::int32_t SpriteAtlasLoader::Get(const std::string& key, Callback callback) {
  const std::string bundle = key.starts_with(start) ? key : std::string(start) + key;
  return Loader::Get(
      key, [&](OnLoaded onLoaded) { engine::Run(Load(bundle, std::move(onLoaded)), this); }, std::move(callback));
}

engine::Answer<SpriteAtlasLoader::Item> SpriteAtlasLoader::Get(const std::string& key) {
  engine::Answer<Item> answer;
  Get(key, [answer](const Item& item) mutable { answer.Set(item); });
  return answer;
}

engine::Routine SpriteAtlasLoader::Load(std::string bundle, OnLoaded onLoaded) {
  co_await BundlesAreReady();
  const auto atlas = co_await Assets::Load<SpriteAtlasPtr>(bundle, WithoutStart(bundle)).Arrived();
  onLoaded(atlas ? std::make_shared<SpriteAtlasItem>(atlas.asset, bundle) : nullptr);
}

std::int32_t SpriteLoader::Get(const std::string& bundle, const std::string& sprite, engine::Sprite::Border border,
                               Callback callback) {
  const auto load = [&](OnLoaded onLoaded) {
    if (QxGukey::IsGukey(sprite)) return onLoaded(nullptr);
    const std::string from = bundle == "common" ? "shared" : bundle;
    engine::Run(HoldsPictures(from) ? LoadPicture(from, LowerCase(sprite), border, std::move(onLoaded))
                                    : LoadFromAtlas(from, LowerCase(sprite), std::move(onLoaded)),
                this);
  };
  return Loader::Get(KeyForSprite(bundle, sprite), load, std::move(callback));
}

void SpriteLoader::RemoveLoaderCallback(const std::string& bundle, const std::string& sprite, std::int32_t id) {
  Loader::RemoveLoaderCallback(KeyForSprite(bundle, sprite), id);
}

/// Also finds sprites that were never requested if their atlas is loaded.
SpriteLoader::Item SpriteLoader::GetCached(const std::string& bundle, std::string_view sprite) const {
  if (Item item = Loader::GetCached(KeyForSprite(bundle, sprite))) return item;
  const std::string name = LowerCase(sprite);
  const auto atlas = AtlasLoader.GetCached(AtlasOf(bundle, name));
  const engine::SpritePtr found = atlas ? atlas->atlas->GetSprite(name) : nullptr;
  return found ? std::make_shared<SpriteItem>(found) : nullptr;
}

void SpriteLoader::ClearCache() {
  Loader::ClearCache();
  AtlasLoader.ClearCache();
  segmentsKnown_.reset();
}

void SpriteLoader::ForgetUnused() {
  const auto forEachSprite = [this](const auto& visit) {
    for (const auto& [key, item] : Cached()) visit(item->sprite);
    for (const auto& [key, item] : AtlasLoader.Cached())
      for (const auto& [name, sprite] : item->atlas->All()) visit(sprite);
  };
  std::map<const engine::Sprite*, long> shares;  // number of references held by the caches
  std::set<const engine::Texture*> used;
  forEachSprite([&](const engine::SpritePtr& sprite) { ++shares[sprite.get()]; });
  forEachSprite([&](const engine::SpritePtr& sprite) {
    if (sprite.use_count() > shares[sprite.get()]) used.insert(sprite->texture.get());
  });
  const auto isUnused = [&](const engine::SpritePtr& sprite) { return !used.contains(sprite->texture.get()); };
  std::set<std::shared_ptr<const engine::Texture>> freed;
  forEachSprite([&](const engine::SpritePtr& sprite) {
    if (isUnused(sprite)) freed.insert(sprite->texture);
  });
  Forget([&](const Item& item) { return isUnused(item->sprite); });
  AtlasLoader.Forget([&](const SpriteAtlasLoader::Item& item) {
    const SpriteAtlas::Sprites& sprites = item->atlas->All();
    return item.use_count() == 1 && (sprites.empty() || isUnused(sprites.begin()->second));
  });
  engine::FreeInBackground(std::move(freed));
}

engine::Routine SpriteLoader::LoadPicture(std::string bundle, std::string sprite, engine::Sprite::Border border,
                                          OnLoaded onLoaded) {
  if (!std::ranges::count(Assets::BuiltInNames("bundles/" + bundle), "bundles/" + bundle + '/' + sprite))
    co_await BundlesAreReady();
  const auto picture = co_await Assets::Load<std::shared_ptr<const engine::Texture>>(bundle, sprite).Arrived();
  if (picture) {
    const engine::Vec2 size = picture.asset->Size();
    const engine::Rect whole{0, 0, size.x, size.y};
    onLoaded(std::make_shared<SpriteItem>(std::make_shared<const engine::Sprite>(picture.asset, whole, border)));
  } else {
    ReportMissing("Failed to load sprite from bundle.", bundle, sprite, picture.error);
    onLoaded(nullptr);  // not cached, because the network may come back
  }
  if (AssetBundleManager* manager = Services::Find<AssetBundleManager>()) manager->UnloadAssetBundle(bundle);
}

engine::Routine SpriteLoader::LoadFromAtlas(std::string bundle, std::string sprite, OnLoaded onLoaded) {
  co_await SegmentsAreKnown();
  const SpriteAtlasLoader::Item atlas = co_await AtlasLoader.Get(AtlasOf(bundle, sprite)).Arrived();
  const engine::SpritePtr found = atlas ? atlas->atlas->GetSprite(sprite) : nullptr;
  if (!atlas)
    ReportMissing("Failed to load sprite from atlas. could not get atlas from asset bundle", bundle, sprite, "");
  else if (!found)
    ReportMissing("Failed to load sprite from atlas. sprite wasn't found in atlas", bundle, sprite, "");
  onLoaded(found ? std::make_shared<SpriteItem>(found) : nullptr);
}

engine::Routine SpriteLoader::LoadAtlas(std::string bundle, std::function<void(bool success)> onLoaded) {
  co_await SegmentsAreKnown();
  std::vector<engine::Answer<SpriteAtlasLoader::Item>> sheets;
  for (const std::string& part : segments_.PartsOf(WithoutStart(bundle))) sheets.push_back(AtlasLoader.Get(part));
  bool all = true;
  for (const auto& sheet : sheets) all &= co_await sheet.Arrived() != nullptr;
  onLoaded(all);
}

engine::Routine SpriteLoader::FetchAtlas(std::string bundle) {
  co_await SegmentsAreKnown();
  AssetBundleManager* manager = Services::Find<AssetBundleManager>();
  if (!manager) co_return;
  for (const std::string& part : segments_.PartsOf(WithoutStart(bundle))) {
    const std::string sheet = std::string(start) + part;
    if (!manager->IsInCatalogue(sheet)) continue;
    manager->LoadAssetBundle(sheet, [manager, sheet](const BundlePtr& here, const std::string&) {
      if (here) manager->UnloadAssetBundle(sheet);
    });
  }
}

engine::Routine SpriteLoader::SegmentsAreKnown() {
  if (!segmentsKnown_) engine::Run(LoadSegments(segmentsKnown_.emplace()), this);
  co_await segmentsKnown_->Arrived();
}

engine::Routine SpriteLoader::LoadSegments(engine::Answer<bool> known) {
  co_await BundlesAreReady();
  const auto table = co_await Assets::Load("atlas-segment-mapping", "atlas-segment-mapping").Arrived();
  Logger::Guard([&] { segments_.Load(table.asset); });
  known.Set(true);
}

std::string SpriteLoader::AtlasOf(std::string_view bundle, std::string_view sprite) const {
  std::string atlas = WithoutStart(bundle);
  std::string segment = segments_.GetMappedAtlasFor(atlas, sprite);
  return segment.empty() ? atlas : segment;
}

}  // namespace corvane
