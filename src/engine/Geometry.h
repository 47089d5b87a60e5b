/*
 * Provides the small value types for positions, rectangles and colours, with arithmetic that also
 * works at compile time. Coordinates are floats, while colours keep one byte per channel, so
 * colour operations calculate in a wider type and round back.
 */
#pragma once

#include <algorithm>
#include <cstdint>
#include <numbers>

namespace engine {

// In the canvas and the world, y points up. Only draw lists and displays count pixels from the top.

inline constexpr float toRadians = std::numbers::pi_v<float> / 180;

struct Vec2 {
  float x = 0;
  float y = 0;

  constexpr bool operator==(const Vec2&) const = default;
  constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
  constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
  // Multiplies each coordinate separately, so this is a scaling and not a dot product.
  constexpr Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
  constexpr Vec2 operator*(float f) const { return {x * f, y * f}; }
  constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
};

struct Vec3 {
  float x = 0;
  float y = 0;
  float z = 0;

  constexpr bool operator==(const Vec3&) const = default;
  constexpr Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
  constexpr Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
  constexpr Vec3 operator*(float f) const { return {x * f, y * f, z * f}; }
};

/// The corner with the smallest coordinates, and the size.
struct Rect {
  float x = 0;
  float y = 0;
  float width = 0;
  float height = 0;

  constexpr bool operator==(const Rect&) const = default;
  constexpr float Right() const { return x + width; }
  constexpr float Top() const { return y + height; }
  constexpr Vec2 Size() const { return {width, height}; }
  constexpr Vec2 Center() const { return {x + width / 2, y + height / 2}; }
  // The left and lower edges belong to the rectangle, the right and upper ones do not. A point on
  // the border of two adjacent rectangles is thus in only one of them.
  constexpr bool Contains(Vec2 p) const { return p.x >= x && p.x < Right() && p.y >= y && p.y < Top(); }
  constexpr bool IsEmpty() const { return width <= 0 || height <= 0; }
  constexpr Rect Intersected(Rect o) const {
    // Without an overlap the size becomes 0, not negative: for x from 0 to 10 and from 20 to 30,
    // `left` is 20 and the width is max(0, 10 - 20) = 0.
    const float left = std::max(x, o.x), low = std::max(y, o.y);
    return {left, low, std::max(0.0f, std::min(Right(), o.Right()) - left),
            std::max(0.0f, std::min(Top(), o.Top()) - low)};
  }
};

struct Color {
  std::uint8_t r = 255;
  std::uint8_t g = 255;
  std::uint8_t b = 255;
  std::uint8_t a = 255;

  constexpr bool operator==(const Color&) const = default;
  constexpr Color WithAlpha(float alpha) const {
    // Scales the present alpha instead of replacing it: 200 with 0.5 becomes 100.
    return {r, g, b, static_cast<std::uint8_t>(a * std::clamp(alpha, 0.0f, 1.0f) + 0.5f)};
  }
  /// Returns a grey of the same brightness.
  constexpr Color Grey() const {
    // The weights add up to 10, so white stays 255, while pure red becomes 76.
    const auto light = static_cast<std::uint8_t>((3 * r + 6 * g + b) / 10);
    return {light, light, light, a};
  }
  constexpr Color operator*(Color o) const {
    // Treats 255 as 1, so white leaves the other colour unchanged. Adding 127 rounds to the
    // nearest value: 200 * 150 gives 118, not 117.
    const auto mix = [](int p, int q) { return static_cast<std::uint8_t>((p * q + 127) / 255); };
    return {mix(r, o.r), mix(g, o.g), mix(b, o.b), mix(a, o.a)};
  }
};

// Does not clamp `t`, so values outside 0 to 1 continue the line beyond `a` or `b`.
inline constexpr float Lerp(float a, float b, float t) { return a + (b - a) * t; }
inline constexpr Vec2 Lerp(Vec2 a, Vec2 b, float t) { return {Lerp(a.x, b.x, t), Lerp(a.y, b.y, t)}; }
inline constexpr Color Lerp(Color a, Color b, float t) {
  // Needs `t` from 0 to 1, so that the result fits into a byte.
  const auto mix = [t](float p, float q) { return static_cast<std::uint8_t>(Lerp(p, q, t) + 0.5f); };
  return {mix(a.r, b.r), mix(a.g, b.g), mix(a.b, b.b), mix(a.a, b.a)};
}
/// Interpolates from `a` over `middle` to `b`.
inline constexpr Color Lerp(Color a, Color middle, Color b, float t) {
  t = std::clamp(t, 0.0f, 1.0f);
  // Each half of the range is stretched to 0 to 1: 0.25 is halfway from `a` to `middle`, and 0.75
  // halfway from `middle` to `b`.
  return t < 0.5f ? Lerp(a, middle, 2 * t) : Lerp(middle, b, 2 * t - 1);
}

}  // namespace engine
