#pragma once

#include <string>
#include <vector>

#include "app/ServicesInitialization.h"

namespace corvane {

/// All that screens need: the services, the classes that templates know by name, and the director with its first
/// screen. Made after the driver, and gone before it.
class Screens {
 public:
  explicit Screens(const std::string& firstScreenKey);

  /// Of all screens and dialogs, in order.
  static std::vector<std::string> Keys();
  /// As the game would, with an example of what it shows: a dialog opens over the current screen.
  static void Open(const std::string& screenKey);

 private:
  const ServicesInitialization services_;
};

}  // namespace corvane
