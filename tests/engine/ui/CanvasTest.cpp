/*
 * Paints user interface objects through the Driver and compares single pixels of the picture with
 * expected colours. The tests cover when a repaint is due, what lies in front, and how images are
 * filled, bordered, rounded, cropped and sliced. The last one also follows how long a sprite's
 * texture is kept alive. Boxes are placed from the lower left corner, and Shown takes its points
 * the same way.
 */
#include "engine/ui/Canvas.h"

#include "engine/Templates.h"
#include "engine/drawing/Sprite.h"
#include "engine/templates/Template.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Text.h"

namespace engine {
namespace {

class CanvasTest : public Stage {
 protected:
  static Color At(const Pixels& picture, int x, int y) {
    const std::uint8_t* pixel = &picture.data[static_cast<std::size_t>((y * picture.width + x) * 4)];
    return {pixel[0], pixel[1], pixel[2], pixel[3]};
  }
  // Steps once so that the latest changes are painted, then flips y: the picture's first row is
  // the top one.
  Color Shown(Vec2 at) {
    driver.Step();
    const Pixels picture = driver.GetDisplay().Picture();
    return At(picture, static_cast<int>(at.x), picture.height - 1 - static_cast<int>(at.y));
  }
};

TEST_F(CanvasTest, PaintsOnlyWhenSomethingChanged) {
  SceneObject& box = PutBox(root, {0, 0, 100, 100});
  Text& text = Put(root, {.size = {200, 50}}).Add<Text>();
  text.SetText("words");
  const auto changes = [this](auto change) {
    // The step paints whatever is pending, so that Changed afterwards speaks of the given change
    // alone.
    driver.Step();
    EXPECT_FALSE(Canvas::Changed());
    change();
    return Canvas::Changed();
  };
  // Setting a value that is already there must not cost a repaint; this also holds for the place
  // and the colour below.
  EXPECT_FALSE(changes([&] { text.SetText("words"); }));
  EXPECT_FALSE(changes([&] { box.SetPosition(box.GetPlace().position); }));
  EXPECT_FALSE(changes([&] { box.Get<Image>()->SetColor(box.Get<Image>()->GetColor()); }));
  EXPECT_TRUE(changes([&] { text.SetText("word"); }));
  EXPECT_TRUE(changes([&] { box.SetPosition({5, 5}); }));
  EXPECT_TRUE(changes([&] { box.Get<Image>()->SetColor({1, 2, 3, 255}); }));
  EXPECT_TRUE(changes([&] { box.SetActive(false); }));
  // The case above hid the box, and this one depends on it.
  EXPECT_FALSE(changes([&] { box.SetPosition({6, 6}); })) << "it is hidden";
  EXPECT_TRUE(changes([&] { driver.GetDisplay().SetSize({640, 360}); }));
}

TEST_F(CanvasTest, LaterObjectsAndCanvasesLieInFront) {
  const Color red{255, 0, 0, 255}, green{0, 255, 0, 255}, blue{0, 0, 255, 255};
  SceneObject& first = PutBox(root, {0, 0, 100, 100});
  SceneObject& second = PutBox(root, {0, 0, 50, 50});
  first.Get<Image>()->SetColor(red);
  second.Get<Image>()->SetColor(green);
  // Just the first box reaches this point, while (25, 25) lies in both and shows which is in
  // front.
  EXPECT_EQ(Shown({75, 75}), red);
  EXPECT_EQ(Shown({25, 25}), green);
  first.SetAsLastSibling();
  EXPECT_EQ(Shown({25, 25}), red);

  SceneObject& other = SceneObject::Create("other");
  Canvas& canvas = other.Add<Canvas>();
  PutBox(other, {0, 0, 100, 100}).Get<Image>()->SetColor(blue);
  EXPECT_EQ(Shown({25, 25}), blue);
  // The order of the canvases outweighs their age: a lower order puts the newer one behind.
  canvas.SetOrder(-1);
  EXPECT_EQ(Shown({25, 25}), red);
  other.Destroy();
  first.Add<CanvasGroup>().SetOpacity(0.5f);
  // Half of 255 over black gives about 128.
  EXPECT_NEAR(Shown({75, 75}).r, 128, 1);
}

TEST_F(CanvasTest, FillsShowPartOfTheImage) {
  SceneObject& box = PutBox(root, {0, 0, 100, 100});
  Image& image = *box.Get<Image>();
  const auto shown = [&](Image::Fill fill, float amount, bool reversed) {
    image.SetFill(fill);
    image.SetFillAmount(amount);
    image.SetFillReversed(reversed);
    std::string quarters;  // upper left, upper right, lower left, lower right
    for (const Vec2 at : {Vec2{20, 80}, Vec2{80, 80}, Vec2{20, 20}, Vec2{80, 20}})
      quarters += Shown(at).r == 255 ? '#' : '.';
    return quarters;
  };
  using enum Image::Fill;
  EXPECT_EQ(shown(Horizontal, 0.5f, false), "#.#.");
  EXPECT_EQ(shown(Horizontal, 0.5f, true), ".#.#");
  EXPECT_EQ(shown(Vertical, 0.5f, false), "..##");
  EXPECT_EQ(shown(Vertical, 0.5f, true), "##..");
  // Radial fills start at the top and run clockwise, so the first quarter is the upper right one.
  EXPECT_EQ(shown(Radial, 0.25f, false), ".#..");
  // The points lie in the middle of their quarters, at 0.125, 0.375, 0.625 and 0.875 of the turn;
  // 0.7 passes three of them.
  EXPECT_EQ(shown(Radial, 0.7f, false), ".###");
  EXPECT_EQ(shown(Radial, 0.3f, true), "#...");
  EXPECT_EQ(shown(Radial, 0, false), "....");
  EXPECT_EQ(shown(Radial, 1, false), "####");
}

TEST_F(CanvasTest, BoxesHaveGradientsBordersAndShadows) {
  // The box reaches from 150 to 250 in both directions, with red falling from 255 at the top to
  // 128 at the bottom.
  Templates::Build(*Template::Parse("test", R"({"place": {"anchors": [0, 0, 0, 0], "position": [200, 200], "size": 100},
      "components": {"Image": {"color": "#FF0000", "lowTint": "#800000", "border": 4, "borderColor": "#00FF00",
                               "cornerRadius": 20, "shadow": 20}}})"),
                   &root)
      .SetActive(true);
  Put(root, Place::Stretched()).Add<Image>();  // white background
  // The white image was added second and would cover the box; as the first sibling it lies behind
  // and makes the shadow visible.
  root.Children()[1]->SetSiblingIndex(0);
  EXPECT_NEAR(Shown({200, 243}).r, 246, 3);  // the gradient runs from top to bottom
  EXPECT_NEAR(Shown({200, 200}).r, 192, 3);
  // The low tint has no green, so the border's green fades to almost 0 at the bottom: 2.5 percent
  // of 255 is about 6.
  EXPECT_NEAR(Shown({200, 152}).g, 6, 3);  // the border has the gradient too
  EXPECT_NEAR(Shown({200, 248}).g, 250, 3);
  EXPECT_LT(Shown({200, 145}).r, 230);  // the shadow falls below
  EXPECT_GT(Shown({200, 145}).r, 100);
  // This point is 25 above the box, and the shadow must not reach it.
  EXPECT_EQ(Shown({200, 275}).r, 255);
}

TEST_F(CanvasTest, CoveringSpritesAreCutOffAtBothSides) {
  Pixels pixels{8, 1, std::vector<std::uint8_t>(32, 255)};
  // The two outer columns on both sides are black and the four in the middle white.
  for (const std::size_t side : {0, 1, 6, 7}) std::fill_n(&pixels.data[side * 4], 3, std::uint8_t{0});
  const char* const covering = R"({"place": {"anchors": [0, 0, 0, 0], "position": [100, 100], "size": [200, 50]},
      "components": {"Image": {"cover": true}}})";
  SceneObject& box = Templates::Build(*Template::Parse("test", covering), &root);
  box.Get<Image>()->SetSprite(std::make_shared<Sprite>(Sprite{std::make_shared<Texture>(pixels), {0, 0, 8, 1}, {}}));
  box.SetActive(true);
  // To cover 200 by 50, the 8 by 1 sprite grows to 400 by 50 and loses 100 at both sides, which
  // are the black columns. Merely stretched to 200, it would show black at 30 and 170.
  for (const float x : {30.0f, 170.0f}) EXPECT_EQ(Shown({x, 100}).r, 255) << x;
}

