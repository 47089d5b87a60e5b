#pragma once

#include "engine/Binding.h"

namespace corvane {

/// For a column of icons that floats over a scene, beside its scroll view: what is cut off at an end fades, and "more"
/// shows while there is something left below. Where all fits, what lies between the icons can be tapped.
class SoftEnds : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnLateStep() override;

 private:
  engine::Ref<engine::SceneObject> more_;
};

}  // namespace corvane
