/*
 * Divides a login into consecutive phases and sends their durations as one event; battle figures
 * are passed on as they arrive. Each `EndPhase` charges the time since the previous mark to its
 * name, so the calls must follow the order in which phases end. `StartLoginMetric` resets the
 * marks.
 */
#include "services/PerformanceTelemetry.h"

#include <algorithm>

#include "battleview/stage/events.h"
#include "foundation/Clock.h"
#include "services/Telemetry.h"

namespace corvane {

// The flag is only ever raised here, so a short absence still counts when the login ends in the
// foreground.
PerformanceTelemetry::PerformanceTelemetry()
    : focus_(engine::Driver::Current().OnFocus([this](bool focused) { wasBackgrounded_ |= !focused; })),
      battles_(EventManager::Listen<CombatPerformance>([](const CombatPerformance& battle) {
        Telemetry::Track("missionperformance", {{"fps_min", battle.minFPS},
                                                {"fps_avg", battle.averageFPS},
                                                {"fps_max", battle.maxFPS},
                                                {"load_time_ms", battle.loadMilliseconds},
                                                {"mission_name", battle.missionFilename}});
      })) {}

void PerformanceTelemetry::StartLoginMetric() {
  trackingLogin_ = true;
  wasBackgrounded_ = false;
  phases_.clear();
  startTimeStamp_ = lastTimeStamp_ = Clock::Seconds();
}

void PerformanceTelemetry::EndPhase(const char* name) {
  const double now = Clock::Seconds();
  // After a start at 10.0, ends at 10.5 and 12.0 give 0.5 and 1.5 seconds.
  const double seconds = now - std::exchange(lastTimeStamp_, now);
  const auto phase = std::ranges::find(phases_, std::string_view(name), &Phase::name);
  if (phase == phases_.end())
    phases_.push_back({name, seconds});
  else
    phase->seconds += seconds;
}

void PerformanceTelemetry::OnLoginFinished(bool success) {
  // Clearing the flag makes further calls do nothing until the next start.
  if (!std::exchange(trackingLogin_, false)) return;
  phases_.push_back({"total_time_ms", Clock::Seconds() - startTimeStamp_});
  JsonObject properties;
  // Durations are kept in seconds until here. One of 0.0004 seconds becomes 0 milliseconds and is
  // omitted.
  for (const Phase& phase : phases_)
    if (const auto milliseconds = static_cast<std::int64_t>(phase.seconds * 1000); milliseconds > 0)
      properties.Put(phase.name, milliseconds);
  properties.Put("was_backgrounded", wasBackgrounded_);
  properties.Put("success", success);
  Telemetry::Track("loginperformance", properties);
}

}  // namespace corvane
