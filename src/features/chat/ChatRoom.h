#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "features/chat/ChatMessage.h"

namespace corvane {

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

}  // namespace corvane
