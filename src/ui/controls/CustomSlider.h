#pragma once

#include <vector>

#include "engine/Binding.h"
#include "engine/ui/Image.h"

namespace corvane {

/// A bar of cells that light up one after another, from red by way of yellow to green.
class CustomSlider : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnDisabled() override;

  void Init(int maxValue);
  void Set(int currentValue, int changeFrames);
  /// What the value stands for: red when nothing is lit, green when all is.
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
