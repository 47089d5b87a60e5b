/*
 * Packs tiny pictures and atlases into a temporary folder, then drives the sprite loader step by
 * step with an off-screen driver. Sprites are requested through SafeSetSpriteAsync, GetSprite or a
 * failed lookup in Sprites, and those not yet loaded arrive while the driver runs, so a typical
 * test asks, runs and then checks. Pictures are told apart by their width alone. The manager and
 * the catalogue are global, so the fixture installs them for each test and removes them
 * afterwards.
 */
#include "assets/SpriteLoaderManager.h"

#include "assets/AssetBundleManager.h"
#include "assets/Assets.h"
#include "assets/BundleCatalogue.h"
#include "assets/events.h"
#include "content/packer/Pack.h"
#include "engine/Driver.h"
#include "engine/drawing/Display.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/scene/Scene.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

class SpriteLoaderManagerTest : public testing::Test {
 protected:
  SpriteLoaderManagerTest() {
    // The order fixes the widths that the tests expect: picture0 to picture11 are 1 to 12 pixels
    // wide, gold 13, gem 14, queen 15 and clock 16. A picture added in front of others shifts
    // them.
    for (int i = 0; i < 12; ++i) Put("shared/picture" + std::to_string(i));
    for (const char* name : {"items/gold", "items/gem", "avatars/queen", "inlinesprites/clock"})
      Put("atlas-" + std::string(name));
    content::Pack(folder_ / "source", folder_ / "packed");
    Assets::SetCatalogue(BundleCatalogue::OfFolder(folder_ / "packed/bundles"));
    sprites_ = &Services::Set(std::make_shared<SpriteLoaderManager>());
  }
  // The manager goes first, while the catalogue and the driver still exist; the members are
  // destroyed only after this body.
  ~SpriteLoaderManagerTest() override {
    Services::Delete<SpriteLoaderManager>();
    Assets::SetCatalogue(nullptr);
  }

  /// Adds a picture that is one pixel wider than the previous one.
  void Put(const std::string& path) {
    engine::Pixels pixels{++width_, 1, {}};
    pixels.data.resize(std::size_t(width_) * 4, 255);
    const auto png = engine::WritePng(pixels);
    engine::Files::Write(folder_ / ("source/bundles/" + path + ".png"),
                         {reinterpret_cast<const char*>(png.data()), png.size()});
  }
  engine::Image& NewImage() { return engine::SceneObject::Create("image", nullptr).Add<engine::Image>(); }
  // Gives 0 for an image without a sprite. That differs from a failed request, which leaves a
  // sprite 1 pixel wide.
  float WidthOf(const engine::Image& image) { return image.GetSprite() ? image.GetSprite()->Size().x : 0; }

  int width_ = 0;
  engine::TemporaryFolder folder_;
  engine::Driver driver_{{.offScreen = true}};
  SpriteLoaderManager* sprites_ = nullptr;
  LogLines log_;
};

TEST_F(SpriteLoaderManagerTest, ImagesGetTheirSpritesFromAtlasesAndPictures) {
  // Atlases can be named with or without "atlas-", and sprites in another case. No bundle is
  // called common, yet picture4 is found. The entries of width 1 do not exist, but must be
  // answered all the same.
  const struct {
    const char *bundle, *name;
    float width;
  } cases[] = {
      {"atlas-items", "gold", 13}, {"items", "GEM", 14},      {"avatars", "queen", 15},
      {"shared", "picture3", 4},   {"common", "picture4", 5}, {"atlas-items", "none", 1},
      {"shared", "none", 1},       {"atlas-none", "gold", 1}, {"atlas-items", "0123456789abcdef0123456789abcdef", 1}};
  std::vector<engine::Image*> images;
  int called = 0;
  for (const auto& wanted : cases) {
    images.push_back(&NewImage());
    SafeSetSpriteAsync(
        images.back(), wanted.bundle, wanted.name,
        {.callback = [&](const auto&) { ++called; }, .targetColor = {1, 2, 3}, .clearWhenLoading = true});
  }
  // The image is transparent until its answer comes; then targetColor applies, even if the sprite
  // is missing.
  EXPECT_EQ(images[0]->GetColor().a, 0);
  driver_.RunFor(1);
  for (std::size_t i = 0; i < images.size(); ++i) {
    EXPECT_EQ(WidthOf(*images[i]), cases[i].width) << cases[i].bundle << ' ' << cases[i].name;
    EXPECT_EQ(images[i]->GetColor(), (engine::Color{1, 2, 3}));
  }
  EXPECT_EQ(called, 9);
  EXPECT_FALSE(sprites_->isCurrentlyLoadingSprites());

  engine::Image& again = NewImage();
  SafeSetSpriteAsync(&again, "atlas-items", "gem");
  EXPECT_EQ(WidthOf(again), 14);  // loaded already
  SafeSetSpriteAsync(nullptr, "atlas-items", "gem");
  SafeSetSpriteAsync(&again, "", "gem");
  EXPECT_TRUE(log_.Contain("Empty bundleName requested for SafeSetSpriteAsync"));
}

