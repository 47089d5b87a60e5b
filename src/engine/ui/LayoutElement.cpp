/*
 * Lets a scene override the sizes that other components wish for, and lets an object take on its
 * wished size. LayoutElement takes part in both passes of Layout::Ask: GetWish only measures lists
 * for the given width, and CorrectWish then replaces the merged values. SizeFitter acts later,
 * when Layout places an object by its Place, and reads the finished wishes. Changed settings are
 * reported with SizeChanged.
 */
#include "engine/ui/LayoutElement.h"

#include "engine/Binding.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollView.h"

namespace engine {

namespace {
constexpr std::pair<SizeFitter::Fit, std::string_view> fits[] = {
    {SizeFitter::Fit::None, "none"}, {SizeFitter::Fit::Minimum, "minimum"}, {SizeFitter::Fit::Preferred, "preferred"}};

/// Returns by how many units the canvas is higher than on a phone.
float ExtraHeight(const SceneObject& object) {
  constexpr float phone = 720;
  const Canvas* canvas = Canvas::Of(object);
  // A canvas 960 units high gives 240. Lower canvases, or none, give 0, which switches off the
  // enlargement of lists.
  return canvas ? std::max(canvas->Size().y - phone, 0.0f) : 0;
}

/// Returns the height at which all lists that fill the object are completely visible, or 0 if there are none. Includes
/// the lists of other tabs, so that the height stays the same when the player changes the tab.
float HeightOfWholeLists(const SceneObject& object, float width) {
  // A scroll view ends the search: its content decides the height, and nothing deeper is examined.
  if (const ScrollView* list = object.Get<ScrollView>())
    return list->Vertical() && list->Content() ? Layout::WishedHeight(*list->Content(), width).preferred : 0;
  float height = 0;
  for (const auto& child : Layout::ChildrenOf(object)) {
    const Place& place = child->GetPlace();
    // Only children stretched over the whole parent grow along with it.
    if (place.anchorMin != Vec2{0, 0} || place.anchorMax != Vec2{1, 1}) continue;
    // With these anchors the size of the Place is the difference from the parent. A child with
    // height -80 whose list needs 600 therefore requires a parent of 680.
    const float inner = width + place.size.x;
    // The result is unused, but the call notes the height as known, and Layout::MarkChanged climbs
    // on only through objects whose size is known.
    Layout::WishedHeight(*child, inner);  // otherwise later changes below the child go unnoticed
    if (const float whole = HeightOfWholeLists(*child, inner); whole > 0)
      height = std::max(height, whole - place.size.y);
  }
  return height;
}

}  // namespace

void LayoutElement::Bind(Binding& bind) {
  bind.Value("minimum", minimum_, minimum_);
  bind.Value("preferred", preferred_, preferred_);
  bind.Value("flexible", flexible_, flexible_);
  bind.Value("ignored", ignored_, ignored_);
  SizeChanged();
}

void LayoutElement::SetMinimum(Vec2 size) {
  if (std::exchange(minimum_, size) != size) SizeChanged();
}

void LayoutElement::SetPreferred(Vec2 size) {
  if (std::exchange(preferred_, size) != size) SizeChanged();
}

void LayoutElement::SetFlexible(Vec2 shares) {
  if (std::exchange(flexible_, shares) != shares) SizeChanged();
}

void LayoutElement::SetIgnored(bool ignored) {
  if (std::exchange(ignored_, ignored) != ignored) SizeChanged();
}

// Returns false because it contributes no wish of its own. The call matters for its side effect,
// which CorrectWish needs in the second pass.
bool LayoutElement::GetWish(Axis axis, float width, Wish&) const {
  if (axis == Axis::Vertical) wholeLists_ = ExtraHeight(Object()) > 0 ? HeightOfWholeLists(Object(), width) : 0;
  return false;
}

// Negative settings leave the merged values as they are. A preferred size also lowers a larger
// minimum, while an explicit minimum is applied afterwards and wins, since Layout::Ask raises
// preferred to it.
bool LayoutElement::CorrectWish(Axis axis, Wish& wish) const {
  const auto along = [axis](Vec2 v) { return axis == Axis::Horizontal ? v.x : v.y; };
  const float minimum = along(minimum_), preferred = along(preferred_), flexible = along(flexible_);
  if (preferred >= 0) {
    wish.preferred = preferred;
    wish.minimum = std::min(wish.minimum, preferred);
  }
  if (minimum >= 0) wish.minimum = minimum;
  if (flexible >= 0) wish.flexible = flexible;
  // With a preferred height of 400 and a canvas of 960, lists that need 1000 get 400 + 240 = 640,
  // and lists that need 500 get exactly 500.
  const float shown = std::max(preferred, minimum);
  if (axis == Axis::Vertical && shown > 0 && wholeLists_ > shown)
    wish.preferred = std::min(wholeLists_, shown + ExtraHeight(Object()));
  // A flexible share alone is no size, so the Place still supplies one.
  return preferred >= 0 || minimum >= 0;
}

void SizeFitter::Bind(Binding& bind) {
  bind.Value("horizontal", horizontal_, horizontal_, fits);
  bind.Value("vertical", vertical_, vertical_, fits);
  SizeChanged();
}

// The width comes first, because the wished height is requested for the width that was just set.
void SizeFitter::FitSize(Vec2& size) const {
  const auto fitted = [](Fit fit, const Wish& wish) { return fit == Fit::Minimum ? wish.minimum : wish.preferred; };
  if (horizontal_ != Fit::None) size.x = fitted(horizontal_, Layout::WishedWidth(Object()));
  if (vertical_ != Fit::None) size.y = fitted(vertical_, Layout::WishedHeight(Object(), size.x));
}

}  // namespace engine
