#pragma once

#include <vector>

#include "foundation/EventManager.h"
#include "foundation/QxGukey.h"

namespace corvane {

/// The turn of that unit begins to be seen. Of its abilities, how many turns each still rests.
struct SelectCharacterMessage : EventManagerEvent {
  SelectCharacterMessage(const QxGukey& uniqueID, std::vector<std::int32_t> abilityCooldowns)
      : uniqueID(uniqueID), abilityCooldowns(std::move(abilityCooldowns)) {}
  QxGukey uniqueID;
  std::vector<std::int32_t> abilityCooldowns;
};

/// The player has tapped a figure.
struct ClickedCharacterMessage : EventManagerEvent {
  explicit ClickedCharacterMessage(const QxGukey& uniqueID) : uniqueID(uniqueID) {}
  QxGukey uniqueID;
};

/// A unit has fallen and faded, at that place of its side.
struct TutorialCountEnemyDeathMessage : EventManagerEvent {
  explicit TutorialCountEnemyDeathMessage(std::int32_t placementOrder) : placementOrder(placementOrder) {}
  std::int32_t placementOrder;
};

/// Nothing may cover what is to be seen now.
struct HideHUDEvent : EventManagerEvent {
  explicit HideHUDEvent(bool hide) : hide(hide) {}
  bool hide;
};

/// The stage's camera shakes.
struct ScreenShakeMessage : EventManagerEvent {
  ScreenShakeMessage(float duration, float intensity) : duration(duration), intensity(intensity) {}
  float duration, intensity;
};

/// The lights of the stage go down, or up again.
struct DimLightsEvent : EventManagerEvent {
  explicit DimLightsEvent(bool dim) : dim(dim) {}
  bool dim;
};

/// How a battle ran on this device, told when it is decided. Rates are frames a second.
struct CombatPerformance : EventManagerEvent {
  std::int32_t minFPS = 0, maxFPS = 0, averageFPS = 0;
  std::int64_t loadMilliseconds = 0;
  std::string missionFilename;
};

}  // namespace corvane
