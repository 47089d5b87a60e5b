/*
 * Turns path text into pixel coverage with FreeType. Reader parses the whole path in its
 * constructor and stores transformed points, from which DrawOutline builds an outline. Canvas
 * renders the fill and the stroke separately and keeps the higher coverage of each pixel. The
 * outline only borrows Reader's vectors, which must therefore live until the drawing is done.
 */
#include "engine/drawing/DrawOutline.h"

#include <ft2build.h>
#include FT_OUTLINE_H
#include FT_STROKER_H

#include <charconv>
#include <numbers>

#include "engine/Geometry.h"
#include "foundation/Errors.h"

namespace engine {

namespace {

/// Reads the path into a font outline, whose y axis points up.
struct Reader {
  // FreeType counts in 1/64 pixel. With 50 pixels the scale is 32, so that 100 units become 3200,
  // or 50 pixels.
  Reader(std::string_view path, const OutlinePen& pen, int pixels)
      : rest(path), scale(float(pixels) * 64 / 100), placing(pen.placing) {
    const float angle = pen.turn * std::numbers::pi_v<float> / 180;
    along = {std::cos(angle), std::sin(angle)};
    while (Skip(), !rest.empty()) Command();
  }

  void Command() {
    const char command = rest.front();
    rest.remove_prefix(1);
    switch (command) {
      case 'M':
        return Begin(Point());
      case 'L':
        return Add(Point(), FT_CURVE_TAG_ON);
      case 'Q':
        Add(Point(), FT_CURVE_TAG_CONIC);
        return Add(Point(), FT_CURVE_TAG_ON);
      case 'C':
        Add(Point(), FT_CURVE_TAG_CUBIC);
        Add(Point(), FT_CURVE_TAG_CUBIC);
        return Add(Point(), FT_CURVE_TAG_ON);
      case 'Z':
        closed = true;
        return;
      case 'O':
        return Circle();
      default:
        throw corvane::FormatError(std::string("Unknown outline command ") + command);
    }
  }

  // Four cubic curves, starting at the right. For "O 50 50 40" the first goes from (90, 50) to
  // (50, 90) with control points near (90, 72.1) and (72.1, 90).
  void Circle() {
    const Vec2 middle = Point();
    const float radius = Number(), pull = radius * 0.5523f;  // approximates a circle
    Begin(middle + Vec2{radius, 0});
    Vec2 out{radius, 0}, on{0, radius};
    for (int quarter = 0; quarter < 4; ++quarter) {
      Add(middle + out + on * (pull / radius), FT_CURVE_TAG_CUBIC);
      Add(middle + on + out * (pull / radius), FT_CURVE_TAG_CUBIC);
      // The last curve ends at the start point, which closing the contour supplies.
      if (quarter < 3) Add(middle + on, FT_CURVE_TAG_ON);
      // Turns both directions by a quarter: (r, 0) and (0, r) become (0, r) and (-r, 0).
      out = std::exchange(on, out * -1);
    }
    closed = true;
  }

  void Begin(Vec2 point) {
    starts.push_back(points.size());
    Add(point, FT_CURVE_TAG_ON);
  }
  // Turns around the centre first, then applies the placing, and finally flips y for FreeType. A
  // turn of 90 degrees moves (100, 50) to (50, 100).
  void Add(Vec2 point, int tag) {
    const Vec2 out = point - Vec2{50, 50};
    const Vec2 turned{out.x * along.x - out.y * along.y, out.x * along.y + out.y * along.x};
    const Vec2 placed = placing(turned + Vec2{50, 50});
    points.push_back({std::lround(placed.x * scale), std::lround((100 - placed.y) * scale)});
    tags.push_back(static_cast<char>(tag));
  }

