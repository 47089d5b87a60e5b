/*
 * Paints shapes and glows over each other on a square picture, each blended onto the earlier ones.
 * Add turns an outline into a mask of coverage and fills it flat or with light from the upper
 * left. It remembers the mask of the last filled shape, to which following shapes marked `inside`
 * are cut. Colours are kept multiplied by alpha until Picture converts them to bytes.
 */
#include "content/packer/Painting.h"

#include <algorithm>
#include <cmath>

namespace corvane::content {

namespace {

constexpr Paint lamplight{1.0f, 0.93f, 0.78f}, dusk{0.11f, 0.06f, 0.19f};

float Length(engine::Vec2 v) { return std::hypot(v.x, v.y); }

}  // namespace

// Positive amounts mix in lamplight, negative ones dusk, up to the full colour at 1 or -1.
// Lit(0.3) raises a red of 0.5 to 0.65.
Paint Paint::Lit(float amount) const {
  const Paint& to = amount > 0 ? lamplight : dusk;
  const float part = std::min(std::abs(amount), 1.0f);
  return {std::lerp(red, to.red, part), std::lerp(green, to.green, part), std::lerp(blue, to.blue, part)};
}

// last_ begins fully covered, so a shape marked `inside` is not cut if none was filled before it.
Painting::Painting(int pixels)
    : pixels_(pixels), texels_(std::size_t(pixels) * std::size_t(pixels)), last_(texels_.size(), 255) {}

void Painting::Cover(std::size_t at, Paint paint, float coverage) {
  Texel& texel = texels_[at];
  // Half coverage of white on an empty texel gives 0.5 in all four channels; Picture divides by
  // alpha and gets full white again.
  const float rest = 1 - coverage;
  texel = {paint.red * coverage + texel.red * rest, paint.green * coverage + texel.green * rest,
           paint.blue * coverage + texel.blue * rest, coverage + texel.alpha * rest};
}

void Painting::Fill(const Mask& mask, Paint paint, float opacity) {
  for (std::size_t i = 0; i < mask.size(); ++i)
    if (mask[i] > 0) Cover(i, paint, float(mask[i]) / 255 * opacity);
}

/// Shapes are lighter towards the upper left, with a bright edge on this side and a dark one on the other.
void Painting::FillLit(const Mask& mask, Paint paint, float opacity) {
  // The bounds start reversed. With an empty mask they stay so, and the loops below do nothing.
  int left = pixels_, right = 0, top = pixels_, bottom = 0;
  for (int y = 0; y < pixels_; ++y)
    for (int x = 0; x < pixels_; ++x)
      if (mask[std::size_t(y) * std::size_t(pixels_) + std::size_t(x)] > 0) {
        left = std::min(left, x), right = std::max(right, x);
        top = std::min(top, y), bottom = std::max(bottom, y);
      }
  // At least 1, because the slope is divided by it.
  const float size = float(std::max({right - left, bottom - top, 1}));
  const float band = std::min(size * 0.07f, float(pixels_) * 0.022f);
  const auto at = [&](float x, float y) {
    // Outside the picture the nearest pixel counts, so a shape cut off by the border gets no
    // bright or dark edge there.
    const int column = std::clamp(int(std::lround(x)), 0, pixels_ - 1),
              row = std::clamp(int(std::lround(y)), 0, pixels_ - 1);
    return float(mask[std::size_t(row) * std::size_t(pixels_) + std::size_t(column)]) / 255;
  };
  for (int y = top; y <= bottom; ++y)
    for (int x = left; x <= right; ++x) {
      const std::size_t i = std::size_t(y) * std::size_t(pixels_) + std::size_t(x);
      if (mask[i] == 0) continue;
      // Runs from -0.4 at the upper left to 0.6 at the lower right of a square shape, which makes
      // Lit go from 0.14 to -0.21.
      const float slope = (float(x - left) + float(y - top) * 1.4f) / (size * 2.4f) - 0.4f;
      // Looks a little to the upper left: inside the shape this is covered and gives 0, at the
      // edge it is empty and gives up to 1. The next line does the same for the dark side.
      const float bright = 1 - at(float(x) - band * 0.8f, float(y) - band);
      const float dark = 1 - at(float(x) + band * 1.3f, float(y) + band * 1.7f);
      Cover(i, paint.Lit(-slope * 0.35f).Lit(bright * 0.3f).Lit(dark * -0.28f), float(mask[i]) / 255 * opacity);
    }
}

void Painting::Add(const Shape& shape, Paint paint) {
  // The root of the determinant is the mean enlargement by the placing; doubling both axes gives
  // 2. Line widths grow with it.
  const float scale =
      std::sqrt(std::abs(shape.placing.right.x * shape.placing.down.y - shape.placing.right.y * shape.placing.down.x));
  const bool isLine = shape.line > 0;
  Mask mask = engine::DrawOutline(shape.path, {.fill = !isLine, .width = shape.line * scale, .placing = shape.placing},
                                  pixels_);
  if (shape.inside)
    for (std::size_t i = 0; i < mask.size(); ++i) mask[i] = static_cast<std::uint8_t>(mask[i] * last_[i] / 255);
  // Returns before last_ is replaced, so several details in a row are all cut to the same shape.
  if (isLine || shape.inside) return Fill(mask, paint, shape.opacity);
  if (shape.flat) {
    Fill(mask, paint, shape.opacity);
  } else {
    if (shape.edge > 0) {
      const float thinnest = std::min(0.5f, 256 / float(pixels_));  // keeps lines visible in small pictures
      // Twice the edge, since the line is centred on the outline and the shape painted afterwards
      // covers its inner half.
      const float width = 2 * shape.edge * std::max(scale, thinnest);
      Fill(engine::DrawOutline(shape.path, {.width = width, .placing = shape.placing}, pixels_), paint.Lit(-0.82f),
           shape.opacity);
    }
    FillLit(mask, paint, shape.opacity);
  }
  last_ = std::move(mask);
}

void Painting::AddGlow(engine::Vec2 middle, float radius, Paint paint, float opacity) {
  // Positions and radius are given in hundredths of the picture's side, independent of its size in
  // pixels.
  const float unit = 100 / float(pixels_);
  for (int y = 0; y < pixels_; ++y)
    for (int x = 0; x < pixels_; ++x) {
      const float far = Length(engine::Vec2{(float(x) + 0.5f) * unit, (float(y) + 0.5f) * unit} - middle) / radius;
      if (far >= 1) continue;
      const float near = 1 - far;
      // Fades smoothly, without a visible rim: full in the middle, 0.5 at half the radius, 0 at
      // the end.
      Cover(std::size_t(y) * std::size_t(pixels_) + std::size_t(x), paint, near * near * (3 - 2 * near) * opacity);
    }
}

engine::Pixels Painting::Picture() const {
  engine::Pixels picture{pixels_, pixels_, {}};
  picture.data.reserve(texels_.size() * 4);
  for (const Texel& texel : texels_) {
    // Clear texels have no colour to recover and become 0 instead of being divided by zero.
    for (const float channel : {texel.red, texel.green, texel.blue})
      picture.data.push_back(static_cast<std::uint8_t>(
          std::lround(255 * (texel.alpha > 0 ? std::clamp(channel / texel.alpha, 0.0f, 1.0f) : 0))));
    picture.data.push_back(static_cast<std::uint8_t>(std::lround(255 * std::clamp(texel.alpha, 0.0f, 1.0f))));
  }
  return picture;
}

}  // namespace corvane::content
