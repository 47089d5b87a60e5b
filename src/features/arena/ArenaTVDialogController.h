#pragma once

#include "features/chat/ChatBaseDialogController.h"

namespace corvane {

/// "ArenaTVDialog": the duels that good players of the arena show to all others.
class ArenaTVDialogController final : public ChatBaseDialogController {
 public:
  void BeginScreen() override {
    currentlySelectedChannel = ChatChannel::MasterArenaStream;
    ChatBaseDialogController::BeginScreen();
  }
};

}  // namespace corvane
