/*
 * Collects the graphics below the view, sorts them and paints them into its mesh. `Walk` passes a
 * stand down the hierarchy and stores a copy with each graphic it finds; `Sorted` then applies the
 * light and the drawing order. `BuildMesh` goes through that list forwards and `ObjectAt`
 * backwards, so a tap finds what is drawn on top.
 */
#include "engine/space/SpaceView.h"

#include <algorithm>
#include <tuple>

#include "engine/Binding.h"
#include "engine/space/SpaceGraphic.h"
#include "engine/ui/Canvas.h"

namespace engine {

struct SpaceView::Item {
  std::int32_t order;
  float depth;
  std::uint32_t group;  // keeps the parts of a `whole` spot together
  std::int32_t inner;
  const SpaceGraphic* graphic;
  SpacePainter::Stand stand;
};

/// Visits all objects and applies their spots to everything below them.
struct SpaceView::Walk {
  const Projection& look;
  std::uint32_t layers;
  std::vector<Item> items{};
  // The product of the enabled lights, complete only after the whole walk. `Sorted` therefore
  // applies it afterwards.
  float light = 1;
  std::uint32_t groups = 0;

  struct Group {
    std::int32_t order;
    float depth;
    std::uint32_t number;
  };

  float Depth(Vec3 point) const { return look.ToPicture(point).z; }

  // Stand and group are passed by value, so changes reach the objects below but not the siblings.
  // An inactive object hides everything below it.
  void Visit(const SceneObject& object, SpacePainter::Stand stand, std::optional<Group> group) {
    if (!object.ActiveSelf()) return;
    if (const Spot* spot = object.Get<Spot>()) {
      // Needs the scale and yaw from above, so it must come before the spot adds its own.
      stand.origin = stand.origin + Turned(spot->position * stand.scale, stand.yaw);
      stand.yaw += spot->yaw;
      stand.scale *= spot->scale;
      stand.roll += spot->roll;
      stand.tint = stand.tint * spot->tint.WithAlpha(spot->alpha);
      stand.additive |= spot->additive;
      // The outermost `whole` spot wins; one inside it starts no group and its order has no
      // effect.
      if (spot->whole && !group) group = Group{spot->order, Depth(stand.origin), ++groups};
    }
    for (const auto& component : Layout::ComponentsOf(object)) {
      if (!component->Enabled()) continue;
      if (const auto* graphic = dynamic_cast<const SpaceGraphic*>(component.get())) {
        // Fully transparent graphics are left out, so they can't be tapped either.
        if (!(layers >> object.Layer() & 1) || stand.tint.a == 0) continue;
        // A graphic outside a group gets its own number, so at equal order and depth it can't slip
        // between the parts of a group.
        const Group own = group ? *group : Group{graphic->sortingOrder, Depth(stand.origin), ++groups};
        items.push_back({own.order, own.depth, own.number, graphic->sortingOrder, graphic, stand});
      } else if (const auto* shining = dynamic_cast<const SpaceLight*>(component.get())) {
        light *= shining->intensity;
      }
    }
    for (const auto& child : Layout::ChildrenOf(object)) Visit(*child, stand, group);
  }
};

void SpaceView::Enter(Surroundings& surroundings, Rect pixels) const {
  surroundings.clip = surroundings.clip.Intersected(pixels);
}

std::vector<SpaceView::Item> SpaceView::Sorted(const Projection& look, std::uint32_t layers) const {
  Walk walk{look, layers};
  for (const auto& child : Layout::ChildrenOf(Object())) walk.Visit(*child, {}, std::nullopt);
  // Light above 1 has no further effect, and 0.5 becomes 127.
  const auto part = static_cast<std::uint8_t>(std::clamp(walk.light, 0.0f, 1.0f) * 255);
  const Color shade{part, part, part, 255};
  for (Item& item : walk.items)
    if (item.graphic->lit) item.stand.tint = item.stand.tint * shade;
  // Depth is negated to put distant items first: 8 is drawn before 5. Items with equal keys keep
  // the order of the hierarchy.
  std::ranges::stable_sort(walk.items, [](const Item& a, const Item& b) {
    return std::tuple(a.order, -a.depth, a.group, a.inner) < std::tuple(b.order, -b.depth, b.group, b.inner);
  });
  // A member of a local variable would be copied without the explicit move.
  return std::move(walk.items);
}

void SpaceView::BuildMesh(Mesh& mesh, Vec2 size, float pixelsPerUnit, float) {
  Camera* camera = ShownCamera();
  if (!camera) return;
  const Vec2 pixels = size * pixelsPerUnit;
  const Projection look = camera->Look();
  SpacePainter painter(mesh, look, pixels);
  for (const Item& item : Sorted(look, camera->layers))
    if (painter.Begin(item.stand)) item.graphic->Paint(painter);
}

SceneObject* SpaceView::ObjectAt(Vec2 pixels, int layer) const {
  const Camera* camera = ShownCamera();
  const Canvas* canvas = Canvas::Of(Object());
  if (!camera || !canvas) return nullptr;
  const Projection look = camera->Look();
  const Rect own = Object().CanvasRect();
  const Vec2 corner = canvas->ToPixels({own.x, own.y}), size = canvas->ToPixels(own.Size());
  // The painter is needed only for its conversion to units, so this mesh stays empty.
  Mesh nothing;
  SpacePainter painter(nothing, look, size);
  // If the camera doesn't show this layer, the mask is 0 and nothing is found.
  const std::vector<Item> items = Sorted(look, camera->layers & 1u << layer);
  for (auto item = items.rbegin(); item != items.rend(); ++item) {
    const std::optional<Rect> box = item->graphic->Box();
    // `Begin` has to precede `FromPixels`, which uses its anchor and unit. The height is flipped
    // to count from the top: 250 in a view that starts at 100 and is 600 high becomes 450.
    if (box && painter.Begin(item->stand) &&
        box->Contains(painter.FromPixels({pixels.x - corner.x, size.y - (pixels.y - corner.y)})))
      return &item->graphic->Object();
  }
  return nullptr;
}

void SpaceLight::Bind(Binding& bind) { bind.Value("intensity", intensity, intensity); }

}  // namespace engine
