#include "engine/drawing/Typeface.h"

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb-ot.h>
#include <hb.h>

#include "foundation/Errors.h"

namespace engine {

namespace {

using Pattern = std::unique_ptr<FcPattern, decltype(&FcPatternDestroy)>;

Pattern Match(const std::string& family, int weight, const FcCharSet* letters) {
  static const struct FontList {
    ~FontList() { FcFini(); }
  } loadedOnFirstUse;
  const Pattern wanted(FcPatternCreate(), FcPatternDestroy);
  FcPatternAddString(wanted.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>(family.c_str()));
  FcPatternAddInteger(wanted.get(), FC_WEIGHT, weight);
  FcPatternAddInteger(wanted.get(), FC_SLANT, FC_SLANT_ROMAN);
  FcPatternAddBool(wanted.get(), FC_SCALABLE, FcTrue);
  FcPatternAddBool(wanted.get(), FC_COLOR, FcFalse);
  if (letters) FcPatternAddCharSet(wanted.get(), FC_CHARSET, letters);
  FcConfigSubstitute(nullptr, wanted.get(), FcMatchPattern);
  FcDefaultSubstitute(wanted.get());
  FcResult result;
  return Pattern(FcFontMatch(nullptr, wanted.get(), &result), FcPatternDestroy);
}

std::string Text(const Pattern& pattern, const char* object) {
  FcChar8* text = nullptr;
  if (!pattern || FcPatternGetString(pattern.get(), object, 0, &text) != FcResultMatch) return {};
  return reinterpret_cast<const char*>(text);
}

int FaceIndex(const Pattern& pattern) {
  int index = 0;
  FcPatternGetInteger(pattern.get(), FC_INDEX, 0, &index);
  return index;
}

/// Shapes a few letters without ligatures and with figures of equal height.
struct Shaped {
  Shaped(hb_font_t* font, std::span<const char32_t> letters) : buffer(hb_buffer_create(), hb_buffer_destroy) {
    for (const char32_t letter : letters) hb_buffer_add(buffer.get(), letter, 0);
    hb_buffer_set_content_type(buffer.get(), HB_BUFFER_CONTENT_TYPE_UNICODE);
    hb_buffer_guess_segment_properties(buffer.get());
    forward = HB_DIRECTION_IS_FORWARD(hb_buffer_get_direction(buffer.get()));
    const hb_feature_t features[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, HB_FEATURE_GLOBAL_END},
                                     {HB_TAG('l', 'n', 'u', 'm'), 1, 0, HB_FEATURE_GLOBAL_END}};
    hb_shape(font, buffer.get(), features, std::size(features));
    unsigned count = 0;
    const hb_glyph_info_t* const infos = hb_buffer_get_glyph_infos(buffer.get(), &count);
    glyphs = {infos, count};
    places = {hb_buffer_get_glyph_positions(buffer.get(), &count), count};
  }
  std::unique_ptr<hb_buffer_t, decltype(&hb_buffer_destroy)> buffer;
  std::span<const hb_glyph_info_t> glyphs;
  std::span<const hb_glyph_position_t> places;
  bool forward;
};

FT_Library Library() {
  static const FT_Library library = [] {
    FT_Library made = nullptr;
    if (FT_Init_FreeType(&made) != 0) throw corvane::Error("Cannot start the font library");
    return made;
  }();
  return library;
}

}  // namespace

std::unique_ptr<Typeface> Typeface::Find(const std::string& family, int weight) {
  const Pattern found = Match(family, weight, nullptr);
  // Fontconfig returns another family if this one is missing.
  if (Text(found, FC_FAMILY) != family) throw corvane::Error("The font \"" + family + "\" is not installed");
  return std::unique_ptr<Typeface>(new Typeface(Text(found, FC_FILE), FaceIndex(found)));
}

std::unique_ptr<Typeface> Typeface::FindWith(char32_t letter, const std::string& family, int weight) {
  const std::unique_ptr<FcCharSet, decltype(&FcCharSetDestroy)> letters(FcCharSetCreate(), FcCharSetDestroy);
  FcCharSetAddChar(letters.get(), letter);
  const Pattern found = Match(family, weight, letters.get());
  const std::string path = Text(found, FC_FILE);
  if (path.empty()) return nullptr;
  std::unique_ptr<Typeface> typeface(new Typeface(path, FaceIndex(found)));
  return typeface->Has(letter) ? std::move(typeface) : nullptr;
}

Typeface::Typeface(const std::string& path, int index) {
  if (FT_New_Face(Library(), path.c_str(), index, &face_) != 0)
    throw corvane::Error("The font file " + path + " is damaged");
  hb_blob_t* const file = hb_blob_create_from_file(path.c_str());
  hb_face_t* const face = hb_face_create(file, static_cast<unsigned>(index));
  shaper_ = hb_font_create(face);
  hb_face_destroy(face);
  hb_blob_destroy(file);
}

Typeface::~Typeface() {
  hb_font_destroy(shaper_);
  FT_Done_Face(face_);
}

bool Typeface::Has(char32_t letter) const { return FT_Get_Char_Index(face_, letter) != 0; }

void Typeface::SetSize(int pixels) {
  if (pixels == size_) return;
  FT_Set_Pixel_Sizes(face_, 0, static_cast<FT_UInt>(pixels));
  size_ = pixels;
}

Typeface::Picture Typeface::Draw(char32_t letter, int pixels) {
  SetSize(pixels);
  // Light hinting aligns strokes to pixel rows and keeps the widths.
  if (FT_Load_Glyph(face_, GlyphOf(letter), FT_LOAD_RENDER | FT_LOAD_TARGET_LIGHT) != 0) return {};
  const FT_GlyphSlot glyph = face_->glyph;
  const FT_Bitmap& bitmap = glyph->bitmap;
  Picture picture;
  picture.width = static_cast<int>(bitmap.width);
  picture.height = static_cast<int>(bitmap.rows);
  picture.offset = {float(glyph->bitmap_left), float(glyph->bitmap_top)};
  picture.advance = float(glyph->linearHoriAdvance) / 65536;
  for (int y = 0; y < picture.height; ++y) {
    const std::uint8_t* const row = bitmap.buffer + y * bitmap.pitch;
    picture.coverage.insert(picture.coverage.end(), row, row + picture.width);
  }
  return picture;
}

float Typeface::Kerning(char32_t left, char32_t right) {
  const auto [known, isNew] = kerning_.try_emplace(std::uint64_t{left} << 32 | right, 0.0f);
  if (isNew) {
    // Kerning is the width of the first letter in the pair minus its width alone.
    const char32_t pair[] = {left, right};
    const Shaped shaped(shaper_, pair);
    if (shaped.glyphs.size() == 2 && shaped.forward) {
      const int alone = hb_font_get_glyph_h_advance(shaper_, shaped.glyphs[0].codepoint);
      known->second = float(shaped.places[0].x_advance - alone) / float(hb_face_get_upem(hb_font_get_face(shaper_)));
    }
  }
  return known->second;
}

std::uint32_t Typeface::GlyphOf(char32_t letter) {
  const Shaped shaped(shaper_, {&letter, 1});
  return shaped.glyphs.size() == 1 ? shaped.glyphs[0].codepoint : FT_Get_Char_Index(face_, letter);
}

float Typeface::Ascent(int pixels) {
  SetSize(pixels);
  return float(face_->size->metrics.ascender) / 64;
}

float Typeface::LineHeight(int pixels) {
  SetSize(pixels);
  return float(face_->size->metrics.height) / 64;
}

}  // namespace engine
