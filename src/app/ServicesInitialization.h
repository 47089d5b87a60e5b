#pragma once

#include <memory>
#include <string>

#include "foundation/EventManager.h"

namespace corvane {

class Loggly;

/// Registers all services and ends them when it is destroyed. Create it after the driver and before the first screen.
class ServicesInitialization {
 public:
  ServicesInitialization();
  ~ServicesInitialization();
  ServicesInitialization(const ServicesInitialization&) = delete;

 private:
  void UpdateDeviceToken();

  const std::unique_ptr<Loggly> loggly_;  // null if the build has no log service
  std::shared_ptr<void> lowMemory_;
  std::shared_ptr<void> focus_;
  std::string deviceTokenToUpdate_;  // stored until somebody is logged in
  Subscription deviceToken_, login_;
};

}  // namespace corvane
