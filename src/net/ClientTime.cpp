#include "net/ClientTime.h"

#include "foundation/Clock.h"
#include "foundation/Logger.h"
#include "foundation/TimeTools.h"
#include "net/CommsManager.h"
#include "protocol/account.h"

namespace corvane {
namespace {

struct State {
  DateTime time = Clock::UtcNow();  // at the last synchronisation, or where the clock stands still
  double since = 0;                 // by the clock of the process
  bool synced = false;
  std::int32_t debugOffset = 0;
};

State& Get() {
  static State state;
  return state;
}

void Take(const QxAccount_DateResponse& response) {
  ClientTime::Set(TimeTools::JavaMillisecondsToDateTime(response.dateMS));
  Get().debugOffset = response.offsetSeconds_DEBUG;
  Logger::Log("response lastSyncTime " + std::to_string(response.dateMS) + "  debug offset " +
              std::to_string(response.offsetSeconds_DEBUG) + " s");
}

}  // namespace

DateTime ClientTime::CurrentTime() {
  const State& state = Get();
  if (!state.synced) return state.time;
  const double elapsed = Clock::Seconds() - state.since;
  return state.time + TimeSpan{static_cast<std::int64_t>(elapsed * TimeSpan::TicksPerSecond)};
}

void ClientTime::Set(DateTime now) { Get() = {now, Clock::Seconds(), true, Get().debugOffset}; }

void ClientTime::SyncClientTime(std::function<void(bool success)> callback) {
  CommsManager::Instance().Request(QxAccount_DateRequest(), {.shield = TapShieldType::None},
                                   [callback = std::move(callback)](ResponseResult, QxAccount_DateResponse* response) {
                                     // A date that cannot be is no answer.
                                     const bool success = response && Logger::Guard([&] { Take(*response); });
                                     if (callback) callback(success);
                                   });
}

void ClientTime::OnBackgrounded() {
  const DateTime now = CurrentTime();
  Get().time = now;
  Get().synced = false;
}

DateTime ClientTime::NextRolloverTime() { return CurrentTime().Date() + TimeSpan::FromDays(1); }

std::int32_t ClientTime::DEBUG_GetOffsetSeconds() { return Get().debugOffset; }

}  // namespace corvane
