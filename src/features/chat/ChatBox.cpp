#include "features/chat/ChatBox.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "features/chat/ChatManager.h"
#include "features/chat/events.h"
#include "foundation/EnumTable.h"
#include "foundation/TimeTools.h"
#include "net/ClientTime.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/lists/TabButton.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using enum engine::Need;

// --- messages ---

void ChatMessageScrollViewCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("messageText", messageText_);
  bind("timestampText", timestampText_, Optional);
  bind("eventMark", eventMark_, Optional);
}

void ChatMessageScrollViewCell::ConfigureForChatMessage(std::shared_ptr<const ChatChannelMessage> message) {
  message_ = std::move(message);
  NullSafeSetText(messageText_, message_->FormattedChatMessage());
  SafeSetActive(eventMark_, message_->IsSpecialEventMessage());
  RefreshTimeLabel();
}

void ChatMessageScrollViewCell::ConfigureForDeactivatedChat() {
  message_ = nullptr;
  NullSafeSetTextFromLoc(messageText_, "chat_connecting");
  SafeSetActive(eventMark_, false);
  RefreshTimeLabel();
}

void ChatMessageScrollViewCell::RefreshTimeLabel() {
  refreshed_ = ClientTime::CurrentTime();
  const bool isOld = message_ && message_->IsHistoricalMessage();
  NullSafeSetText(timestampText_,
                  isOld ? TimeTools::GetStringForPastTime(refreshed_ - message_->UTCTimeStamp()) : std::string());
}

void ChatMessageScrollViewCell::UpdateTimeSensitiveContent() {
  constexpr double seconds = 10;  // old messages need no exact time
  if (message_ && (ClientTime::CurrentTime() - refreshed_).TotalSeconds() >= seconds) RefreshTimeLabel();
}

// --- box ---

void ChatBox::Bind(engine::Binding& bind) {
  bind.List("scrollView", list_).Cells<ChatMessageScrollViewCell>(this);
  bind("inputField", inputField_, Optional);
  bind("sendButton", sendButton_, Optional);
}

void ChatBox::OnCreated() {
  if (inputField_) {
    inputField_->filter = [](const std::string& text, std::size_t, char32_t letter) {
      return ChatMessage::CanBeTyped(text, letter) ? letter : 0;
    };
    inputField_->onSubmit.Add([this](const std::string&) { Submit(); });
  }
  if (sendButton_) sendButton_->onClick.Add([this] { Submit(); });
  Listen<ChatMessageReceived>([this](const auto& event) {
    if (event.message->Channel() != channel_) return;
    if (event.message->Repeats(restoredText_) && inputField_->GetText() == restoredText_.text) {
      inputField_->SetText("");
      RestoreLostText();
    }
    OnMessage();
  });
  Listen<ChatRoomsChanged>([this](const auto&) { Refill(); });
  Listen<ChatConnected>([this](const auto&) {
    Refill();
    RestoreLostText();
  });
}

void ChatBox::OnStep() {
  const bool isTyping = inputField_ && inputField_->IsFocused();
  if (isTyping && !std::exchange(wasTyping_, isTyping)) list_->BringToBottom();
  wasTyping_ = isTyping;
}

ChatChannel ChatBox::ChannelOf(const TabButton& tab) {
  using enum ChatChannel;
  constexpr std::pair<ChatChannel, std::string_view> names[] = {{Global, "Global"},
                                                                {Guild, "Guild"},
                                                                {GuildWar, "GuildWar"},
                                                                {MasterArenaStream, "MasterArenaStream"},
                                                                {CoopDungeon, "CoopDungeon"}};
  return convertToEnum(tab.tabData, names);
}

void ChatBox::Follow(ChatChannel channel) {
  channel_ = channel;
  Refill();
  RestoreLostText();
  list_->BringToBottom();
}

IChatRoom* ChatBox::Room() const {
  if (!Session::Current().HasLocalPlayer()) return nullptr;
  return LocalPlayer().Get<ChatManager>().GetChatRoomForChatChannel(channel_);
}

IChatRoom::Messages ChatBox::LinesOfRoom() const {
  const IChatRoom* room = Room();
  if (!room || (room->GetMessages().empty() && !room->CanSendMessages())) return {nullptr};
  return view.empty() ? room->GetMessages() : *room->GetChatMessagesFromOptionalFilter(view, true);
}

void ChatBox::Refill() {
  lines_ = LinesOfRoom();
  list_->RecreateAllCells();
  const bool isOpen = lines_.empty() || lines_.front();
  SafeSetActive(inputField_, isOpen);
  SafeSetActive(sendButton_, isOpen);
}

/// Adds one row for a new message instead of rebuilding the list. Rows that a full room has already dropped stay until
/// the list is long and the player reads its end.
void ChatBox::OnMessage() {
  constexpr std::size_t most = 100;
  const IChatRoom::Messages lines = LinesOfRoom();
  const auto continues = [&](std::size_t news) {  // true if the room only has `news` more lines than shown
    const bool isWhole =
        lines.size() == lines_.size() + news || lines_.size() >= ChatRoom::MAXIMUM_CHAT_MESSAGES_STORED;
    return isWhole && lines.size() >= news && lines.size() <= lines_.size() + news &&
           std::equal(lines.rbegin() + static_cast<std::ptrdiff_t>(news), lines.rend(), lines_.rbegin());
  };
  if (continues(0)) return;  // the room has not kept the message
  if ((lines_.size() >= most && list_->FollowsBottom()) || !continues(1)) return Refill();
  lines_.push_back(lines.back());
  list_->AppendCells(1, true);
}

void ChatBox::ConfigureCellForIndex(ChatMessageScrollViewCell& cell, int index) {
  const auto& line = lines_.at(static_cast<std::size_t>(index));
  line ? cell.ConfigureForChatMessage(line) : cell.ConfigureForDeactivatedChat();
}

void ChatBox::CellSelected(ChatMessageScrollViewCell&, int index) {
  const auto line = lines_.at(static_cast<std::size_t>(index));  // a copy, since the tap may change the list
  if (line && onTapped) onTapped(*line);
}

/// Returns a text to the empty field if it may have been lost with the connection.
void ChatBox::RestoreLostText() {
  IChatRoom* room = Room();
  if (!room || !inputField_ || !inputField_->GetText().empty()) return;
  restoredText_ = room->TakeLostText();
  inputField_->SetText(restoredText_.text);
}

void ChatBox::Submit() {
  const std::string text = inputField_->GetText();
  if (text.find_first_not_of(" \t") != text.npos) {
    IChatRoom* room = Room();
    if (!room || !room->CanSendMessages()) return TellPlayer("chaterror_unable_to_send", "chaterror_please_try_again");
    const bool asOfficer =
        channel_ == ChatChannel::Guild && LocalPlayer().Get<AccountGuild>().HasGuildOfficerPriviledges();
    room->SendMessage(text, LocalPlayer().AccountName(), LocalPlayer().KesplayerGukey().ToString(), asOfficer, false);
    restoredText_ = {};
  }
  inputField_->SetText("");
  inputField_->Deactivate();
  RestoreLostText();
}

}  // namespace corvane
