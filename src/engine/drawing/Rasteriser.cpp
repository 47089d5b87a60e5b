/*
 * Paints a draw list in software, run by run, into target_. Paint sets the texture, clip and blend
 * mode of a run, then splits its indices into quads and single triangles. PaintQuad picks the
 * simplest method that suits the shape: box, polygon or smooth tilted rectangle. All of these
 * reduce their shape to horizontal spans for PaintRow, which multiplies texture, colour and
 * coverage and blends the result. The members row_, tints_ and coverage_ are scratch space for a
 * single row, so spans must be clipped to the picture before they get there.
 */
#include "engine/drawing/Rasteriser.h"

#include "engine/drawing/Beneath.h"

namespace engine {

namespace {

constexpr Premultiplied opaqueWhite = 0xffffffff;

/// Returns the first pixel whose centre is not left of the edge.
inline int FirstPixel(float edge, int low, int high) {
  // Start and exclusive end of a span both come from here, so shapes that share an edge neither
  // overlap nor leave a gap. An edge at 2.5 gives pixel 2, whose centre lies on it, and 2.6 gives
  // pixel 3.
  if (!(edge > static_cast<float>(low))) return low;  // NaN returns `low`, too
  if (edge >= static_cast<float>(high)) return high;
  return static_cast<int>(std::ceil(edge - 0.5f));
}

/// Converts to 1/65536.
inline std::int64_t Fixed(double value) { return std::abs(value) < 1e9 ? static_cast<std::int64_t>(value * 65536) : 0; }

/// A linear function over the picture, defined by its values at three points.
struct Plane {
  double dx = 0, dy = 0, base = 0;

  Plane() = default;
  Plane(const Vertex& a, const Vertex& b, const Vertex& c, double atA, double atB, double atC) {
    const double abX = b.position.x - a.position.x, abY = b.position.y - a.position.y;
    const double acX = c.position.x - a.position.x, acY = c.position.y - a.position.y;
    const double area = abX * acY - acX * abY;
    // Points on one line define no slope. The plane then stays constant at the first value.
    if (area != 0) {
      dx = ((atB - atA) * acY - (atC - atA) * abY) / area;
      dy = ((atC - atA) * abX - (atB - atA) * acX) / area;
    }
    // The value is carried back to the picture's origin, so that AtCentre needs no reference
    // point.
    base = atA - dx * a.position.x - dy * a.position.y;
  }
  double AtCentre(int x, int y) const { return base + dx * (x + 0.5) + dy * (y + 0.5); }
};

bool Near(float a, float b) { return std::abs(a - b) < 1e-3f; }

using Corners = std::array<Vertex, 4>;

/// Returns the corners of the two triangles that start at this index. All are zero outside the run.
Corners CornersAt(std::span<const Vertex> vertices, std::span<const std::uint32_t> indices, std::size_t at) {
  // The second test catches an index that wrapped below zero. For a quad at 3, its predecessor is
  // at 3 - 6, and adding 5 to that wraps around to 2, which is less than `at`.
  if (at + 5 >= indices.size() || at + 5 < at) return {};
  // A quad has the indices a b c a c d, so its fourth corner is the last of the six.
  return {vertices[indices[at]], vertices[indices[at + 1]], vertices[indices[at + 2]], vertices[indices[at + 5]]};
}

bool Touch(const Corners& a, const Corners& b) {
  for (const Vertex& p : a)
    for (const Vertex& q : b)
      if (Near(p.position.x, q.position.x) && Near(p.position.y, q.position.y)) return true;
  return false;
}

}  // namespace

/// The colours and texture coordinates of a triangle or rectangle, in texels.
struct Rasteriser::Surface {
  // Three points suffice for a rectangle too, because PaintQuad has checked that the fourth corner
  // follows from them.
  Surface(const Bitmap* bitmap, const Vertex& a, const Vertex& b, const Vertex& c)
      : color(Premultiply(a.color)), even(a.color == b.color && a.color == c.color) {
    if (bitmap) {
      // Multiplying by the bitmap's size makes the slopes texels per pixel, which FetchTexels
      // compares with 1.
      u = Plane(a, b, c, a.uv.x * bitmap->Width(), b.uv.x * bitmap->Width(), c.uv.x * bitmap->Width());
      v = Plane(a, b, c, a.uv.y * bitmap->Height(), b.uv.y * bitmap->Height(), c.uv.y * bitmap->Height());
    }
    // The channel planes are set only for uneven colours, so FillGradient must not be used for
    // even ones.
    if (!even) {
      const Premultiplied atB = Premultiply(b.color), atC = Premultiply(c.color);
      for (int i = 0; i < 4; ++i)
        channels[i] = Plane(a, b, c, color >> i * 8 & 255, atB >> i * 8 & 255, atC >> i * 8 & 255);
    }
  }

