#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "content/packer/Painting.h"

namespace corvane::content {

/// Drawings and the parts that they share. Each has a name, a size in pixels and lines:
///
///   [lantern 256]                        128 where it says nothing; 1280x720 shows the upper part of the field
///   # of brass
///   let metal #C9A24A                    a colour for the lines below, unless whoever uses the part chose one
///   use flame 50 60 0.4 20 flip          another part: where its middle goes, size, degrees, mirrored
///   metal M20 20 L80 20 L50 90 Z         a shape with light and edge; metal+1 is lighter, metal-2 two steps darker
///   metal-1 inside M50 20 L80 20 L50 90 Z    only within the shape before it; "flat" is without light and edge
///   #1D1729 line 3 M20 20 L80 20         a line
///   amber glow 50 60 30 0.8              soft light: its middle, radius and strength
///   as wings use sail 20 40              belongs to a layer, which those who use the drawing can have alone:
///   use moth 50 50 1 0 only wings        or with "bare" only what belongs to none
///   use moth 50 50 1 0 turned 5          the face looks to the right, its features moved by so much
class Drawings {
 public:
  /// Returns the names of those that the text holds, behind that of their folder: "atlas-items/star". Throws
  /// FormatError when there is one of that name already.
  std::vector<std::string> Add(std::string_view text, std::string_view folder = {});

  /// All lines that a drawing consists of, with its parts: what has to change for it to look different. Throws
  /// FormatError when a part is missing.
  std::string Closure(std::string_view name, std::vector<std::string_view> above = {}) const;
  engine::Pixels Draw(std::string_view name) const;

  /// What a drawing covers of its field, and beyond it; empty when that is nothing.
  engine::Rect Extent(std::string_view name) const;
  /// That part of the field, with so many pixels for each of its units.
  engine::Pixels DrawPart(std::string_view name, engine::Rect field, float pixelsPerUnit) const;
  /// The colours that a drawing and those it uses choose, as lines for another one. What is held has its own.
  std::string Palette(std::string_view name) const;

 private:
  using Colors = std::map<std::string, Paint, std::less<>>;
  struct Drawing {
    int width = 128, height = 128;
    std::string lines;
  };
  /// How a drawing is used by another one.
  struct Use {
    engine::Placing placing{};
    std::optional<std::string_view> only{};  ///< the layer that is wanted; empty: what belongs to none
    std::string_view layer{};                ///< to which all of it belongs
    float turned = 0;
  };
  const Drawing& Find(std::string_view name) const;
  template <class Target>  // a Painting, or what else can be told of shapes
  void DrawInto(Target& target, std::string_view name, const Use& use, Colors colors) const;
  void Collect(std::string_view name, Colors& colors, std::string& lines) const;

  std::map<std::string, Drawing, std::less<>> drawings_;
};

}  // namespace corvane::content