TEST_F(SpriteLoaderManagerTest, NoMoreThanTenLoadAtATime) {
  int loaded = 0;
  // Eleven requests are one more than may load together, so at least one is still open after the
  // first step.
  for (int i = 0; i < 11; ++i)
    sprites_->GetSprite("shared", "picture" + std::to_string(i),
                        [&](const auto& sprite) { loaded += sprite != nullptr; });
  driver_.Step();
  EXPECT_LE(loaded, 10);
  driver_.RunFor(1);
  EXPECT_EQ(loaded, 11);
}

TEST_F(SpriteLoaderManagerTest, TheLastRequestForAnImageWins) {
  engine::Image& image = NewImage();
  std::string called;
  const auto ask = [&](const char* name) {
    SafeSetSpriteAsync(&image, "shared", name, {.callback = [&, name](const auto&) { called += name; }});
  };
  ask("picture1");
  driver_.Step();  // loading has begun
  // By now picture1 is being loaded, while picture2 is replaced before another step. Neither may
  // call back or set the image.
  ask("picture2");
  ask("picture3");
  driver_.RunFor(1);
  EXPECT_EQ(called, "picture3");
  EXPECT_EQ(WidthOf(image), 4);

  engine::Image& gone = NewImage();
  SafeSetSpriteAsync(&gone, "shared", "picture5");
  // The image is destroyed while its request is open, and the answer must not touch it.
  gone.Object().Destroy();
  driver_.RunFor(1);
}

TEST_F(SpriteLoaderManagerTest, SpritesNamedByTemplatesAndTextsAreLoaded) {
  // A lookup that fails also asks for the sprite. The generation grows once sprites have arrived,
  // which tells callers to look again. With an empty bundle name, clock is found in the
  // inlinesprites atlas.
  EXPECT_FALSE(engine::Sprites::Find("atlas-items", "gold"));
  EXPECT_FALSE(engine::Sprites::Find("", "clock"));
  const unsigned before = engine::Sprites::Generation();
  driver_.RunFor(1);
  EXPECT_GT(engine::Sprites::Generation(), before);
  EXPECT_EQ(engine::Sprites::Find("atlas-items", "gold")->Size().x, 13);
  EXPECT_EQ(engine::Sprites::Find("", "clock")->Size().x, 16);

  const engine::SpritePtr kept = engine::Sprites::Find("atlas-items", "gold");
  EventManager::Fire(AssetBundlesReset());
  // The reset empties the lookup, but a sprite that is still held keeps its sheet, here 128 pixels
  // wide, alive.
  EXPECT_EQ(kept->texture->Size().x, 128);
  EXPECT_FALSE(engine::Sprites::Find("atlas-items", "gold"));  // must be loaded again
}

TEST_F(SpriteLoaderManagerTest, RequestsBeforeTheBundlesAreReadyAreAnsweredLater) {
  Services::Set(std::make_shared<AssetBundleManager>());  // its bundles are not ready yet
  int loaded = 0;
  const auto ask = [&](const char* name) {
    sprites_->GetSprite("items", name, [&](const auto& sprite) { loaded += sprite != nullptr; });
    driver_.Step();
  };
  // The request for gold is open when the reset comes, and gem is asked for after it. Losing
  // either would leave the count below 2.
  ask("gold");
  EventManager::Fire(AssetBundlesReset());
  ask("gem");
  Services::Delete<AssetBundleManager>();
  Assets::SetCatalogue(BundleCatalogue::OfFolder(folder_ / "packed/bundles"));
  driver_.RunFor(1);
  EXPECT_EQ(loaded, 2);
}

