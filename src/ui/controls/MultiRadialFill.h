#pragma once

#include <span>
#include <vector>

#include "engine/scene/Component.h"

namespace engine {
class Image;
}

namespace corvane {

/// Several round images on top of each other that show one amount, or several as sectors of a circle.
class MultiRadialFill : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void setFill(float amount);
  /// Shows the amounts as consecutive sectors. Negative ones are skipped.
  void setFills(std::span<const float> amounts);
  void incrementFills(float amount);

 private:
  std::vector<engine::Ref<engine::Image>> radialFills;  // topmost first, after it was reversed
  bool reversed = false;
};

}  // namespace corvane
