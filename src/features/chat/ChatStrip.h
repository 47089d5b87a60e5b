#pragma once

#include "engine/Binding.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class ChatChannelMessage;

/// The newest message of all rooms, for main screens and battles. Changes at most once per second.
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

/// The newest message with buttons to hide and show it, which remember the player's choice. A tap on the message opens
/// the chat.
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
