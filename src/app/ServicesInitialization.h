#pragma once

#include <memory>

namespace corvane {

/// Registers what every part of the game may ask for, and ends it all when it goes. Made after the driver, before the
/// first screen.
class ServicesInitialization {
 public:
  ServicesInitialization();
  ~ServicesInitialization();
  ServicesInitialization(const ServicesInitialization&) = delete;

 private:
  std::shared_ptr<void> lowMemory_;
};

}  // namespace corvane
