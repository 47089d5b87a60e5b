#pragma once

#include <vector>

#include "engine/Binding.h"
#include "engine/ui/Image.h"

namespace corvane {

/// A bar of cells that light up one after another, with colours from red over yellow to green.
class CustomSlider : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnDisabled() override;

  void Init(int maxValue);
  void Set(int currentValue, int changeFrames);
  /// The colour for the value: red at the minimum, green at the maximum.
  engine::Color GetLastColor() const { return Ramp(lastValue_); }

 private:
  engine::Color Ramp(int value) const;
  engine::Color ColorOf(int cell) const { return cell < lastValue_ ? Ramp(cell) : off_; }
  void Show(int cell);
  engine::Routine Change(int cell, engine::Color middle, float delay, int frames);

  engine::Ref<engine::SceneObject> grid_;
  engine::Prototype<engine::Image> cellTemplate_;
  std::vector<engine::Ref<engine::Image>> cells_;
  engine::Color low_, middle_, high_, off_;
  int lastValue_ = 0;
};

}  // namespace corvane
