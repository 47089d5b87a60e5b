#include "realm/game/Now.h"

#include <algorithm>

#include "foundation/Clock.h"

namespace corvane::realm {
namespace {

thread_local std::int32_t offset = 0;  // each realm has its own thread and time

}  // namespace

DateTime Now() { return Clock::UtcNow() + TimeSpan::FromSeconds(offset); }
double SecondsUntil(DateTime date) { return std::max(0.0, (date - Now()).TotalSeconds()); }
std::int32_t TimeOffset() { return offset; }
void SetTimeOffset(std::int32_t seconds) { offset = seconds; }

}  // namespace corvane::realm
