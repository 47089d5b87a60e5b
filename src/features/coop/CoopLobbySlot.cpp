/*
 * Shows one place in a lobby as taken, abandoned or still open for a partner, and keeps the
 * player's key and ready state in step with the icons.
 */
#include "features/coop/CoopLobbySlot.h"

#include "features/heroes/LeaderAbilityTabControl.h"
#include "features/launch/TeamSlots.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/PlayerInfoPanel.h"

namespace corvane {

void CoopLobbySlot::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("infoPanel", infoPanel_);
  bind("teamSlots", teamSlots);
  bind("leaderSkillPanel", leaderSkillPanel, Optional);
  bind("readyCheckMark", readyCheckMark_);
  bind("alertLost", alertLost_, Optional);
  bind("alertInvite", alertInvite_, Optional);
}

std::string CoopLobbySlot::AccountName() const { return infoPanel_->GetAccountName(); }

void CoopLobbySlot::SetPlayer(const QxGukey& key) {
  // Compares with the previous key, so key_ has to be set after this. If A was here, an empty key
  // shows the alert for a lost player, and a second empty key brings back the invitation.
  const bool isThere = !key.IsEmpty(), hasLeft = !isThere && !key_.IsEmpty();
  SafeSetActive(alertLost_, hasLeft);
  SafeSetActive(alertInvite_, !isThere && !hasLeft);
  SafeSetActive(infoPanel_, isThere);
  if (isThere && key != key_) infoPanel_->setPlayer(key.ToString(), false, false);
  key_ = key;
  if (!isThere) SetReady(false);
}

void CoopLobbySlot::SetReady(bool ready) {
  ready_ = ready;
  SafeSetActive(readyCheckMark_, ready);
}

}  // namespace corvane
