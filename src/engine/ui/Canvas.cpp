/*
 * Keeps the enabled canvases sorted from back to front, paints them into a draw list and finds the
 * object under a pointer. Painting walks down from each canvas object and passes on a Spread,
 * which maps units to display pixels, and the Surroundings, which each object's elements may
 * change. The search for a pointer's target walks the same tree in reverse, so that what was
 * painted last is found first. Both bring the layout up to date with Layout::Ensure before they
 * read rectangles. A shared flag records whether a new picture is needed.
 */
#include "engine/ui/Canvas.h"

#include "engine/Binding.h"
#include "engine/Driver.h"
#include "engine/drawing/Beneath.h"
#include "engine/drawing/Display.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Lift.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Spread.h"

namespace engine {

namespace {

std::vector<Canvas*> canvases;  // from back to front
// Starts as true, so that the first picture is drawn without a call to Repaint.
bool changed = true;

constexpr std::pair<Canvas::Mode, std::string_view> modes[] = {{Canvas::Mode::Overlay, "overlay"},
                                                               {Canvas::Mode::Camera, "camera"}};

Display& TheDisplay() { return Driver::Current().GetDisplay(); }

/// Applies the object's elements to the surroundings. Returns false if nothing in it is visible or reacts to taps.
bool Enter(const SceneObject& object, Rect box, Surroundings& surroundings) {
  for (const auto& component : Layout::ComponentsOf(object))
    if (const Element* element = component->AsElement(); element && element->Enabled())
      element->Enter(surroundings, box);
  return surroundings.opacity > 0 && !surroundings.clip.IsEmpty();
}

/// An object's rectangle on the display, and the effects of its parents.
struct Standing {
  Spread spread;
  Surroundings surroundings;
  float pixelsPerUnit = 1;
  // False if no canvas is above the object or if a parent hides everything below it.
  bool shows = true;
};

Standing OnDisplay(const Canvas& canvas) {
  const Vec2 display = TheDisplay().Size();
  const float scale = canvas.PixelsPerUnit();
  // Canvas units count upwards from the lower left corner, but display pixels count downwards from
  // the top. The origin is therefore at the full display height and the up vector is negative.
  // With a height of 720 and a scale of 2, the unit height 100 lands at pixel 520.
  return {{{0, display.y}, {scale, 0}, {0, -scale}}, {.clip = {0, 0, display.x, display.y}}, scale};
}

// Climbs to the canvas and applies the parents' effects on the way back down. The object's own
// elements are left out, because PaintItself and FindAt enter them.
Standing StandingOf(const SceneObject& object) {
  if (const Canvas* canvas = Canvas::On(object)) return OnDisplay(*canvas);
  const SceneObject* parent = object.Parent();
  if (!parent) return {{}, {}, 1, false};
  Standing standing = StandingOf(*parent);
  // Must come before the spread moves on to the object, as the parent's box needs the parent's own
  // spread.
  standing.shows &= Enter(*parent, standing.spread.Box(Layout::Where(*parent).Size()), standing.surroundings);
  standing.spread = standing.spread.Of(object);
  return standing;
}

/// Skips list cells outside the visible area. Allows for parts that extend a little beyond their cell.
bool OutOfSight(const SceneObject& object, Rect box, Rect clip, float pixelsPerUnit) {
  if (!Layout::PlacedByGroup(object)) return false;
  // The margin is in canvas units, so at 2 pixels per unit it is 80 pixels.
  const float margin = 40 * pixelsPerUnit;
  return box.x - margin > clip.Right() || box.Right() + margin < clip.x || box.y - margin > clip.Top() ||
         box.Top() + margin < clip.y;
}

/// Turns distances in pixels into coordinates of the whole picture.
void TakeFromBeneath(std::span<Vertex> vertices) {
  const Vec2 display = TheDisplay().Size();
  for (Vertex& vertex : vertices) {
    // At this point uv holds an offset in pixels from the vertex, so position must already be
    // final. On a display 1280 pixels wide, position 300 with offset 20 becomes 320 / 1280 = 0.25.
    const Vec2 from = vertex.position + vertex.uv;
    vertex.uv = {std::clamp(from.x / display.x, 0.0f, 1.0f), std::clamp(from.y / display.y, 0.0f, 1.0f)};
  }
}

struct Painter {
  DrawList& list;
  float pixelsPerUnit;
  std::vector<Vertex> moved;

