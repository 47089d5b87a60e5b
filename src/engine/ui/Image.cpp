/*
 * Builds the triangles of a picture or plain box, with optional shadow, border, gradient, round
 * corners and partial fill. Setters only store values and request a rebuild; BuildMesh does the
 * work, including the search for a sprite that is known only by name. A whole picture goes
 * straight into the final mesh, while a partial one is first built from four-cornered boxes in a
 * temporary mesh and then cut along the edges of the fill. Coordinates are pixels with y pointing
 * down, so Rect::Top() is the lower edge on the screen.
 */
#include "engine/ui/Image.h"

#include "engine/Binding.h"
#include "engine/drawing/Shapes.h"
#include "engine/drawing/Texture.h"

namespace engine {

namespace {

constexpr std::pair<Image::Fill, std::string_view> fills[] = {{Image::Fill::Whole, "whole"},
                                                              {Image::Fill::Horizontal, "horizontal"},
                                                              {Image::Fill::Vertical, "vertical"},
                                                              {Image::Fill::Radial, "radial"}};

/// A line. Its right side is kept.
struct Edge {
  Vec2 point;
  Vec2 along;
  // Positive on the kept side, negative on the other and 0 on the line. With a point at x = 30 and
  // the direction {0, 1}, a corner at x = 10 gives 20 and one at x = 50 gives -20.
  float Inside(Vec2 p) const { return along.x * (p.y - point.y) - along.y * (p.x - point.x); }
};

// Walks around a convex shape and keeps the corners inside, adding a new one wherever a side
// crosses the line. The result may be empty, which Mesh::Shape ignores.
std::vector<Vertex> Cut(const std::vector<Vertex>& shape, const Edge& edge) {
  std::vector<Vertex> kept;
  for (std::size_t i = 0; i < shape.size(); ++i) {
    const Vertex &a = shape[i], &b = shape[(i + 1) % shape.size()];
    const float from = edge.Inside(a.position), to = edge.Inside(b.position);
    if (from >= 0) kept.push_back(a);
    // Both comparisons are strict, because a corner exactly on the line was already kept and would
    // otherwise appear twice.
    if ((from > 0 && to < 0) || (from < 0 && to > 0)) {
      // For 20 and -20 this is 0.5, the middle of the side. Texture position and colour are
      // blended by the same share, so the cut does not distort the picture.
      const float t = from / (from - to);
      kept.push_back({Lerp(a.position, b.position, t), Lerp(a.uv, b.uv, t), Lerp(a.color, b.color, t)});
    }
  }
  return kept;
}

/// Returns the convex areas that a fill shows, each defined by its edges.
std::vector<std::vector<Edge>> Shown(Image::Fill fill, Rect box, float amount, bool reversed) {
  const Vec2 center = box.Center();
  const float x = reversed ? box.Right() - box.width * amount : box.x + box.width * amount;
  const float y = reversed ? box.y + box.height * amount : box.Top() - box.height * amount;
  switch (fill) {
    case Image::Fill::Whole:
      return {{}};
    case Image::Fill::Horizontal:
      return {{{{x, center.y}, {0, reversed ? -1.0f : 1.0f}}}};
    case Image::Fill::Vertical:
      return {{{{center.x, y}, {reversed ? -1.0f : 1.0f, 0}}}};
    case Image::Fill::Radial:
      break;
  }
  // Clockwise from the top, in quarters.
  std::vector<std::vector<Edge>> wedges;
  // Turn 0 points up and 0.25 points right, since y points down.
  const auto ray = [](float turn) { return Vec2{std::sin(turn * 6.2831853f), -std::cos(turn * 6.2831853f)}; };
  // A reversed fill ends at the top instead of starting there: an amount of 0.3 covers the turns
  // from 0.7 to 1, so it grows counter-clockwise.
  const float first = reversed ? 1 - amount : 0, last = first + amount;
  // Two edges can only enclose up to half a turn, hence the smaller wedges. An amount of 0.6 gives
  // 0 to 0.25, 0.25 to 0.5 and 0.5 to 0.6. The small tolerance prevents an extra sliver from
  // rounding errors.
  for (float from = first; from < last - 1e-5f; from += 0.25f) {
    const Vec2 end = ray(std::min(from + 0.25f, last));
    // The second ray is turned around, because the kept area lies on its left.
    wedges.push_back({{center, ray(from)}, {center, end * -1}});
  }
  return wedges;
}

// A negative distance enlarges the box, which AddShadow uses.
Rect Inset(Rect box, float by) { return {box.x + by, box.y + by, box.width - 2 * by, box.height - 2 * by}; }

/// Returns the largest centred part of a picture with the aspect ratio of the box.
Rect Middle(Rect picture, Rect box) {
  // For a picture of 200 x 100 and a box of 50 x 50, the factor is min(4, 2) = 2, so the part is
  // 100 x 100 and starts at x = 50. The box must not be empty, as its sides are divisors.
  const Vec2 part = box.Size() * std::min(picture.width / box.width, picture.height / box.height);
  return {picture.Center().x - part.x / 2, picture.Center().y - part.y / 2, part.x, part.y};
}

/// Puts the quarters of a disc into the corners and its centre between them.
void AddNineParts(Mesh& mesh, const Texture* disc, Rect box, float corner, Color color, bool middleToo) {
  const float x[] = {box.x, box.x + corner, box.Right() - corner, box.Right()};
  const float y[] = {box.y, box.y + corner, box.Top() - corner, box.Top()};
  // The middle row and column have no length in the texture: they stretch the line through the
  // centre of the disc, while the corners show its quarters undistorted.
  constexpr float from[] = {0, 0.5f, 0.5f}, length[] = {0.5f, 0, 0.5f};
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column)
      if (middleToo || row != 1 || column != 1)
        mesh.Box(disc, {x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]},
                 {from[column], from[row], length[column], length[row]}, color);
}