TEST_F(CanvasTest, PicturesCanHaveRoundCornersAndABorder) {
  const Pixels white{2, 2, std::vector<std::uint8_t>(16, 255)};
  const char* const rounded = R"({"place": {"anchors": [0, 0, 0, 0], "position": [100, 100], "size": 100},
      "components": {"Image": {"color": "#FF0000", "cornerRadius": 20, "border": 4, "borderColor": "#00FF00"}}})";
  SceneObject& box = Templates::Build(*Template::Parse("test", rounded), &root);
  box.Get<Image>()->SetSprite(std::make_shared<Sprite>(Sprite{std::make_shared<Texture>(white), {0, 0, 2, 2}, {}}));
  box.SetActive(true);
  const Color nothing = Shown({300, 300}), red{255, 0, 0, 255}, green{0, 255, 0, 255};
  // The corner's arc has its centre at (70, 130). This point is about 24 away and outside the
  // radius of 20, while (60, 140) is about 14 away and thus also inside the border of 4.
  EXPECT_EQ(Shown({53, 147}), nothing);
  EXPECT_EQ(Shown({52, 100}), green);
  EXPECT_EQ(Shown({60, 140}), red);
  EXPECT_EQ(Shown({100, 100}), red);
}

TEST_F(CanvasTest, SpritesKeepTheirBordersAndAppearWhenLoaded) {
  // A white frame of one pixel around black.
  Pixels pixels{4, 4, std::vector<std::uint8_t>(64, 255)};
  for (const std::size_t inner : {5, 6, 9, 10}) std::fill_n(&pixels.data[inner * 4], 3, std::uint8_t{0});
  auto sprite = std::make_shared<Sprite>(
      Sprite{std::make_shared<Texture>(pixels), {0, 0, 4, 4}, {.left = 1, .right = 1, .top = 1, .bottom = 1}});
  // A weak pointer watches the texture without keeping it alive itself.
  const std::weak_ptr<const Texture> texture = sprite->texture;

  SceneObject& box = PutBox(root, {10, 10, 100, 100});
  // No source knows this name yet. The image must pick the sprite up later without being told
  // again.
  box.Get<Image>()->SetSprite("ui/frame");
  EXPECT_EQ(Shown({10, 10}).r, 0);
  // The source refers to the local sprite variable, so it must be taken away before the test ends.
  Sprites::SetSource([&](std::string_view sheet, std::string_view name) {
    return sheet == "ui" && name == "frame" ? sprite : nullptr;
  });
  EXPECT_EQ(Shown({10, 60}).r, 255);
  EXPECT_EQ(Shown({60, 60}).r, 0);
  // The frame's single pixel is still at the far edge, because the borders are not stretched with
  // the middle.
  EXPECT_EQ(Shown({109, 109}).r, 255);

  Text& text = Put(root, {{0, 0}, {0, 0}, {0, 0}, {200, 0}, {100, 100}}).Add<Text>();
  text.SetText("<sprite=\"ui\" name=\"frame\">");
  EXPECT_GT(text.PreferredSize().x, 10);
  box.Destroy();
  // Paints the text once, so that it really uses the texture; the box is gone and no longer holds
  // it.
  Shown({210, 10});
  Sprites::SetSource({});
  sprite = nullptr;
  // Measures for another width while the sprite can no longer be found. This must not make the
  // text drop the texture it was painted with.
  text.PreferredSize(5);
  EXPECT_FALSE(texture.expired()) << "the text is still drawn with it";
}

}  // namespace
}  // namespace engine
