#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/Geometry.h"

namespace corvane {

/// One line of the debug menu.
struct DebugOption {
  std::string Title;  ///< {0} is the live value
  std::function<void(const std::string& typed)> OptionAction = {};
  std::function<std::string()> TitleArgument = {};
  std::optional<engine::Color> Color = {};  ///< otherwise that of all texts

  void RunDebugOption(const std::string& typed) const {
    if (OptionAction) OptionAction(typed);
  }
  std::string GetTitleArgument() const { return TitleArgument ? TitleArgument() : std::string(); }
};

}  // namespace corvane
