#pragma once

#include <memory>
#include <string>

#include "foundation/EventManager.h"

namespace corvane {

class Loggly;

/// Registers what every part of the game may ask for, and ends it all when it goes. Made after the driver, before the
/// first screen.
class ServicesInitialization {
 public:
  ServicesInitialization();
  ~ServicesInitialization();
  ServicesInitialization(const ServicesInitialization&) = delete;

 private:
  void UpdateDeviceToken();

  const std::unique_ptr<Loggly> loggly_;  // null in a build that names no log service
  std::shared_ptr<void> lowMemory_;
  std::shared_ptr<void> focus_;
  std::string deviceTokenToUpdate_;  // until somebody is logged in
  Subscription deviceToken_, login_;
};

}  // namespace corvane
