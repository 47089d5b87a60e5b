#pragma once

#include <cstdint>

#include "engine/Driver.h"
#include "engine/scene/Component.h"

namespace corvane {

/// No hard cuts: what the player saw last lies over what is new, and fades. Taps pass through it from the first moment.
class ScreenFade : public engine::Component {
 public:
  enum class Until : std::uint8_t {
    Painted,
    PicturesAreThere,  ///< but not for long
  };

  /// To be called before anything changes. Only for a display that somebody watches.
  static void Begin(Until until);

  void OnCreated() override;
  void Cover(Until until);

 private:
  engine::Routine Pass(Until until);

  std::uint64_t coveredIn_ = 0;  // which frame
  engine::RoutineHandle passing_;
};

}  // namespace corvane
