#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "foundation/EventManager.h"

namespace corvane {

/// Fired before a large download starts.
struct RequestShowLoginLoadingScreens : EventManagerEvent {
  explicit RequestShowLoginLoadingScreens(std::int32_t downloadSizeInMB) : downloadSizeInMB(downloadSizeInMB) {}
  std::int32_t downloadSizeInMB;
};

/// Fired when the push service has given this device a new address, which the server needs.
struct DeviceTokenReceived : EventManagerEvent {
  explicit DeviceTokenReceived(std::string deviceToken) : deviceToken(std::move(deviceToken)) {}
  std::string deviceToken;
};

}  // namespace corvane
