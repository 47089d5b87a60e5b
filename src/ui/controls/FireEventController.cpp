/*
 * Logs the event name from the template and fires the event that belongs to it. A single name is
 * handled; others are logged and have no further effect.
 */
#include "ui/controls/FireEventController.h"

#include "foundation/Logger.h"
#include "ui/events.h"

namespace corvane {

void FireEventController::Bind(engine::Binding& bind) {
  bind.Value("eventName", eventName_);
  bind.Action(
      "FireEvent", [this] { FireEvent(); }, engine::Need::Optional);
}

void FireEventController::FireEvent() const {
  Logger::Log("FireEventController.FireEvent ( " + eventName_ + " )");
  if (eventName_ == "GuildOpenSetFriendlyDefenseScreenEvent")
    EventManager::Fire(GuildOpenSetFriendlyDefenseScreenEvent());
}

}  // namespace corvane
