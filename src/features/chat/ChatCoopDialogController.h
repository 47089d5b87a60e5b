#pragma once

#include "engine/Binding.h"
#include "features/chat/ChatRoom.h"

namespace corvane {

class ChatBox;
class TabButton;
class TabButtonGroup;

/// The chat in the lobby of co-op dungeons, with the rooms of the dungeon and the guild. Hides co-op invitations.
class ChatCoopDialogController final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnDestroying() override;

  void ForceChatRoomToID(ChatChannel channel);
  /// Announces the player to the others as soon as the room can be used.
  engine::Routine WaitToEnter();

 private:
  void OnActionButtonSelected(const TabButton& tab);

  engine::Ref<TabButtonGroup> tabButtonGroup_;
  engine::Ref<ChatBox> chatBox_;
};

}  // namespace corvane