TEST_F(SpriteLoaderManagerTest, MissingSpritesAppearWhenTheNetworkIsBack) {
  // The source folder holds no packed bundles, so requests fail as they would without a network.
  Assets::SetCatalogue(BundleCatalogue::OfFolder(folder_ / "source"));
  engine::Image &gold = NewImage(), &reused = NewImage();
  SafeSetSpriteAsync(&gold, "items", "gold");
  SafeSetSpriteAsync(&reused, "items", "gem");
  EXPECT_FALSE(engine::Sprites::Find("", "clock"));
  driver_.RunFor(1);
  EXPECT_EQ(WidthOf(gold), 1);
  EXPECT_FALSE(sprites_->isCurrentlyLoadingSprites());
  Assets::SetCatalogue(BundleCatalogue::OfFolder(folder_ / "packed/bundles"));
  // This image now wants queen (15), so the repeated attempt for gem (14) must pass it by, while
  // gold is filled in without being asked for again.
  SafeSetSpriteAsync(&reused, "avatars", "queen");
  const unsigned before = engine::Sprites::Generation();
  driver_.RunFor(12);
  EXPECT_EQ(WidthOf(gold), 13);
  EXPECT_EQ(WidthOf(reused), 15) << "the earlier request must not be repeated";
  EXPECT_GT(engine::Sprites::Generation(), before) << "texts must look for their sprites again";
  EXPECT_FALSE(engine::Sprites::Find("", "clock"));
  driver_.RunFor(1);
  EXPECT_TRUE(engine::Sprites::Find("", "clock"));
}

TEST_F(SpriteLoaderManagerTest, AnAtlasCanBePreloaded) {
  std::string done;
  // The two answers may come in either order, so the marks are counted rather than compared as a
  // whole.
  sprites_->PreloadAtlasAndCacheAllSprites("items", [&](bool success) { done += success ? '+' : '-'; });
  sprites_->PreloadAtlasAndCacheAllSprites("none", [&](bool success) { done += success ? '+' : '-'; });
  driver_.RunFor(1);
  EXPECT_EQ(std::ranges::count(done, '+'), 1);
  EXPECT_EQ(done.size(), 2u);
  engine::Image& image = NewImage();
  SafeSetSpriteAsync(&image, "items", "gold");
  EXPECT_EQ(WidthOf(image), 13);
}

TEST_F(SpriteLoaderManagerTest, UnusedSheetsAreUnloaded) {
  engine::Image &gold = NewImage(), &queen = NewImage(), &picture = NewImage();
  SafeSetSpriteAsync(&gold, "items", "gold");
  SafeSetSpriteAsync(&queen, "avatars", "queen");
  SafeSetSpriteAsync(&picture, "shared", "picture3");
  driver_.RunFor(1);
  const std::weak_ptr<const engine::Texture> avatars = queen.GetSprite()->texture;
  // A lookup by name must not keep the sheet alive.
  engine::Sprites::Find("avatars", "queen");
  queen.Object().Destroy();
  driver_.Step();
  sprites_->ForgetUnused();
  driver_.RunFor(0.1);  // a worker frees them
  EXPECT_TRUE(avatars.expired());

  // The sprite gem was not shown before, but it shares the sheet that gold still holds, so it is
  // there at once. The sheet of queen is gone, so newQueen has no sprite until the driver runs.
  engine::Image &gem = NewImage(), &same = NewImage(), &newQueen = NewImage();
  SafeSetSpriteAsync(&gem, "items", "gem");
  SafeSetSpriteAsync(&same, "shared", "picture3");
  SafeSetSpriteAsync(&newQueen, "avatars", "queen");
  EXPECT_EQ(WidthOf(gem), 14) << "its sheet is still in use";
  EXPECT_EQ(WidthOf(same), 4);
  EXPECT_EQ(WidthOf(newQueen), 0);
  driver_.RunFor(1);
  EXPECT_EQ(WidthOf(newQueen), 15);
}

TEST(AtlasSegmentsDataTest, FindsTheSheetOfASprite) {
  const LogLines log;
  AtlasSegmentsData segments;
  // A mapped sheet is named after atlas and segment, so b gives "maps-3". A segment that is no
  // number is skipped with a log line, and -1 leaves the atlas whole, so its only part is itself.
  segments.Load(AssetData("atlas,sprite,segment\nmaps,a,0\nmaps,b,3\nmaps,c,NaN\nother,d,-1\n"));
  segments.Load({});  // keeps the present mapping
  EXPECT_EQ(segments.GetMappedAtlasFor("maps", "a"), "maps-0");
  EXPECT_EQ(segments.GetMappedAtlasFor("maps", "b"), "maps-3");
  EXPECT_EQ(segments.GetMappedAtlasFor("maps", "c"), "");
  EXPECT_FALSE(segments.IsAtlasSegmented("other"));
  EXPECT_EQ(segments.PartsOf("maps"), (std::set<std::string>{"maps-0", "maps-3"}));
  EXPECT_EQ(segments.PartsOf("other"), std::set<std::string>{"other"});
  EXPECT_TRUE(log.Contain("Ignoring atlas segment mapping for maps c since the segment is NaN"));
  EXPECT_TRUE(log.Contain("Failed to load atlas csv"));
}

}  // namespace
}  // namespace corvane
