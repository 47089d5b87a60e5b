#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "features/chat/ChatSpecialEvent.h"
#include "foundation/DateTime.h"
#include "foundation/Json.h"
#include "foundation/QxGukey.h"

namespace corvane {

struct XmppStanza;

enum class ChatChannel : std::int32_t { Global, Guild, GuildWar, MasterArenaStream, CoopDungeon };

/// One line of a chat, cleaned and ready to be shown.
class ChatMessage {
 public:
  static constexpr std::size_t CHAT_MESSAGE_CHARACTER_LIMIT = 255;  ///< in UTF-16 units, as everybody counts

  /// Of the player's own words, as they are kept.
  ChatMessage(std::string senderNickname, const QxGukey& sender, std::string_view text);
  /// From one player to another. Throws Error when the body makes no message.
  explicit ChatMessage(const XmppStanza& stanza);

  const QxGukey& SenderGukey() const { return senderGukey_; }
  const std::string& SenderNickname() const { return senderNickname_; }  ///< as others typed it: `AsTyped` to show it
  const std::string& MessageText() const { return messageText_; }
  DateTime UTCTimeStamp() const { return timestamp_; }
  bool IsHistoricalMessage() const { return isHistoricalMessage_; }
  bool IsErrorMessage() const { return isErrorMessage_; }

  bool IsSpecialEventMessage() const { return hasSpecialEvent_; }
  bool Is(ChatSpecialEvent::SpecialEventType type) const { return hasSpecialEvent_ && specialEventType_ == type; }
  ChatSpecialEvent::SpecialEventType SpecialEventType() const { return specialEventType_; }
  const JsonObject& SpecialEventData() const { return specialEventData_; }

  /// Younger than the minutes of that tunable; always, where there is none.
  bool IsMessageRecent(std::string_view tunable) const;

  /// What is sent.
  static std::string JSONChatMessageForParams(std::string_view message, std::string_view playerName,
                                              std::string_view playerGukey, bool isGuildOfficerMessage,
                                              bool isGuildAnnouncement, const JsonObject* specialEventData = nullptr);
  static std::string SanitizeMessageString(std::string_view text);
  /// Behind that text.
  static bool CanBeTyped(std::string_view text, char32_t letter);
  static std::string StripHtml(std::string_view text);

 protected:
  ChatMessage() = default;
  /// Takes over what a stanza says, and gives its body: an empty one for plain texts and errors.
  JsonObject Read(const XmppStanza& stanza);

  DateTime timestamp_;
  QxGukey senderGukey_;
  std::string senderNickname_;
  std::string messageText_;
  bool isErrorMessage_ = false;
  bool isHistoricalMessage_ = false;
  bool hasSpecialEvent_ = false;
  ChatSpecialEvent::SpecialEventType specialEventType_{};
  JsonObject specialEventData_;
};

/// A line of a room.
class ChatChannelMessage final : public ChatMessage {
 public:
  /// Nobody speaks for others where the room tells who speaks, and for the guild only its officers do.
  ChatChannelMessage(const XmppStanza& stanza, ChatChannel channel);

  ChatChannel Channel() const { return channel_; }
  bool IsGuildOfficerMessage() const { return isGuildOfficerMessage_; }
  bool IsGuildAnnouncement() const { return isGuildAnnouncement_; }
  std::string FormattedChatMessage() const { return GetFormattedChatMessage(true); }
  std::string FormattedChatMessageNotHistorical() const { return GetFormattedChatMessage(false); }

 private:
  void ProcessJsonFromMessage(const JsonObject& json);
  std::string GetFormattedChatMessage(bool allowHistorical) const;

  ChatChannel channel_;
  bool isGuildOfficerMessage_ = false;
  bool isGuildAnnouncement_ = false;
};

}  // namespace corvane
