#include "features/chat/ChatCoopDialogController.h"

#include "account/ClientAccountData.h"
#include "features/chat/ChatBox.h"
#include "features/chat/ChatManager.h"
#include "features/chat/events.h"
#include "foundation/Logger.h"
#include "ui/lists/TabButtonGroup.h"

namespace corvane {
namespace {

constexpr const char* OPTIONAL_FILTER_KEY = "coop_dungeon_no_invites";

IChatRoom* RoomOf(ChatChannel channel) {
  if (!Session::Current().HasLocalPlayer()) return nullptr;
  return LocalPlayer().Get<ChatManager>().GetChatRoomForChatChannel(channel);
}

/// Players in a co-op dungeon need no other invitations.
void HideInvitations() {
  using Type = ChatSpecialEvent::SpecialEventType;
  IChatRoom* guild = RoomOf(ChatChannel::Guild);
  if (!guild) return;
  guild->AddOptionalFilter(
      OPTIONAL_FILTER_KEY,
      [](IChatRoom::Messages&, const ChatChannelMessage& message) {
        return !message.Is(Type::MultiplayerInvite) && !message.Is(Type::MultiplayerRoomStatus);
      },
      [](IChatRoom::Messages& messages) {
        std::erase_if(messages, [](const auto& message) { return message->Is(Type::MultiplayerInvite); });
      });
}

}  // namespace

void ChatCoopDialogController::Bind(engine::Binding& bind) {
  bind("tabButtonGroup", tabButtonGroup_);
  ExpectTabs(tabButtonGroup_, {"CoopDungeon", "Guild"});
  bind("chatBox", chatBox_);
}

void ChatCoopDialogController::OnCreated() {
  HideInvitations();
  Listen<ChatConnected>([](const auto&) { HideInvitations(); });  // the guild's room may have been replaced
  chatBox_->view = OPTIONAL_FILTER_KEY;
  tabButtonGroup_->onSelected.Add([this](const TabButton& tab) { OnActionButtonSelected(tab); });
  // The lobby may already have selected a tab.
  if (const TabButton* tab = tabButtonGroup_->CurrentlySelectedTabButton()) OnActionButtonSelected(*tab);
}

void ChatCoopDialogController::OnDestroying() {
  if (IChatRoom* guild = RoomOf(ChatChannel::Guild)) guild->RemoveOptionalFilter(OPTIONAL_FILTER_KEY);
}

void ChatCoopDialogController::OnActionButtonSelected(const TabButton& tab) {
  chatBox_->Follow(ChatBox::ChannelOf(tab));
}

void ChatCoopDialogController::ForceChatRoomToID(ChatChannel channel) {
  for (const auto& tab : tabButtonGroup_->tabButtonList)
    if (ChatBox::ChannelOf(*tab) == channel) return tabButtonGroup_->OnTabButtonClicked(*tab, false);
  Logger::Error("Cannot find channel: " + std::to_string(static_cast<std::int32_t>(channel)));
}

engine::Routine ChatCoopDialogController::WaitToEnter() {
  const auto isOpen = [] {
    const IChatRoom* room = RoomOf(ChatChannel::CoopDungeon);
    return room && room->CanSendMessages();
  };
  co_await engine::Until(isOpen);
  RoomOf(ChatChannel::CoopDungeon)
      ->SendSpecialEvent(ChatSpecialEvent::FactorySpecialEventForMultiplayerChatroomStatus(
          LocalPlayer().AccountName(), LocalPlayer().KesplayerGukey().ToString(), true));
}

}  // namespace corvane