void AddRounded(Mesh& mesh, Rect box, float radius, float detail, Color color) {
  radius = std::round(std::min({radius, box.width / 2, box.height / 2}));
  // This also catches the negative radius that AddPlain passes if the border is wider than the
  // corner radius.
  if (radius < 2) return mesh.Box(nullptr, box, {}, color);
  // The disc is made in the size at which it is finally drawn, so `detail` enters only here and
  // not in the box. Doubling after rounding keeps the diameter even, so that the quarters meet
  // between two pixels.
  AddNineParts(mesh, &Shape("disc", static_cast<int>(std::round(radius * detail)) * 2), box, radius, color, true);
}

/// The outline of a box with round corners, clockwise.
std::vector<Vec2> RoundedOutline(Rect box, float radius) {
  // Each corner yields nine points, both ends included, so every outline has 36 whatever its size.
  // AddRoundedPicture relies on this to pair the points of two outlines.
  constexpr int steps = 8;  // for each corner
  const float left = box.x + radius, right = box.Right() - radius, top = box.y + radius, low = box.Top() - radius;
  const Vec2 centers[] = {{left, top}, {right, top}, {right, low}, {left, low}};
  std::vector<Vec2> outline;
  for (int i = 0; i < 4; ++i)
    for (int step = 0; step <= steps; ++step) {
      // Corner 0 runs from half a turn, which points left, to three quarters, which points up.
      // Each further corner starts a quarter later.
      const float angle = (static_cast<float>(i + 2) + static_cast<float>(step) / steps) * 1.5707963f;
      outline.push_back(centers[i] + Vec2{std::cos(angle), std::sin(angle)} * radius);
    }
  return outline;
}

