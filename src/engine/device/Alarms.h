#pragma once

#include <memory>
#include <string>

#include "foundation/DateTime.h"

namespace engine {

/// Notifications that the phone shows at a certain time while the game is in the background. Main thread only.
class Alarms {
 public:
  struct Alarm {
    std::string id;  ///< identifies the kind; several alarms can share it
    std::string text;
    corvane::DateTime due;  ///< device time in UTC
  };

  virtual ~Alarms() = default;
  virtual void Schedule(Alarm alarm) = 0;
  virtual void CancelAll() = 0;

  /// Null if the device has none.
  static Alarms* Current();
  static void SetCurrent(std::unique_ptr<Alarms> alarms);
};

}  // namespace engine
