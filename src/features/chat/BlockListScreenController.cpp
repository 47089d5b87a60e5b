#include "features/chat/BlockListScreenController.h"

#include "account/ClientAccountData.h"
#include "features/chat/ChatManager.h"
#include "features/chat/IgnoreButton.h"
#include "ui/heroes/PlayerInfoPanel.h"

namespace corvane {

void BlockedPlayerCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("playerInfo", playerInfo_);
  bind("toggleBlockButton", toggleBlockButton_);
}

void BlockedPlayerCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
}

void BlockedPlayerCell::SetPlayerGukey(const QxGukey& player) {
  playerInfo_->setPlayer(player.ToString(), true, true);
  toggleBlockButton_->SetPlayer(player);
}

void BlockListScreenController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind.List("scrollView", scrollView_).Cells<BlockedPlayerCell>(this);
}

void BlockListScreenController::BeginScreen() {
  ScreenDialogController::BeginScreen();
  ShowItems(*scrollView_, LocalPlayer().Get<ChatManager>().GetIgnoredPlayerGukeys());
}

}  // namespace corvane
