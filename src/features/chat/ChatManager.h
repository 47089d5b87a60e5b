#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "account/FeatureManager.h"
#include "features/chat/ChatRoom.h"
#include "features/chat/XmppManager.h"

namespace corvane {

/// The player's chat: connection, rooms, ignored players and direct messages. The chat has its own connection, which
/// stays open when the game's connection is lost.
class ChatManager final : public FeatureManager {
 public:
  explicit ChatManager(ClientAccountData& account);
  ~ChatManager() override;
  void LocalPlayerDidLogin() override;
  void Shutdown() override;

  // --- rooms, at most one per channel ---
  /// Returns null if the player is in no room of this channel.
  IChatRoom* GetChatRoomForChatChannel(ChatChannel channel) const;
  bool IsConnected() const { return xmpp_.IsStreamActive(); }
  void JoinCoopDungeonChat(const QxGukey& dungeon);
  void LeaveCoopDungeonChat() { LeaveChatChannel(ChatChannel::CoopDungeon); }
  void JoinGuildWarChat(std::string_view activityID);
  /// Returns the newest message of all rooms except the arena's and the co-op dungeon's, or null if there is none.
  std::shared_ptr<const ChatChannelMessage> MostRecentChatMessage() const;

  // --- automatic messages; ignored if the player is not in the room ---
  void SendSpecialEventToAllChats(const ChatSpecialEvent& event);  ///< global and guild rooms
  void SendSpecialEventTo(ChatChannel channel, const ChatSpecialEvent& event);
  void SendNewAnnouncementToGuildChat(std::string_view announcement);

  // --- choice of the global room ---
  std::string SelectedChatRegion() const;
  void SetSelectedChatRegion(std::string_view region);
  std::int32_t SelectedGlobalChannelIndex() const { return selectedGlobalChannelIndex_; }
  void SetSelectedGlobalChannelIndex(std::int32_t index) { selectedGlobalChannelIndex_ = index; }
  std::int32_t AvailableChatChannelsForRegion(std::string_view region) const;
  void RejoinGlobalChatDueToSettingsChange();

  // --- ignored players ---
  void BlockUserWithGukey(const QxGukey& player);
  void UnblockUserWithGukey(const QxGukey& player);
  bool IsPlayerIgnored(const QxGukey& player) const { return ignoredPlayerGukeys_.contains(player); }
  std::vector<QxGukey> GetIgnoredPlayerGukeys() const {
    return {ignoredPlayerGukeys_.begin(), ignoredPlayerGukeys_.end()};
  }

  // --- direct messages ---
  bool IsPlayerOnline(const QxGukey& player) const { return xmpp_.IsUserOnline(player.ToString()); }
  void SendMessageToUser(std::string_view senderNickname, const QxGukey& recipient, std::string_view text);
  const std::vector<ChatMessage>& LastOneToOneChats() const { return lastOneToOneChats_; }

 private:
  static constexpr std::int32_t GLOBAL_CHAT_CHANNEL_UNSELECTED = -1;

  void OnConnected();
  void OnStanza(const XmppStanza& stanza);
  /// Replaces the channel's previous room.
  ChatRoom& Join(ChatChannel channel, std::string_view name, std::string_view domainKey);
  void JoinGlobalChat();
  void LeaveChatChannel(ChatChannel channel);
  void FollowGuild();
  void LoadIgnoreList();
  template <class Request>
  void TellServer(const QxGukey& player, bool ignored);
  void RefreshRooms();

  ClientAccountData& account_;
  XmppManager xmpp_;
  std::vector<std::unique_ptr<ChatRoom>> chatRooms_;  // in the order in which their channels were first joined
  QxGukey registeredGuild_;
  std::int32_t selectedGlobalChannelIndex_ = GLOBAL_CHAT_CHANNEL_UNSELECTED;
  std::unordered_set<QxGukey> ignoredPlayerGukeys_;
  std::unordered_map<QxGukey, bool> unansweredChanges_;  // whether the player is to be ignored
  std::vector<ChatMessage> lastOneToOneChats_;
};

}  // namespace corvane
