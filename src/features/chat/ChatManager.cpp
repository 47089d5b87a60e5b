#include "features/chat/ChatManager.h"

#include <algorithm>

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/PlayerGuild.h"
#include "account/events.h"
#include "engine/files/Preferences.h"
#include "features/chat/GuildChatFilters.h"
#include "features/chat/events.h"
#include "foundation/LocalizationService.h"
#include "foundation/Random.h"
#include "net/CommsManager.h"
#include "protocol/ignorelist.h"
#include "session/GameLaunchData.h"

namespace corvane {
namespace {

constexpr std::string_view RegionPreference = "chatregion";
constexpr std::string_view GLOBAL_CHAT_DEFAULT_REGION = LocalizationService::DEFAULT_LOCALE;
constexpr std::string_view GLOBAL_CHAT_DOMAIN_KEY = "chatGlobal", GUILD_CHAT_DOMAIN_KEY = "chatGuild",
                           CORVANEWAR_CHAT_DOMAIN_KEY = "chatWars", COOPDUNGEON_CHAT_DOMAIN_KEY = "chatTown";
constexpr std::size_t MostOneToOneChats = 50;
constexpr RequestOptions Quietly{.shield = TapShieldType::None};

const GameLaunchData& Launch() { return Session::Current().LaunchData(); }

}  // namespace

ChatManager::ChatManager(ClientAccountData& account)
    : account_(account),
      xmpp_({.onConnected = [this] { OnConnected(); }, .onStanza = [this](const auto& stanza) { OnStanza(stanza); }}) {}
ChatManager::~ChatManager() = default;

// --- login ---

void ChatManager::LocalPlayerDidLogin() {
  const GameLaunchData& launch = Launch();
  const XmppClient::Login login{.host = launch.ChatServerAddress,
                                .user = launch.ChatLogin,
                                .password = launch.ChatPassword,
                                .resource = launch.ChatResource};
  if (!xmpp_.IsInitializedWith(login)) {
    xmpp_.CloseConnection();
    xmpp_.InitializeConnection(login);
  }
  WhileLoggedIn(EventManager::Listen<PlayerGuildInformationChanged>([this](const auto&) { FollowGuild(); }));
  FollowGuild();
  LoadIgnoreList();
}

void ChatManager::Shutdown() {
  chatRooms_.clear();
  xmpp_.CloseConnection();
}

void ChatManager::OnConnected() {
  for (const auto& room : chatRooms_) room->Join();
  if (!GetChatRoomForChatChannel(ChatChannel::Global)) JoinGlobalChat();
  if (!GetChatRoomForChatChannel(ChatChannel::MasterArenaStream))
    Join(ChatChannel::MasterArenaStream, "arena", GLOBAL_CHAT_DOMAIN_KEY);
  EventManager::Fire(ChatConnected());
}

void ChatManager::OnStanza(const XmppStanza& stanza) {
  for (const auto& room : chatRooms_)
    if (room->IsFrom(stanza)) return room->OnStanza(stanza);
  if (stanza.kind != XmppStanza::Kind::Message || stanza.type != XmppStanza::Type::Normal) return;
  const ChatMessage message(stanza);
  if (IsPlayerIgnored(message.SenderGukey())) return;
  lastOneToOneChats_.push_back(message);
  if (lastOneToOneChats_.size() > MostOneToOneChats) lastOneToOneChats_.erase(lastOneToOneChats_.begin());
  EventManager::Fire(OneToOneChatReceived(lastOneToOneChats_.back()));
}

// --- rooms ---

IChatRoom* ChatManager::GetChatRoomForChatChannel(ChatChannel channel) const {
  const auto room = std::ranges::find(chatRooms_, channel, [](const auto& its) { return its->Channel(); });
  return room == chatRooms_.end() ? nullptr : room->get();
}

ChatRoom& ChatManager::Join(ChatChannel channel, std::string_view name, std::string_view domainKey) {
  const std::string address = std::string(name) + "@" + Launch().GetChatDomainForKey(domainKey);
  auto place = std::ranges::find(chatRooms_, channel, [](const auto& its) { return its->Channel(); });
  if (place == chatRooms_.end()) place = chatRooms_.insert(place, nullptr);
  if (*place && (*place)->Address() == address) return **place;
  *place = std::make_unique<ChatRoom>(channel, address, *this, xmpp_);
  if (IsConnected()) (*place)->Join();
  return **place;
}

void ChatManager::LeaveChatChannel(ChatChannel channel) {
  if (std::erase_if(chatRooms_, [&](const auto& its) { return its->Channel() == channel; }) > 0)
    EventManager::Fire(ChatRoomsChanged());
}

void ChatManager::JoinGlobalChat() {
  const std::string region = SelectedChatRegion();
  std::string name = "global";
  if (!region.empty() && region != GLOBAL_CHAT_DEFAULT_REGION) name += "-" + region;
  if (selectedGlobalChannelIndex_ == GLOBAL_CHAT_CHANNEL_UNSELECTED)
    selectedGlobalChannelIndex_ = static_cast<std::int32_t>(Random::Between(0, AvailableChatChannelsForRegion(region)));
  if (selectedGlobalChannelIndex_ > 0) name += "-" + std::to_string(selectedGlobalChannelIndex_);
  Join(ChatChannel::Global, name, GLOBAL_CHAT_DOMAIN_KEY);
}

void ChatManager::RejoinGlobalChatDueToSettingsChange() {
  LeaveChatChannel(ChatChannel::Global);
  JoinGlobalChat();
}

void ChatManager::JoinCoopDungeonChat(const QxGukey& dungeon) {
  Join(ChatChannel::CoopDungeon, dungeon.ToString(), COOPDUNGEON_CHAT_DOMAIN_KEY);
}

void ChatManager::JoinGuildWarChat(std::string_view activityID) {
  Join(ChatChannel::GuildWar, activityID, CORVANEWAR_CHAT_DOMAIN_KEY);
}

void ChatManager::FollowGuild() {
  const PlayerGuild* guild = account_.Get<AccountGuild>().guildData();
  const QxGukey id = guild ? guild->guildID : QxGukey();
  if (std::exchange(registeredGuild_, id) == id) return;
  LeaveChatChannel(ChatChannel::Guild);
  LeaveChatChannel(ChatChannel::GuildWar);
  if (!id.IsEmpty()) AddGuildChatFilters(Join(ChatChannel::Guild, id.ToString(), GUILD_CHAT_DOMAIN_KEY));
}

std::shared_ptr<const ChatChannelMessage> ChatManager::MostRecentChatMessage() const {
  std::shared_ptr<const ChatChannelMessage> newest;
  for (const auto& room : chatRooms_) {
    if (room->Channel() == ChatChannel::MasterArenaStream || room->Channel() == ChatChannel::CoopDungeon) continue;
    if (room->GetMessages().empty()) continue;
    const auto& last = room->GetMessages().back();
    if (!newest || last->UTCTimeStamp() > newest->UTCTimeStamp()) newest = last;
  }
  return newest;
}

std::string ChatManager::SelectedChatRegion() const {
  return engine::Preferences::GetString(RegionPreference, Services::Get<LocalizationService>().GetCurrentLocale());
}
void ChatManager::SetSelectedChatRegion(std::string_view region) {
  engine::Preferences::SetString(RegionPreference, region);
}

std::int32_t ChatManager::AvailableChatChannelsForRegion(std::string_view region) const {
  return std::max(0, Launch().GetAvailableChatChannelsForRegionValue(region));
}

// --- messages ---

void ChatManager::SendSpecialEventToAllChats(const ChatSpecialEvent& event) {
  SendSpecialEventTo(ChatChannel::Global, event);
  SendSpecialEventTo(ChatChannel::Guild, event);
}

void ChatManager::SendSpecialEventTo(ChatChannel channel, const ChatSpecialEvent& event) {
  IChatRoom* room = GetChatRoomForChatChannel(channel);
  if (room && room->CanSendMessages()) room->SendSpecialEvent(event);
}

void ChatManager::SendNewAnnouncementToGuildChat(std::string_view announcement) {
  if (IChatRoom* room = GetChatRoomForChatChannel(ChatChannel::Guild))
    room->SendMessage(announcement, account_.AccountName(), account_.KesplayerGukey().ToString(), false, true);
}

void ChatManager::SendMessageToUser(std::string_view senderNickname, const QxGukey& recipient, std::string_view text) {
  if (XmppClient* client = xmpp_.Client())
    client->SendMessage(recipient.ToString() + "@" + Launch().ChatServerAddress, std::string(text),
                        XmppStanza::Type::Normal);
  lastOneToOneChats_.emplace_back(std::string(senderNickname), recipient, text);
}

// --- ignored players ---

void ChatManager::LoadIgnoreList() {
  CommsManager::Instance().Request(QxIgnoreList_GetIgnoreListRequest(), Quietly,
                                   Bound(this, [this](ResponseResult, QxIgnoreList_GetIgnoreListResponse* response) {
                                     if (!response || !response->success) return;
                                     ignoredPlayerGukeys_ = {response->ignoreList.begin(), response->ignoreList.end()};
                                     // The server may have missed changes before a lost connection.
                                     for (const auto& [player, ignored] : std::exchange(unansweredChanges_, {}))
                                       ignored ? BlockUserWithGukey(player) : UnblockUserWithGukey(player);
                                     if (!ignoredPlayerGukeys_.empty()) RefreshRooms();
                                   }));
}

template <class Request>
void ChatManager::TellServer(const QxGukey& player, bool ignored) {
  unansweredChanges_[player] = ignored;
  Request request;
  request.targetGukey = player;
  CommsManager::Instance().Request(std::move(request), Quietly,
                                   Bound(this, [this, player](ResponseResult, typename Request::Response* response) {
                                     if (response) unansweredChanges_.erase(player);
                                   }));
}

void ChatManager::BlockUserWithGukey(const QxGukey& player) {
  if (player != account_.KesplayerGukey() && ignoredPlayerGukeys_.insert(player).second)
    TellServer<QxIgnoreList_AddIgnoreRequest>(player, true);
  RefreshRooms();
}

void ChatManager::UnblockUserWithGukey(const QxGukey& player) {
  ignoredPlayerGukeys_.erase(player);
  TellServer<QxIgnoreList_RemoveIgnoreRequest>(player, false);
  RefreshRooms();
}

void ChatManager::RefreshRooms() {
  for (const auto& room : chatRooms_)
    if (room->Channel() <= ChatChannel::GuildWar) room->OnNewPlayersAddedToIgnoreList();
  EventManager::Fire(ChatRoomsChanged());
}

}  // namespace corvane