  Vec2 Point() {
    const float x = Number();
    return {x, Number()};
  }
  float Number() {
    Skip();
    float number = 0;
    const auto [end, error] = std::from_chars(rest.data(), rest.data() + rest.size(), number);
    if (error != std::errc())
      throw corvane::FormatError("Expected a number in an outline at \"" + std::string(rest) + "\"");
    rest.remove_prefix(std::size_t(end - rest.data()));
    return number;
  }
  // With only blanks left, the search returns npos, and the minimum removes them all.
  void Skip() { rest.remove_prefix(std::min(rest.size(), rest.find_first_not_of(' '))); }

  std::string_view rest;
  float scale;
  Placing placing;
  Vec2 along;
  std::vector<FT_Vector> points;
  std::vector<char> tags;
  std::vector<std::size_t> starts;
  bool closed = false;
};

struct Canvas {
  explicit Canvas(int pixels) : coverage(std::size_t(pixels) * std::size_t(pixels)), pixels(pixels) {}

  /// Combines outlines so that overlapping parts are drawn only once.
  void Add(FT_Library library, FT_Outline& outline) {
    std::vector<std::uint8_t> layer(coverage.size());
    FT_Bitmap bitmap{};
    bitmap.rows = bitmap.width = static_cast<unsigned>(pixels);
    bitmap.pitch = pixels;
    bitmap.buffer = layer.data();
    bitmap.num_grays = 256;
    bitmap.pixel_mode = FT_PIXEL_MODE_GRAY;
    FT_Outline_Get_Bitmap(library, &outline, &bitmap);
    // The maximum leaves two layers of 128 at 128, where a sum would overflow the byte.
    for (std::size_t i = 0; i < layer.size(); ++i) coverage[i] = std::max(coverage[i], layer[i]);
  }

  std::vector<std::uint8_t> coverage;
  int pixels;
};

/// Each thread needs its own library.
FT_Library Library() {
  struct Owner {
    FT_Library library = nullptr;
    Owner() {
      if (FT_Init_FreeType(&library) != 0) throw corvane::Error("Cannot start the font library");
    }
    ~Owner() { FT_Done_FreeType(library); }
  };
  thread_local const Owner owner;
  return owner.library;
}

}  // namespace

std::vector<std::uint8_t> DrawOutline(std::string_view path, OutlinePen pen, int pixels) {
  const FT_Library library = Library();
  Reader read(path, pen, pixels);
  std::vector<short> ends;
  // FreeType wants the last point of each contour: parts starting at 0 and 3 of 7 points end at 2
  // and 6.
  for (std::size_t part = 1; part < read.starts.size(); ++part) ends.push_back(short(read.starts[part] - 1));
  ends.push_back(short(read.points.size() - 1));
  FT_Outline outline{short(ends.size()), short(read.points.size()), read.points.data(), read.tags.data(),
                     ends.data(),        FT_OUTLINE_HIGH_PRECISION};
  Canvas canvas(pixels);
  if (pen.fill) canvas.Add(library, outline);
  if (pen.width > 0) {
    FT_Stroker stroker = nullptr;
    FT_Stroker_New(library, &stroker);
    // Takes the radius, hence the half. The placing moves the points but does not scale the width.
    FT_Stroker_Set(stroker, std::lround(pen.width * read.scale / 2), FT_STROKER_LINECAP_ROUND,
                   FT_STROKER_LINEJOIN_ROUND, 0);
    // Open paths get round caps at their ends; closed ones get a border on either side.
    FT_Stroker_ParseOutline(stroker, &outline, !read.closed);
    FT_UInt points = 0, contours = 0;
    FT_Stroker_GetCounts(stroker, &points, &contours);
    FT_Outline line;
    FT_Outline_New(library, points, int(contours), &line);
    // FT_Outline_New sets the counts to the full size, but the export appends after them, so they
    // must start at zero.
    line.n_points = line.n_contours = 0;
    FT_Stroker_Export(stroker, &line);
    canvas.Add(library, line);
    FT_Outline_Done(library, &line);
    FT_Stroker_Done(stroker);
  }
  // A member of a local object is not moved automatically on return.
  return std::move(canvas.coverage);
}

}  // namespace engine
