/*
 * Feeds stanzas into a guild chat room and checks which messages it keeps, in what order, and how
 * often listeners are told. Say, Tell and Invite all end in Hear, which builds the JSON body and
 * hands it to OnStanza as the connection would. Speakers then reduces the list to the senders'
 * numbers, so that one string shows both content and order.
 */
#include "features/chat/ChatRoom.h"

#include "account/Player.h"
#include "features/chat/ChatManager.h"
#include "features/chat/GuildChatFilters.h"
#include "features/chat/events.h"

namespace corvane {
namespace {

using Event = ChatSpecialEvent;

class ChatRoomTest : public PlayerTest {
 protected:
  void Say(std::uint64_t who, const std::string& text) { Hear(who, text, nullptr, {}); }
  void Tell(std::uint64_t who, const Event& event, std::optional<DateTime> sent = {}) {
    Hear(who, "", &event.SpecialEventData, sent);
  }
  void Invite(std::uint64_t who, std::optional<DateTime> sent = {}) {
    Tell(who, Event::FactorySpecialEventForMultiplayerInvite("", "", 1), sent);
  }
  /// Returns the senders of the messages, oldest first.
  std::string Speakers(const IChatRoom::Messages& messages) {
    std::string all;
    for (const auto& its : messages) all += std::to_string(its->SenderGukey().c1) + ' ';
    return all;
  }
  std::string Speakers() { return Speakers(room.GetMessages()); }

  // The room is constructed from the manager and the connection, so both must be declared before
  // it.
  ChatManager chat{account()};
  XmppManager connection{{}};
  ChatRoom room{ChatChannel::Guild, "guild@rooms", chat, connection};

 private:
  void Hear(std::uint64_t who, std::string_view text, const JsonObject* event, std::optional<DateTime> sent) {
    room.OnStanza({.type = XmppStanza::Type::GroupChat,
                   .from = "guild@rooms/Ida",
                   .body = ChatMessage::JSONChatMessageForParams(text, "Ida", Key(who).ToString(), false, false, event),
                   .sent = sent});
  }
};

TEST_F(ChatRoomTest, KeepsTheLastFiftyMessagesAndIgnoresBlockedPlayers) {
  int told = 0;
  const auto listener = EventManager::Listen<ChatMessageReceived>([&](const auto&) { ++told; });
  Say(7, "first");
  for (int i = 0; i < 50; ++i) Say(8, "line");
  // There were 51 messages, so "first" has been pushed out by the fiftieth "line".
  EXPECT_EQ(room.GetMessages().size(), 50u);
  EXPECT_EQ(room.GetMessages().front()->MessageText(), "line");

  chat.BlockUserWithGukey(Key(7));
  chat.BlockUserWithGukey(Key(1));  // players cannot ignore themselves
  EXPECT_FALSE(chat.IsPlayerIgnored(Key(1)));
  Say(7, "again");
  // Still 1 + 50: the line of the blocked player is dropped before listeners hear of it.
  EXPECT_EQ(told, 51);
  // The unreadable body is ignored without an exception or an event. Only the error stanza after
  // it raises the count to 52.
  room.OnStanza({.from = "guild@rooms", .body = "{nonsense"});
  room.OnStanza({.type = XmppStanza::Type::Error, .from = "guild@rooms", .errorText = "Too loud"});
  EXPECT_EQ(told, 52);
  EXPECT_TRUE(room.GetMessages().back()->IsErrorMessage());
  room.OnStanza({.type = XmppStanza::Type::Error, .from = "guild@rooms"});
  EXPECT_NE(room.GetMessages().back()->MessageText(), "") << "the server did not give a reason";
  EXPECT_EQ(room.GetMessages().size(), 50u);
}

TEST_F(ChatRoomTest, GuildsSeeOnlyOpenInvitationsOfOthers) {
  AddGuildChatFilters(room);
  const auto isTalk = [](IChatRoom::Messages&, const ChatChannelMessage& its) { return !its.IsSpecialEventMessage(); };
  Say(9, "hello");
  room.AddOptionalFilter("talk", isTalk, nullptr, false);
  Invite(7);
  Invite(1);
  Invite(8);
  Invite(7);
  // The player's own invitation (1) is hidden, and the second one of 7 replaces the first, which
  // moves 7 behind 8.
  EXPECT_EQ(Speakers(), "9 8 7 ");
  // A room status from 8 withdraws the invitation of 8 and is not listed itself.
  Tell(8, Event::FactorySpecialEventForMultiplayerRoomStatus("", "", 2, "guild"));
  EXPECT_EQ(Speakers(), "9 7 ");
  // Invitations end after some time: one that is 31 minutes old on arrival is not listed.
  Invite(5, noon - TimeSpan::FromMinutes(31));
  EXPECT_EQ(Speakers(), "9 7 ");
  Say(9, "anybody?");
  // Now the remaining invitation of 7 is too old as well and is gone once the next line has
  // arrived.
  ClientTime::Set(noon + TimeSpan::FromMinutes(31));
  Say(9, "nobody");
  EXPECT_EQ(Speakers(), "9 9 9 ");
  // The filter was added after "hello" yet returns it, so messages already in the room are
  // filtered too.
  EXPECT_EQ(Speakers(*room.GetChatMessagesFromOptionalFilter("talk", false)), "9 9 9 ");
  // For an unknown filter the flag decides between the full list and null.
  EXPECT_EQ(room.GetChatMessagesFromOptionalFilter("other", true), &room.GetMessages());
  EXPECT_EQ(room.GetChatMessagesFromOptionalFilter("other", false), nullptr);
}

}  // namespace
}  // namespace corvane
