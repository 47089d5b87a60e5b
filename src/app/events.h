#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "foundation/EventManager.h"

namespace corvane {

/// A download of that size begins, which takes a while.
struct RequestShowLoginLoadingScreens : EventManagerEvent {
  explicit RequestShowLoginLoadingScreens(std::int32_t downloadSizeInMB) : downloadSizeInMB(downloadSizeInMB) {}
  std::int32_t downloadSizeInMB;
};

/// The device's push service has given this program a new address, which the server is to know.
struct DeviceTokenReceived : EventManagerEvent {
  explicit DeviceTokenReceived(std::string deviceToken) : deviceToken(std::move(deviceToken)) {}
  std::string deviceToken;
};

}  // namespace corvane
