#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "content/packer/Painting.h"

namespace corvane::content {

/// Drawings and their shared parts. Each has a name, an optional size in pixels, and lines:
///
///   [lantern 256]                        default 128; 1280x720 shows the upper part of the field
///   # a comment
///   let metal #C9A24A                    a colour for the next lines; drawings that use this one can replace it
///   use flame 50 60 0.4 20 flip          another drawing: centre, size, degrees, mirrored
///   metal M20 20 L80 20 L50 90 Z         a shape with light and outline; metal+1 is lighter, metal-2 two steps darker
///   metal-1 inside M50 20 L80 20 L50 90 Z    clipped by the previous shape; "flat" has neither light nor outline
///   #1D1729 line 3 M20 20 L80 20         a line
///   amber glow 50 60 30 0.8              soft light: centre, radius and strength
///   as wings use sail 20 40              puts the line into a layer, which other drawings can use separately:
///   use moth 50 50 1 0 only wings        "only" uses one layer, "bare" everything without a layer
///   use moth 50 50 1 0 turned 5          turns the face to the right by this amount
class Drawings {
 public:
  /// Returns the names of the drawings in the text with their folder, such as "atlas-items/star". Throws FormatError if
  /// a name exists.
  std::vector<std::string> Add(std::string_view text, std::string_view folder = {});

  /// Returns all lines that affect the look of a drawing, including those of its parts. Throws FormatError if a part is
  /// missing.
  std::string Closure(std::string_view name, std::vector<std::string_view> above = {}) const;
  engine::Pixels Draw(std::string_view name) const;

  /// Returns the area of a drawing, which can exceed its field. Empty if it draws nothing.
  engine::Rect Extent(std::string_view name) const;
  /// Draws this part of the field.
  engine::Pixels DrawPart(std::string_view name, engine::Rect field, float pixelsPerUnit) const;
  /// Returns the colours chosen by a drawing and its parts as lines for another drawing. Excludes held objects.
  std::string Palette(std::string_view name) const;

 private:
  using Colors = std::map<std::string, Paint, std::less<>>;
  struct Drawing {
    int width = 128, height = 128;
    std::string lines;
  };
  /// How a drawing uses another one.
  struct Use {
    engine::Placing placing{};
    std::optional<std::string_view> only{};  ///< selected layer; empty means everything without a layer
    std::string_view layer{};                ///< layer of the whole drawing
    float turned = 0;
  };
  const Drawing& Find(std::string_view name) const;
  template <class Target>  // a Painting, or another class that accepts shapes
  void DrawInto(Target& target, std::string_view name, const Use& use, Colors colors) const;
  void Collect(std::string_view name, Colors& colors, std::string& lines) const;

  std::map<std::string, Drawing, std::less<>> drawings_;
};

}  // namespace corvane::content
