#pragma once

#include <map>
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
class Drawings {
 public:
  /// Returns the names of those that the text holds, behind that of their folder: "atlas-items/star". Throws
  /// FormatError when there is one of that name already.
  std::vector<std::string> Add(std::string_view text, std::string_view folder = {});

  /// All lines that a drawing consists of, with its parts: what has to change for it to look different. Throws
  /// FormatError when a part is missing.
  std::string Closure(std::string_view name, std::vector<std::string_view> above = {}) const;
  engine::Pixels Draw(std::string_view name) const;

 private:
  using Colors = std::map<std::string, Paint, std::less<>>;
  struct Drawing {
    int width = 128, height = 128;
    std::string lines;
  };
  const Drawing& Find(std::string_view name) const;
  void DrawInto(Painting& painting, std::string_view name, const engine::Placing& placing, Colors colors) const;

  std::map<std::string, Drawing, std::less<>> drawings_;
};

}  // namespace corvane::content
