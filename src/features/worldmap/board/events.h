#pragma once

#include <functional>
#include <string>

#include "foundation/EventManager.h"

namespace corvane {

/// Lets the board update its places.
struct RefreshBoardMessage : EventManagerEvent {};

// --- stored as notifications until the map is visible ---
/// Fired when the map appears, so that timed dialogs can open.
struct ShowPanelTimesEvent : EventManagerEvent {};
/// Fired when the story has unlocked a place. The feature has the name in its settings, such as "arena" or
/// "coop_dungeon".
struct FeatureUnlockedMessage : EventManagerEvent {
  explicit FeatureUnlockedMessage(std::string feature) : feature(std::move(feature)) {}
  std::string feature;
};
/// Added for each login reward that the player has received.
struct DailyLoginRewardsEvent : EventManagerEvent {
  DailyLoginRewardsEvent(bool isNewPlayerCalendar, bool isLapsedPlayerCalendar)
      : isNewPlayerCalendar(isNewPlayerCalendar), isLapsedPlayerCalendar(isLapsedPlayerCalendar) {}
  bool isNewPlayerCalendar, isLapsedPlayerCalendar;  ///< if both are false, it is the monthly calendar
};
struct DifficultyUnlockedMessage : EventManagerEvent {
  explicit DifficultyUnlockedMessage(std::string difficulty) : difficulty(std::move(difficulty)) {}
  std::string difficulty;
};
/// Fired at a good moment to ask for a rating.
struct RateGameEvent : EventManagerEvent {};

}  // namespace corvane
