#pragma once

#include <functional>
#include <string>

#include "features/chat/ChatRoom.h"
#include "ui/lists/ScrollViewContentController.h"

namespace engine {
class Button;
class InputField;
class Text;
}  // namespace engine

namespace corvane {

class TabButton;

/// A message or special event in a chat.
class ChatMessageScrollViewCell final : public ScrollViewContentCell, public IScrollViewCellTimeSensitiveContent {
 public:
  void Bind(engine::Binding& bind) override;
  void ConfigureForChatMessage(std::shared_ptr<const ChatChannelMessage> message);
  void ConfigureForDeactivatedChat();
  void UpdateTimeSensitiveContent() override;

 private:
  void RefreshTimeLabel();

  std::shared_ptr<const ChatChannelMessage> message_;
  DateTime refreshed_;
  engine::Ref<engine::Text> messageText_, timestampText_;
  engine::Ref<engine::SceneObject> eventMark_;
};

/// The messages of a room with an input field. Used by the chat dialogs and the lobby of co-op dungeons.
class ChatBox final : public engine::Component, public CellsOf<ChatMessageScrollViewCell> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;

  /// Shows the end of this room, even if the player only joins it later.
  void Follow(ChatChannel channel);
  ChatChannel Channel() const { return channel_; }
  /// Returns the channel in the tab's data, such as "Guild".
  static ChatChannel ChannelOf(const TabButton& tab);
  IChatRoom* Room() const;  ///< null if the player is in none

  /// The optional filter of the room to show, if the room has one with this name.
  std::string view;
  /// Called when the player taps a message.
  std::function<void(const ChatChannelMessage& message)> onTapped;

 private:
  IChatRoom::Messages LinesOfRoom() const;  ///< a single null until the player can use the room
  void Refill();
  void OnMessage();
  void RestoreLostText();
  int NumberOfCellsInTable() override { return static_cast<int>(lines_.size()); }
  void ConfigureCellForIndex(ChatMessageScrollViewCell& cell, int index) override;
  void CellSelected(ChatMessageScrollViewCell& cell, int index) override;
  void Submit();

  ChatChannel channel_ = ChatChannel::Global;
  IChatRoom::Messages lines_;  // as displayed
  bool wasTyping_ = false;
  SentText restoredText_;  // sent before the connection was lost, so the room may have received it
  engine::Ref<ScrollViewContentController> list_;
  engine::Ref<engine::InputField> inputField_;
  engine::Ref<engine::Button> sendButton_;
};

}  // namespace corvane
