/*
 * In each update step, logs and removes the alarms that are due. All are compared with one reading
 * of the clock.
 */
#include "services/AlarmsStandIn.h"

#include "foundation/Clock.h"
#include "foundation/Logger.h"

namespace corvane {

AlarmsStandIn::AlarmsStandIn()
    : step_(engine::Driver::Current().OnStep(engine::Phase::Update, [this] {
        if (waiting_.empty()) return;
        std::erase_if(waiting_, [now = Clock::UtcNow()](const Alarm& alarm) {
          if (alarm.due > now) return false;
          Logger::Log("Notification: " + alarm.text);
          return true;
        });
      })) {}

}  // namespace corvane
