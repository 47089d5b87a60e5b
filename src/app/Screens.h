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

 private:
  const ServicesInitialization services_;
};

}  // namespace corvane
