#include "features/chat/ChatRoom.h"

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "features/chat/ChatManager.h"
#include "features/chat/XmppManager.h"
#include "features/chat/events.h"
#include "foundation/Logger.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"
#include "protocol/quest.h"
#include "session/GameLaunchData.h"

namespace corvane {
namespace {

constexpr double SecondsBetweenEvents = 0.5;
constexpr std::int32_t DaysOfHistory = 3;

bool UsesFilters(bool forceThrough) {
  return forceThrough || GameData::Current().gameDefs.GetOr("chat_filters_enabled", false);
}

}  // namespace

ChatRoom::~ChatRoom() {
  if (XmppClient* client = connection_.Client()) client->LeaveRoom(address_, nickname_);
}

// --- joining ---

void ChatRoom::Join() {
  isIn_ = false;
  std::ranges::move(std::exchange(sentTexts_, {}), std::back_inserter(lostTexts_));
  messages_.clear();
  for (auto& [key, view] : optionalFilterMessages_) view.messages.clear();
  EnterAs(LocalPlayer().AccountName());
  EventManager::Fire(ChatRoomsChanged());
}

void ChatRoom::EnterAs(const std::string& nickname) {
  nickname_ = nickname;
  if (XmppClient* client = connection_.Client())
    client->EnterRoom(address_, nickname_, MAXIMUM_CHAT_MESSAGES_STORED,
                      ClientTime::CurrentTime() - TimeSpan::FromDays(DaysOfHistory));
}

bool ChatRoom::CanSendMessages() const { return isIn_ && connection_.IsStreamActive(); }

bool ChatRoom::IsFrom(const XmppStanza& stanza) const {
  return EqualsIgnoringCase(XmppStanza::BareOf(stanza.from), address_);
}

void ChatRoom::OnStanza(const XmppStanza& stanza) {
  stanza.kind == XmppStanza::Kind::Presence ? OnPresence(stanza) : OnMessage(stanza);
}

void ChatRoom::OnPresence(const XmppStanza& presence) {
  if (presence.type == XmppStanza::Type::Available && std::ranges::count(presence.roomStatuses, 110) > 0 &&
      !std::exchange(isIn_, true))
    EventManager::Fire(ChatRoomsChanged());
  if (presence.type != XmppStanza::Type::Error || isIn_) return;
  // The name may be taken or invalid. The ID is unique.
  const std::string id = LocalPlayer().KesplayerGukey().ToString();
  if (nickname_ != id) EnterAs(id);
}

// --- messages ---

void ChatRoom::OnMessage(const XmppStanza& stanza) {
  std::shared_ptr<const ChatChannelMessage> message;
  try {
    message = std::make_shared<ChatChannelMessage>(stanza, channel_);
  } catch (const std::exception& error) {
    return Logger::Warning("Unable to process Xmpp message", Logger::LocalAndRemote, {{"exception", error.what()}});
  }
  NoteAnswer(*message);
  if (!message->IsErrorMessage()) {
    if (chat_.IsPlayerIgnored(message->SenderGukey())) return;
    if (message->Is(ChatSpecialEvent::SpecialEventType::ShareReplay) &&
        !Session::Current().LaunchData().ReplaySharingEnabled)
      return;
  }
  AddChatMessage(std::move(message));
}

/// Rooms repeat or refuse each text, one after another. After a reconnect, the history contains those that arrived.
void ChatRoom::NoteAnswer(const ChatChannelMessage& message) {
  const auto isMeant = [&](const SentText& text) { return message.Repeats(text); };
  auto sent = std::ranges::find_if(sentTexts_, isMeant);
  if (message.IsErrorMessage()) sent = sentTexts_.begin();  // the player sees that it was refused
  if (sent != sentTexts_.end()) sentTexts_.erase(sentTexts_.begin(), sent + 1);
  const auto lost = std::ranges::find_if(lostTexts_, isMeant);
  if (lost != lostTexts_.end()) lostTexts_.erase(lost);
}

SentText ChatRoom::TakeLostText() {
  if (lostTexts_.empty()) return {};
  SentText oldest = std::move(lostTexts_.front());
  lostTexts_.erase(lostTexts_.begin());
  return oldest;
}

void ChatRoom::AddChatMessage(std::shared_ptr<const ChatChannelMessage> message) {
  bool allow = true;
  for (const Filter& filter : filters_) allow = filter(messages_, *message) && allow;
  if (messages_.size() >= MAXIMUM_CHAT_MESSAGES_STORED) messages_.erase(messages_.begin());
  if (allow) messages_.push_back(message);
  for (auto& [key, view] : optionalFilterMessages_)
    if (view.filter(view.messages, *message)) view.messages.push_back(message);
  EventManager::Fire(ChatMessageReceived(std::move(message)));
}

void ChatRoom::OnNewPlayersAddedToIgnoreList() {
  std::erase_if(messages_, [this](const auto& its) { return chat_.IsPlayerIgnored(its->SenderGukey()); });
}

void ChatRoom::SendMessage(std::string_view message, std::string_view playerName, std::string_view playerGukey,
                           bool isGuildOfficerMessage, bool isGuildAnnouncement) {
  if (XmppClient* client = connection_.Client())
    client->SendMessage(address_,
                        ChatMessage::JSONChatMessageForParams(message, playerName, playerGukey, isGuildOfficerMessage,
                                                              isGuildAnnouncement),
                        XmppStanza::Type::GroupChat);
  if (!isGuildAnnouncement) sentTexts_.push_back({std::string(message), ClientTime::CurrentTime()});
  EventManager::Fire(QuestObjective(QxQuest_ObjectiveType::GuildChat));
}

void ChatRoom::SendSpecialEvent(const ChatSpecialEvent& event) {
  specialEventQueue_.push_back(ChatMessage::JSONChatMessageForParams("", event.PlayerName, event.PlayerGukey, false,
                                                                     false, &event.SpecialEventData));
  if (!specialEventQueueLooper_.Running()) specialEventQueueLooper_ = engine::Run(SendSpecialEvents(), this);
}

engine::Routine ChatRoom::SendSpecialEvents() {
  while (!specialEventQueue_.empty()) {
    if (XmppClient* client = connection_.Client()) {
      client->SendMessage(address_, specialEventQueue_.front(), XmppStanza::Type::GroupChat);
      specialEventQueue_.erase(specialEventQueue_.begin());
    }
    co_await engine::RealSeconds(SecondsBetweenEvents);
  }
}

// --- filters ---

void ChatRoom::AddFilter(Filter filter, InitFilter init, bool forceThrough) {
  if (!UsesFilters(forceThrough)) return;
  filters_.push_back(std::move(filter));
  if (init) init(messages_);
}

void ChatRoom::AddOptionalFilter(const std::string& key, Filter filter, InitFilter init, bool forceThrough) {
  if (!UsesFilters(forceThrough) || optionalFilterMessages_.contains(key)) return;
  OptionalFilterMessages& view = optionalFilterMessages_[key];
  view = {std::move(filter), messages_};
  if (init) init(view.messages);
}

const IChatRoom::Messages* ChatRoom::GetChatMessagesFromOptionalFilter(const std::string& key, bool failOkay) const {
  const auto view = optionalFilterMessages_.find(key);
  if (view != optionalFilterMessages_.end()) return &view->second.messages;
  if (failOkay) return &messages_;
  Logger::Error("Optional Filter Message does not exist with key: " + key, Logger::LocalAndRemote);
  return nullptr;
}

}  // namespace corvane
