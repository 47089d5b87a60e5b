#pragma once

#include <memory>

#include "features/chat/ChatMessage.h"
#include "foundation/EventManager.h"

namespace corvane {

/// Fired when the rooms are joined, after the login and each reconnect.
struct ChatConnected : EventManagerEvent {};

/// Fired for each message to a room, even if the room does not keep it.
struct ChatMessageReceived : EventManagerEvent {
  explicit ChatMessageReceived(std::shared_ptr<const ChatChannelMessage> line) : message(std::move(line)) {}
  std::shared_ptr<const ChatChannelMessage> message;
};
/// Fired when the messages of a room may have changed completely: the player has joined or changed rooms, or has
/// blocked or unblocked somebody.
struct ChatRoomsChanged : EventManagerEvent {};

/// Fired when the player accepts an invitation to a co-op dungeon.
struct CoopInvitationAccepted : EventManagerEvent {
  explicit CoopInvitationAccepted(const QxGukey& leader) : leader(leader) {}
  QxGukey leader;
};

struct OneToOneChatReceived : EventManagerEvent {
  explicit OneToOneChatReceived(const ChatMessage& line) : message(line) {}
  const ChatMessage& message;
};

}  // namespace corvane
