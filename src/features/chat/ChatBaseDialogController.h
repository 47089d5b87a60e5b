#pragma once

#include "features/chat/ChatRoom.h"
#include "ui/screens/ScreenDialogController.h"

namespace corvane {

class ChatBox;

/// Base of the dialogs that show a chat room. A tap on a message opens what it is about.
class ChatBaseDialogController : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

  static void ShowPlayerInfoPopup(const QxGukey& player);
  /// Selects the room that the next dialog shows.
  static void TurnTo(ChatChannel room) { currentlySelectedChannel = room; }

 protected:
  /// The last shown room, shared by all dialogs. Derived classes with a single room set it before `BeginScreen`.
  static inline ChatChannel currentlySelectedChannel = ChatChannel::Global;

  engine::Ref<ChatBox> chatBox_;
};

}  // namespace corvane
