#pragma once

#include <cstdint>

namespace corvane {

/// The shield that the player sees while the game waits.
enum class TapShieldType : std::int32_t {
  None,
  Show,       ///< blocks taps at once and shows a waiting sign after a moment
  Invisible,  ///< blocks taps and shows nothing
};

}  // namespace corvane
