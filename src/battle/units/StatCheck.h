#pragma once

namespace corvane {

/// For testers: recalculates each stat that is read and reports differences from the cached value.
struct StatCheck {
  static inline bool isOn = false;
};

}  // namespace corvane
