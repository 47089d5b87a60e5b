/*
 * Finds easing curves by names such as "InOutQuad". Each family supplies only its In half, from
 * which the Out and InOut templates derive the rest by mirroring. EasingNamed splits a name into
 * way and family and picks the function from the table.
 */
#include "engine/ui/Tween.h"
#include "foundation/Errors.h"

namespace engine {

namespace {

constexpr float Pi = 3.14159265f;
using Curve = float(float);

// Each function is the start of a curve. The end is its mirror image, and the complete curve combines both halves.
float Sine(float t) { return 1 - std::cos(t * Pi / 2); }
float Quad(float t) { return t * t; }
float Cubic(float t) { return t * t * t; }
float Quart(float t) { return t * t * t * t; }
float Quint(float t) { return t * t * t * t * t; }
// The formula gives about 0.001 at 0, so the start is set to exactly 0.
float Expo(float t) { return t <= 0 ? 0 : std::exp2(10 * (t - 1)); }
float Circ(float t) { return 1 - std::sqrt(std::max(0.0f, 1 - t * t)); }
// Dips below 0 before it rises: at 0.5 it is about -0.088.
float Back(float t) { return t * t * (2.70158f * t - 1.70158f); }
float Elastic(float t) {
  return t <= 0 ? 0 : t >= 1 ? 1 : -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * Pi / 0.3f);
}
float Bounce(float t) {
  float left = 1 - t;
  constexpr std::pair<float, float> hops[] = {
      {1 / 2.75f, 0}, {2 / 2.75f, 0.75f}, {2.5f / 2.75f, 0.9375f}, {2, 0.984375f}};
  constexpr float middles[] = {0, 1.5f / 2.75f, 2.25f / 2.75f, 2.625f / 2.75f};
  // Finds the hop that contains `left`. The last limit of 2 ends the search as long as t is above
  // -1. For t = 0.5 it is hop 1, and the result is about 0.234.
  int hop = 0;
  while (left >= hops[hop].first) ++hop;
  left -= middles[hop];
  return 1 - (7.5625f * left * left + hops[hop].second);
}

template <Curve* In>
float Out(float t) {
  return 1 - In(1 - t);
}
template <Curve* In>
float InOut(float t) {
  // With Quad, 0.25 gives 0.125 and 0.75 gives 0.875.
  return t < 0.5f ? In(2 * t) / 2 : 1 - In(2 - 2 * t) / 2;
}

struct Family {
  std::string_view name;
  Easing in, out, inOut;
};
template <Curve* In>
constexpr Family Of(std::string_view name) {
  return {name, In, Out<In>, InOut<In>};
}

constexpr Family families[] = {Of<Sine>("Sine"),       Of<Quad>("Quad"),    Of<Cubic>("Cubic"), Of<Quart>("Quart"),
                               Of<Quint>("Quint"),     Of<Expo>("Expo"),    Of<Circ>("Circ"),   Of<Back>("Back"),
                               Of<Elastic>("Elastic"), Of<Bounce>("Bounce")};

}  // namespace

Easing EasingNamed(std::string_view name) {
  if (name == "Linear") return [](float t) { return t; };
  for (const Family& family : families) {
    if (!name.ends_with(family.name)) continue;
    // What precedes the family must be exactly In, Out or InOut. A bare "Quad" ends in the
    // exception.
    const std::string_view way = name.substr(0, name.size() - family.name.size());
    if (way == "In") return family.in;
    if (way == "Out") return family.out;
    if (way == "InOut") return family.inOut;
  }
  throw corvane::KeyError("Unknown easing curve " + std::string(name));
}

}  // namespace engine
