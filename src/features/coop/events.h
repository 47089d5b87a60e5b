#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "foundation/EventManager.h"

namespace corvane {

class QxCoopTask;

/// What the guild hears of a player's dungeons.
struct CoopNews : EventManagerEvent {
  enum class Kind : std::int32_t {
    Invitation,  ///< a room has opened; the number is its floor, from 1
    Players,     ///< so many are in the room now
  };
  CoopNews(Kind kind, std::int32_t number) : kind(kind), number(number) {}
  Kind kind;
  std::int32_t number;
};
/// The lobby that shows has another room or another partner: players in it talk to each other there.
struct CoopRoomChanged : EventManagerEvent {
  CoopRoomChanged(std::string chatRoomKey, bool hasPartner)
      : chatRoomKey(std::move(chatRoomKey)), hasPartner(hasPartner) {}
  std::string chatRoomKey;  ///< empty: the lobby has closed
  bool hasPartner;
};

/// A battle is decided and about to be shown: what led to it is over.
struct CoopDungeonGameOfficiallyStarted : EventManagerEvent {};
/// Kept as a notification of the client until the map shows: its replay was watched.
struct CoopReplayCompleteEvent : EventManagerEvent {
  explicit CoopReplayCompleteEvent(std::shared_ptr<QxCoopTask> task) : CoopTask(std::move(task)) {}
  std::shared_ptr<QxCoopTask> CoopTask;
};

}  // namespace corvane
