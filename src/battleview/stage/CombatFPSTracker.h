#pragma once

#include <chrono>
#include <vector>

namespace corvane {

/// Measures the frame rate of a battle: minimum and average of the last frames, and the overall maximum.
class CombatFPSTracker {
 public:
  using Clock = std::chrono::steady_clock;

  void ResumeTracking(Clock::time_point now = Clock::now());  ///< keeps earlier measurements
  void StopTracking() { started_ = false; }
  void Update(Clock::time_point now = Clock::now());  ///< called in each frame

  float minFPS() const { return min_; }
  float maxFPS() const { return max_; }
  float runningAverage() const { return average_; }

 private:
  std::vector<float> rates_;  // ring buffer; next_ is the oldest entry when it is full
  std::size_t next_ = 0;
  Clock::time_point last_;
  float min_ = 0, max_ = 0, average_ = 0;
  bool started_ = false;
};

}  // namespace corvane