/// A picture with round corners. Its outermost pixel fades out, so that they look smooth.
void AddRoundedPicture(Mesh& mesh, const Texture* texture, Rect box, Rect uv, float radius, Color color) {
  const auto corner = [&](Vec2 at, Color tint) {
    const Vec2 part{(at.x - box.x) / box.width, (at.y - box.y) / box.height};
    return Vertex{at, {uv.x + part.x * uv.width, uv.y + part.y * uv.height}, tint};
  };
  const std::vector<Vec2> outer = RoundedOutline(box, radius);
  const std::vector<Vec2> inner = RoundedOutline(Inset(box, 1), std::max(radius - 1, 1.0f));
  // Mesh::Shape spans its triangles from the first corner, so the centre comes first. The first
  // outline point is repeated at the end to close the last gap.
  std::vector<Vertex> middle = {corner(box.Center(), color)};
  for (const Vec2 at : inner) middle.push_back(corner(at, color));
  middle.push_back(middle[1]);
  mesh.Shape(texture, middle);
  // One four-cornered strip for each side of the outline, opaque inside and transparent outside.
  // The modulo joins the last point to the first.
  for (std::size_t i = 0; i < inner.size(); ++i) {
    const std::size_t next = (i + 1) % inner.size();
    const Vertex rim[] = {corner(inner[i], color), corner(outer[i], color.WithAlpha(0)),
                          corner(outer[next], color.WithAlpha(0)), corner(inner[next], color)};
    mesh.Shape(texture, rim);
  }
}

}  // namespace

void Image::Bind(Binding& bind) {
  // The base call already clears the key, so the next GetMesh uses all the values read below. The
  // fill amount is not clamped here as in SetFillAmount; BuildMesh therefore compares with <= 0
  // and >= 1.
  Graphic::Bind(bind);
  bind.Value("sprite", spriteName_, spriteName_);
  bind.Value("fill", fill_, fill_, fills);
  bind.Value("fillAmount", fillAmount_, fillAmount_);
  bind.Value("fillReversed", fillReversed_, fillReversed_);
  bind.Value("keepAspect", keepAspect_, keepAspect_);
  bind.Value("cover", cover_, cover_);
  bind.Value("cornerRadius", cornerRadius_, cornerRadius_);
  bind.Value("shadow", shadow_, shadow_);
  bind.Value("border", border_, border_);
  bind.Value("borderColor", borderColor_, borderColor_);
  bind.Value("lowTint", lowTint_, lowTint_);
}

void Image::SetSprite(SpritePtr sprite) {
  // Even the same sprite must go on if a name is pending, because that name would replace it in a
  // later BuildMesh.
  if (sprite == sprite_ && spriteName_.empty()) return;
  sprite_ = std::move(sprite);
  spriteName_.clear();
  Rebuild();
}

void Image::SetSprite(std::string_view sheetAndName, bool keepOldMeanwhile) {
  if (!keepOldMeanwhile) sprite_ = nullptr;
  spriteName_ = sheetAndName;
  Rebuild();
}

void Image::SetSpriteOf(const Image& other) {
  sprite_ = other.sprite_;
  spriteName_ = other.spriteName_;
  Rebuild();
}

void Image::SetFill(Fill fill) {
  if (std::exchange(fill_, fill) != fill) Rebuild();
}

void Image::SetFillAmount(float amount) {
  // Clamped before the comparison, so that repeated values beyond the end, such as 1.2 after 1,
  // cause no rebuild.
  amount = std::clamp(amount, 0.0f, 1.0f);
  if (std::exchange(fillAmount_, amount) != amount) Rebuild();
}

void Image::SetFillReversed(bool reversed) {
  if (std::exchange(fillReversed_, reversed) != reversed) Rebuild();
}

void Image::SetKeepAspect(bool keep) {
  if (std::exchange(keepAspect_, keep) != keep) Rebuild();
}

void Image::SetCornerRadius(float radius) {
  if (std::exchange(cornerRadius_, radius) != radius) Rebuild();
}

// Returns the box in whole pixels. With keepAspect_, a sprite of 200 x 100 in 100 x 100 pixels is
// scaled by min(0.5, 1) to 100 x 50 and centred at y = 25. Sprites without an area skip this, as
// their size is a divisor.
Rect Image::PictureBox(Vec2 size, float pixelsPerUnit) const {
  Vec2 pixels = size * pixelsPerUnit;
  Vec2 corner;
  if (keepAspect_ && sprite_ && sprite_->pixels.width > 0 && sprite_->pixels.height > 0) {
    const Vec2 own = sprite_->Size();
    const Vec2 fitted = own * std::min(pixels.x / own.x, pixels.y / own.y);
    corner = (pixels - fitted) * 0.5f;
    pixels = fitted;
  }
  return {std::round(corner.x), std::round(corner.y), std::round(pixels.x), std::round(pixels.y)};
}

