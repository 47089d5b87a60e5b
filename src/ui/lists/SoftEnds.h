#pragma once

#include "engine/Binding.h"

namespace corvane {

/// Fades icons at the ends of a scrolling column and shows "more" while there are icons below. If all fit, taps between
/// the icons reach the scene behind.
class SoftEnds : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnLateStep() override;

 private:
  engine::Ref<engine::SceneObject> more_;
};

}  // namespace corvane
