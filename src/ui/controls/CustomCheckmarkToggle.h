#pragma once

#include <string_view>
#include <vector>

#include "engine/Binding.h"

namespace corvane {

/// Shows one of several objects, depending on the state. Their names are the aliases of the states.
class CustomCheckmarkToggle : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override { Refresh(); }

  int State() const { return state_; }
  /// Takes an index or a bool. -1 shows none.
  void SetState(int state);
  void SetState(std::string_view alias);
  /// Switches between the first two states.
  void Toggle() { SetState(state_ == 0); }

 private:
  void Refresh();
  std::vector<engine::Ref<engine::SceneObject>> stateObjects_;
  std::int32_t state_ = 0;
};

}  // namespace corvane
