#include "features/chat/ChatMessage.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/PlayerGuild.h"
#include "engine/ui/RichText.h"
#include "features/chat/ChatJson.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"
#include "net/XmppClient.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

constexpr std::size_t longestBody = 8192;  // far above the size of the game's messages

std::size_t UnitsOf(char32_t letter) { return letter > 0xFFFF ? 2 : 1; }
bool IsBracket(char32_t letter) { return std::u32string_view(U"{}[]").find(letter) != std::u32string_view::npos; }
bool IsControl(char32_t letter) { return letter < U' ' || (letter >= 0x7F && letter < 0xA0); }

/// Runs a parsing step. Logs and rethrows its exceptions.
template <class Step>
auto Read(const char* failure, const LogData& data, Step step) {
  try {
    return step();
  } catch (const std::exception& error) {
    LogData all = data;
    all.push_back({"exceptionMessage", error.what()});
    Logger::Warning(failure, Logger::LocalAndRemote, all);
    throw;
  }
}

}  // namespace

ChatMessage::ChatMessage(std::string senderNickname, const QxGukey& sender, std::string_view text)
    : timestamp_(ClientTime::CurrentTime()),
      senderGukey_(sender),
      senderNickname_(std::move(senderNickname)),
      messageText_(SanitizeMessageString(text)) {}

ChatMessage::ChatMessage(const XmppStanza& stanza) {
  Read(stanza);
  const std::string_view sender = XmppStanza::UserOf(stanza.from);  // not from the body, which can be forged
  senderGukey_ = QxGukey::IsGukey(sender) ? QxGukey(sender) : QxGukey();
}

JsonObject ChatMessage::Read(const XmppStanza& stanza) {
  timestamp_ = stanza.sent.value_or(ClientTime::CurrentTime());
  isHistoricalMessage_ = stanza.sent.has_value();
  if (stanza.type == XmppStanza::Type::Error) {
    isErrorMessage_ = true;
    senderNickname_ = Localized("chat_system_username");
    messageText_ = stanza.errorText.empty() ? Localized("chaterror_unable_to_send") : stanza.errorText;
    return {};
  }
  if (stanza.body.size() > longestBody) throw FormatError("The chat message is too long");
  if (!stanza.body.starts_with('{')) {
    senderNickname_ = XmppStanza::UserOf(stanza.from);
    if (QxGukey::IsGukey(senderNickname_)) senderGukey_ = QxGukey(senderNickname_);
    messageText_ = SanitizeMessageString(stanza.body);
    return {};
  }

  JsonObject json = corvane::Read("Error parsing json in chat message", {{"messageBody", stanza.body}},
                                  [&] { return JsonObject::Parse(stanza.body); });
  senderNickname_ = SanitizeMessageString(json.Get<std::string>(CHATJSON_PLAYERNAME));
  hasSpecialEvent_ = json.Get(CHATJSON_IS_SPECIAL, false);
  if (hasSpecialEvent_) {
    corvane::Read("Error parsing specialEventData in chat message", {{"messageBody", stanza.body}}, [&] {
      specialEventData_ = json.GetObject(CHATJSON_SPECIAL_EVENT_DATA);
      specialEventType_ = ChatSpecialEvent::TypeOf(specialEventData_);
      messageText_ =
          ChatSpecialEvent::FormattedTextForSpecialEventOfType(specialEventType_, senderNickname_, specialEventData_);
    });
  } else {
    messageText_ = SanitizeMessageString(json.Get<std::string>(CHATJSON_MESSAGE));
  }
  const auto sender = json.Get<std::string>(CHATJSON_PLAYERGUKEY);
  senderGukey_ = corvane::Read("Error parsing gukey from chat message", {{"gukeyString", sender}},
                               [&] { return QxGukey(sender); });
  return json;
}

bool ChatMessage::IsMessageRecent(std::string_view tunable) const {
  const auto minutes = GameData::Current().gameDefs.GetOr<std::int32_t>(tunable, -1);
  return minutes < 0 || (ClientTime::CurrentTime() - timestamp_).TotalMinutes() < minutes;
}

bool ChatMessage::Repeats(const SentText& own) const {
  constexpr double tolerance = 10;  // seconds between the clocks of the chat and the game
  return !own.text.empty() && senderGukey_ == LocalPlayer().KesplayerGukey() &&
         (own.time - timestamp_).TotalSeconds() < tolerance && messageText_ == SanitizeMessageString(own.text);
}

// --- writing ---

