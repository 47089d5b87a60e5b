#pragma once

#include <memory>
#include <string>

#include "foundation/EventManager.h"
#include "foundation/QxGukey.h"
#include "gamedata/FloatyTextType.h"

namespace corvane {

/// Shows a floating text above a unit.
struct FloatyTextMessage : EventManagerEvent {
  QxGukey uniqueID;
  std::string text;
  FloatyTextType floatyTextType = FloatyTextType::Normal;
  float offset = 0;
  void ToJson(JsonObject& out) const override;
};

/// The part of an ability's use that recorded battles store.
struct SimpleAbilityUsedMessage : EventManagerEvent {
  std::string ability;
  std::string attacker;  ///< the hero's key
  void ToJson(JsonObject& out) const override;
};

/// Reads an event from a recorded battle. Logs events without a stored format and returns null. Throws Error for
/// invalid data.
std::shared_ptr<const EventManagerEvent> EventFromJson(const JsonObject& json);

}  // namespace corvane
