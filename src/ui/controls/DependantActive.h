#pragma once

#include <vector>

#include "engine/Binding.h"

namespace corvane {

/// Shows or hides other objects together with this object, or in the opposite way.
class DependantActive : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override {
    bind("dependants", dependants_, engine::Need::Optional);
    bind.Value("inverselyRelated", inverselyRelated_);
  }
  void OnEnabled() override { Show(!inverselyRelated_); }
  void OnDisabled() override { Show(inverselyRelated_); }

 private:
  void Show(bool shown) {
    for (const auto& dependant : dependants_)
      if (dependant) dependant->SetActive(shown);
  }
  std::vector<engine::Ref<engine::SceneObject>> dependants_;
  bool inverselyRelated_ = false;
};

}  // namespace corvane
