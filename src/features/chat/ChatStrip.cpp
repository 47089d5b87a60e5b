/*
 * Shows the newest chat message in a one-line strip and lets the player fold that strip away. The
 * text controller polls ChatManager on each step and rewrites its label when the message changes
 * or the connection returns. The mini HUD keeps the player's choice in the preferences and applies
 * it whenever it is enabled.
 */
#include "features/chat/ChatStrip.h"

#include "account/ClientAccountData.h"
#include "engine/Driver.h"
#include "engine/files/Preferences.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/chat/ChatBaseDialogController.h"
#include "features/chat/ChatManager.h"
#include "foundation/Localized.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

// Preference key, stored as 1 for shown and 0 for hidden.
constexpr const char* chatVisible = "chatVisible";

}  // namespace

void ChatMostRecentMessageTextController::Bind(engine::Binding& bind) {
  bind("messageText", messageText_);
  bind.Value("TimeToDisplayMessage", TimeToDisplayMessage_, TimeToDisplayMessage_);
}

void ChatMostRecentMessageTextController::OnEnabled() {
  // Dates the last change one display time before zero, so the wait in OnStep is already over and
  // the label is filled at once.
  shownSince_ = -TimeToDisplayMessage_;
  OnStep();
}

void ChatMostRecentMessageTextController::OnStep() {
  const Session& session = Session::Current();
  const ChatManager* chat = session.HasLocalPlayer() ? LocalPlayer().Find<ChatManager>() : nullptr;
  if (!chat || !session.LoggedIn() || !chat->GetChatRoomForChatChannel(ChatChannel::Global)) {
    // The exchange makes this write happen once per loss of connection, not on each step.
    if (!std::exchange(disconnected_, true)) NullSafeSetTextFromLoc(messageText_, "chat_connecting");
    return;
  }
  const double now = engine::Driver::Current().Time();
  // With a display time of 1, a message shown at 10.0 stays until 11.0. Messages that arrive and
  // are overtaken in between are skipped, since just the newest is read.
  if (now - shownSince_ < TimeToDisplayMessage_) return;
  const auto newest = chat->MostRecentChatMessage();
  // After a lost connection the label still says "chat_connecting", so it must be rewritten even
  // if the newest message is the same.
  if (newest == currentMessage_ && !disconnected_) return;
  disconnected_ = false;
  currentMessage_ = newest;
  shownSince_ = now;
  NullSafeSetText(messageText_, newest ? newest->FormattedChatMessageNotHistorical() : Localized("chat_silent"));
}

void ChatMiniHUD::Bind(engine::Binding& bind) {
  bind("line", line_);
  bind("showChatButton", showChatButton_);
  bind("hideChatButton", hideChatButton_);
}

void ChatMiniHUD::OnCreated() {
  const auto choose = [this](bool visible) {
    engine::Preferences::SetInt(chatVisible, visible);
    setChatVisible(visible);
  };
  showChatButton_->onClick.Add([choose] { choose(true); });
  hideChatButton_->onClick.Add([choose] { choose(false); });
  line_->onClick.Add([] {
    const auto newest = LocalPlayer().Get<ChatManager>().MostRecentChatMessage();
    if (newest) ChatBaseDialogController::TurnTo(newest->Channel());  // show the room of this message
    ScreenDirector::Director().PushDialogWithKey("Chat");
  });
}

// Without a stored choice the default of 1 shows the strip.
void ChatMiniHUD::OnEnabled() { setChatVisible(engine::Preferences::GetInt(chatVisible, 1) == 1); }

void ChatMiniHUD::setChatVisible(bool visible) {
  SafeSetActive(line_, visible);
  SafeSetActive(hideChatButton_, visible);
  SafeSetActive(showChatButton_, !visible);
}

}  // namespace corvane
