#pragma once

#include "features/chat/ChatBaseDialogController.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class TabButton;
class TabButtonGroup;

/// A notice above the messages: the server's in the global room, the guild's announcement in its own.
class ChatStickyMessageController final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetCurrentChatChannel(ChatChannel channel);

 private:
  void ConfigureDisplay();

  ChatChannel channel_ = ChatChannel::Global;
  engine::Ref<engine::Text> StickyMessage_;
};

/// "Chat": a tab for each room. Players without a guild see a button to join one instead of its room.
class ChatDialogController final : public ChatBaseDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

 private:
  void OnChatTabSelected(const TabButton& tab);
  void Refresh();
  void OnJoinGuildClicked();
  void OnChatSettingsClicked();

  engine::Ref<TabButtonGroup> tabButtonGroup_;
  engine::Ref<ChatStickyMessageController> stickyMessage_;
  engine::Ref<engine::SceneObject> JoinAGuildParent_, CannotJoinText_;
  engine::Ref<engine::Button> joinGuildButton_, settingsButton_;
};

}  // namespace corvane
