#pragma once

#include "features/chat/ChatRoom.h"
#include "ui/screens/ScreenDialogController.h"

namespace corvane {

class ChatBox;

/// Base of the dialogs that show a room of the chat. A tap on a line opens what it tells of.
class ChatBaseDialogController : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

  static void ShowPlayerInfoPopup(const QxGukey& player);
  /// The next dialog begins with that room.
  static void TurnTo(ChatChannel room) { currentlySelectedChannel = room; }

 protected:
  /// The room last looked at, in whichever dialog. Derived ones that have only one set it before they begin.
  static inline ChatChannel currentlySelectedChannel = ChatChannel::Global;

  engine::Ref<ChatBox> chatBox_;
};

}  // namespace corvane
