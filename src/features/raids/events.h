#pragma once

#include <memory>

#include "foundation/EventManager.h"
#include "foundation/QxGukey.h"

namespace corvane {

class BaseRiftRegion;

struct RaidBeganMessage : EventManagerEvent {
  explicit RaidBeganMessage(std::shared_ptr<BaseRiftRegion> region) : region(std::move(region)) {}
  std::shared_ptr<BaseRiftRegion> region;
};
struct RaidEnded : EventManagerEvent {};

/// Fired to open the screen with the raids of several regions at this region, and to perform an action there.
struct ViewRaidsEvent : EventManagerEvent {
  enum class StartAction : std::int32_t { None, Stop, SpeedUp, Complete };
  explicit ViewRaidsEvent(const QxGukey& startRegion, StartAction startAction = StartAction::None)
      : startRegion(startRegion), startAction(startAction) {}
  QxGukey startRegion;
  StartAction startAction;
};

}  // namespace corvane
