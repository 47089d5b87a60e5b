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

/// A room as the screens see it. `ChatManager` has it, and may replace it with each login: look it up each time.
class IChatRoom {
 public:
  using Messages = std::vector<std::shared_ptr<const ChatChannelMessage>>;  // oldest first
  virtual ~IChatRoom() = default;

  virtual ChatChannel Channel() const = 0;
  virtual const Messages& GetMessages() const = 0;
  /// The server has let the player in.
  virtual bool CanSendMessages() const = 0;
  virtual void SendMessage(std::string_view message, std::string_view playerName, std::string_view playerGukey,
                           bool isGuildOfficerMessage, bool isGuildAnnouncement) = 0;
  /// Waits for its turn: half a second lies between two of them.
  virtual void SendSpecialEvent(const ChatSpecialEvent& event) = 0;

  /// Looks at each new line: may take others off the list, and says whether the new one may be kept.
  using Filter = std::function<bool(Messages& messages, const ChatChannelMessage& message)>;
  /// What a new filter does with the lines that are there.
  using InitFilter = std::function<void(Messages& messages)>;
  /// Only where "chat_filters_enabled" is set, or `forceThrough`.
  virtual void AddFilter(Filter filter, InitFilter init = nullptr, bool forceThrough = false) = 0;

  /// A view of the room with a filter and a list of its own.
  virtual void AddOptionalFilter(const std::string& key, Filter filter, InitFilter init, bool forceThrough = false) = 0;
  virtual void RemoveOptionalFilter(const std::string& key) = 0;
  /// Null when there is no such view, or all lines where that is welcome.
  virtual const Messages* GetChatMessagesFromOptionalFilter(const std::string& key, bool failOkay) const = 0;
};

/// A room of the chat server. What was said while the player was away comes with each entry.
class ChatRoom final : public IChatRoom, public Tracked {
 public:
  static constexpr std::size_t MAXIMUM_CHAT_MESSAGES_STORED = 50;

  ChatRoom(ChatChannel channel, std::string address, const ChatManager& chat, const XmppManager& connection)
      : channel_(channel), address_(std::move(address)), chat_(chat), connection_(connection) {}
  ~ChatRoom() override;
  const std::string& Address() const { return address_; }

  /// Enters with an empty list. Once for each connection.
  void Join();
  /// Whether the stanza comes from here.
  bool IsFrom(const XmppStanza& stanza) const;
  void OnStanza(const XmppStanza& stanza);
  void OnNewPlayersAddedToIgnoreList();

  ChatChannel Channel() const override { return channel_; }
  const Messages& GetMessages() const override { return messages_; }
  bool CanSendMessages() const override;
  void SendMessage(std::string_view message, std::string_view playerName, std::string_view playerGukey,
                   bool isGuildOfficerMessage, bool isGuildAnnouncement) override;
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
  void AddChatMessage(std::shared_ptr<const ChatChannelMessage> message);
  engine::Routine SendSpecialEvents();

  const ChatChannel channel_;
  const std::string address_;
  const ChatManager& chat_;
  const XmppManager& connection_;
  std::string nickname_;
  bool isIn_ = false;
  Messages messages_;
  std::vector<Filter> filters_;
  std::map<std::string, OptionalFilterMessages> optionalFilterMessages_;
  std::vector<std::string> specialEventQueue_;  // bodies, the next one first
  engine::RoutineHandle specialEventQueueLooper_;
};

}  // namespace corvane
