#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/Geometry.h"

struct FT_FaceRec_;
struct hb_font_t;

namespace engine {

/// A font file of the system.
class Typeface {
 public:
  /// Throws Error if the system has no such font.
  static std::unique_ptr<Typeface> Find(const std::string& family, int weight);
  /// Returns the closest font that has the letter, or null.
  static std::unique_ptr<Typeface> FindWith(char32_t letter, const std::string& family, int weight);
  ~Typeface();

  bool Has(char32_t letter) const;

  struct Picture {
    int width = 0;
    int height = 0;
    std::vector<std::uint8_t> coverage;  ///< one byte per pixel, with rows from the top
    Vec2 offset;                         ///< from the pen to the upper left corner; y points up
    float advance = 0;
  };
  Picture Draw(char32_t letter, int pixels);
  /// Relative to the font size.
  float Kerning(char32_t left, char32_t right);
  float Ascent(int pixels);
  float LineHeight(int pixels);

 private:
  Typeface(const std::string& path, int index);
  void SetSize(int pixels);
  std::uint32_t GlyphOf(char32_t letter);

  FT_FaceRec_* face_ = nullptr;
  hb_font_t* shaper_ = nullptr;
  int size_ = 0;
  std::unordered_map<std::uint64_t, float> kerning_;
};

}  // namespace engine
