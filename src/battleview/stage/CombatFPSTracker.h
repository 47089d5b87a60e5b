#pragma once

#include <chrono>
#include <vector>

namespace corvane {

/// How smoothly a battle runs: the lowest and the average rate of its last frames, and the highest of all.
class CombatFPSTracker {
 public:
  using Clock = std::chrono::steady_clock;

  void ResumeTracking(Clock::time_point now = Clock::now());  ///< what was measured before stays
  void StopTracking() { started_ = false; }
  void Update(Clock::time_point now = Clock::now());  ///< every frame

  float minFPS() const { return min_; }
  float maxFPS() const { return max_; }
  float runningAverage() const { return average_; }

 private:
  std::vector<float> rates_;  // of the last frames; once it is full the oldest stands at next_
  std::size_t next_ = 0;
  Clock::time_point last_;
  float min_ = 0, max_ = 0, average_ = 0;
  bool started_ = false;
};

}  // namespace corvane
