/*
 * Shows sprite sheet images before and after their sheet arrives and checks which sheet names they
 * ask for. The fixture replaces the global sprite source with one that records its requests and
 * returns nothing until `loaded` is set. The tests then compare the display's middle pixel and the
 * recorded requests.
 */
#include "engine/Templates.h"
#include "engine/drawing/Texture.h"
#include "engine/templates/Template.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Touch.h"
#include "ui/Widgets.h"
#include "ui/controls/SpriteSheetImage.h"

namespace corvane {
namespace {

/// Once `loaded` is set, each sprite is a single pixel.
class SpriteSheetTest : public engine::Stage {
 protected:
  SpriteSheetTest() {
    RegisterWidgets();
    engine::Sprites::SetSource([this](std::string_view sheet, std::string_view name) -> engine::SpritePtr {
      asked += std::string(sheet) + '/' + std::string(name) + ' ';
      if (!loaded) return nullptr;
      // Just the red channel differs by name, so one byte of the picture tells what was drawn;
      // "gold" gives 150.
      const std::uint8_t shade = name == "up" ? 100 : name == "down" ? 200 : 150;
      const auto pixel = std::make_shared<engine::Texture>(engine::Pixels{1, 1, {shade, 0, 0, 255}});
      return std::make_shared<engine::Sprite>(pixel, engine::Rect{0, 0, 1, 1});
    });
  }
  // The source captures this fixture, so it must not outlive it.
  ~SpriteSheetTest() override { engine::Sprites::SetSource({}); }
  engine::SceneObject& Build(const char* json) {
    engine::SceneObject& object = engine::Templates::Build(*engine::Template::Parse("test", json), &root);
    object.SetActive(true);
    return object;
  }
  /// Returns the red value in the middle of the display.
  int Shown() {
    // The picture changes when a step draws it.
    driver.Step();
    return driver.GetDisplay().Picture().data[(360 * 1280 + 640) * 4];
  }
  bool loaded = false;
  std::string asked;
};

TEST_F(SpriteSheetTest, ImagesAreEmptyUntilTheirSheetIsLoaded) {
  auto& image = *Build(R"({"components": {"SpriteSheetImage": {"spriteSheet": "items", "spriteName": "gold"}}})")
                     .Get<SpriteSheetImage>();
  EXPECT_EQ(Shown(), 0);
  EXPECT_FALSE(image.HasSprite());
  loaded = true;
  // Setting `loaded` alone changes nothing on the image; this announcement makes it ask again.
  engine::Sprites::Arrived();
  EXPECT_EQ(Shown(), 150);
  EXPECT_TRUE(image.HasSprite());
  EXPECT_TRUE(asked.starts_with("atlas-items/gold "));
  // A name that already starts with "atlas-" is used as it is, whereas "items" above was given
  // that prefix.
  image.spriteSheet = "atlas-store";
  image.ReloadSprite();
  driver.Step();
  EXPECT_TRUE(asked.ends_with(" atlas-store/gold "));
}

}  // namespace
}  // namespace corvane