  Premultiplied color;
  bool even;
  Plane channels[4];
  Plane u, v;
};

Rasteriser::Rasteriser(int width, int height)
    : width_(width),
      height_(height),
      target_(std::size_t(width) * std::size_t(height), opaqueBlack),
      row_(std::size_t(width)),
      tints_(std::size_t(width)),
      coverage_(std::size_t(width)) {}

void Rasteriser::Paint(const DrawList& list) {
  FillRow(target_.data(), opaqueBlack, target_.size());
  const Area all{0, 0, width_, height_};
  bool hasBeneath = false;
  const std::span vertices = list.Vertices();
  for (const DrawList::Run& run : list.Runs()) {
    bitmap_ = nullptr;
    if (run.texture == &Beneath()) {
      // The picture is taken once in each list, before the first run that needs it. Later runs
      // reuse it and do not see what was painted in between.
      if (!std::exchange(hasBeneath, true)) beneath_.Take(Picture(), {0, height_}, 0);
      bitmap_ = &beneath_;
    } else if (run.texture) {
      bitmap_ = &bitmaps_.Get(*run.texture, run.level, [&run](const Pixels& pixels, Texture::Rows rows, Bitmap& copy) {
        copy.Take(pixels, rows, run.level);
      });
    }
    clip_ = all;
    // An empty clip means no clipping. Others follow the same rule of centres as edges: a clip
    // from 10.5 starts with pixel 10, one from 10.6 with pixel 11.
    if (!run.clip.IsEmpty())
      clip_ = {FirstPixel(run.clip.x, 0, width_), FirstPixel(run.clip.y, 0, height_),
               FirstPixel(run.clip.Right(), 0, width_), FirstPixel(run.clip.Top(), 0, height_)};
    blend_ = run.blend;

    const std::span indices = list.Indices().subspan(run.firstIndex, run.indexCount);
    // One or two indices left over at the end form no triangle and are ignored.
    for (std::size_t i = 0; i + 2 < indices.size();) {
      const Vertex &a = vertices[indices[i]], &b = vertices[indices[i + 1]], &c = vertices[indices[i + 2]];
      // Two triangles that share the diagonal from a to c are painted as one quad.
      if (i + 5 < indices.size() && indices[i + 3] == indices[i] && indices[i + 4] == indices[i + 2]) {
        PaintQuad(vertices, indices, i);
        i += 6;
      } else {
        const Vertex corners[] = {a, b, c};
        PaintPolygon(corners, Surface(bitmap_, a, b, c));
        i += 3;
      }
    }
  }
  bitmaps_.EndFrame(true);
}

void Rasteriser::PaintQuad(std::span<const Vertex> vertices, std::span<const std::uint32_t> indices, std::size_t at) {
  const Corners corners = CornersAt(vertices, indices, at);
  const auto& [a, b, c, d] = corners;
  // In a parallelogram both diagonals have the same middle, so a + c equals b + d. If this also
  // holds for texture coordinates and colours, one surface describes both triangles.
  const auto agree = [&](Vec2 Vertex::*part) {
    const Vec2 one = a.*part + c.*part, other = b.*part + d.*part;
    return Near(one.x, other.x) && Near(one.y, other.y);
  };
  const auto colorsAgree = [&](std::uint8_t Color::*part) {
    return a.color.*part + c.color.*part == b.color.*part + d.color.*part;
  };
  if (!agree(&Vertex::position) || !agree(&Vertex::uv) || !colorsAgree(&Color::r) || !colorsAgree(&Color::g) ||
      !colorsAgree(&Color::b) || !colorsAgree(&Color::a)) {
    // Otherwise each half gets planes of its own, and its edges stay hard.
    PaintPolygon(std::span(corners).first(3), Surface(bitmap_, a, b, c));
    const Vertex rest[] = {a, c, d};
    PaintPolygon(rest, Surface(bitmap_, a, c, d));
    return;
  }
  const Surface surface(bitmap_, a, b, d);
  // Tilted quads are compared with the six indices before and after them in the same run. A shared
  // corner, as between the parts of a rotated strip, selects hard edges.
  const Vec2 side = b.position - a.position;
  if (Near(side.x, 0) || Near(side.y, 0))
    PaintBox(a.position, c.position, surface);
  else if (Touch(corners, CornersAt(vertices, indices, at - 6)) || Touch(corners, CornersAt(vertices, indices, at + 6)))
    PaintPolygon(corners, surface);  // smooth edges would leave gaps between neighbours
  else
    PaintTilted(corners, surface);
}

void Rasteriser::PaintBox(Vec2 corner, Vec2 opposite, const Surface& surface) {
  // Mirrored rectangles have their corners in another order, hence the minimum and maximum. The
  // surface still maps the texture the right way round.
  const int left = FirstPixel(std::min(corner.x, opposite.x), clip_.left, clip_.right);
  const int right = FirstPixel(std::max(corner.x, opposite.x), clip_.left, clip_.right);
  const int end = FirstPixel(std::max(corner.y, opposite.y), clip_.top, clip_.bottom);
  for (int y = FirstPixel(std::min(corner.y, opposite.y), clip_.top, clip_.bottom); y < end && left < right; ++y)
    PaintRow(surface, y, left, right, nullptr);
}

// The corners must form a convex outline in either direction, because each row is filled from its
// leftmost to its rightmost crossing.
void Rasteriser::PaintPolygon(std::span<const Vertex> corners, const Surface& surface) {
  float top = corners[0].position.y, bottom = top;
  for (const Vertex& corner : corners) {
    top = std::min(top, corner.position.y);
    bottom = std::max(bottom, corner.position.y);
  }
  const int end = FirstPixel(bottom, clip_.top, clip_.bottom);
  for (int y = FirstPixel(top, clip_.top, clip_.bottom); y < end; ++y) {
    const float centre = static_cast<float>(y) + 0.5f;
    // The limits start out reversed, so a row without crossings stays empty.
    int left = clip_.right, right = clip_.left;
    for (std::size_t i = 0; i < corners.size(); ++i) {
      Vec2 from = corners[i].position, to = corners[(i + 1) % corners.size()].position;
      if (from.y > to.y) std::swap(from, to);  // so that neighbours calculate a shared edge identically
      // The lower end is exclusive, so a corner between two edges counts once. Horizontal edges
      // always fail this test, which also avoids a division by zero below.
      if (centre < from.y || centre >= to.y) continue;
      const float x = from.x + (centre - from.y) * (to.x - from.x) / (to.y - from.y);
      const int pixel = FirstPixel(x, clip_.left, clip_.right);
      left = std::min(left, pixel);
      right = std::max(right, pixel);
    }
    if (left < right) PaintRow(surface, y, left, right, nullptr);
  }
}

void Rasteriser::PaintTilted(std::span<const Vertex, 4> corners, const Surface& surface) {
  // The coverage of a pixel depends on the distance of its centre from the edges, along both directions.
  const Vertex &a = corners[0], &b = corners[1], &d = corners[3];
  // The first plane is 0 along the edge from a to d and 1 at b, the second is 0 along the edge
  // from a to b and 1 at d.
  const Plane across[] = {{a, b, d, 0, 1, 0}, {a, b, d, 0, 0, 1}};
  double pixels[2];
  // The inverse of the slope is the distance between opposite edges in pixels. If b is at (6, 8)
  // and d at (-8, 6) from a, the first slope is (0.06, 0.08) with length 0.1, so the distance is
  // 10.
  for (int i = 0; i < 2; ++i) pixels[i] = 1 / std::hypot(across[i].dx, across[i].dy);
  if (!std::isfinite(pixels[0]) || !std::isfinite(pixels[1])) return;  // the area is empty
  const bool isThin = std::min(pixels[0], pixels[1]) < 1;              // true if it contains no complete pixel

  Vec2 low = a.position, high = low;
  for (const Vertex& corner : corners) {
    low = {std::min(low.x, corner.position.x), std::min(low.y, corner.position.y)};
    high = {std::max(high.x, corner.position.x), std::max(high.y, corner.position.y)};
  }
  // Smooth edges reach half a pixel outwards, which moves a right-angled corner by about 0.71
  // pixels. A margin of 1 contains that.
  const int left = FirstPixel(low.x - 1, clip_.left, clip_.right);
  const int right = FirstPixel(high.x + 1, clip_.left, clip_.right);
  const int end = FirstPixel(high.y + 1, clip_.top, clip_.bottom);
  for (int y = FirstPixel(low.y - 1, clip_.top, clip_.bottom); y < end; ++y) {
    // The part of the row that the rectangle touches, and the part with fully covered pixels.
    double from = left, to = right, wholeFrom = left, wholeTo = isThin ? left : right;
    float inside[2], step[2];
    for (int i = 0; i < 2; ++i) {
      // `at` is the distance from the edge in pixels at column 0, and `more` is its change from
      // one column to the next.
      const double at = across[i].AtCentre(0, y) * pixels[i], more = across[i].dx * pixels[i];
      // Solves for the columns that are at least `margin` inside both edges. With at = -3, more =
      // 0.6 and a width of 10, a margin of -0.5 gives 4.17 to 22.5, thus pixels 5 to 22. A margin
      // of 0.5 gives 5.83 to 20.83, thus 6 to 19 as complete pixels. The order of the two
      // solutions depends on the sign of `more`.
      const auto narrow = [&](double& from, double& to, double margin) {
        const double one = (margin - at) / more, other = (pixels[i] - margin - at) / more;
        from = std::max(from, std::min(one, other));
        to = std::min(to, std::max(one, other));
      };
      narrow(from, to, -0.5);
      if (!isThin) narrow(wholeFrom, wholeTo, 0.5);
      inside[i] = static_cast<float>(at);
      step[i] = static_cast<float>(more);
    }
    if (!(from < to)) continue;
    const int first = static_cast<int>(std::ceil(from)), last = std::min(static_cast<int>(to) + 1, right);
    // Without complete pixels both limits become `last`, so the first call of `cover` handles the
    // entire row and the second nothing.
    const int whole = wholeFrom < wholeTo ? std::min(static_cast<int>(std::ceil(wholeFrom)), last) : last;
    const int wholeEnd = wholeFrom < wholeTo ? std::max(static_cast<int>(wholeTo), whole) : last;
    const auto cover = [&](int x, int end) {
      for (; x < end; ++x) {
        float covered = 255;
        for (int i = 0; i < 2; ++i) {
          const float one = inside[i] + step[i] * static_cast<float>(x), other = static_cast<float>(pixels[i]) - one;
          // This is the overlap of a pixel with the strip between two edges. A centre on one edge
          // of a wide strip gives 0.5 + 1 - 1 = 0.5. In the middle of a strip 0.4 wide it gives
          // 0.7 + 0.7 - 1 = 0.4, so thin lines become fainter instead of breaking up.
          covered *= std::max(0.0f, std::clamp(one + 0.5f, 0.0f, 1.0f) + std::clamp(other + 0.5f, 0.0f, 1.0f) - 1);
        }
        // The multiplication repeats the byte in all channels: 128 becomes 0x80808080.
        coverage_[static_cast<std::size_t>(x)] = static_cast<Premultiplied>(covered + 0.5f) * 0x01010101;
      }
    };
    cover(first, whole);
    if (whole < wholeEnd) FillRow(coverage_.data() + whole, opaqueWhite, static_cast<std::size_t>(wholeEnd - whole));
    cover(wholeEnd, last);
    // PaintRow counts coverage from the start of the span, not of the row.
    if (first < last) PaintRow(surface, y, first, last, coverage_.data() + first);
  }
}

void Rasteriser::PaintRow(const Surface& surface, int y, int left, int right, const Premultiplied* coverage) {
  const int count = right - left;
  Premultiplied* const target = target_.data() + std::size_t(y) * std::size_t(width_) + left;
  // An opaque plain colour hides what is below, so it can overwrite the row without blending.
  // Alpha is the highest byte, which lets one comparison test it.
  if (!bitmap_ && surface.even && surface.color >= opaqueBlack && blend_ == Blend::Normal && !coverage) {
    FillRow(target, surface.color, std::size_t(count));
    return;
  }

  // Uses the texture, the colours, or their product.
  const Premultiplied* colors = bitmap_ ? FetchTexels(surface, y, left, count) : nullptr;
  // Multiplying by opaque white changes nothing, so in that case the texels are used directly.
  if (!colors || !surface.even || surface.color != opaqueWhite) {
    if (surface.even)
      FillRow(tints_.data(), surface.color, std::size_t(count));
    else
      FillGradient(surface, y, left, count);
    if (colors) TintRow(tints_.data(), colors, tints_.data(), count);
    colors = tints_.data();
  }
  if (coverage) {
    // Premultiplied colours are faded by scaling all channels alike. `colors` may already point to
    // row_, which is then changed in place.
    TintRow(row_.data(), colors, coverage, count);
    colors = row_.data();
  }
  BlendRow(target, colors, count, blend_);
}

void Rasteriser::FillGradient(const Surface& surface, int y, int left, int count) {
  // The channels are combined by OR, so the row must start at zero.
  std::fill_n(tints_.data(), count, 0);
  for (int channel = 0; channel < 4; ++channel) {
    const std::int64_t step = Fixed(surface.channels[channel].dx);
    // Fixed-point steps replace a calculation for each pixel. The added 0.5 rounds: 99.6 becomes
    // 100.1 and then 100.
    std::int64_t value = Fixed(surface.channels[channel].AtCentre(left, y) + 0.5);
    // Smooth edges include pixels whose centres lie outside the corners, where a plane can leave 0
    // to 255. Without the clamp such a value would spill into other channels.
    for (int x = 0; x < count; ++x, value += step)
      tints_[std::size_t(x)] |= static_cast<Premultiplied>(std::clamp<std::int64_t>(value >> 16, 0, 255))
                                << channel * 8;
  }
}

/// Returns the texture's colours for a row of pixels. Copies texels if they match pixels exactly, otherwise
/// interpolates.
const Premultiplied* Rasteriser::FetchTexels(const Surface& surface, int y, int left, int count) {
  // The centre of a texel is its position. The small offset compensates for rounding errors.
  const std::int64_t u = Fixed(surface.u.AtCentre(left, y) - 0.5 + 1.0 / 512);
  const std::int64_t v = Fixed(surface.v.AtCentre(left, y) - 0.5 + 1.0 / 512);
  const std::int64_t stepU = Fixed(surface.u.dx), stepV = Fixed(surface.v.dx);
  // Texels meet pixels if u grows by 1, v stays constant and both fractions are below 1/256. A
  // position of 10.5 becomes 10 + 128/65536, so errors of almost 128/65536 in either direction
  // still pass.
  const bool meet = std::abs(stepU - 65536) < 2 && std::abs(stepV) < 2 && (u & 0xff00) == 0 && (v & 0xff00) == 0;
  // Direct copying also needs the whole span to lie within the bitmap. The result then points into
  // the bitmap, otherwise to row_, which the next row overwrites.
  if (meet && u >= 0 && v >= 0 && (u >> 16) + count <= bitmap_->Width() && v >> 16 < bitmap_->Height())
    return bitmap_->Row(static_cast<int>(v >> 16)) + (u >> 16);
  SampleRow(row_.data(), *bitmap_, u, v, stepU, stepV, count);
  return row_.data();
}

// Paint also calls this between runs, and then gets what has been drawn so far.
Pixels Rasteriser::Picture() const {
  Pixels picture{width_, height_, {}};
  picture.data.resize(target_.size() * 4);
  // The picture is opaque, so colours need no conversion.
  std::memcpy(picture.data.data(), target_.data(), picture.data.size());
  return picture;
}

}  // namespace engine