  void Paint(const SceneObject& object, const Spread& spread, const Surroundings& surroundings) {
    if (!object.ActiveSelf()) return;
    PaintItself(object, spread, surroundings);
    // Comes after the object and its children, so that lifted objects cover them.
    for (const SceneObject* lifted : Lift::Above(object)) {
      Layout::Ensure(*lifted);
      // A lifted object keeps the clip, opacity and tint of its own parents, not those of the
      // object it is painted above.
      const Standing standing = StandingOf(*lifted);
      if (!standing.shows) continue;
      list.PushClip(standing.surroundings.clip);
      Painter{list, standing.pixelsPerUnit, {}}.PaintItself(*lifted, standing.spread, standing.surroundings);
      list.PopClip();
    }
  }

  // The surroundings are a copy, so changes made by Enter reach the children but not the siblings.
  void PaintItself(const SceneObject& object, const Spread& spread, Surroundings surroundings) {
    const Vec2 size = Layout::Where(object).Size();
    const Rect box = spread.Box(size), outer = surroundings.clip;
    // If Enter returns false, the whole branch is skipped, including all children.
    if (OutOfSight(object, box, outer, pixelsPerUnit) || !Enter(object, box, surroundings)) return;

    // Pushes a clip only if an element changed it. The pop below uses the same condition, so any
    // new early return between them would leave the clip stack unbalanced.
    const bool cut = surroundings.clip != outer;
    if (cut) list.PushClip(surroundings.clip);
    bool ownsChildren = false;
    for (const auto& component : Layout::ComponentsOf(object)) {
      Element* element = component->AsElement();
      Graphic* graphic = element && element->Enabled() ? element->AsGraphic() : nullptr;
      if (!graphic) continue;
      ownsChildren |= graphic->OwnsChildren();
      // Graphics that may draw beyond their box are drawn even if the box itself is outside the
      // clip.
      if (!(graphic->StaysInBox() && box.Intersected(surroundings.clip).IsEmpty()))
        Draw(*graphic, size, spread, surroundings);
    }
    if (!ownsChildren)
      for (const auto& child : Layout::ChildrenOf(object)) Paint(*child, spread.Of(*child), surroundings);
    if (cut) list.PopClip();
  }

