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

/// A text that the player has sent to a room.
struct SentText {
  std::string text;
  DateTime time;
};

/// A chat message, cleaned for display.
class ChatMessage {
 public:
  static constexpr std::size_t CHAT_MESSAGE_CHARACTER_LIMIT = 255;  ///< in UTF-16 units, as all clients count

  /// A direct message that the player has written.
  ChatMessage(std::string senderNickname, const QxGukey& sender, std::string_view text);
  /// A direct message from another player. Throws Error if the body is invalid.
  explicit ChatMessage(const XmppStanza& stanza);

  const QxGukey& SenderGukey() const { return senderGukey_; }
  const std::string& SenderNickname() const { return senderNickname_; }  ///< as typed; use `AsTyped` to show it
  const std::string& MessageText() const { return messageText_; }
  DateTime UTCTimeStamp() const { return timestamp_; }
  bool IsHistoricalMessage() const { return isHistoricalMessage_; }
  bool IsErrorMessage() const { return isErrorMessage_; }
  /// Returns true if this is the local player's text as others see it, and not an older one with the same words.
  bool Repeats(const SentText& own) const;

  bool IsSpecialEventMessage() const { return hasSpecialEvent_; }
  bool Is(ChatSpecialEvent::SpecialEventType type) const { return hasSpecialEvent_ && specialEventType_ == type; }
  ChatSpecialEvent::SpecialEventType SpecialEventType() const { return specialEventType_; }
  const JsonObject& SpecialEventData() const { return specialEventData_; }

  /// Returns true if the message is newer than the minutes in this setting, or if the setting is missing.
  bool IsMessageRecent(std::string_view tunable) const;

  /// Returns the body to send.
  static std::string JSONChatMessageForParams(std::string_view message, std::string_view playerName,
                                              std::string_view playerGukey, bool isGuildOfficerMessage,
                                              bool isGuildAnnouncement, const JsonObject* specialEventData = nullptr);
  static std::string SanitizeMessageString(std::string_view text);
  /// Returns true if the letter can be added to this text.
  static bool CanBeTyped(std::string_view text, char32_t letter);
  static std::string StripHtml(std::string_view text);

 protected:
  ChatMessage() = default;
  /// Reads a stanza and returns its JSON body, or an empty object for plain texts and errors.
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

/// A message in a room.
class ChatChannelMessage final : public ChatMessage {
 public:
  /// Throws Error if the body is invalid, or if the sender pretends to be another player, which only special events may
  /// do. Only guild officers can write as officers and make announcements.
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
