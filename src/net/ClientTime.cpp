#include "net/ClientTime.h"

#include <cstdio>
#include <cstdlib>

#include "foundation/Clock.h"
#include "foundation/Logger.h"
#include "foundation/TimeTools.h"
#include "net/CommsManager.h"
#include "protocol/account.h"

namespace corvane {
namespace {

struct State {
  DateTime time = Clock::UtcNow();  // at the last synchronisation
  double since = 0;                 // process clock at that moment
  bool synced = false;
  std::int32_t debugOffset = 0;
};

State& Get() {
  static State state;
  return state;
}

void Take(const QxAccount_DateResponse& response) {
  const DateTime now = TimeTools::JavaMillisecondsToDateTime(response.dateMS);
  ClientTime::Set(now);
  const std::int32_t offset = Get().debugOffset = response.offsetSeconds_DEBUG;
  const long long seconds = std::abs(static_cast<long long>(offset));
  char text[160];
  std::snprintf(text, sizeof text,
                "response lastSyncTime %04d-%02d-%02d %02d:%02d:%02d  debug offset %d s   %s%lld.%02lld:%02lld:%02lld",
                now.Year(), now.Month(), now.Day(), now.Hour(), now.Minute(), now.Second(), offset,
                offset < 0 ? "-" : "", seconds / 86400, seconds / 3600 % 24, seconds / 60 % 60, seconds % 60);
  Logger::Log(text);
}

}  // namespace

DateTime ClientTime::CurrentTime() {
  const State& state = Get();
  if (!state.synced) return state.time;
  const double elapsed = Clock::Seconds() - state.since;
  return state.time + TimeSpan{static_cast<std::int64_t>(elapsed * TimeSpan::TicksPerSecond)};
}

void ClientTime::Set(DateTime now) { Get() = {now, Clock::Seconds(), true, Get().debugOffset}; }

void ClientTime::SyncClientTime(std::function<void(bool success)> callback, bool belongsToLogin) {
  CommsManager::Instance().Request(QxAccount_DateRequest(),
                                   {.shield = TapShieldType::None, .belongsToLogin = belongsToLogin},
                                   [callback = std::move(callback)](ResponseResult, QxAccount_DateResponse* response) {
                                     // An invalid date counts as a failed answer.
                                     const bool success = response && Logger::Guard([&] { Take(*response); });
                                     if (callback) callback(success);
                                   });
}

DateTime ClientTime::NextRolloverTime() { return CurrentTime().Date() + TimeSpan::FromDays(1); }

std::int32_t ClientTime::DEBUG_GetOffsetSeconds() { return Get().debugOffset; }

}  // namespace corvane
