#pragma once

#include <cstdint>

#include "foundation/EventManager.h"

namespace corvane {

/// A download of that size begins, which takes a while.
struct RequestShowLoginLoadingScreens : EventManagerEvent {
  explicit RequestShowLoginLoadingScreens(std::int32_t downloadSizeInMB) : downloadSizeInMB(downloadSizeInMB) {}
  std::int32_t downloadSizeInMB;
};

}  // namespace corvane
