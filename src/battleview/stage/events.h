#pragma once

#include <vector>

#include "foundation/EventManager.h"
#include "foundation/QxGukey.h"

namespace corvane {

/// Fired when a unit's turn becomes visible, with the remaining cooldowns of its abilities.
struct SelectCharacterMessage : EventManagerEvent {
  SelectCharacterMessage(const QxGukey& uniqueID, std::vector<std::int32_t> abilityCooldowns)
      : uniqueID(uniqueID), abilityCooldowns(std::move(abilityCooldowns)) {}
  QxGukey uniqueID;
  std::vector<std::int32_t> abilityCooldowns;
};

/// Fired when the player has tapped a figure.
struct ClickedCharacterMessage : EventManagerEvent {
  explicit ClickedCharacterMessage(const QxGukey& uniqueID) : uniqueID(uniqueID) {}
  QxGukey uniqueID;
};

/// Fired when a dead unit has disappeared. The number is its position in the team.
struct TutorialCountEnemyDeathMessage : EventManagerEvent {
  explicit TutorialCountEnemyDeathMessage(std::int32_t placementOrder) : placementOrder(placementOrder) {}
  std::int32_t placementOrder;
};

/// Hides everything that covers the scene.
struct HideHUDEvent : EventManagerEvent {
  explicit HideHUDEvent(bool hide) : hide(hide) {}
  bool hide;
};

/// Shakes the stage's camera.
struct ScreenShakeMessage : EventManagerEvent {
  ScreenShakeMessage(float duration, float intensity) : duration(duration), intensity(intensity) {}
  float duration, intensity;
};

/// Dims the lights of the stage or restores them.
struct DimLightsEvent : EventManagerEvent {
  explicit DimLightsEvent(bool dim) : dim(dim) {}
  bool dim;
};

/// Fired at the end of a battle with its frame rates.
struct CombatPerformance : EventManagerEvent {
  std::int32_t minFPS = 0, maxFPS = 0, averageFPS = 0;
  std::int64_t loadMilliseconds = 0;
  std::string missionFilename;
};

}  // namespace corvane
