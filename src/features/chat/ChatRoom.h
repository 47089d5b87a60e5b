#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Routine.h"
#include "features/chat/ChatMessage.h"

namespace corvane {

class ChatManager;
class XmppManager;

/// A chat room for screens. `ChatManager` owns it and may replace it at each login, so do not keep pointers to it.
class IChatRoom {
 public:
  using Messages = std::vector<std::shared_ptr<const ChatChannelMessage>>;  // oldest first
  virtual ~IChatRoom() = default;

  virtual ChatChannel Channel() const = 0;
  virtual const Messages& GetMessages() const = 0;
  /// Returns true after the server has accepted the player.
  virtual bool CanSendMessages() const = 0;
  virtual void SendMessage(std::string_view message, std::string_view playerName, std::string_view playerGukey,
                           bool isGuildOfficerMessage, bool isGuildAnnouncement) = 0;
  /// Removes and returns the player's oldest text that may have been lost with the connection. Empty if there is none.
  virtual SentText TakeLostText() = 0;
  /// Queues the event. There is half a second between two events.
  virtual void SendSpecialEvent(const ChatSpecialEvent& event) = 0;

  /// Called for each new message. Can remove others from the list. Returns whether to keep the new one.
  using Filter = std::function<bool(Messages& messages, const ChatChannelMessage& message)>;
  /// Applies a new filter to the existing messages.
  using InitFilter = std::function<void(Messages& messages)>;
  /// Does nothing if "chat_filters_enabled" is not set, except with `forceThrough`.
  virtual void AddFilter(Filter filter, InitFilter init = nullptr, bool forceThrough = false) = 0;

  /// Adds a separate list of messages with its own filter.
  virtual void AddOptionalFilter(const std::string& key, Filter filter, InitFilter init, bool forceThrough = false) = 0;
  virtual void RemoveOptionalFilter(const std::string& key) = 0;
  /// If there is no such list, returns all messages with `failOkay`, otherwise null.
  virtual const Messages* GetChatMessagesFromOptionalFilter(const std::string& key, bool failOkay) const = 0;
};

/// A room on the chat server, which sends recent messages after each join.
class ChatRoom final : public IChatRoom, public Tracked {
 public:
  static constexpr std::size_t MAXIMUM_CHAT_MESSAGES_STORED = 50;

  ChatRoom(ChatChannel channel, std::string address, const ChatManager& chat, const XmppManager& connection)
      : channel_(channel), address_(std::move(address)), chat_(chat), connection_(connection) {}
  ~ChatRoom() override;
  const std::string& Address() const { return address_; }

  /// Clears the messages and joins. Called once per connection.
  void Join();
  /// Returns true if the stanza comes from this room.
  bool IsFrom(const XmppStanza& stanza) const;
  void OnStanza(const XmppStanza& stanza);
  void OnNewPlayersAddedToIgnoreList();

  ChatChannel Channel() const override { return channel_; }
  const Messages& GetMessages() const override { return messages_; }
  bool CanSendMessages() const override;
  void SendMessage(std::string_view message, std::string_view playerName, std::string_view playerGukey,
                   bool isGuildOfficerMessage, bool isGuildAnnouncement) override;
  SentText TakeLostText() override;
  void SendSpecialEvent(const ChatSpecialEvent& event) override;
  void AddFilter(Filter filter, InitFilter init, bool forceThrough) override;
  void AddOptionalFilter(const std::string& key, Filter filter, InitFilter init, bool forceThrough) override;
  void RemoveOptionalFilter(const std::string& key) override { optionalFilterMessages_.erase(key); }
  const Messages* GetChatMessagesFromOptionalFilter(const std::string& key, bool failOkay) const override;

 private:
  struct OptionalFilterMessages {
    Filter filter;
    Messages messages;
  };

  void EnterAs(const std::string& nickname);
  void OnPresence(const XmppStanza& presence);
  void OnMessage(const XmppStanza& message);
  void NoteAnswer(const ChatChannelMessage& message);
  void AddChatMessage(std::shared_ptr<const ChatChannelMessage> message);
  engine::Routine SendSpecialEvents();

  const ChatChannel channel_;
  const std::string address_;
  const ChatManager& chat_;
  const XmppManager& connection_;
  std::string nickname_;
  bool isIn_ = false;
  Messages messages_;
  std::vector<SentText> sentTexts_;  // the player's, until the room has repeated or refused them
  std::vector<SentText> lostTexts_;  // sent before the connection was lost, until the room's history contains them
  std::vector<Filter> filters_;
  std::map<std::string, OptionalFilterMessages> optionalFilterMessages_;
  std::vector<std::string> specialEventQueue_;  // bodies, the next one first
  engine::RoutineHandle specialEventQueueLooper_;
};

}  // namespace corvane
