/*
 * Divides a bar into coloured segments by giving each one a minimum width in its layout. The
 * widths are computed from the bar's size at the time of the call, so the amounts must be set
 * again after the bar is resized.
 */
#include "ui/controls/SegmentedBar.h"

#include "engine/Binding.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/LayoutGroup.h"

namespace corvane {

void BarSegment::Bind(engine::Binding& bind) {
  bind("layoutElement", layoutElement, engine::Need::Optional);
  bind("fillImage", fillImage, engine::Need::Optional);
  // Parts that the template does not name are taken from the segment's own object, or added to it,
  // so the bar can use both without a check.
  if (!layoutElement) layoutElement = &Object().GetOrAdd<engine::LayoutElement>();
  if (!fillImage) fillImage = &Object().GetOrAdd<engine::Image>();
}

void SegmentedBar::Bind(engine::Binding& bind) { bind("bars", bars); }

// Only the space inside the padding is shared out: a bar 220 wide with 10 on each side gives 200.
float SegmentedBar::Width() const {
  const auto* group = Object().Get<engine::HorizontalLayout>();
  const engine::Padding padding = group ? group->GetPadding() : engine::Padding();
  return Object().Size().x - padding.left - padding.right;
}

void SegmentedBar::SetAmountsForSegments(std::span<const float> amounts) {
  const float width = Width();
  for (std::size_t i = 0; i < amounts.size(); ++i) {
    if (i >= bars.size()) throw ArgumentError("More amounts were provided than there are segments");
    bars[i]->Object().SetActive(amounts[i] > 0);
    // An amount of 0.25 in a width of 200 becomes a minimum of 50. The minimum height is kept.
    if (amounts[i] > 0) bars[i]->layoutElement->SetMinimum({amounts[i] * width, bars[i]->layoutElement->Minimum().y});
  }
}

void SegmentedBar::SetColorsForSegments(std::span<const engine::Color> colors) {
  for (std::size_t i = 0; i < colors.size(); ++i) SetColorForSegment(i, colors[i]);
}

void SegmentedBar::SetColorForSegment(std::size_t segmentIndex, engine::Color color) {
  if (segmentIndex >= bars.size()) throw ArgumentError("More colors were provided than there are segments");
  bars[segmentIndex]->fillImage->SetColor(color);
}

}  // namespace corvane