  void Draw(Graphic& graphic, Vec2 size, const Spread& spread, const Surroundings& surroundings) {
    const bool straight = spread.Straight(pixelsPerUnit);
    // Use letters of the next power of two, so that growing boxes need few sizes.
    const float scale = std::max(std::hypot(spread.right.x, spread.right.y), std::hypot(spread.up.x, spread.up.y));
    // Rounds the scale up to 0.5, 1, 2 or 4. A ratio of 1.5 has the logarithm 0.58, which rounds
    // up to 1 and gives 2. Subtracting 0.01 keeps a ratio such as 1.005 at 1 instead of jumping to
    // 2.
    const float detail =
        straight ? 1 : std::exp2(std::ceil(std::log2(std::clamp(scale / pixelsPerUnit, 0.5f, 4.0f)) - 0.01f));
    const Mesh& mesh = graphic.GetMesh(size, pixelsPerUnit, detail);
    if (mesh.vertices.empty()) return;

    // Mesh positions start at the upper left corner of the object.
    const Vec2 top = spread.At({0, size.y});
    const Vec2 snapped{std::round(top.x), std::round(top.y)};  // whole pixels keep letters and edges sharp
    // Mesh positions are already in pixels at the canvas scale, so that scale is divided out
    // again. The minus sign is needed because mesh positions count downwards while the spread's
    // vector points up.
    const Vec2 x = spread.right * (1 / pixelsPerUnit), y = spread.up * (-1 / pixelsPerUnit);
    const Color tint = surroundings.tint.WithAlpha(surroundings.opacity);
    const bool tinted = tint != Color{};
    // The mesh is const, so the effects go into a copy. The buffer keeps its memory for the next
    // graphic.
    moved.assign(mesh.vertices.begin(), mesh.vertices.end());
    for (Vertex& vertex : moved) {
      const Vec2 p = vertex.position;
      vertex.position = straight ? snapped + p : top + x * p.x + y * p.y;
      if (surroundings.grey) vertex.color = vertex.color.Grey();
      if (tinted) vertex.color = vertex.color * tint;
    }
    // The first `edge` vertices fade faster than the rest: an opacity of 0.5 gives them 0.125.
    if (surroundings.opacity < 1)  // otherwise fading colours would become dark
      for (Vertex& vertex : std::span(moved).first(mesh.edge))
        vertex.color = vertex.color.WithAlpha(std::pow(surroundings.opacity, 3.0f));
    for (const Mesh::Run& run : mesh.runs) {
      const std::span vertices = std::span(moved).subspan(run.firstVertex, run.vertexCount);
      // Needs the moved positions, so it cannot run before the loop above.
      if (run.texture == &Beneath()) TakeFromBeneath(vertices);
      list.SetBlend(run.blend);
      list.Triangles(run.texture, vertices, std::span(mesh.indices).subspan(run.firstIndex, run.indexCount));
    }
    list.SetBlend(Blend::Normal);
  }
};

bool OwnsChildren(const SceneObject& object) {
  for (const auto& component : Layout::ComponentsOf(object)) {
    Element* element = component->AsElement();
    const Graphic* graphic = element ? element->AsGraphic() : nullptr;
    if (graphic && graphic->OwnsChildren()) return true;
  }
  return false;
}

// Graphics count if they are enabled and stop taps. Other components count if they listen to
// pointers, and their enabled state is not asked here.
bool MeetsPointers(const SceneObject& object) {
  for (const auto& component : Layout::ComponentsOf(object)) {
    Element* element = component->AsElement();
    const Graphic* graphic = element ? element->AsGraphic() : nullptr;
    if (graphic ? graphic->Enabled() && graphic->StopsTaps() : IsPointerListener(*component)) return true;
  }
  return false;
}

// Tests in the reverse order of painting: lifted objects, then children from last to first, then
// the object itself. The first hit is therefore the foremost one.
SceneObject* FindAt(SceneObject& object, const Spread& spread, Surroundings surroundings, Vec2 pixel) {
  if (!object.ActiveSelf()) return nullptr;
  const auto lifts = Lift::Above(object, true);
  for (auto lifted = lifts.rbegin(); lifted != lifts.rend(); ++lifted) {
    Layout::Ensure(**lifted);
    const Standing standing = StandingOf(**lifted);
    if (!standing.shows) continue;
    if (SceneObject* found = FindAt(**lifted, standing.spread, standing.surroundings, pixel)) return found;
  }
  const Vec2 size = Layout::Where(object).Size();
  // Only the clip limits the search here, not the object's box, so children that stick out of
  // their parent can still be hit.
  if (!Enter(object, spread.Box(size), surroundings) || !surroundings.clip.Contains(pixel)) return nullptr;
  const auto& children = Layout::ChildrenOf(object);
  if (!OwnsChildren(object))
    for (auto child = children.rbegin(); child != children.rend(); ++child)
      if (SceneObject* found = FindAt(**child, spread.Of(**child), surroundings, pixel)) return found;
  // A false `taps` comes down from any parent and rules out this object too.
  return surroundings.taps && spread.Covers(pixel, size) && MeetsPointers(object) ? &object : nullptr;
}

}  // namespace

void Canvas::Bind(Binding& bind) {
  bind.Value("mode", mode_, mode_, modes);
  bind.Value("order", order_, order_);
  bind.Value("referenceResolution", reference_, reference_);
  bind.Value("match", match_, match_);
  SizeChanged();
}

void Canvas::OnEnabled() {
  // New canvases go to the end, and the stable sort keeps them in front of others with equal order
  // and mode.
  canvases.push_back(this);
  SortAll();
}

void Canvas::OnDisabled() {
  std::erase(canvases, this);
  Repaint();
}

void Canvas::SortAll() {
  std::stable_sort(canvases.begin(), canvases.end(), [](const Canvas* a, const Canvas* b) {
    // False sorts before true, so at equal order overlays come later and are in front.
    return std::tuple(a->order_, a->mode_ == Mode::Overlay) < std::tuple(b->order_, b->mode_ == Mode::Overlay);
  });
  Repaint();
}

Canvas* Canvas::On(const SceneObject& object) {
  for (const auto& component : Layout::ComponentsOf(object))
    if (Element* element = component->AsElement())
      if (Canvas* canvas = element->AsCanvas()) return canvas;
  return nullptr;
}

Canvas* Canvas::Of(const SceneObject& object) {
  for (const SceneObject* at = &object; at; at = at->Parent())
    if (Canvas* canvas = On(*at)) return canvas;
  return nullptr;
}

void Canvas::SetMode(Mode mode) {
  // The exchange returns the old mode, so setting the same mode again costs no sorting.
  if (std::exchange(mode_, mode) != mode) SortAll();
}

void Canvas::SetOrder(std::int32_t order) {
  if (std::exchange(order_, order) != order) SortAll();
}

void Canvas::SetReferenceResolution(Vec2 resolution) {
  if (std::exchange(reference_, resolution) != resolution) ScaleChanged();
}

void Canvas::SetMatch(float match) {
  if (std::exchange(match_, match) != match) ScaleChanged();
}

void Canvas::ScaleChanged() { Layout::MarkTreeChanged(Object()); }

float Canvas::PixelsPerUnit() const {
  const Vec2 display = TheDisplay().Size();
  // Avoids a division by zero and logarithms of zero or negative numbers.
  if (reference_.x <= 0 || reference_.y <= 0 || display.x <= 0 || display.y <= 0) return 1;
  // Blending logarithms treats doubling and halving alike. A display of 2560 x 720 with the
  // reference 1280 x 720 gives 1 and 0, and a match of 0.5 gives 2^0.5, about 1.41 pixels per
  // unit.
  const float width = std::log2(display.x / reference_.x), height = std::log2(display.y / reference_.y);
  return std::exp2(Lerp(width, height, match_));
}

Vec2 Canvas::Size() const { return FromPixels(TheDisplay().Size()); }

Rect Canvas::SafeArea() const {
  const Rect safe = TheDisplay().SafeArea();
  const float units = 1 / PixelsPerUnit();
  return {safe.x * units, safe.y * units, safe.width * units, safe.height * units};
}

void Canvas::Repaint() { changed = true; }

bool Canvas::Changed() { return changed; }

void Canvas::PaintAll(DrawList& list) {
  // Cleared first, so that a Repaint during layout or painting still leads to another picture.
  changed = false;
  for (Canvas* canvas : canvases) {
    Layout::Ensure(canvas->Object());
    const Standing standing = OnDisplay(*canvas);
    Painter{list, standing.pixelsPerUnit, {}}.Paint(canvas->Object(), standing.spread, standing.surroundings);
  }
}

void Canvas::DisplayResized() {
  for (Canvas* canvas : canvases) canvas->ScaleChanged();
  Repaint();  // the picture may be lost even if the size is the same
}

SceneObject* Canvas::ObjectAt(Vec2 pixels) {
  // The copy keeps the iterators valid if canvases are enabled or disabled during the layout
  // below.
  const std::vector<Canvas*> all = canvases;
  for (auto canvas = all.rbegin(); canvas != all.rend(); ++canvas) {
    Layout::Ensure((*canvas)->Object());
    const auto [spread, surroundings, scale, shows] = OnDisplay(**canvas);
    // FindAt counts from the top, so y is flipped: 100 from the bottom of a 720 pixel display
    // becomes 620.
    if (SceneObject* found =
            FindAt((*canvas)->Object(), spread, surroundings, {pixels.x, surroundings.clip.height - pixels.y}))
      return found;
  }
  return nullptr;
}

}  // namespace engine
