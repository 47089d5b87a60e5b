/*
 * Checks the glyphs that fonts draw at given sizes, by their measures and by counting covered
 * pixels instead of comparing pictures. Ink does the counting, from the texture and the place in
 * it that a glyph carries. The tests use it to tell bold from regular and real letters from the
 * box drawn for a missing one.
 */
#include "engine/drawing/Font.h"

#include <gtest/gtest.h>

#include "engine/drawing/Texture.h"
#include "engine/drawing/Typeface.h"
#include "foundation/Errors.h"

namespace engine {
namespace {

/// Returns how many pixels the glyph covers.
int Ink(const Glyph& glyph) {
  if (!glyph.texture) return 0;
  const Pixels& pixels = glyph.texture->GetPixels();
  // uv is a fraction of the texture's size, so it is turned back into whole pixels; rounding keeps
  // a tiny float error from shifting the start by one.
  const int left = int(std::lround(glyph.uv.x * float(pixels.width)));
  const int top = int(std::lround(glyph.uv.y * float(pixels.height)));
  int ink = 0;
  for (int y = top; y < top + int(glyph.size.y); ++y)
    for (int x = left; x < left + int(glyph.size.x); ++x)
      ink += pixels.data[std::size_t(y * pixels.width + x) * 4 + 3] > 127;
  return ink;
}

TEST(Font, DrawsLettersAtTheRequestedSize) {
  for (const char* name : {"regular", "bold", "title"}) {
    Font& font = Font::Named(name);
    for (const int pixels : {12, 40, 200}) {
      const Glyph& letter = font.Get(U'H', pixels);
      // An H is about 0.7 of the size high: at 40 pixels that is 28, give or take 4.2.
      EXPECT_NEAR(letter.size.y, 0.7 * pixels, 0.08 * pixels + 1) << name << pixels;
      EXPECT_NEAR(letter.offset.y, letter.size.y, 1) << "stands on the baseline";
      EXPECT_GT(letter.advance, letter.size.x * 0.9f);
      EXPECT_GT(Ink(letter), letter.size.x * letter.size.y / 4);
      EXPECT_GE(font.LineHeight(pixels), font.Ascent(pixels));
    }
  }
  EXPECT_GT(Ink(Font::Named("bold").Get(U'l', 40)), Ink(Font::Named("regular").Get(U'l', 40)));
  // An unknown name gives the regular font itself, not a copy.
  EXPECT_EQ(&Font::Named("unheard of"), &Font::Named("regular"));
}

TEST(Font, ShowsEveryScriptAndNoControlCharacters) {
  Font& font = Font::Named("regular");
  const int box = Ink(font.Get(U'\U0010fffd', 40));  // not in any font, so drawn as a missing letter
  for (const char32_t letter : std::u32string_view(U"éΩЖłไअשعდԱ→★"))
    EXPECT_NE(Ink(font.Get(letter, 40)), box) << std::hex << int(letter);
  // None of these has a picture, but a space still moves the pen, unlike the zero-width one.
  for (const char32_t letter : std::u32string_view(U" \n\u200b\ufe0f"))
    EXPECT_EQ(font.Get(letter, 40).texture, nullptr);
  EXPECT_GT(font.Get(U' ', 40).advance, 0);
  EXPECT_EQ(font.Get(U'\u200b', 40).advance, 0);
}

TEST(Font, KernsPairsOfLetters) {
  Font& font = Font::Named("regular");
  EXPECT_LT(font.Kerning(U'A', U'V', 100), -1);
  EXPECT_EQ(font.Kerning(U'H', U'H', 100), 0);
  EXPECT_FLOAT_EQ(font.Kerning(U'A', U'V', 50) * 2, font.Kerning(U'A', U'V', 100));
}

TEST(Font, NamesTheMissingFont) {
  try {
    Typeface::Find("Nobody's Grotesk", 80);
    FAIL();
  } catch (const corvane::Error& error) {
    EXPECT_NE(std::string(error.what()).find("Nobody's Grotesk"), std::string::npos);
  }
}

}  // namespace
}  // namespace engine
