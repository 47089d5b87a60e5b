/*
 * Shows a value as a row of coloured cells. Init builds the cells and must come before Set, which
 * clamps the value to their number and animates the cells that change. Final colours are derived
 * from lastValue_, so Set updates it before it shows a cell or starts a routine.
 */
#include "ui/controls/CustomSlider.h"

namespace corvane {

void CustomSlider::Bind(engine::Binding& bind) {
  bind("grid", grid_);
  bind("cellTemplate", cellTemplate_);
  bind.Value("lowColor", low_, {255, 0, 0});
  bind.Value("middleColor", middle_, {255, 235, 4});
  bind.Value("highColor", high_, {0, 255, 0});
  bind.Value("offColor", off_, {128, 128, 128});
}

void CustomSlider::Init(int maxValue) {
  if (maxValue == static_cast<int>(cells_.size())) return;
  // Running routines index into cells_, so they must stop before it is cleared.
  StopRoutines();
  grid_->DestroyChildren();
  cells_.clear();
  lastValue_ = 0;
  for (int i = 0; i < maxValue; ++i) {
    engine::Image& cell = cellTemplate_.Copy(&*grid_);
    // With 4 cells the width is 0.25, and cell 2 spans 0.5 to 0.75.
    const float width = 1 / static_cast<float>(maxValue), left = static_cast<float>(i) * width;
    cell.Object().SetPlace({.anchorMin = {left, 0}, .anchorMax = {left + width, 1}, .size = {}, .scale = {0.9f, 0.9f}});
    cell.SetColor(off_);
    cell.Object().SetActive(true);
    cells_.emplace_back(&cell);
  }
}

engine::Color CustomSlider::Ramp(int value) const {
  // Testing for 0 first also avoids dividing 0 by 0 when there are no cells.
  return value == 0 ? low_ : Lerp(low_, middle_, high_, static_cast<float>(value) / static_cast<float>(cells_.size()));
}

void CustomSlider::Show(int cell) { cells_[static_cast<std::size_t>(cell)]->SetColor(ColorOf(cell)); }

void CustomSlider::Set(int currentValue, int changeFrames) {
  constexpr float each = 0.05f;  // seconds between two cells
  constexpr engine::Color white{255, 255, 255}, black{0, 0, 0};
  const int count = static_cast<int>(cells_.size());
  const int before = lastValue_;
  lastValue_ = std::clamp(currentValue, 0, count);
  StopRoutines();
  for (int cell = 0; cell < count; ++cell) {
    // From 2 to 5, cells 2, 3 and 4 light up after 0, 0.05 and 0.1 seconds. From 5 to 2, cells 4,
    // 3 and 2 darken after 0.05, 0.1 and 0.15 seconds.
    const bool lights = cell >= before && cell < lastValue_, darkens = cell < before && cell >= lastValue_;
    if (!ActiveAndEnabled() || (!lights && !darkens)) {
      Show(cell);
    } else if (lights) {
      // The routine reads its first colour from the image after the delay, so a cell left half
      // changed by a stopped routine must be reset now.
      cells_[static_cast<std::size_t>(cell)]->SetColor(off_);
      Run(Change(cell, white, static_cast<float>(cell - before) * each, changeFrames));
    } else {
      Run(Change(cell, black, static_cast<float>(before - cell) * each, changeFrames));
    }
  }
}

engine::Routine CustomSlider::Change(int cell, engine::Color middle, float delay, int frames) {
  co_await engine::Seconds(delay);
  engine::Image& image = *cells_[static_cast<std::size_t>(cell)];
  const engine::Color from = image.GetColor(), to = ColorOf(cell);
  for (int i = 0; i < frames; ++i) {
    image.SetColor(Lerp(from, middle, to, static_cast<float>(i) / static_cast<float>(frames)));
    co_await engine::NextFrame();
  }
  // The loop ends one step short of the final colour, and does not run at all with 0 frames.
  Show(cell);
}

void CustomSlider::OnDisabled() {
  for (int cell = 0; cell < static_cast<int>(cells_.size()); ++cell) Show(cell);
}

}  // namespace corvane
