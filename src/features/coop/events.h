#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "foundation/EventManager.h"
#include "foundation/QxGukey.h"

namespace corvane {

class QxCoopTask;

/// Fired for news in the chat. The first two kinds are for the guild, the last one is for the lobby.
struct CoopNews : EventManagerEvent {
  enum class Kind : std::int32_t {
    Invitation,  ///< the player has created a room; `number` is its floor, from 1
    Players,     ///< `number` of players in the player's room
    PartnerLeft,
  };
  CoopNews(Kind kind, std::int32_t number, const QxGukey& partner = {})
      : kind(kind), number(number), partner(partner) {}
  Kind kind;
  std::int32_t number;
  QxGukey partner;  ///< the one who left
};
/// Fired when the player enters or leaves a lobby, whose players share a chat room.
struct CoopRoomChanged : EventManagerEvent {
  explicit CoopRoomChanged(std::string chatRoomKey) : chatRoomKey(std::move(chatRoomKey)) {}
  std::string chatRoomKey;  ///< empty after leaving
};

/// Client notification: the player logged in while a battle was being fought.
struct CoopBattleUnderWay : EventManagerEvent {
  explicit CoopBattleUnderWay(std::shared_ptr<QxCoopTask> task) : CoopTask(std::move(task)) {}
  std::shared_ptr<QxCoopTask> CoopTask;
};
/// Client notification, shown on the map: the player has watched the battle's replay.
struct CoopReplayCompleteEvent : EventManagerEvent {
  explicit CoopReplayCompleteEvent(std::shared_ptr<QxCoopTask> task) : CoopTask(std::move(task)) {}
  std::shared_ptr<QxCoopTask> CoopTask;
};

}  // namespace corvane
