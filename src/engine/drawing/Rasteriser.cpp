#include "engine/drawing/Rasteriser.h"

#include <bit>

namespace engine {

namespace {

constexpr Premultiplied opaqueBlack = 0xff000000, opaqueWhite = 0xffffffff;

// The four channels of a pixel, with room for a product of two.
using Bytes [[gnu::vector_size(4)]] = std::uint8_t;
using Channels [[gnu::vector_size(8)]] = std::uint16_t;

inline Channels Split(Premultiplied color) { return __builtin_convertvector(std::bit_cast<Bytes>(color), Channels); }
inline Premultiplied Joined(Channels channels) {
  return std::bit_cast<Premultiplied>(__builtin_convertvector(channels, Bytes));
}
inline Channels All(std::uint32_t value) { return Channels{} + static_cast<std::uint16_t>(value); }

/// a * b / 255, rounded.
inline Channels Times(Channels a, Channels b) {
  const Channels product = a * b + 128;
  return (product + (product >> 8)) >> 8;
}

/// From a to b by weight / 256.
inline Channels Mixed(Channels a, Channels b, std::uint32_t weight) {
  return (a * All(256 - weight) + b * All(weight)) >> 8;
}

void BlendRow(Premultiplied* target, const Premultiplied* colors, int count, Blend blend) {
  if (blend == Blend::Add) {
    for (int i = 0; i < count; ++i) {
      if (colors[i] == 0) continue;
      const Channels sum = Split(target[i]) + Split(colors[i]);
      target[i] = Joined(sum > 255 ? All(255) : sum) | opaqueBlack;
    }
    return;
  }
  for (int i = 0; i < count; ++i) {
    const std::uint32_t alpha = colors[i] >> 24;
    if (alpha == 255)
      target[i] = colors[i];
    else if (alpha != 0)
      target[i] = colors[i] + Joined(Times(Split(target[i]), All(255 - alpha)));
  }
}

/// The first pixel whose centre is not left of the edge.
inline int FirstPixel(float edge, int low, int high) {
  if (!(edge > static_cast<float>(low))) return low;  // also what is no number
  if (edge >= static_cast<float>(high)) return high;
  return static_cast<int>(std::ceil(edge - 0.5f));
}

/// In 65536ths.
inline std::int64_t Fixed(double value) { return std::abs(value) < 1e9 ? static_cast<std::int64_t>(value * 65536) : 0; }

/// A value that changes evenly over the picture, known at three points.
struct Plane {
  double dx = 0, dy = 0, base = 0;

