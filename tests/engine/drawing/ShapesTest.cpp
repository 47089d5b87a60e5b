/*
 * These tests turn path texts and named shapes into coverage bytes and compare them with areas
 * worked out by hand. Paths use coordinates from 0 to 100 whatever the output size, and rows start
 * at the top.
 */
#include "engine/drawing/Shapes.h"

#include <gtest/gtest.h>

#include <numeric>

#include "engine/drawing/DrawOutline.h"
#include "engine/drawing/Texture.h"
#include "foundation/Errors.h"

namespace engine {
namespace {

TEST(Outline, CoversTheFilledAreaOrTheStroke) {
  using Rows = std::vector<std::uint8_t>;
  const std::string_view lowerRight = "M50 50 L100 50 L100 100 L50 100 Z";
  EXPECT_EQ(DrawOutline(lowerRight, {}, 2), (Rows{0, 0, 0, 255}));
  // A positive turn is clockwise: the filled quarter moves from index 3, lower right, to index 2,
  // lower left.
  EXPECT_EQ(DrawOutline(lowerRight, {.turn = 90}, 2), (Rows{0, 0, 255, 0}));
  // The stroke reaches 25 to both sides of y = 25, so it covers pixel 0 fully.
  EXPECT_EQ(DrawOutline("M0 25 L50 25", {.fill = false, .width = 50}, 2)[0], 255);
  const Rows disc = DrawOutline("O50 50 50", {}, 100);
  // Summed coverage divided by 255 is an area in pixels, here about 7854 for radius 50.
  EXPECT_NEAR(std::accumulate(disc.begin(), disc.end(), 0) / 255.0, 3.14159 * 50 * 50, 20);
  for (const char* broken : {"M50", "M1 2 X3 4", "L1 x"})
    EXPECT_THROW(DrawOutline(broken, {}, 2), corvane::FormatError);
}

TEST(Shapes, AreGreyAndNotCutOffAtAnySize) {
  for (const std::string_view name : ShapeNames())
    for (const int size : {16, 100}) {
      const Pixels& pixels = Shape(name, size).GetPixels();
      ASSERT_EQ(pixels.width, size);
      double ink = 0, atEdge = 0;
      for (int i = 0; i < size * size; ++i) {
        const std::uint8_t* pixel = &pixels.data[std::size_t(i) * 4];
        EXPECT_TRUE(pixel[0] == pixel[1] && pixel[1] == pixel[2]);
        ink += pixel[3] / 255.0;
        const int x = i % size, y = i / size;
        // A corner belongs to two edges but is counted once.
        if (x == 0 || y == 0 || x == size - 1 || y == size - 1) atEdge += pixel[3] / 255.0;
      }
      EXPECT_GT(ink, size * size * 0.1) << name;
      const int most = name == "hole" ? 4 : name == "fade" ? 3 : 2;  // edges; these two cover them on purpose
      EXPECT_LT(atEdge, size * most) << name << " is cut off";
    }
  EXPECT_THROW(Shape("banana", 10), corvane::KeyError);
}

TEST(Shapes, AreSpritesOfTheSheetShape) {
  EXPECT_EQ(Sprites::Find("shape", "banana"), nullptr);
  EXPECT_FALSE(Sprites::Find("shape", "star")->IsSliced());
  EXPECT_TRUE(Sprites::Find("shape", "frame")->IsSliced());
}

}  // namespace
}  // namespace engine
