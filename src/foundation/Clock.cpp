#include "foundation/Clock.h"

#include <atomic>
#include <chrono>

namespace corvane {
namespace {

using Steady = std::chrono::steady_clock;
const Steady::time_point start = Steady::now();
std::atomic<std::int64_t> skippedTicks = 0;

}  // namespace

double Clock::Seconds() {
  return std::chrono::duration<double>(Steady::now() - start).count() + TimeSpan{skippedTicks}.TotalSeconds();
}

DateTime Clock::UtcNow() {
  constexpr std::int64_t unixEpochTicks = 621'355'968'000'000'000;
  const auto now = std::chrono::system_clock::now().time_since_epoch();
  return {unixEpochTicks + std::chrono::duration_cast<std::chrono::nanoseconds>(now).count() / 100 + skippedTicks};
}

void Clock::Skip(TimeSpan span) { skippedTicks += span.ticks; }

}  // namespace corvane
