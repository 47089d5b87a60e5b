#pragma once

#include <cstdint>
#include <string>

#include "engine/scene/Component.h"

namespace corvane {

/// Opens a screen from a template without code. A button calls "OnNavigate".
class ScreenNavigator : public engine::Component {
 public:
  enum class NavigationMode : std::int32_t { ReplaceCurrent, ReplaceRoot, Push, Pop };

  void Bind(engine::Binding& bind) override;
  void OnNavigate();

 private:
  NavigationMode navigationMode_ = NavigationMode::ReplaceCurrent;
  std::string ScreenKeyTarget_;
};

}  // namespace corvane
