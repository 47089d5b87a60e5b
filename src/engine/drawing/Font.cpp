/*
 * Provides fonts whose letters are drawn on first use and then kept. Font::Named creates each
 * SystemFont when it is first requested. Get looks up a letter by size, With picks a typeface for
 * it, and Draw puts its picture into the atlas shared by all fonts. Sizes are clamped to the range
 * from 1 to 512.
 */
#include "engine/drawing/Font.h"

#include <fontconfig/fontconfig.h>

#include "engine/drawing/GlyphAtlas.h"
#include "engine/drawing/Typeface.h"

namespace engine {

namespace {

constexpr int largestSize = 512;

/// Control characters that only affect others.
bool IsInvisible(char32_t letter) {
  // Both ends are included. A line feed, 0x0a, lies in the first range.
  static constexpr std::pair<char32_t, char32_t> ranges[] = {
      {0x00, 0x1f},     {0x7f, 0x9f},     {0xad, 0xad},     {0x200b, 0x200f},   {0x202a, 0x202e},
      {0x2060, 0x206f}, {0xfe00, 0xfe0f}, {0xfeff, 0xfeff}, {0xe0000, 0xe0fff},
  };
  return std::any_of(std::begin(ranges), std::end(ranges),
                     [letter](const auto& range) { return letter >= range.first && letter <= range.second; });
}

GlyphAtlas& Atlas() {
  static GlyphAtlas atlas;
  return atlas;
}

class SystemFont final : public Font {
 public:
  SystemFont(std::string family, int weight) : family_(std::move(family)), weight_(weight) {
    // Must stay at index 0: With falls back on it, and Ascent and LineHeight use it whatever the
    // text contains.
    typefaces_.push_back(Typeface::Find(family_, weight_));
  }

  const Glyph& Get(char32_t letter, int pixels) override {
    pixels = std::clamp(pixels, 1, largestSize);
    // The size fills the upper 32 bits of the key and the letter the lower ones. Invisible letters
    // keep the new, blank glyph without advance. The returned reference stays valid, because
    // entries are not erased and a rehash does not move them.
    const auto [known, isNew] = glyphs_.try_emplace(std::uint64_t(pixels) << 32 | letter);
    if (isNew && !IsInvisible(letter)) known->second = Draw(letter, pixels);
    return known->second;
  }

  float Kerning(char32_t left, char32_t right, int pixels) override {
    Typeface& typeface = With(left);
    if (&typeface != &With(right)) return 0;
    return typeface.Kerning(left, right) * float(std::clamp(pixels, 1, largestSize));
  }

  float Ascent(int pixels) override { return typefaces_[0]->Ascent(std::clamp(pixels, 1, largestSize)); }
  float LineHeight(int pixels) override { return typefaces_[0]->LineHeight(std::clamp(pixels, 1, largestSize)); }

 private:
  Glyph Draw(char32_t letter, int pixels) {
    const Typeface::Picture picture = With(letter).Draw(letter, pixels);
    Glyph glyph;
    glyph.offset = picture.offset;
    glyph.size = {float(picture.width), float(picture.height)};
    glyph.advance = picture.advance;
    // Letters without coverage get no texture, but keep their advance.
    if (!picture.coverage.empty()) {
      const GlyphAtlas::Place place = Atlas().Add(picture.width, picture.height, picture.coverage);
      glyph.texture = place.texture;
      glyph.uv = place.uv;
    }
    return glyph;
  }

  /// Returns the first typeface that has the character. If none has it, the font shows its replacement sign.
  Typeface& With(char32_t letter) {
    if (typefaces_[0]->Has(letter)) return *typefaces_[0];
    // Entering the first typeface beforehand also remembers a failed search, so that the system is
    // asked at most once per letter.
    const auto [known, isNew] = elsewhere_.try_emplace(letter, typefaces_[0].get());
    if (isNew) {
      const auto has = [letter](const auto& typeface) { return typeface->Has(letter); };
      // Tries typefaces loaded for other letters before asking the system.
      auto found = std::find_if(typefaces_.begin(), typefaces_.end(), has);
      if (found == typefaces_.end())
        if (auto other = Typeface::FindWith(letter, family_, weight_))
          found = typefaces_.insert(typefaces_.end(), std::move(other));
      // The pointer survives growth of the vector, which moves only the owners.
      if (found != typefaces_.end()) known->second = found->get();
    }
    return *known->second;
  }

  std::string family_;
  int weight_;
  std::vector<std::unique_ptr<Typeface>> typefaces_;
  std::unordered_map<char32_t, Typeface*> elsewhere_;
  std::unordered_map<std::uint64_t, Glyph> glyphs_;
};

}  // namespace

Font& Font::Named(std::string_view name) {
  static const struct {
    std::string_view name;
    const char* family;
    int weight;
  } fonts[] = {{"regular", "Noto Sans", FC_WEIGHT_REGULAR},
               {"bold", "Noto Sans", FC_WEIGHT_BOLD},
               {"title", "Vollkorn", FC_WEIGHT_BLACK}};
  static std::unique_ptr<Font> made[std::size(fonts)];
  std::size_t index = 0;
  for (std::size_t i = 0; i < std::size(fonts); ++i)
    if (fonts[i].name == name) index = i;
  // If the constructor throws, the slot stays empty and the next call tries again.
  if (!made[index]) made[index] = std::make_unique<SystemFont>(fonts[index].family, fonts[index].weight);
  return *made[index];
}

}  // namespace engine