  Plane() = default;
  Plane(const Vertex& a, const Vertex& b, const Vertex& c, double atA, double atB, double atC) {
    const double abX = b.position.x - a.position.x, abY = b.position.y - a.position.y;
    const double acX = c.position.x - a.position.x, acY = c.position.y - a.position.y;
    const double area = abX * acY - acX * abY;
    if (area != 0) {
      dx = ((atB - atA) * acY - (atC - atA) * abY) / area;
      dy = ((atC - atA) * abX - (atB - atA) * acX) / area;
    }
    base = atA - dx * a.position.x - dy * a.position.y;
  }
  double AtCentre(int x, int y) const { return base + dx * (x + 0.5) + dy * (y + 0.5); }
};

bool Near(float a, float b) { return std::abs(a - b) < 1e-3f; }

}  // namespace

Premultiplied Premultiply(Color color) {
  const Premultiplied opaque = color.r | color.g << 8 | color.b << 16 | opaqueBlack;
  return Joined(Times(Split(opaque), All(color.a)));
}

void Premultiply(const Pixels& from, Texture::Rows rows, std::vector<Premultiplied>& to) {
  to.resize(std::size_t(from.width) * std::size_t(from.height));
  for (std::size_t i = std::size_t(from.width) * std::size_t(rows.first);
       i < std::size_t(from.width) * std::size_t(rows.end); ++i) {
    const std::uint8_t* const byte = &from.data[i * 4];
    to[i] = Premultiply({byte[0], byte[1], byte[2], byte[3]});
  }
}

/// How the inside of a triangle or rectangle looks: its colour, and where in the texture it lies, in texels.
struct Rasteriser::Surface {
  Surface(const Bitmap* bitmap, const Vertex& a, const Vertex& b, const Vertex& c)
      : color(Premultiply(a.color)), even(a.color == b.color && a.color == c.color) {
    if (bitmap) {
      u = Plane(a, b, c, a.uv.x * bitmap->width, b.uv.x * bitmap->width, c.uv.x * bitmap->width);
      v = Plane(a, b, c, a.uv.y * bitmap->height, b.uv.y * bitmap->height, c.uv.y * bitmap->height);
    }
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
      coverage_(std::size_t(width)) {}

void Rasteriser::Paint(const DrawList& list) {
  std::fill(target_.begin(), target_.end(), opaqueBlack);
  const Area all{0, 0, width_, height_};
  const std::span vertices = list.Vertices();
  for (const DrawList::Run& run : list.Runs()) {
    bitmap_ = nullptr;
    if (run.texture)
      bitmap_ = &bitmaps_.Get(*run.texture, [](const Pixels& pixels, Texture::Rows rows, Bitmap& copy) {
        copy.width = pixels.width;
        copy.height = pixels.height;
        Premultiply(pixels, rows, copy.pixels);
      });
    clip_ = all;
    if (!run.clip.IsEmpty())
      clip_ = {FirstPixel(run.clip.x, 0, width_), FirstPixel(run.clip.y, 0, height_),
               FirstPixel(run.clip.Right(), 0, width_), FirstPixel(run.clip.Top(), 0, height_)};
    blend_ = run.blend;

    const std::span indices = list.Indices().subspan(run.firstIndex, run.indexCount);
    for (std::size_t i = 0; i + 2 < indices.size();) {
      const Vertex &a = vertices[indices[i]], &b = vertices[indices[i + 1]], &c = vertices[indices[i + 2]];
      if (i + 5 < indices.size() && indices[i + 3] == indices[i] && indices[i + 4] == indices[i + 2]) {
        PaintQuad(a, b, c, vertices[indices[i + 5]]);
        i += 6;
      } else {
        const Vertex corners[] = {a, b, c};
        PaintPolygon(corners, Surface(bitmap_, a, b, c));
        i += 3;
      }
    }
  }
  bitmaps_.EndFrame();
}

void Rasteriser::PaintQuad(const Vertex& a, const Vertex& b, const Vertex& c, const Vertex& d) {
  const Vertex corners[] = {a, b, c, d};
  const auto agree = [&](Vec2 Vertex::*part) {
    const Vec2 one = a.*part + c.*part, other = b.*part + d.*part;
    return Near(one.x, other.x) && Near(one.y, other.y);
  };
  const auto colorsAgree = [&](std::uint8_t Color::*part) {
    return a.color.*part + c.color.*part == b.color.*part + d.color.*part;
  };
  if (!agree(&Vertex::position) || !agree(&Vertex::uv) || !colorsAgree(&Color::r) || !colorsAgree(&Color::g) ||
      !colorsAgree(&Color::b) || !colorsAgree(&Color::a)) {
    PaintPolygon(std::span(corners).first(3), Surface(bitmap_, a, b, c));
    const Vertex rest[] = {a, c, d};
    PaintPolygon(rest, Surface(bitmap_, a, c, d));
    return;
  }
  const Surface surface(bitmap_, a, b, d);
  const Vec2 side = b.position - a.position;
  if (Near(side.x, 0) || Near(side.y, 0))
    PaintPolygon(corners, surface);
  else
    PaintTilted(corners, surface);
}

void Rasteriser::PaintPolygon(std::span<const Vertex> corners, const Surface& surface) {
  float top = corners[0].position.y, bottom = top;
  for (const Vertex& corner : corners) {
    top = std::min(top, corner.position.y);
    bottom = std::max(bottom, corner.position.y);
  }
  const int end = FirstPixel(bottom, clip_.top, clip_.bottom);
  for (int y = FirstPixel(top, clip_.top, clip_.bottom); y < end; ++y) {
    const float centre = static_cast<float>(y) + 0.5f;
    int left = clip_.right, right = clip_.left;
    for (std::size_t i = 0; i < corners.size(); ++i) {
      Vec2 from = corners[i].position, to = corners[(i + 1) % corners.size()].position;
      if (from.y > to.y) std::swap(from, to);  // neighbours compute a shared edge alike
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
  // Along each of its two directions the rectangle covers a pixel by how far the pixel's centre lies inside.
  const Vertex &a = corners[0], &b = corners[1], &d = corners[3];
  const Plane across[] = {{a, b, d, 0, 1, 0}, {a, b, d, 0, 0, 1}};
  double pixels[2];
  for (int i = 0; i < 2; ++i) pixels[i] = 1 / std::hypot(across[i].dx, across[i].dy);

  Vec2 low = a.position, high = low;
  for (const Vertex& corner : corners) {
    low = {std::min(low.x, corner.position.x), std::min(low.y, corner.position.y)};
    high = {std::max(high.x, corner.position.x), std::max(high.y, corner.position.y)};
  }
  const int left = FirstPixel(low.x - 1, clip_.left, clip_.right);
  const int right = FirstPixel(high.x + 1, clip_.left, clip_.right);
  const int end = FirstPixel(high.y + 1, clip_.top, clip_.bottom);
  for (int y = FirstPixel(low.y - 1, clip_.top, clip_.bottom); y < end; ++y) {
    int first = right, last = left;
    for (int x = left; x < right; ++x) {
      double covered = 1;
      for (int i = 0; i < 2; ++i) {
        const double inside = across[i].AtCentre(x, y) * pixels[i];
        covered *=
            std::max(0.0, std::clamp(inside + 0.5, 0.0, 1.0) + std::clamp(pixels[i] - inside + 0.5, 0.0, 1.0) - 1);
      }
      coverage_[static_cast<std::size_t>(x)] = static_cast<std::uint8_t>(covered * 255 + 0.5);
      if (covered > 0) first = std::min(first, x), last = x + 1;
    }
    if (first < last) PaintRow(surface, y, first, last, coverage_.data() + first);
  }
}

void Rasteriser::PaintRow(const Surface& surface, int y, int left, int right, const std::uint8_t* coverage) {
  const int count = right - left;
  Premultiplied* const target = target_.data() + std::size_t(y) * std::size_t(width_) + left;
  if (!bitmap_ && surface.even && surface.color >= opaqueBlack && blend_ == Blend::Normal && !coverage) {
    std::fill_n(target, count, surface.color);
    return;
  }

  const Premultiplied* colors = row_.data();
  if (bitmap_)
    colors = FetchTexels(surface, y, left, count);
  else
    std::fill_n(row_.data(), count, surface.even ? surface.color : opaqueWhite);

  if (!surface.even) {
    std::int64_t at[4], step[4];
    for (int i = 0; i < 4; ++i) {
      at[i] = Fixed(surface.channels[i].AtCentre(left, y) + 0.5);
      step[i] = Fixed(surface.channels[i].dx);
    }
    for (int x = 0; x < count; ++x) {
      Channels tint{};
      for (int i = 0; i < 4; ++i) {
        tint[i] = static_cast<std::uint16_t>(std::clamp<std::int64_t>(at[i] >> 16, 0, 255));
        at[i] += step[i];
      }
      row_[std::size_t(x)] = Joined(Times(Split(colors[x]), tint));
    }
    colors = row_.data();
  } else if (bitmap_ && surface.color != opaqueWhite) {
    const Channels tint = Split(surface.color);
    for (int x = 0; x < count; ++x) row_[std::size_t(x)] = Joined(Times(Split(colors[x]), tint));
    colors = row_.data();
  }
  if (coverage) {
    for (int x = 0; x < count; ++x) row_[std::size_t(x)] = Joined(Times(Split(colors[x]), All(coverage[x])));
    colors = row_.data();
  }
  BlendRow(target, colors, count, blend_);
}

/// The texture's colours for a row of pixels: the texels themselves where they meet the pixels, else mixed from the
/// nearest four.
const Premultiplied* Rasteriser::FetchTexels(const Surface& surface, int y, int left, int count) {
  // A texel is nearest to its centre. The small addition makes up for rounding where they meet.
  std::int64_t u = Fixed(surface.u.AtCentre(left, y) - 0.5 + 1.0 / 512);
  std::int64_t v = Fixed(surface.v.AtCentre(left, y) - 0.5 + 1.0 / 512);
  const std::int64_t stepU = Fixed(surface.u.dx), stepV = Fixed(surface.v.dx);
  const std::int64_t lastU = bitmap_->width - 1, lastV = bitmap_->height - 1;
  const Premultiplied* const texels = bitmap_->pixels.data();

  const bool meet = std::abs(stepU - 65536) < 2 && std::abs(stepV) < 2 && (u & 0xff00) == 0 && (v & 0xff00) == 0;
  if (meet && u >= 0 && v >= 0 && (u >> 16) + count - 1 <= lastU && v >> 16 <= lastV)
    return texels + (v >> 16) * bitmap_->width + (u >> 16);

  for (int x = 0; x < count; ++x, u += stepU, v += stepV) {
    const std::int64_t u0 = std::clamp<std::int64_t>(u >> 16, 0, lastU);
    const std::int64_t u1 = std::clamp<std::int64_t>((u >> 16) + 1, 0, lastU);
    const Premultiplied* const upper = texels + std::clamp<std::int64_t>(v >> 16, 0, lastV) * bitmap_->width;
    const Premultiplied* const lower = texels + std::clamp<std::int64_t>((v >> 16) + 1, 0, lastV) * bitmap_->width;
    const std::uint32_t weightU = u >> 8 & 255, weightV = v >> 8 & 255;
    row_[std::size_t(x)] = Joined(Mixed(Mixed(Split(upper[u0]), Split(upper[u1]), weightU),
                                        Mixed(Split(lower[u0]), Split(lower[u1]), weightU), weightV));
  }
  return row_.data();
}

Pixels Rasteriser::Picture() const {
  Pixels picture{width_, height_, {}};
  picture.data.resize(target_.size() * 4);
  std::memcpy(picture.data.data(), target_.data(), picture.data.size());  // all opaque, so nothing to divide
  return picture;
}

}  // namespace engine
