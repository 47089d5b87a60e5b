#pragma once

#include <cstdint>

#include "engine/Driver.h"
#include "engine/scene/Component.h"

namespace corvane {

/// Fades between screens by showing the last picture over the new screen. It does not block taps.
class ScreenFade : public engine::Component {
 public:
  enum class Until : std::uint8_t {
    Painted,
    PicturesAreThere,  ///< with a time limit
  };

  /// Must be called before the change. Does nothing if nobody watches the display.
  static void Begin(Until until);

  void OnCreated() override;
  void Cover(Until until);

 private:
  engine::Routine Pass(Until until);

  std::uint64_t coveredIn_ = 0;  // frame number
  engine::RoutineHandle passing_;
};

}  // namespace corvane
