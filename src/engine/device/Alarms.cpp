#include "engine/device/Alarms.h"

#include <utility>

namespace engine {
namespace {

std::unique_ptr<Alarms> current;

}  // namespace

Alarms* Alarms::Current() { return current.get(); }
void Alarms::SetCurrent(std::unique_ptr<Alarms> alarms) { current = std::move(alarms); }

}  // namespace engine
