#include "battleview/stage/CombatFPSTracker.h"

#include <algorithm>
#include <numeric>
#include <utility>

namespace corvane {

constexpr std::size_t historyLength = 32;

void CombatFPSTracker::ResumeTracking(Clock::time_point now) {
  last_ = now;
  rates_.reserve(historyLength);
  started_ = true;
}

void CombatFPSTracker::Update(Clock::time_point now) {
  if (!started_) return;
  const double passed = std::chrono::duration<double>(now - std::exchange(last_, now)).count();
  if (passed <= 0) return;  // two frames at the same clock time
  const auto rate = static_cast<float>(1 / passed);
  if (rates_.size() < historyLength)
    rates_.push_back(rate);
  else
    rates_[std::exchange(next_, (next_ + 1) % historyLength)] = rate;
  min_ = *std::ranges::min_element(rates_);
  max_ = std::max(max_, rate);
  average_ =
      static_cast<float>(std::accumulate(rates_.begin(), rates_.end(), 0.0) / static_cast<double>(rates_.size()));
}

}  // namespace corvane
