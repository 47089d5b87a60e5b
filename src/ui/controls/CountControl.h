#pragma once

#include <vector>

#include "engine/Binding.h"

namespace engine {
class Text;
}

namespace corvane {

class VisibilityControl;

/// The badge with the number of waiting items on a button. Derived classes count the items of a feature, by default
/// once per second.
class CountControl : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnEnabled() override;

  virtual std::int32_t GetCount() = 0;
  /// Updates the number immediately.
  void Configure();

 protected:
  bool HideIfNone = true;

 private:
  engine::Routine Poll();

  engine::Ref<engine::SceneObject> countObjectParent_;
  engine::Ref<engine::Text> countText_;
  engine::Ref<VisibilityControl> visibilityControl_;
  float updateInterval_ = 1;
  std::int32_t lastCount_ = -1;
};

/// The total for a button that leads to several features.
class CompoundCountControl : public CountControl {
 public:
  void Bind(engine::Binding& bind) override;
  std::int32_t GetCount() override;

 private:
  std::vector<engine::Ref<CountControl>> counts_;
};

}  // namespace corvane
