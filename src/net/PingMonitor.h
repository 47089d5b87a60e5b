#pragma once

#include <string>
#include <vector>

#include "engine/Driver.h"
#include "engine/Routine.h"
#include "foundation/Tracked.h"

namespace corvane {

/// Measures round trips to the game server, one after another, and reports them to it in batches.
class PingMonitor : public Tracked {
 public:
  struct Settings {
    double delay = 5;               ///< seconds of game time between two pings
    std::int32_t sampleCount = 11;  ///< in a report
    double tolerance = 3;           ///< seconds after which a ping counts as lost
    std::string clientRegion;
  };

  PingMonitor();

  /// From the login to the logout. Pauses by itself while nobody looks at the game.
  void Start(Settings settings);
  void Stop();

 private:
  engine::Routine Measure();

  Settings settings_;
  bool started_ = false;
  bool skipNext_ = true;  // the first one after a pause says little
  std::vector<float> responseTimes_;
  engine::RoutineHandle routine_;
  engine::StepHold focus_;
};

}  // namespace corvane
