#pragma once

#include <string>
#include <vector>

#include "app/ServicesInitialization.h"

namespace corvane {

/// Creates everything that screens need: services, registered classes, and the director with its first screen. Create
/// it after the driver and destroy it before.
class Screens {
 public:
  explicit Screens(const std::string& firstScreenKey);

  /// Returns the sorted keys of all screens and dialogs.
  static std::vector<std::string> Keys();

 private:
  const ServicesInitialization services_;
};

}  // namespace corvane
