/*
 * Turns a button into a switch between blocking and unblocking one player. SetPlayer chooses the
 * player, and each tap asks ChatManager for the current state and reverses it.
 */
#include "features/chat/IgnoreButton.h"

#include "account/ClientAccountData.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/chat/ChatManager.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void IgnoreButton::OnCreated() {
  // Adds a button if the object has none, because RefreshBlockedText looks for one on the same
  // object.
  Object().GetOrAdd<engine::Button>().onClick.Add([this] { Toggle(); });
}

void IgnoreButton::SetPlayer(const QxGukey& player) {
  player_ = player;
  Object().SetActive(player != LocalPlayer().KesplayerGukey());
  RefreshBlockedText();
}

void IgnoreButton::Toggle() {
  auto& chat = LocalPlayer().Get<ChatManager>();
  chat.IsPlayerIgnored(player_) ? chat.UnblockUserWithGukey(player_) : chat.BlockUserWithGukey(player_);
  // Reads the state again after the change, so the label follows ChatManager and not an assumption
  // made here.
  RefreshBlockedText();
}

void IgnoreButton::RefreshBlockedText() {
  const bool isIgnored = LocalPlayer().Get<ChatManager>().IsPlayerIgnored(player_);
  NullSafeSetTextFromLoc(GetTextLabel(Object().Get<engine::Button>()), isIgnored ? "chat_unblock" : "chat_block");
}

}  // namespace corvane
