#pragma once

#include "engine/Binding.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class ChatChannelMessage;

/// The newest line of all rooms, at the edge of the main screens and of battles. It changes once a second at most.
class ChatMostRecentMessageTextController final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnEnabled() override;
  void OnStep() override;

 private:
  float TimeToDisplayMessage_ = 1;
  double shownSince_ = 0;
  std::shared_ptr<const ChatChannelMessage> currentMessage_;
  bool disconnected_ = false;
  engine::Ref<engine::Text> messageText_;
};

/// The line above with the buttons that hide it and bring it back. The player's choice is remembered. A tap on the line
/// opens the chat.
class ChatMiniHUD final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override;

 private:
  void setChatVisible(bool visible);

  engine::Ref<engine::Button> line_, showChatButton_, hideChatButton_;
};

}  // namespace corvane
