/*
 * Paints small draw lists in software and compares the result with colours or areas worked out
 * beforehand. Pictures start as opaque black, so the brightness of a white shape shows how much of
 * a pixel is covered and how often it was painted. Exact cases go through Painted, which turns
 * pixels into text; tilted shapes are mostly checked by their summed brightness. Other tests
 * follow a texture's pixels into a bitmap, into sampled rows, and through later changes.
 */
#include "engine/drawing/Rasteriser.h"

#include <gtest/gtest.h>

#include <numbers>
#include <random>

#include "engine/Driver.h"
#include "engine/drawing/Bitmap.h"
#include "engine/drawing/Display.h"
#include "foundation/Errors.h"

namespace engine {
namespace {

// A Color without arguments is opaque white, which as a tint leaves a texture unchanged.
constexpr Color white, red{255, 0, 0, 255}, blue{0, 0, 255, 255};

/// Returns the picture as hexadecimal colours, one string per row. "." is black.
std::vector<std::string> Painted(Vec2 size, const std::function<void(DrawList&)>& draw) {
  DrawList list;
  draw(list);
  Rasteriser rasteriser(int(size.x), int(size.y));
  rasteriser.Paint(list);
  const Pixels picture = rasteriser.Picture();
  std::vector<std::string> rows;
  for (int y = 0; y < picture.height; ++y) {
    std::string row;
    for (int x = 0; x < picture.width; ++x) {
      const std::uint8_t* p = &picture.data[std::size_t(y * picture.width + x) * 4];
      EXPECT_EQ(p[3], 255);
      char text[8];
      std::snprintf(text, sizeof text, "%02x%02x%02x", p[0], p[1], p[2]);
      row += (x ? " " : "") + std::string(std::string_view(text) == "000000" ? "." : text);
    }
    rows.push_back(row);
  }
  return rows;
}

TEST(Rasteriser, PaintsExactPixels) {
  // The upper row is red and half transparent white, the lower one blue and invisible green.
  const Texture texture({2, 2, {255, 0, 0, 255, 255, 255, 255, 128, 0, 0, 255, 255, 0, 255, 0, 0}});
  const Rect whole{0, 0, 1, 1};
  const struct {
    const char* name;
    std::function<void(DrawList&)> draw;
    std::vector<std::string> rows;
  } cases[] = {
      {"a box paints the pixels whose centres it covers",
       [&](DrawList& list) {
         // Spans x from 0.6 to 2.6 and y from 0.4 to 1.4. The centres 1.5 and 2.5 lie inside, 0.5
         // does not, and the second row's centre at 1.5 is just missed.
         list.Box(nullptr, {0.6f, 0.4f, 2, 1}, {}, red);
       },
       {". ff0000 ff0000 .", ". . . .", ". . . ."}},
      {"half transparent over opaque",
       [&](DrawList& list) {
         list.Box(nullptr, {0, 0, 4, 1}, {}, blue);
         list.Box(nullptr, {1, 0, 1, 2}, {}, red.WithAlpha(0.5f));
       },
       {"0000ff 80007f 0000ff 0000ff", ". 800000 . .", ". . . ."}},
      {"adding stops at full brightness",
       [&](DrawList& list) {
         list.Box(nullptr, {0, 0, 2, 1}, {}, {200, 10, 0, 255});
         list.SetBlend(Blend::Add);
         // 128 / 255 of 100 is 50, so 200, 10, 0 becomes 250, 60, 50, which is fa3c32; over black
         // it gives 323232.
         list.Box(nullptr, {1, 0, 2, 1}, {}, {100, 100, 100, 128});
       },
       {"c80a00 fa3c32 323232 .", ". . . .", ". . . ."}},
      {"nested clips",
       [&](DrawList& list) {
         list.PushClip({0, 0, 3, 2});
         // Clips narrow each other: these two leave x from 1 to 3 and y from 1 to 2. The third
         // shares nothing with them, so white paints no pixel. After three pops, blue can paint
         // the corner again.
         list.PushClip({1, 1, 3, 2});
         list.Box(nullptr, {0, 0, 4, 3}, {}, red);
         list.PushClip({3, 0, 1, 3});
         list.Box(nullptr, {0, 0, 4, 3}, {}, white);
         list.PopClip();
         list.PopClip();
         list.PopClip();
         list.Box(nullptr, {0, 2, 1, 1}, {}, blue);
       },
       {". . . .", ". ff0000 ff0000 .", "0000ff . . ."}},
      {"one texel per pixel",
       [&](DrawList& list) {
         list.Box(&texture, {1, 1, 2, 2}, whole, white);
       },
       {". . . .", ". ff0000 808080 .", ". 0000ff . ."}},
      {"tinted",
       [&](DrawList& list) {
         // Tint and texel multiply in each channel, alpha included. The red texel becomes 128 at
         // an alpha of 128, so 64, or 40 in hexadecimal. The half transparent white shows a
         // quarter of the tint: 32, 64, 64.
         list.Box(&texture, {1, 1, 2, 2}, whole, {128, 255, 255, 128});
       },
       {". . . .", ". 400000 204040 .", ". 000080 . ."}},
      {"mirrored",
       [&](DrawList& list) {
         list.Box(&texture, {1, 1, 2, 2}, {1, 0, -1, 1}, white);
       },
       {". . . .", ". 808080 ff0000 .", ". . 0000ff ."}},
      {"enlarged: blended between texels, without the colour of invisible ones",
       [&](DrawList& list) {
         // The texture is read from half its height, so the pixel centres meet the middle of the
         // lower row. Across, they lie at -0.25, 0.25, 0.75 and 1.25 texels from the first centre,
         // giving blue weights of 1, 0.75, 0.25 and 0. The invisible green adds nothing, as
         // colours count by their alpha.
         list.Box(&texture, {0, 0, 4, 1}, {0, 0.5f, 1, 0.5f}, white);
       },
       {"0000ff 0000bf 00003f .", ". . . .", ". . . ."}},
      {"much smaller: every texel counts",
       [&](DrawList& list) {
         // The mean of all four texels, weighted by alpha: red (255 + 128) / 4 = 96, green 128 / 4
         // = 32, blue (128 + 255) / 4 = 96.
         list.Box(&texture, {1, 1, 1, 1}, whole, white);
       },
       {". . . .", ". 602060 . .", ". . . ."}},
      {"far outside",
       [&](DrawList& list) {
         // The box ends at y = 1, so only the first row is painted. The part of the texture it
         // shows ends at the red texel's centre, so no other colour mixes in.
         list.Box(&texture, {-1e6f, -1e6f, 2e6f, 1e6f + 1}, {0, 0, 0.25f, 0.25f}, white);
       },
       {"ff0000 ff0000 ff0000 ff0000", ". . . .", ". . . ."}},
      {"colours between corners",
       [&](DrawList& list) {
         const Vertex corners[] = {{{0, 0}, {}, red}, {{4, 0}, {}, blue}, {{4, 1}, {}, blue}, {{0, 1}, {}, red}};
         list.Quad(nullptr, corners);
       },
       {"df0020 9f0060 60009f 2000df", ". . . .", ". . . ."}},
  };
  for (const auto& c : cases) EXPECT_EQ(Painted({4, 3}, c.draw), c.rows) << c.name;
}

TEST(Rasteriser, NeighbouringTrianglesNeitherOverlapNorLeaveGaps) {
  // A fan of triangles. Each pixel must be painted exactly once in half transparent white.
  DrawList list;
  // The hub lies off the pixel grid. The rim is 60 away from the middle of a picture of 32 x 32,
  // so the fan covers it entirely.
  std::vector<Vertex> vertices{{{13.37f, 17.11f}, {}, white.WithAlpha(0.5f)}};
  std::vector<std::uint32_t> indices;
  constexpr std::uint32_t count = 23;
  for (std::uint32_t i = 0; i < count; ++i) {
    const float angle = 2 * std::numbers::pi_v<float> * float(i) / float(count);
    vertices.push_back({{16 + 60 * std::cos(angle), 16 + 60 * std::sin(angle)}, {}, vertices[0].color});
    // The remainder closes the fan: for the last i, 22, the corners are 0, 23 and 1.
    for (const std::uint32_t index : {0u, i + 1, (i + 1) % count + 1}) indices.push_back(index);
  }
  list.Triangles(nullptr, vertices, indices);
  Rasteriser rasteriser(32, 32);
  rasteriser.Paint(list);
  const Pixels picture = rasteriser.Picture();
  // A gap would show as 0, a pixel painted twice as about 192.
  for (std::size_t i = 0; i < picture.data.size(); i += 4) ASSERT_EQ(picture.data[i], 128) << "pixel " << i / 4;
}

TEST(Rasteriser, TiltedRectanglesHaveSmoothEdgesAndKeepTheirArea) {
  const Texture blank({2, 2, std::vector<std::uint8_t>(16, 255)});
  const float half = 5 * std::numbers::sqrt2_v<float>;  // a square of 10 x 10, standing on a corner
  const Vertex corners[] = {{{10, 10 - half}, {0, 0}, white},
                            {{10 + half, 10}, {1, 0}, white},
                            {{10, 10 + half}, {1, 1}, white},
                            {{10 - half, 10}, {0, 1}, white}};
  for (const Texture* texture : {static_cast<const Texture*>(nullptr), &blank}) {
    DrawList list;
    list.Quad(texture, corners);
    Rasteriser rasteriser(20, 20);
    rasteriser.Paint(list);
    const Pixels picture = rasteriser.Picture();
    int sum = 0, between = 0;
    for (std::size_t i = 0; i < picture.data.size(); i += 4) {
      sum += picture.data[i];
      between += picture.data[i] > 0 && picture.data[i] < 255;
    }
    // A pixel's brightness is its covered share, so the sum is the area, 10 x 10. The partly
    // covered pixels counted next show that the edges are smooth.
    EXPECT_NEAR(sum / 255.0, 100, 1);
    EXPECT_GT(between, 20);
  }
}

TEST(Rasteriser, TiltedBandsKeepTheirArea) {
  for (const float width : {0.0f, 0.4f, 1.0f, 1.7f, 6.0f}) {
    // The directions (0.8, 0.6) and (-0.6, 0.8) have length 1 and stand at right angles, so 20 and
    // width stay true lengths in pixels.
    const auto at = [](float along, float across) {
      return Vertex{{8 + along * 0.8f - across * 0.6f, 4 + along * 0.6f + across * 0.8f}, {}, white};
    };
    const Vertex corners[] = {at(0, 0), at(20, 0), at(20, width), at(0, width)};
    DrawList list;
    list.Quad(nullptr, corners);
    Rasteriser rasteriser(30, 30);
    rasteriser.Paint(list);
    double sum = 0;
    const Pixels picture = rasteriser.Picture();
    for (std::size_t i = 0; i < picture.data.size(); i += 4) sum += picture.data[i] / 255.0;
    // Bands thinner than a pixel must grow faint instead of vanishing: a width of 0.4 still adds
    // up to about 8.
    EXPECT_NEAR(sum, 20 * width, 1.5) << width;
  }
}

TEST(Rasteriser, ARowOfTexelsEqualsSingleSamples) {
  std::mt19937 random(4);
  Pixels pixels{23, 17, std::vector<std::uint8_t>(23 * 17 * 4)};
  for (std::uint8_t& byte : pixels.data) byte = static_cast<std::uint8_t>(random());
  Bitmap bitmap;
  bitmap.Take(pixels, {0, 17}, 0);
  // Positions and steps are fixed-point numbers with 16 bits for the fraction. They may lie beyond
  // the bitmap, so its edges are sampled as well.
  const auto among = [&](int low, int high) {
    return std::uniform_int_distribution<std::int64_t>(std::int64_t{low} << 16, std::int64_t{high} << 16)(random);
  };
  for (int i = 0; i < 2000; ++i) {
    const std::int64_t x = among(-2, 24), y = among(-2, 18), stepX = among(-2, 2), stepY = i % 2 ? 0 : among(-1, 1);
    Premultiplied row[21];
    const int count = 1 + i % 21;
    SampleRow(row, bitmap, x, y, stepX, stepY, count);
    for (int k = 0; k < count; ++k) {
      Premultiplied alone;
      SampleRow(&alone, bitmap, x + stepX * k, y + stepY * k, 0, 0, 1);
      ASSERT_EQ(row[k], alone) << i << ' ' << k;
    }
  }
}

TEST(Rasteriser, TiltedNeighboursMeetWithoutASeam) {
  const auto at = [](float along, float across) {
    return Vertex{{5 + along * 0.8f - across * 0.6f, -15 + along * 0.6f + across * 0.8f}, {}, white};
  };
  DrawList list;
  for (const float across : {0.0f, 20.0f}) {
    const Vertex corners[] = {at(0, across), at(40, across), at(40, across + 20), at(0, across + 20)};
    list.Quad(nullptr, corners);
  }
  Rasteriser rasteriser(10, 20);  // entirely covered, with the seam running through it
  rasteriser.Paint(list);
  // If both sides smoothed the shared edge, a half covered pixel would reach about 191 instead of
  // 255.
  for (const std::uint8_t byte : rasteriser.Picture().data) ASSERT_EQ(byte, 255);
}

TEST(Rasteriser, UpdatesAChangedTexture) {
  Texture texture({1, 1, {255, 0, 0, 255}});
  Rasteriser rasteriser(1, 1);
  DrawList list;
  list.Box(&texture, {0, 0, 1, 1}, {0, 0, 1, 1}, white);
  rasteriser.Paint(list);
  EXPECT_EQ(rasteriser.Picture().data, (std::vector<std::uint8_t>{255, 0, 0, 255}));
  // The same rasteriser has already painted this texture, so it has to notice the change and not
  // reuse what it took then.
  texture.Change().data = {0, 0, 255, 255};
  rasteriser.Paint(list);
  EXPECT_EQ(rasteriser.Picture().data, (std::vector<std::uint8_t>{0, 0, 255, 255}));
}

TEST(Rasteriser, UpdatesOnlyChangedRowsOfAScaledTexture) {
  std::mt19937 random(7);
  for (const Vec2 size : {Vec2{16, 16}, Vec2{13, 27}, Vec2{5, 1}, Vec2{3, 40}}) {
    Pixels pixels{int(size.x), int(size.y), std::vector<std::uint8_t>(std::size_t(size.x * size.y) * 4)};
    for (const int level : {0, 1, 2, 3}) {
      Bitmap bitmap;
      bitmap.Take(pixels, {0, pixels.height}, level);
      for (int first = 0; first < pixels.height; first += 5) {
        // Up to three rows change out of every five. The end is not included and is capped at the
        // height, as in 25 to 27 of 27 rows.
        const Texture::Rows rows{first, std::min(first + 3, pixels.height)};
        for (int i = rows.first * pixels.width * 4; i < rows.end * pixels.width * 4; ++i)
          pixels.data[std::size_t(i)] = std::uint8_t(random());
        bitmap.Take(pixels, rows, level);
        Bitmap fresh;
        fresh.Take(pixels, {0, pixels.height}, level);
        // The comparison starts a row above and a texel to the left, so the border around the
        // bitmap has to match too.
        const auto texels = std::size_t(fresh.Stride()) * std::size_t(fresh.Height() + 2);
        ASSERT_EQ(bitmap.Height(), fresh.Height());
        ASSERT_TRUE(std::equal(fresh.Row(-1) - 1, fresh.Row(-1) - 1 + texels, bitmap.Row(-1) - 1))
            << size.x << " x " << size.y << " at level " << level << ", from row " << first;
      }
    }
  }
}

TEST(Texture, ReleasesItsPixelsWhileADisplayHasACopy) {
  Driver driver({.offScreen = true, .size = {4, 4}});
  const Pixels whites{4, 4, std::vector<std::uint8_t>(64, 255)};
  // The second argument supplies the pixels again after they were let go; for lost, it fails by
  // throwing.
  const auto texture = std::make_shared<const Texture>(whites, [whites] { return whites; });
  const auto lost = std::make_shared<const Texture>(whites, []() -> Pixels { throw corvane::FormatError("gone"); });
  const auto paint = [&](float size) {
    DrawList list;
    list.Box(texture.get(), {0, 0, size, size}, {0, 0, 1, 1}, white);
    list.Box(lost.get(), {2, 0, size, size}, {0, 0, 1, 1}, white);
    driver.GetDisplay().Show(list);
  };
  paint(4);
  EXPECT_FALSE(texture->HasPixels());
  EXPECT_FALSE(lost->HasPixels());
  driver.RunFor(0.2);
  EXPECT_TRUE(texture->HasPixels()) << "a worker loads them again";
  EXPECT_EQ(texture->GetPixels().data, whites.data);
  EXPECT_EQ(lost->GetPixels().data, std::vector<std::uint8_t>(64)) << "pixels that cannot be loaded again are clear";
  // Dropped by hand, so that the smaller copy can't be made without loading the pixels again.
  texture->LetPixelsGo();
  paint(2);  // needs another copy of half the size
  EXPECT_EQ(texture->GetPixels().data, whites.data);
}

}  // namespace
}  // namespace engine
