#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "foundation/EventManager.h"
#include "foundation/QxGukey.h"

namespace corvane {

class QxCoopTask;

/// What others shall hear in their chat: the first two the guild, the last one those in the lobby.
struct CoopNews : EventManagerEvent {
  enum class Kind : std::int32_t {
    Invitation,  ///< the player has opened a room; the number is its floor, from 1
    Players,     ///< so many are in the player's room now
    PartnerLeft,
  };
  CoopNews(Kind kind, std::int32_t number, const QxGukey& partner = {})
      : kind(kind), number(number), partner(partner) {}
  Kind kind;
  std::int32_t number;
  QxGukey partner;  ///< who has left
};
/// The player is in a lobby, whose players can talk to each other, or has left it.
struct CoopRoomChanged : EventManagerEvent {
  explicit CoopRoomChanged(std::string chatRoomKey) : chatRoomKey(std::move(chatRoomKey)) {}
  std::string chatRoomKey;  ///< empty: in none
};

/// Client notification: the player logged in while the battle was being fought.
struct CoopBattleUnderWay : EventManagerEvent {
  explicit CoopBattleUnderWay(std::shared_ptr<QxCoopTask> task) : CoopTask(std::move(task)) {}
  std::shared_ptr<QxCoopTask> CoopTask;
};
/// Kept as a notification of the client until the map shows: its replay was watched.
struct CoopReplayCompleteEvent : EventManagerEvent {
  explicit CoopReplayCompleteEvent(std::shared_ptr<QxCoopTask> task) : CoopTask(std::move(task)) {}
  std::shared_ptr<QxCoopTask> CoopTask;
};

}  // namespace corvane
