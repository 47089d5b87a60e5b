#pragma once

#include <memory>
#include <string>

#include "foundation/DateTime.h"

namespace engine {

/// What the phone shows at a set time while the player is elsewhere. Main thread only.
class Alarms {
 public:
  struct Alarm {
    std::string id;  ///< of its kind; several may share one
    std::string text;
    corvane::DateTime due;  ///< by the device's clock, in UTC
  };

  virtual ~Alarms() = default;
  virtual void Schedule(Alarm alarm) = 0;
  virtual void CancelAll() = 0;

  /// Null where there are none.
  static Alarms* Current();
  static void SetCurrent(std::unique_ptr<Alarms> alarms);
};

}  // namespace engine