void Image::BuildMesh(Mesh& mesh, Vec2 size, float pixelsPerUnit, float detail) {
  if (!spriteName_.empty()) {
    // The last slash separates the sheet from the name, so a sheet may contain slashes itself:
    // "a/b/c" is "c" in "a/b".
    const std::size_t slash = spriteName_.rfind('/');
    const std::string_view name = spriteName_;
    SpritePtr found = slash == std::string::npos ? Sprites::Find({}, name)
                                                 : Sprites::Find(name.substr(0, slash), name.substr(slash + 1));
    // Makes GetMesh try again when the sprite generation changes. Until then an old sprite is
    // drawn if it was kept, otherwise nothing.
    awaitsSprites_ = !found;
    if (found) {
      // Assigned directly, because SetSprite would call Rebuild and clear the key that GetMesh has
      // just stored. The name is cleared only after the search, since `name` is a view of it.
      sprite_ = std::move(found);
      spriteName_.clear();
    }
    if (!sprite_) return;
  }
  if (keepAspect_ && !sprite_) return;  // the picture is not chosen yet, and a plain box would be wrong
  if (fill_ != Fill::Whole && fillAmount_ <= 0) return;
  const Rect box = PictureBox(size, pixelsPerUnit);
  const bool whole = fill_ == Fill::Whole || fillAmount_ >= 1;
  // Added first so that it lies behind the picture, and directly to the final mesh, so a partial
  // fill does not cut it.
  if (shadow_ > 0) AddShadow(mesh, box, pixelsPerUnit);
  Mesh parts;
  Mesh& target = whole ? mesh : parts;
  // Excludes the shadow's vertices from the gradient below.
  const std::size_t first = target.vertices.size();
  if (sprite_)
    AddSprite(target, box, pixelsPerUnit, detail);
  else
    AddPlain(target, box, pixelsPerUnit, detail);
  if (lowTint_ != Color{})
    for (Vertex& vertex : std::span(target.vertices).subspan(first))
      vertex.color = vertex.color * Lerp(Color{}, lowTint_, (vertex.position.y - box.y) / box.height);
  if (whole) return;

  // Cutting reads the vertices in groups of four. This holds because a partial fill uses only
  // Mesh::Box: AddSprite then skips round pictures, and AddRounded consists of boxes. A new kind
  // of shape must keep to this or be handled here. Each box is cut once for every region, and the
  // regions do not overlap.
  const auto regions = Shown(fill_, box, fillAmount_, fillReversed_);
  for (const Mesh::Run& run : parts.runs)
    for (std::uint32_t corner = run.firstVertex; corner < run.firstVertex + run.vertexCount; corner += 4)
      for (const std::vector<Edge>& region : regions) {
        std::vector<Vertex> shape(&parts.vertices[corner], &parts.vertices[corner] + 4);
        for (const Edge& edge : region) shape = Cut(shape, edge);
        mesh.Shape(run.texture, shape);
      }
}

void Image::AddPlain(Mesh& parts, Rect box, float pixelsPerUnit, float detail) const {
  const float radius = cornerRadius_ * pixelsPerUnit, edge = std::round(border_ * pixelsPerUnit);
  // The border is a full box beneath the inner one, not a frame. A radius of 12 with a border of 3
  // leaves 9 inside, so both curves have the same centre.
  if (edge > 0) AddRounded(parts, box, radius, detail, borderColor_);
  AddRounded(parts, Inset(box, edge), radius - edge, detail, color_);
}

