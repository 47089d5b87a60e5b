#pragma once

#include <span>
#include <vector>

#include "engine/scene/Component.h"

namespace engine {
class Image;
}

namespace corvane {

/// Round fills on top of each other, which show one amount or several as slices of one circle.
class MultiRadialFill : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void setFill(float amount);
  /// Slices one after the other; one of a negative amount is left out.
  void setFills(std::span<const float> amounts);
  void incrementFills(float amount);

 private:
  std::vector<engine::Ref<engine::Image>> radialFills;  // the topmost first, once reversed
  bool reversed = false;
};

}  // namespace corvane
