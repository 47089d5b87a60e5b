#pragma once

#include <functional>
#include <string>

#include "foundation/EventManager.h"

namespace corvane {

/// Lets the board look again at what there is.
struct RefreshBoardMessage : EventManagerEvent {};

/// The player was removed from a launch that several share: the map's screen lets the sender say so.
struct RiftRegionKickedMessage : EventManagerEvent {
  explicit RiftRegionKickedMessage(std::function<void()> callback) : callback(std::move(callback)) {}
  std::function<void()> callback;
};

// --- kept as notifications of the client until the map shows them ---
/// The map came up: time for one of the dialogs that belong there.
struct ShowPanelTimesEvent : EventManagerEvent {};
/// The story has opened a place of the map. The feature is what the tunables call it: "arena", "coop_dungeon".
struct FeatureUnlockedMessage : EventManagerEvent {
  explicit FeatureUnlockedMessage(std::string feature) : feature(std::move(feature)) {}
  std::string feature;
};
/// The player got something for coming today.
struct DailyLoginRewardsEvent : EventManagerEvent {
  DailyLoginRewardsEvent(bool isNewPlayerCalendar, bool isLapsedPlayerCalendar)
      : isNewPlayerCalendar(isNewPlayerCalendar), isLapsedPlayerCalendar(isLapsedPlayerCalendar) {}
  bool isNewPlayerCalendar, isLapsedPlayerCalendar;  ///< or else that of the month
};
struct DifficultyUnlockedMessage : EventManagerEvent {
  explicit DifficultyUnlockedMessage(std::string difficulty) : difficulty(std::move(difficulty)) {}
  std::string difficulty;
};
/// A good moment to ask how the player likes the game.
struct RateGameEvent : EventManagerEvent {};

}  // namespace corvane
