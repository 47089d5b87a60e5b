#pragma once

namespace corvane {

/// For testers: each stat that is read is also worked out anew, and reported when that gives something else.
struct StatCheck {
  static inline bool isOn = false;
};

}  // namespace corvane
