/*
 * Keeps a value within a range and shows it through the anchors of a fill and a handle. Presses
 * and drags go to MoveTo, which turns a position into a value for SetValue. SetValue limits the
 * value, calls Show, then runs the bound action and the onChanged callbacks, in that order.
 */
#include "engine/ui/Slider.h"

#include "engine/Binding.h"
#include "engine/ui/Canvas.h"

namespace engine {

void Slider::Bind(Binding& bind) {
  Control::Bind(bind);
  bind.Value("minimum", minimum_, minimum_);
  bind.Value("maximum", maximum_, maximum_);
  bind.Value("value", value_, value_);
  bind.Value("wholeNumbers", whole_, whole_);
  bind.Value("vertical", vertical_, vertical_);
  bind.Value("readOnly", readOnly_, readOnly_);
  bind("fill", fill_, Need::Optional);
  bind("handle", handle_, Need::Optional);
  bind.Value("onChanged", action_, action_);
  Show();
}

void Slider::OnCreated() { Show(); }

void Slider::SetParts(SceneObject* fill, SceneObject* handle) {
  fill_ = fill;
  handle_ = handle;
  Show();
}

void Slider::SetRange(float minimum, float maximum) {
  minimum_ = minimum;
  maximum_ = maximum;
  SetValue(value_);
  // SetValue skips Show if the value stays the same, but a new range still moves its place on the
  // track.
  Show();
}

void Slider::SetWholeNumbers(bool whole) {
  whole_ = whole;
  SetValue(value_);
}

void Slider::SetValue(float value, bool tell) {
  // Rounding comes before the limits, so a fractional limit can still be the result. The ends may
  // come in either order.
  value = std::clamp(whole_ ? std::round(value) : value, std::min(minimum_, maximum_), std::max(minimum_, maximum_));
  // The NaN test comes first, so NaN is dropped before the exchange can store it.
  if (std::isnan(value) || std::exchange(value_, value) == value) return;
  Show();
  if (!tell) return;
  CallAction();
  onChanged(value);
}

/// Stretches the fill up to the value and moves the handle there. Other parts of their Place stay unchanged.
void Slider::Show() {
  const float part = maximum_ != minimum_ ? (value_ - minimum_) / (maximum_ - minimum_) : 0;
  if (fill_) {
    Place place = fill_->GetPlace();
    (vertical_ ? place.anchorMin.y : place.anchorMin.x) = 0;
    (vertical_ ? place.anchorMax.y : place.anchorMax.x) = part;
    fill_->SetPlace(place);
  }
  if (handle_) {
    Place place = handle_->GetPlace();
    (vertical_ ? place.anchorMin.y : place.anchorMin.x) = part;
    (vertical_ ? place.anchorMax.y : place.anchorMax.x) = part;
    handle_->SetPlace(place);
  }
}

void Slider::OnPointerDown(const PointerEvent& event) {
  Control::OnPointerDown(event);
  MoveTo(event);
}

void Slider::OnDrag(const PointerEvent& event) { MoveTo(event); }

void Slider::MoveTo(const PointerEvent& event) {
  if (readOnly_ || !CanBeUsed()) return;
  // The parent of the handle may be shorter than the slider, to leave room for half a handle at both ends.
  const SceneObject* track = handle_ && handle_->Parent() ? handle_->Parent() : &Object();
  const Rect rect = track->CanvasRect();
  if (rect.IsEmpty()) return;
  const float part = vertical_ ? (event.position.y - rect.y) / rect.height : (event.position.x - rect.x) / rect.width;
  // With a range of 0 to 10, a press a quarter of the way along gives 2.5, or 3 with whole
  // numbers.
  SetValue(Lerp(minimum_, maximum_, std::clamp(part, 0.0f, 1.0f)));
}

}  // namespace engine