/// Moves the shadow down a little and omits the part behind the box.
void Image::AddShadow(Mesh& mesh, Rect box, float pixelsPerUnit) const {
  constexpr Color darkness{0, 0, 0, 110};
  // A box of 100 x 40 pixels with a reach of 10 and a corner radius of 6 gets corners of min(20,
  // 60, 30) = 20. The shadow box grows to 120 x 60 and moves down by 5.
  const float reach = std::round(shadow_ * pixelsPerUnit);
  const float corner =
      std::min({reach + std::max(reach, cornerRadius_ * pixelsPerUnit), box.width / 2 + reach, box.height / 2 + reach});
  box = Inset(box, -reach);
  box.y += std::round(reach / 2);
  const Texture& glow = Shape("glow", static_cast<int>(std::round(corner)) * 2);
  // The image's own opacity is passed on as a fraction, so the shadow fades with it.
  AddNineParts(mesh, &glow, box, corner, darkness.WithAlpha(static_cast<float>(color_.a) / 255), false);
}

void Image::AddSprite(Mesh& parts, Rect box, float pixelsPerUnit, float detail) const {
  const Texture* texture = sprite_->texture.get();
  if (!sprite_->shape.empty()) {
    // A sliced shape keeps its corners at a fixed size, so its resolution follows the sprite and
    // not the box, which may be much larger.
    const float side = sprite_->IsSliced() ? sprite_->pixels.width * pixelsPerUnit : std::max(box.width, box.height);
    texture = &Shape(sprite_->shape, static_cast<int>(std::lround(side * detail)));
  }
  const Rect source = cover_ && !box.IsEmpty() ? Middle(sprite_->pixels, box) : sprite_->pixels;
  // This is the size of the sprite's own texture even if a generated shape replaces it. The
  // results are fractions, so they fit a texture of any resolution.
  const Vec2 whole = sprite_->texture->Size();
  const auto uv = [&](float left, float top, float right, float low) {
    return Rect{left / whole.x, top / whole.y, (right - left) / whole.x, (low - top) / whole.y};
  };
  if (!sprite_->IsSliced()) {
    const Rect part = uv(source.x, source.y, source.Right(), source.Top());
    const float radius = std::min({cornerRadius_ * pixelsPerUnit, box.width / 2, box.height / 2});
    const bool cut = fill_ != Fill::Whole && fillAmount_ < 1;
    // A partial fill needs plain boxes for the cutting in BuildMesh, and shapes bring their own
    // outline. In these cases the border is not drawn either.
    if (radius < 2 || cut || !sprite_->shape.empty()) return parts.Box(texture, box, part, color_);
    const float edge = std::round(border_ * pixelsPerUnit);
    if (edge > 0) AddRounded(parts, box, radius, detail, borderColor_);
    return AddRoundedPicture(parts, texture, Inset(box, edge), part, std::max(radius - edge, 1.0f), color_);
  }

  // Borders of 20 + 20 in a box 30 wide give a scale of 0.75 at one pixel per unit, thus 15 each
  // and no middle. The lower limit of 0.001 avoids a division by zero for sprites without borders
  // on an axis.
  const Sprite::Border& border = sprite_->border;
  // If the box is smaller than its borders, they all shrink by the same factor.
  const float scale = std::min({pixelsPerUnit, box.width / std::max(border.left + border.right, 0.001f),
                                box.height / std::max(border.top + border.bottom, 0.001f)});
  const auto edge = [scale](float pixels) { return std::round(pixels * scale); };
  const float x[] = {box.x, box.x + edge(border.left), box.Right() - edge(border.right), box.Right()};
  const float y[] = {box.y, box.y + edge(border.top), box.Top() - edge(border.bottom), box.Top()};
  // Texture positions use the unscaled borders, as only the drawn size shrinks. Parts without an
  // area are dropped by Mesh::Box.
  const float u[] = {source.x, source.x + border.left, source.Right() - border.right, source.Right()};
  const float v[] = {source.y, source.y + border.top, source.Top() - border.bottom, source.Top()};
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column)
      parts.Box(texture, {x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]},
                uv(u[column], v[row], u[column + 1], v[row + 1]), color_);
}

// Sets only the opacity. While a name is still being looked up, the image has no sprite unless it
// kept the old one, so the placeholder stays visible during loading.
void Placeholder::Enter(Surroundings& surroundings, Rect) const {
  const Image* image = Object().Parent() ? Object().Parent()->Get<Image>() : nullptr;
  if (image && image->GetSprite()) surroundings.opacity = 0;
}

}  // namespace engine
