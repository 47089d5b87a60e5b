#pragma once

#include <memory>
#include <string>

#include "foundation/EventManager.h"
#include "foundation/QxGukey.h"
#include "gamedata/FloatyTextType.h"

namespace corvane {

/// A text rises over a unit.
struct FloatyTextMessage : EventManagerEvent {
  QxGukey uniqueID;
  std::string text;
  FloatyTextType floatyTextType = FloatyTextType::Normal;
  float offset = 0;
  void ToJson(JsonObject& out) const override;
};

/// What a recorded battle keeps of the use of an ability.
struct SimpleAbilityUsedMessage : EventManagerEvent {
  std::string ability;
  std::string attacker;  ///< the hero's key name
  void ToJson(JsonObject& out) const override;
};

/// Of a recorded battle; null, which is logged, for an event that has no stored form. Throws Error for what is missing
/// or malformed.
std::shared_ptr<const EventManagerEvent> EventFromJson(const JsonObject& json);

}  // namespace corvane
