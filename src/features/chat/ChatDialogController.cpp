#include "features/chat/ChatDialogController.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/PlayerGuild.h"
#include "account/events.h"
#include "battleview/stage/BaseMissionVisualizer.h"
#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/chat/ChatBox.h"
#include "features/chat/ChatManager.h"
#include "features/chat/events.h"
#include "features/notifications/SystemMessageManager.h"
#include "features/notifications/events.h"
#include "foundation/Localized.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using enum engine::Need;

// --- notice ---

void ChatStickyMessageController::Bind(engine::Binding& bind) { bind("StickyMessage", StickyMessage_); }

void ChatStickyMessageController::OnCreated() {
  Listen<StickyMessageChangedMessage>([this](const auto&) { ConfigureDisplay(); });
  Listen<PlayerGuildInformationChanged>([this](const auto&) { ConfigureDisplay(); });
  Listen<ChatMessageReceived>([this](const auto& event) {
    if (event.message->IsGuildAnnouncement()) ConfigureDisplay();
  });
}

void ChatStickyMessageController::SetCurrentChatChannel(ChatChannel channel) {
  channel_ = channel;
  ConfigureDisplay();
}

void ChatStickyMessageController::ConfigureDisplay() {
  std::string text;
  if (channel_ == ChatChannel::Global) text = LocalPlayer().Get<SystemMessageManager>().SystemMessageForCurrentLocale();
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  if (channel_ == ChatChannel::Guild && guild && !guild->announcement.empty())
    text = Localized("chatformat_guildannouncement_prefix") +
           Localized("chatformat_guildannouncement", {AsTyped(guild->announcement)});
  Object().SetActive(!text.empty());
  NullSafeSetText(StickyMessage_, text);
}

// --- dialog ---

void ChatDialogController::Bind(engine::Binding& bind) {
  ChatBaseDialogController::Bind(bind);
  bind("tabButtonGroup", tabButtonGroup_);
  ExpectTabs(tabButtonGroup_, {"Global", "Guild", "GuildWar"});
  bind("stickyMessage", stickyMessage_, Optional);
  bind("JoinAGuildParent", JoinAGuildParent_);
  bind("CannotJoinText", CannotJoinText_, Optional);
  bind("joinGuildButton", joinGuildButton_);
  bind("settingsButton", settingsButton_, Optional);
}

void ChatDialogController::OnCreated() {
  ChatBaseDialogController::OnCreated();
  tabButtonGroup_->onSelected.Add([this](const TabButton& tab) { OnChatTabSelected(tab); });
  joinGuildButton_->onClick.Add([this] { OnJoinGuildClicked(); });
  if (settingsButton_) settingsButton_->onClick.Add([this] { OnChatSettingsClicked(); });
  Listen<PlayerGuildInformationChanged>([this](const auto&) { Refresh(); });
  Listen<ChatRoomsChanged>([this](const auto&) { Refresh(); });
  Listen<ChatConnected>([this](const auto&) { Refresh(); });
}

void ChatDialogController::BeginScreen() {
  ChatBaseDialogController::BeginScreen();
  SafeSetActive(settingsButton_, engine::Templates::Has("ChatSettingsDialog"));
  for (const auto& tab : tabButtonGroup_->tabButtonList)
    if (ChatBox::ChannelOf(*tab) == currentlySelectedChannel) return tabButtonGroup_->OnTabButtonClicked(*tab, false);
  // The last shown room is from another dialog and has no tab here.
  if (const TabButton* tab = tabButtonGroup_->CurrentlySelectedTabButton()) OnChatTabSelected(*tab);
}

void ChatDialogController::OnChatTabSelected(const TabButton& tab) {
  currentlySelectedChannel = ChatBox::ChannelOf(tab);
  chatBox_->Follow(currentlySelectedChannel);
  Refresh();
}

void ChatDialogController::Refresh() {
  const ChatManager& chat = LocalPlayer().Get<ChatManager>();
  for (const auto& tab : tabButtonGroup_->tabButtonList)
    if (ChatBox::ChannelOf(*tab) == ChatChannel::GuildWar)
      SafeSetActive(tab, chat.GetChatRoomForChatChannel(ChatChannel::GuildWar) != nullptr);
  // The room of a war closes when the player leaves the guild.
  if (currentlySelectedChannel == ChatChannel::GuildWar && !chat.GetChatRoomForChatChannel(ChatChannel::GuildWar))
    return tabButtonGroup_->setSelectedByData("Global");

  const bool hasNoGuild =
      currentlySelectedChannel == ChatChannel::Guild && !LocalPlayer().Get<AccountGuild>().HasGuild();
  const bool isFighting = BaseMissionVisualizer::GetCurrentVisualizer() != nullptr;
  SafeSetActive(chatBox_, !hasNoGuild);
  SafeSetActive(JoinAGuildParent_, hasNoGuild);
  SafeSetActive(CannotJoinText_, isFighting);
  joinGuildButton_->SetInteractable(!isFighting);
  if (stickyMessage_) stickyMessage_->SetCurrentChatChannel(currentlySelectedChannel);
}

void ChatDialogController::OnJoinGuildClicked() {
  DialogDidCancel();
  Director().PushDialogWithKey("GuildSearch");
}

void ChatDialogController::OnChatSettingsClicked() {
  if (Session::Current().LoggedIn()) return Director().PushDialogWithKey("ChatSettingsDialog");
  TellPlayer("refusal_title", "chat_settings_reconnecting");
}

}  // namespace corvane
