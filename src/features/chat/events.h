#pragma once

#include <memory>

#include "features/chat/ChatMessage.h"
#include "foundation/EventManager.h"

namespace corvane {

/// The rooms have been entered, at the login and after each lost connection.
struct ChatConnected : EventManagerEvent {};

/// A line has come to a room, whether the room keeps it or not.
struct ChatMessageReceived : EventManagerEvent {
  explicit ChatMessageReceived(std::shared_ptr<const ChatChannelMessage> line) : message(std::move(line)) {}
  std::shared_ptr<const ChatChannelMessage> message;
};
/// The lines of a room are others now: it has let the player in, somebody is ignored, or the player has moved to
/// another one.
struct ChatRoomsChanged : EventManagerEvent {};

/// The player wants to join somebody in a dungeon for two, who has asked for a partner.
struct CoopInvitationAccepted : EventManagerEvent {
  explicit CoopInvitationAccepted(const QxGukey& leader) : leader(leader) {}
  QxGukey leader;
};

struct OneToOneChatReceived : EventManagerEvent {
  explicit OneToOneChatReceived(const ChatMessage& line) : message(line) {}
  const ChatMessage& message;
};

}  // namespace corvane
