#pragma once

#include "features/chat/ChatBaseDialogController.h"

namespace corvane {

/// "ArenaTVDialog": duels of top arena players, shared with everyone.
class ArenaTVDialogController final : public ChatBaseDialogController {
 public:
  void BeginScreen() override {
    currentlySelectedChannel = ChatChannel::MasterArenaStream;
    ChatBaseDialogController::BeginScreen();
  }
};

}  // namespace corvane
