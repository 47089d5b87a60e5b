/*
 * Draws the built-in shapes from a table of outlines and formulas and keeps the results. Shape
 * looks up a name, limits the size and has Draw create the texture if that size is new. Draw
 * starts with a transparent or calculated picture and lets Paint add the layers in order, so later
 * ones cover or cut earlier ones. ShapeSprite wraps such a texture with its border sizes. Both
 * keep what they made until the program ends, so references and pointers to it stay valid.
 */
#include "engine/drawing/Shapes.h"

#include "engine/drawing/DrawOutline.h"
#include "engine/drawing/Texture.h"
#include "foundation/Errors.h"

namespace engine {

namespace {

// The light comes from the upper left.
enum Shade : std::uint8_t { Cut = 0, Dark = 110, Dim = 195, Soft = 225, Light = 255 };

// Coordinates are those of the 100 x 100 field of OutlinePen. Each layer adds a shade, or removes
// opacity if the shade is Cut.
struct Layer {
  const char* path;
  Shade shade = Light;
  OutlinePen pen = {};
  int copies = 1;       // rotated evenly around the centre
  bool within = false;  // only shades existing pixels
};

// Extends beyond the field, so that it still covers its half when turned by 45 degrees.
constexpr const char* rightHalf = "M50 -20 L120 -20 L120 120 L50 120 Z";

// Filling stays on, so the pen adds a rim of 3 units around the outline.
constexpr OutlinePen round{.width = 6};  // rounds the corners of filled outlines
constexpr OutlinePen stroke{.fill = false, .width = 16};

constexpr const char* starPath =
    "M50 8 L62.6 36.6 L93.7 39.8 L70.4 60.6 L77 91.2 L50 75.5 L23 91.2 L29.6 60.6 L6.3 39.8 L37.4 36.6 Z";

/// Soft shapes are calculated. Returns the opacity at a point from 0 to 1.
float Glow(Vec2 at) {
  // Falls from 1 in the middle to 0 at a radius of 0.5, with a smooth start and end. A radius of
  // 0.25 gives inside = 0.5 and an opacity of 0.5.
  const float inside = std::clamp(1 - std::hypot(at.x - 0.5f, at.y - 0.5f) * 2, 0.0f, 1.0f);
  return inside * inside * (3 - 2 * inside);
}
float Fade(Vec2 at) { return 1 - at.y; }
float Hole(Vec2 at) {
  // Transparent up to a radius of 0.4 and opaque from 0.5 on. Halfway, at 0.45, the opacity is
  // 0.5.
  const float rim = std::clamp(std::hypot(at.x - 0.5f, at.y - 0.5f) * 10 - 4, 0.0f, 1.0f);
  return rim * rim * (3 - 2 * rim);
}

struct Named {
  std::string_view name;
  std::vector<Layer> layers;
  float (*soft)(Vec2) = nullptr;
  float corner = 0;  // size of the fixed corners of stretchable shapes, in canvas units
};

constexpr int largest = 1024;
constexpr int largestSoft = 128;  // enlarging it makes no visible difference
constexpr float iconSize = 64;    // default size in canvas units

const std::vector<Named>& Table() {
  // Built once and not changed afterwards, so pointers from Find stay valid.
  static const std::vector<Named> table = {
      {"disc", {{"O50 50 50"}}},
      {"panel", {{"O50 50 50"}}, nullptr, 12},
      {"ring", {{"O50 50 45", Light, {.fill = false, .width = 10}}}},
      {"frame", {{"O50 50 45", Light, {.fill = false, .width = 10}}}, nullptr, 12},
      {"glow", {}, Glow},
      {"shadow", {}, Glow, 24},
      {"fade", {}, Fade},
      {"hole", {}, Hole},
      {"arrow", {{"M36 18 L68 50 L36 82", Light, stroke}}},
      {"play", {{"M32 18 L84 50 L32 82 Z", Light, {.width = 10}}}},
      {"pointer",
       {{"M50 10 L88 50 L66 50 L66 90 L34 90 L34 50 L12 50 Z", Light, {.width = 10}},
        {.path = rightHalf, .shade = Dim, .within = true}}},
      {"bin",
       {{"M40 18 L40 10 L60 10 L60 18", Light, {.fill = false, .width = 8}},
        {"M17 24 L83 24", Light, {.fill = false, .width = 11}},
        {"M26 38 L74 38 L69 88 L31 88 Z", Light, round},
        {"M42 48 L43.5 78 M58 48 L56.5 78", Dark, {.fill = false, .width = 6}}}},
      {"again",
       {{"M74 27 C58 11 34 13 21 30 C8 48 13 73 33 83 C53 92 76 82 82 62", Light, {.fill = false, .width = 12}},
        {"M86 10 L86 42 L56 38 Z", Light, round}}},
      {"check", {{"M16 54 L40 77 L84 27", Light, stroke}}},
      {"cross", {{"M24 24 L76 76 M76 24 L24 76", Light, stroke}}},
      {"star",
       {{starPath, Light, round},
        {"M50 54 L50 8 L62.6 36.6 Z M50 54 L93.7 39.8 L70.4 60.6 Z M50 54 L77 91.2 L50 75.5 Z M50 54 L23 91.2 L29.6 "
         "60.6 Z M50 54 L6.3 39.8 L37.4 36.6 Z",
         Dim}}},
      {"heart",
       {{"M50 88 C22 68 8 52 8 34 C8 19 18 11 29 11 C39 11 46 16 50 24 C54 16 61 11 71 11 C82 11 92 19 92 34 C92 52 78 "
         "68 50 88 Z",
         Light, round},
        {.path = rightHalf, .shade = Dim, .within = true}}},
      {"shield",
       {{"M50 7 L87 18 L87 48 C87 70 72 85 50 94 C28 85 13 70 13 48 L13 18 Z", Light, round},
        {.path = rightHalf, .shade = Dim, .within = true}}},
      {"sword",
       {{"M50 -14 L59 6 L59 66 L41 66 L41 6 Z", Light, {.width = 3, .turn = 45}},
        {.path = rightHalf, .shade = Dim, .pen = {.turn = 45}, .within = true},
        {"M50 70 L50 96", Dark, {.fill = false, .width = 10, .turn = 45}},
        {"M28 70 L72 70", Light, {.fill = false, .width = 10, .turn = 45}},
        {"O50 102 7", Light, {.turn = 45}}}},
      {"gem",
       {{"M28 14 L72 14 L94 40 L50 91 L6 40 Z", Soft, round},
        {"M28 14 L72 14 L66 40 L34 40 Z", Light},
        {"M72 14 L94 40 L66 40 Z M34 40 L66 40 L50 91 Z", Dim},
        {"M66 40 L94 40 L50 91 Z", Dark}}},
      {"coin", {{"O50 50 46", Light}, {"O50 50 36", Dim}, {"M50 28 L66 50 L50 72 L34 50 Z", Light, round}}},
      {"lock",
       {{"M30 46 L30 32 C30 6 70 6 70 32 L70 46", Dim, {.fill = false, .width = 12}},
        {"M18 48 L82 48 L82 90 L18 90 Z", Light, {.width = 10}},
        {"O50 64 8", Dark},
        {"M50 66 L50 78", Dark, {.fill = false, .width = 7}}}},
      {"gear",
       {{"M43 7 L57 7 L62 26 L38 26 Z", Light, round, 8},
        {"O50 50 34", Light},
        {"O50 50 24", Dim},
        {"O50 50 13", Cut}}},
      {"magnifier",
       {{"M62 62 L86 86", Dim, {.fill = false, .width = 17}}, {"O41 41 29", Light, {.fill = false, .width = 13}}}},
  };
  return table;
}

void Paint(Pixels& picture, const Layer& layer, float turn) {
  OutlinePen pen = layer.pen;
  // The turn of a copy is added to the layer's own.
  pen.turn += turn;
  const std::vector<std::uint8_t> coverage = DrawOutline(layer.path, pen, picture.width);
  for (std::size_t i = 0; i < coverage.size(); ++i) {
    std::uint8_t* const pixel = &picture.data[i * 4];
    const float over = float(coverage[i]) / 255, before = float(pixel[3]) / 255;
    // Besides saving work, this keeps `after` above zero for the division below.
    if (over == 0) continue;
    // For Cut this is the final opacity: what the layer covers is removed, and the shade stays.
    float after = before * (1 - over);
    if (layer.shade != Cut) {
      after = layer.within ? before : over + after;
      // Colours are not premultiplied, so the new shade counts by its part of the resulting
      // opacity. Half coverage of an opaque pixel mixes 255 and 195 to 225. On a transparent pixel
      // the weight is 0.5 / 0.5 = 1, so the hidden white does not lighten the edge.
      const float shade = Lerp(pixel[0], layer.shade, layer.within ? over : over / after);
      pixel[0] = pixel[1] = pixel[2] = static_cast<std::uint8_t>(std::lround(shade));
    }
    pixel[3] = static_cast<std::uint8_t>(std::lround(after * 255));
  }
}

Pixels Draw(const Named& shape, int size) {
  // All pixels start white, and the loop replaces their opacity, with 0 unless the shape is soft.
  Pixels picture{size, size, std::vector<std::uint8_t>(std::size_t(size) * std::size_t(size) * 4, 255)};
  for (std::size_t i = 0; i < picture.data.size() / 4; ++i) {
    // Formulas get the middle of a pixel in units of the picture. At size 4, index 6 is column 2
    // in row 1, which gives (0.625, 0.375).
    const Vec2 middle{float(i % std::size_t(size)) + 0.5f, float(i / std::size_t(size)) + 0.5f};
    const float alpha = shape.soft ? shape.soft(middle * (1 / float(size))) : 0;
    picture.data[i * 4 + 3] = static_cast<std::uint8_t>(std::lround(alpha * 255));
  }
  // Eight copies are turned by 0, 45, 90 degrees and so on up to 315.
  for (const Layer& layer : shape.layers)
    for (int copy = 0; copy < layer.copies; ++copy) Paint(picture, layer, 360.0f * float(copy) / float(layer.copies));
  return picture;
}

const Named* Find(std::string_view name) {
  for (const Named& shape : Table())
    if (shape.name == name) return &shape;
  return nullptr;
}

}  // namespace

const Texture& Shape(std::string_view name, int pixels) {
  static std::map<std::pair<std::string_view, int>, std::unique_ptr<Texture>> drawn;
  const Named* const shape = Find(name);
  if (!shape) throw corvane::KeyError("Unknown shape " + std::string(name));
  // Sizes beyond the limit share one texture: "glow" at 300 and at 500 pixels is the same picture
  // of 128.
  const int size = std::clamp(pixels, 1, shape->soft ? largestSoft : largest);
  // The key uses the name from the table, because the text behind the argument may not outlive the
  // call.
  std::unique_ptr<Texture>& texture = drawn[{shape->name, size}];
  if (!texture) texture = std::make_unique<Texture>(Draw(*shape, size));
  return *texture;
}

SpritePtr ShapeSprite(std::string_view name) {
  static std::map<std::string_view, SpritePtr> made;
  const Named* const shape = Find(name);
  if (!shape) return nullptr;
  SpritePtr& sprite = made[shape->name];
  if (!sprite) {
    // Stretchable shapes consist of their corners alone: a corner of 12 gives a size of 24, with
    // nothing between the borders.
    const float corner = shape->corner, size = corner > 0 ? corner * 2 : iconSize;
    // This pointer owns nothing and deletes nothing, since the texture belongs to the map in
    // Shape.
    const std::shared_ptr<const Texture> texture(std::shared_ptr<void>(), &Shape(name, static_cast<int>(size)));
    sprite =
        std::make_shared<Sprite>(Sprite{texture, {0, 0, size, size}, {corner, corner, corner, corner}, shape->name});
  }
  return sprite;
}

std::vector<std::string_view> ShapeNames() {
  std::vector<std::string_view> names;
  for (const Named& shape : Table()) names.push_back(shape.name);
  return names;
}

}  // namespace engine
