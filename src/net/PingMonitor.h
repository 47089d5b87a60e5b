#pragma once

#include <string>
#include <vector>

#include "engine/Driver.h"
#include "engine/Routine.h"
#include "foundation/Tracked.h"

namespace corvane {

/// Measures round trips to the game server and reports them in batches.
class PingMonitor : public Tracked {
 public:
  struct Settings {
    double delay = 5;               ///< seconds of game time between two pings
    std::int32_t sampleCount = 11;  ///< pings in a report
    double tolerance = 3;           ///< seconds after which a ping counts as lost
    std::string clientRegion;
  };

  PingMonitor();

  /// Runs from login to logout and pauses in the background.
  void Start(Settings settings);
  void Stop();

 private:
  engine::Routine Measure();

  Settings settings_;
  bool started_ = false;
  bool skipNext_ = true;  // the first ping after a pause is not representative
  std::vector<float> responseTimes_;
  engine::RoutineHandle routine_;
  engine::StepHold focus_;
};

}  // namespace corvane
