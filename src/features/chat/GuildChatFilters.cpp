/*
 * Keeps co-op invitations in a guild's room from piling up, through filters that both judge an
 * incoming message and erase older ones from the list. Invitations replace earlier ones of their
 * sender, room status messages withdraw them, and age removes the rest.
 */
#include "features/chat/GuildChatFilters.h"

#include "account/ClientAccountData.h"
#include "features/chat/ChatRoom.h"

namespace corvane {
namespace {

using Kind = ChatSpecialEvent::SpecialEventType;
using Messages = IChatRoom::Messages;

// Names the setting with the time limit; it is not the limit itself.
constexpr std::string_view ExpireMinutes = "coop_dungeon_invite_expire_minutes";

bool IsInvite(const ChatMessage& message) { return message.Is(Kind::MultiplayerInvite); }
bool IsRoomStatus(const ChatMessage& message) { return message.Is(Kind::MultiplayerRoomStatus); }

/// Removes the player's own invitations and earlier ones of the same sender.
void RemoveInvites(Messages& messages, const ChatMessage& since) {
  // The player's own invitations go on each call, whoever sent `since`.
  const QxGukey& own = LocalPlayer().KesplayerGukey();
  std::erase_if(messages, [&](const auto& its) {
    return IsInvite(*its) && (its->SenderGukey() == since.SenderGukey() || its->SenderGukey() == own);
  });
}

}  // namespace

void AddGuildChatFilters(IChatRoom& room) {
  room.AddFilter([](Messages& messages, const ChatChannelMessage& message) {
    if (!IsInvite(message)) return true;
    RemoveInvites(messages, message);
    return message.SenderGukey() != LocalPlayer().KesplayerGukey();
  });
  // A status means that the sender's room has changed, so the invitation to it is dropped and the
  // status itself is refused.
  room.AddFilter([](Messages& messages, const ChatChannelMessage& message) {
    if (!IsRoomStatus(message)) return true;
    RemoveInvites(messages, message);
    return false;
  });
  room.AddFilter([](Messages&, const ChatChannelMessage& message) { return !IsRoomStatus(message); }, nullptr, true);
  room.AddFilter([](Messages& messages, const ChatChannelMessage& message) {
    // Sweeps the whole list for any kind of message, so an old invitation doesn't have to wait for
    // a newer one.
    std::erase_if(messages, [](const auto& its) { return IsInvite(*its) && !its->IsMessageRecent(ExpireMinutes); });
    return !IsInvite(message) || message.IsMessageRecent(ExpireMinutes);
  });
}

}  // namespace corvane
