#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/Geometry.h"

namespace corvane {

/// A line of the debug menu.
struct DebugOption {
  std::string Title;  ///< {0} is replaced by the current value
  std::function<void(const std::string& typed)> OptionAction = {};
  std::function<std::string()> TitleArgument = {};
  std::optional<engine::Color> Color = {};  ///< defaults to the text colour

  void RunDebugOption(const std::string& typed) const {
    if (OptionAction) OptionAction(typed);
  }
  std::string GetTitleArgument() const { return TitleArgument ? TitleArgument() : std::string(); }
};

}  // namespace corvane
