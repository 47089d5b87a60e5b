/*
 * Measures drawing without a game: a draw list is filled with boxes and letters, and an off-screen
 * display shows it. One benchmark rebuilds its list in each iteration, one shows an unchanged
 * list, and one encodes the finished picture as PNG. Textures are created before the loops and
 * must outlive the lists that point to them.
 */
#include <benchmark/benchmark.h>

#include <cmath>

#include "engine/drawing/Display.h"
#include "engine/drawing/Font.h"

// Complete off-screen frames, as tests and the tour draw them for each picture.

namespace {

using namespace engine;

constexpr Vec2 size{1280, 720};

void Write(DrawList& list, Font& font, Vec2 pen, int pixels, std::u32string_view text, Color color) {
  for (const char32_t letter : text) {
    const Glyph& glyph = font.Get(letter, pixels);
    // Glyphs are placed on whole pixels, while the pen keeps its fraction, so that rounding errors
    // do not add up along a line.
    const Vec2 corner{std::round(pen.x + glyph.offset.x), std::round(pen.y - glyph.offset.y)};
    // Letters without a picture, such as a space, draw nothing but still move the pen.
    if (glyph.texture) list.Box(glyph.texture, {corner.x, corner.y, glyph.size.x, glyph.size.y}, glyph.uv, color);
    pen.x += glyph.advance;
  }
}

/// 300 cells, each with a box, an icon, a bar and two texts.
void Cells(benchmark::State& state) {
  const auto display = Display::OffScreen(size);
  Texture icon({64, 64, std::vector<std::uint8_t>(64 * 64 * 4, 200)});
  DrawList list;
  for (auto _ : state) {
    list.Clear();
    list.Box(nullptr, {0, 0, size.x, size.y}, {}, {22, 27, 38, 255});
    for (int i = 0; i < 300; ++i) {
      // 15 columns and 20 rows just fit: the last cell starts at 14 * 85 + 4 = 1194 and 19 * 36 +
      // 2 = 686, and ends at 1275 and 719.
      const float x = float(i % 15) * 85 + 4, y = float(i / 15) * 36 + 2;
      list.Box(nullptr, {x, y, 81, 33}, {}, {52, 62, 84, 230});
      list.Box(&icon, {x + 2, y + 2, 29, 29}, {0, 0, 1, 1}, {});
      list.Box(nullptr, {x + 34, y + 27, 40, 3}, {}, {255, 179, 71, 255});
      Write(list, Font::Named("bold"), {x + 34, y + 13}, 12, U"Wyrmwood", {});
      Write(list, Font::Named("regular"), {x + 34, y + 25}, 11, U"Level 42", {160, 170, 190, 255});
    }
    display->Show(list);
  }
}
BENCHMARK(Cells)->Unit(benchmark::kMillisecond);

/// A picture that covers the display and must be scaled.
void Backdrop(benchmark::State& state) {
  const auto display = Display::OffScreen(size);
  Texture texture({1024, 512, std::vector<std::uint8_t>(1024 * 512 * 4, 200)});
  DrawList list;
  // The list is filled once, so the loop measures only the display.
  list.Box(&texture, {0, 0, size.x, size.y}, {0, 0, 1, 1}, {});
  for (auto _ : state) display->Show(list);
}
BENCHMARK(Backdrop)->Unit(benchmark::kMillisecond);

void SavePng(benchmark::State& state) {
  const auto display = Display::OffScreen(size);
  // Shows an empty list first, so that there is a finished picture to read.
  display->Show({});
  for (auto _ : state) benchmark::DoNotOptimize(WritePng(display->Picture()));
}
BENCHMARK(SavePng)->Unit(benchmark::kMillisecond);

}  // namespace