std::string ChatMessage::JSONChatMessageForParams(std::string_view message, std::string_view playerName,
                                                  std::string_view playerGukey, bool isGuildOfficerMessage,
                                                  bool isGuildAnnouncement, const JsonObject* specialEventData) {
  JsonObject json;
  if (!specialEventData) json.Put(CHATJSON_MESSAGE, SanitizeMessageString(message));
  json.Put(CHATJSON_PLAYERGUKEY, playerGukey);
  json.Put(CHATJSON_PLAYERNAME, playerName);
  if (specialEventData) {
    json.Put(CHATJSON_IS_SPECIAL, true);
    json.Put(CHATJSON_SPECIAL_EVENT_DATA, *specialEventData);
  }
  if (isGuildOfficerMessage) json.Put(CHATJSON_IS_GUILD_OFFICER_MESSAGE, true);
  if (isGuildAnnouncement) json.Put(CHATJSON_IS_GUILD_ANNOUNCEMENT, true);
  return json.ToJson();
}

std::string ChatMessage::SanitizeMessageString(std::string_view text) {
  std::string clean;
  std::size_t units = 0;
  for (std::size_t at = 0; at < text.size();) {
    const char32_t letter = engine::NextLetter(text, at);
    units += UnitsOf(letter);
    if (units > CHAT_MESSAGE_CHARACTER_LIMIT) break;
    if (!IsBracket(letter)) engine::AppendLetter(clean, IsControl(letter) ? U' ' : letter);
  }
  const GameData& data = GameData::Current();
  clean = data.badWordFilter.Replace(std::move(clean), "@#$!");
  clean = data.aggressiveBadWordFilter.Replace(std::move(clean), "****");
  return StripHtml(clean);
}

bool ChatMessage::CanBeTyped(std::string_view text, char32_t letter) {
  std::size_t units = UnitsOf(letter);
  for (std::size_t at = 0; at < text.size();) units += UnitsOf(engine::NextLetter(text, at));
  return units <= CHAT_MESSAGE_CHARACTER_LIMIT && !IsBracket(letter) && letter != '\n' && letter != '\r';
}

std::string ChatMessage::StripHtml(std::string_view text) {
  constexpr const char* blanks = " \t\r\n\f\v";
  std::string plain;
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t end = text[at] == '<' ? text.find('>', at) : std::string_view::npos;
    if (end == std::string_view::npos || end == at + 1) {
      plain += text[at++];
      continue;
    }
    at = end + 1;
    // Skip blanks between two tags.
    const std::size_t next = text.find_first_not_of(blanks, at);
    if (next != std::string_view::npos && text[next] == '<') at = next;
  }
  return plain;
}

// --- messages in rooms ---

ChatChannelMessage::ChatChannelMessage(const XmppStanza& stanza, ChatChannel channel) : channel_(channel) {
  const JsonObject json = Read(stanza);
  if (isErrorMessage_) return;
  if (!hasSpecialEvent_ && !stanza.realAddress.empty() &&
      XmppStanza::UserOf(stanza.realAddress) != senderGukey_.ToString())
    throw FormatError("The sender pretends to be another player");
  ProcessJsonFromMessage(json);
}

void ChatChannelMessage::ProcessJsonFromMessage(const JsonObject& json) {
  if (channel_ != ChatChannel::Guild || !Session::Current().HasLocalPlayer()) return;
  PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  if (!guild || !guild->IsOfficer(senderGukey_.ToString())) return;
  isGuildOfficerMessage_ = json.Get(CHATJSON_IS_GUILD_OFFICER_MESSAGE, false);
  isGuildAnnouncement_ = json.Get(CHATJSON_IS_GUILD_ANNOUNCEMENT, false);
  // The guild's data is newer than the history of the chat. It also contains the original text, without the chat's
  // changes.
  if (isGuildAnnouncement_ && !isHistoricalMessage_ && messageText_ != SanitizeMessageString(guild->announcement))
    guild->announcement = messageText_;
}

std::string ChatChannelMessage::GetFormattedChatMessage(bool allowHistorical) const {
  if (hasSpecialEvent_) return messageText_;
  const auto say = [this](const char* nameKey, const char* messageKey) {
    return Localized(nameKey, {AsTyped(senderNickname_)}) + Localized(messageKey, {AsTyped(messageText_)});
  };
  if (isErrorMessage_) return say("chatformat_error_username", "chatformat_error_message");
  if (isGuildAnnouncement_) return say("chatformat_guildannouncement_prefix", "chatformat_guildannouncement");
  if (isHistoricalMessage_ && allowHistorical)
    return say("chatformat_historical_playername", "chatformat_historical_message");
  if (channel_ != ChatChannel::Guild) return say("chatformat_playername", "chatformat_message");
  if (isGuildOfficerMessage_) return say("chatformat_guildofficer_playername", "chatformat_guildofficer_message");
  return say("chatformat_guildmember_playername", "chatformat_guildmember_message");
}

}  // namespace corvane
