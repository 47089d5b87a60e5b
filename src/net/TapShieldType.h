#pragma once

#include <cstdint>

namespace corvane {

/// What the player sees while something is awaited.
enum class TapShieldType : std::int32_t {
  None,
  Show,       ///< takes the taps at once, and shows a waiting sign when it lasts
  Invisible,  ///< takes the taps and shows nothing
};

}  // namespace corvane
