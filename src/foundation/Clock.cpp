/*
 * Serves a running time and the UTC date, both moved by one shared atomic offset. `Skip` adds to
 * that offset, so the two clocks jump together and stay consistent.
 */
#include "foundation/Clock.h"

#include <time.h>

#include <atomic>
#include <chrono>

namespace corvane {
namespace {

/// Unlike std::chrono::steady_clock, this clock goes on while the device sleeps.
double SecondsSinceBoot() {
  timespec time{};
  clock_gettime(CLOCK_BOOTTIME, &time);
  return static_cast<double>(time.tv_sec) + 1e-9 * static_cast<double>(time.tv_nsec);
}

const double start = SecondsSinceBoot();
std::atomic<std::int64_t> skippedTicks = 0;

}  // namespace

double Clock::Seconds() { return SecondsSinceBoot() - start + TimeSpan{skippedTicks}.TotalSeconds(); }

DateTime Clock::UtcNow() {
  constexpr std::int64_t unixEpochTicks = 621'355'968'000'000'000;
  const auto now = std::chrono::system_clock::now().time_since_epoch();
  // The system clock counts from 1970, while `DateTime` counts 100 ns ticks from year 1, hence the
  // division by 100 and the added epoch.
  return {unixEpochTicks + std::chrono::duration_cast<std::chrono::nanoseconds>(now).count() / 100 + skippedTicks};
}

void Clock::Skip(TimeSpan span) { skippedTicks += span.ticks; }

}  // namespace corvane
