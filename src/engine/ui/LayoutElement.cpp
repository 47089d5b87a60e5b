#include "engine/ui/LayoutElement.h"

#include "engine/Binding.h"

namespace engine {

namespace {
constexpr std::pair<SizeFitter::Fit, std::string_view> fits[] = {
    {SizeFitter::Fit::None, "none"}, {SizeFitter::Fit::Minimum, "minimum"}, {SizeFitter::Fit::Preferred, "preferred"}};
}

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

bool LayoutElement::CorrectWish(Axis axis, Wish& wish) const {
  const auto along = [axis](Vec2 v) { return axis == Axis::Horizontal ? v.x : v.y; };
  const float minimum = along(minimum_), preferred = along(preferred_), flexible = along(flexible_);
  if (preferred >= 0) {
    wish.preferred = preferred;
    wish.minimum = std::min(wish.minimum, preferred);
  }
  if (minimum >= 0) wish.minimum = minimum;
  if (flexible >= 0) wish.flexible = flexible;
  return preferred >= 0 || minimum >= 0;
}

void SizeFitter::Bind(Binding& bind) {
  bind.Value("horizontal", horizontal_, horizontal_, fits);
  bind.Value("vertical", vertical_, vertical_, fits);
  SizeChanged();
}

void SizeFitter::FitSize(Vec2& size) const {
  const auto fitted = [](Fit fit, const Wish& wish) { return fit == Fit::Minimum ? wish.minimum : wish.preferred; };
  if (horizontal_ != Fit::None) size.x = fitted(horizontal_, Layout::WishedWidth(Object()));
  if (vertical_ != Fit::None) size.y = fitted(vertical_, Layout::WishedHeight(Object(), size.x));
}

}  // namespace engine
