#pragma once

#include "engine/Binding.h"
#include "features/chat/ChatRoom.h"

namespace corvane {

class ChatBox;
class TabButton;
class TabButtonGroup;

/// The chat of a dungeon for two, as a part of its lobby: the dungeon's room, and the guild's without its invitations.
class ChatCoopDialogController final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnDestroying() override;

  void ForceChatRoomToID(ChatChannel channel);
  /// The others read that the player is here, as soon as the room is open to the player.
  engine::Routine WaitToEnter();

 private:
  void OnActionButtonSelected(const TabButton& tab);

  engine::Ref<TabButtonGroup> tabButtonGroup_;
  engine::Ref<ChatBox> chatBox_;
};

}  // namespace corvane
