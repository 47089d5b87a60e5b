/*
 * Projects the pictures, ground areas, strips and skies of a space onto the view and adds them to
 * the mesh as four-cornered pixel shapes. `Begin` stores the stand of a graphic along with its
 * anchor, unit, mirroring and lean, so it has to run before the drawing calls of that graphic.
 * Upright pictures get one size from the distance of their spot, while ground grids project each
 * point on their own. Dots and strips take world positions and ignore the anchor, and the sky
 * depends on the direction of the camera instead of the spot.
 */
#include "engine/space/SpacePainter.h"

#include <bit>
#include <cmath>
#include <numbers>
#include <optional>

#include "engine/drawing/Beneath.h"
#include "engine/drawing/Shapes.h"

namespace engine {
namespace {

/// Returns the texture for this size in pixels, and the part of it that contains the sprite.
std::pair<const Texture*, Rect> Source(const Sprite* sprite, float pixels) {
  if (!sprite) return {nullptr, {}};
  if (!sprite->shape.empty()) {
    // Rounding up to a power of two keeps the number of different sizes small: 100 pixels use a
    // texture of 128, and 300 are limited to 256.
    const auto side = static_cast<unsigned>(std::clamp(pixels, 16.0f, 256.0f));
    return {&Shape(sprite->shape, static_cast<int>(std::bit_ceil(side))), {0, 0, 1, 1}};
  }
  const Vec2 whole = sprite->texture->Size();
  const Rect& part = sprite->pixels;
  // Turns the sprite's pixel area into fractions of its texture: a part that starts at 64 in a
  // texture 256 wide starts at 0.25.
  return {sprite->texture.get(), {part.x / whole.x, part.y / whole.y, part.width / whole.x, part.height / whole.y}};
}

Vec2 Within(Rect uv, float x, float y) { return {uv.x + uv.width * x, uv.y + uv.height * y}; }

}  // namespace

bool SpacePainter::Begin(const Stand& stand) {
  const Vec3 seen = look_.ToPicture(stand.origin);
  stand_ = stand;
  anchor_ = ToPixels(seen);
  // Pixels per unit of the graphic at the distance of its spot. An upright picture uses this one
  // value throughout, so it shows no perspective within itself.
  unit_ = look_.HeightOfUnit(seen.z) * pixels_.y * stand.scale;
  const Vec3 ahead = Turned({1, 0, 0}, stand.yaw);
  // Mirrors a graphic whose looking direction points to the left of the picture. The small
  // threshold keeps a figure at yaw 90, whose cosine is only roughly zero, from flipping through
  // rounding.
  side_ = ahead.x * look_.right.x + ahead.z * look_.right.z < -0.01f ? -1.0f : 1.0f;
  const float roll = stand.roll * std::numbers::pi_v<float> / 180;
  // Exactly {1, 0} lets `ToPixels` skip the rotation. The lean is applied before mirroring, so a
  // positive roll raises the front whichever way the graphic looks.
  lean_ = stand.roll == 0 ? Vec2{1, 0} : Vec2{std::cos(roll), std::sin(roll)};
  return look_.isFlat || seen.z > Projection::nearest;
}

Vec2 SpacePainter::FromPixels(Vec2 at) const {
  // Undoes anchor, unit and mirroring. With the anchor at x = 400, a unit of 100 and a mirrored
  // graphic, pixel 300 becomes +1, which is in front of it. A scale of 0 would divide by zero.
  return unit_ == 0 ? Vec2{} : Vec2{(at.x - anchor_.x) / unit_ * side_, (anchor_.y - at.y) / unit_};
}

void SpacePainter::Shape(const Sprite* sprite, std::span<Vertex> corners, Color color) {
  // Corners 0 and 2 must be opposite ones, because their distance selects the resolution of a
  // shape.
  const float across = std::abs(corners[2].position.x - corners[0].position.x);
  const float down = std::abs(corners[2].position.y - corners[0].position.y);
  const auto [texture, uv] = Source(sprite, std::max(across, down));
  // Matches corners that run clockwise from the upper left, with the second coordinate growing
  // downwards. Another order would turn or mirror the picture.
  const Vec2 parts[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
  for (std::size_t i = 0; i < 4; ++i) {
    corners[i].uv = Within(uv, parts[i].x, parts[i].y);
    corners[i].color = color * stand_.tint;
  }
  mesh_.Shape(texture, corners, stand_.additive ? Blend::Add : Blend::Normal);
}

void SpacePainter::Upright(const Sprite* sprite, const std::array<Vec2, 4>& corners, Color color) {
  Vertex vertices[4];
  for (std::size_t i = 0; i < 4; ++i) vertices[i].position = ToPixels(corners[i]);
  Shape(sprite, vertices, color);
}

void SpacePainter::Dot(const Sprite* sprite, Vec3 world, float size, float degrees, Color color) {
  const Vec3 seen = look_.ToPicture(world);
  // Checked for each dot, because one can be behind the viewer while the spot of its graphic is in
  // front.
  if (!look_.isFlat && seen.z <= Projection::nearest) return;
  const Vec2 middle = ToPixels(seen);
  const float half = look_.HeightOfUnit(seen.z) * pixels_.y * stand_.scale * size / 2;
  const float angle = degrees * std::numbers::pi_v<float> / 180;
  // The two half edges of the square. Pixels grow downwards, hence the negative sine: positive
  // degrees turn counter-clockwise, and at 90 the right edge points up.
  const Vec2 x{std::cos(angle) * half, -std::sin(angle) * half}, y{std::sin(angle) * half, std::cos(angle) * half};
  Vertex vertices[] = {
      {middle - x - y, {}, {}}, {middle + x - y, {}, {}}, {middle + x + y, {}, {}}, {middle - x + y, {}, {}}};
  Shape(sprite, vertices, color);
}

template <class Corner>
void SpacePainter::Grid(const Texture* texture, Rect where, int steps, Corner corner) {
  // Textures are drawn without perspective, which small parts hide.
  const auto side = static_cast<std::size_t>(std::max(steps, 1)) + 1;
  // Points that are too near or behind the viewer stay empty, and parts that touch one are left
  // out below.
  std::vector<std::optional<Vertex>> grid(side * side);
  for (std::size_t i = 0; i < grid.size(); ++i) {
    const float x = static_cast<float>(i % side) / static_cast<float>(side - 1);
    const float row = static_cast<float>(i / side) / static_cast<float>(side - 1);
    // With the power of 1.7, the first half of the rows covers only about 31 percent of the depth.
    const float z = std::pow(row, 1.7f);  // parts near the viewer are the smallest
    Vec3 own{where.x + where.width * x, 0, where.y + where.height * z};
    // Must come before `Seen`, since the callback may change the height in `own`. The far edge
    // gets 0 as its second coordinate, which is the top of the sprite.
    const Vertex vertex = corner(Vec2{x, 1 - z}, own);
    const Vec3 seen = Seen(own);
    if (look_.isFlat || seen.z > Projection::nearest) grid[i] = Vertex{ToPixels(seen), vertex.uv, vertex.color};
  }
  for (std::size_t i = 0; i + side < grid.size(); ++i) {
    // The last point of a row has no right neighbour; the next index already belongs to the
    // following row.
    if (i % side == side - 1) continue;
    const auto &a = grid[i + side], &b = grid[i + side + 1], &c = grid[i + 1], &d = grid[i];
    if (!a || !b || !c || !d) continue;
    const Vertex corners[] = {*a, *b, *c, *d};
    mesh_.Shape(texture, corners, stand_.additive ? Blend::Add : Blend::Normal);
  }
}

void SpacePainter::Ground(const Sprite* sprite, Rect where, Color color) {
  const auto [texture, uv] = Source(sprite, 256);
  Grid(texture, where, 24, [uv = uv, tint = color * stand_.tint](Vec2 part, Vec3&) {
    return Vertex{{}, Within(uv, part.x, part.y), tint};
  });
}

void SpacePainter::Sheet(const Sprite* sprite, Rect where, int steps, const Ripples& ripples) {
  const auto [texture, uv] = Source(sprite, 256);
  Grid(texture, where, steps, [&, uv = uv](Vec2 part, Vec3& own) {
    const Ripple ripple = ripples({own.x, own.z});
    own.y = ripple.rise;
    // Converts the pull from ground units to a fraction of the sprite: 0.5 on a width of 10 shifts
    // it by 0.05. The second part is subtracted because texture rows run towards the viewer.
    // Clamping keeps neighbours in a shared texture from showing.
    const Vec2 from{std::clamp(part.x + ripple.pull.x / where.width, 0.0f, 1.0f),
                    std::clamp(part.y - ripple.pull.y / where.height, 0.0f, 1.0f)};
    return Vertex{{}, Within(uv, from.x, from.y), ripple.color * stand_.tint};
  });
}

void SpacePainter::Bend(Rect where, int steps, const Ripples& ripples) {
  Grid(&Beneath(), where, steps, [&](Vec2, Vec3& own) {
    const Ripple ripple = ripples({own.x, own.z});
    const Vec3 from{own.x + ripple.pull.x, 0, own.z + ripple.pull.y};
    // The texture coordinates carry an offset in pixels here, from the point itself to the ground
    // point that the pull leads to. No pull means no offset.
    return Vertex{{}, ToPixels(Seen(from)) - ToPixels(Seen(own)), ripple.color};
  });
}

void SpacePainter::Band(const Sprite* sprite, std::span<const Joint> joints) {
  const auto [texture, uv] = Source(sprite, 64);
  std::vector<std::pair<Vec2, float>> seen;
  for (const Joint& joint : joints) {
    const Vec3 picture = look_.ToPicture(joint.point);
    // A single joint behind the viewer drops the whole strip.
    if (!look_.isFlat && picture.z <= Projection::nearest) return;
    seen.emplace_back(ToPixels(picture), joint.width * look_.HeightOfUnit(picture.z) * pixels_.y / 2);
  }
  const auto across = [&](std::size_t i) {  // half the width, at a right angle to the path
    // Uses the direction from the previous to the next joint, so that both parts meeting at a
    // joint share the same edge and leave no gap. Coinciding neighbours give a width of zero
    // instead of a division by zero.
    const Vec2 way = seen[std::min(i + 1, seen.size() - 1)].first - seen[i == 0 ? 0 : i - 1].first;
    const float length = std::hypot(way.x, way.y);
    return length == 0 ? Vec2{} : Vec2{way.y / length, -way.x / length} * seen[i].second;
  };
  // The sprite is spread evenly by joint number, not by length: the second of three joints is at
  // 0.5. The minimum of 2 avoids a wrap below zero and a divisor of zero.
  const float last = static_cast<float>(std::max<std::size_t>(joints.size(), 2) - 1);
  for (std::size_t i = 0; i + 1 < joints.size(); ++i) {
    const float from = static_cast<float>(i) / last, to = static_cast<float>(i + 1) / last;
    const Vec2 a = across(i), b = across(i + 1);
    const Color here = joints[i].color * stand_.tint, there = joints[i + 1].color * stand_.tint;
    const Vertex corners[] = {{seen[i].first + a, Within(uv, from, 0), here},
                              {seen[i + 1].first + b, Within(uv, to, 0), there},
                              {seen[i + 1].first - b, Within(uv, to, 1), there},
                              {seen[i].first - a, Within(uv, from, 1), here}};
    mesh_.Shape(texture, corners, stand_.additive ? Blend::Add : Blend::Normal);
  }
}

void SpacePainter::Sky(const Sprite& sprite, Vec2 size, float horizon, Color color) {
  const float width = size.x * pixels_.y, height = size.y * pixels_.y;
  if (width <= 0 || height <= 0) return;
  // The lower limit avoids a division by zero when the camera looks straight up or down.
  const float flat = std::max(0.01f, std::hypot(look_.forward.x, look_.forward.z));
  // The lower edge of the picture. A level camera has the horizon in the middle: with a view and
  // picture 600 high and a horizon of 0.2, the edge is at 300 + 120 = 420.
  const float low = pixels_.y * (0.5f + look_.forward.y / flat * look_.zoom / 2) + horizon * height;
  // A quarter turn moves the view by one picture. Every other picture is mirrored, so that the edges match.
  const float turn = std::atan2(-look_.forward.x, look_.forward.z) * 2 / std::numbers::pi_v<float>;
  // Where the angle wraps from half a turn to minus half a turn, this jumps by four pictures. That
  // is an even number, so the mirrored pattern continues unchanged.
  const float first = pixels_.x / 2 - width / 2 + turn * width;
  const Color tint = color * stand_.tint;
  const auto [texture, uv] = Source(&sprite, 256);
  // Starts with the copy that covers the left edge: if the first is at 100 and 400 wide, copy -1
  // begins at -300.
  for (float copy = std::floor(-first / width); first + copy * width < pixels_.x; ++copy) {
    const float left = first + copy * width, right = left + width;
    // The remainder of a negative odd number is -1, so comparing with 1 would miss the copies on
    // the left.
    const bool mirrored = static_cast<int>(copy) % 2 != 0;
    const float from = mirrored ? 1.0f : 0.0f;
    const Vertex corners[] = {{{left, low - height}, Within(uv, from, 0), tint},
                              {{right, low - height}, Within(uv, 1 - from, 0), tint},
                              {{right, low}, Within(uv, 1 - from, 1), tint},
                              {{left, low}, Within(uv, from, 1), tint}};
    mesh_.Shape(texture, corners);
  }
}

}  // namespace engine
