/*
 * Owns the current alarm service; SetCurrent destroys the previous one, so don't keep its pointer.
 */
#include "engine/device/Alarms.h"

#include <utility>

namespace engine {
namespace {

std::unique_ptr<Alarms> currentAlarms;

}  // namespace

Alarms* Alarms::Current() { return currentAlarms.get(); }
void Alarms::SetCurrent(std::unique_ptr<Alarms> alarms) { currentAlarms = std::move(alarms); }

}  // namespace engine
