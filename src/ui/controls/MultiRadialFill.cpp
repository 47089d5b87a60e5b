/*
 * Draws one amount, or several as adjoining sectors, with stacked radial images. Each image is
 * filled up to the running total, so the shorter fills on top leave only the last sector of the
 * longer ones below visible.
 */
#include "ui/controls/MultiRadialFill.h"

#include "engine/Binding.h"
#include "engine/ui/Image.h"

namespace corvane {

void MultiRadialFill::Bind(engine::Binding& bind) {
  bind("radialFills", radialFills);
  bind.Value("reversed", reversed, reversed);
}

void MultiRadialFill::OnCreated() {
  for (const auto& fill : radialFills) fill->SetFill(engine::Image::Fill::Radial);
  // Setting the flag here keeps a list that is already topmost first from being reversed again.
  if (!std::exchange(reversed, true)) std::reverse(radialFills.begin(), radialFills.end());
}

void MultiRadialFill::setFill(float amount) { setFills(std::span(&amount, 1)); }

void MultiRadialFill::setFills(std::span<const float> amounts) {
  float sum = 0;
  for (std::size_t i = 0; i < radialFills.size(); ++i) {
    const bool shown = i < amounts.size() && amounts[i] >= 0;
    radialFills[i]->Object().SetActive(shown);
    // Amounts of 0.2 and 0.3 fill the images to 0.2 and 0.5.
    if (shown) radialFills[i]->SetFillAmount(sum += amounts[i]);
  }
}

void MultiRadialFill::incrementFills(float amount) {
  for (const auto& fill : radialFills) fill->SetFillAmount(fill->FillAmount() + amount);
}

}  // namespace corvane
