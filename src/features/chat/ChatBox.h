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

/// What somebody said, or what happened.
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

/// The lines of one room, and where the player writes the next. All chats are made of it: the dialogs, and the box of
/// dungeons for two.
class ChatBox final : public engine::Component, public CellsOf<ChatMessageScrollViewCell> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;

  /// Shows that room from its end, also when it is entered only later.
  void Follow(ChatChannel channel);
  ChatChannel Channel() const { return channel_; }
  /// The one that a tab stands for: its data names it, "Guild" for example.
  static ChatChannel ChannelOf(const TabButton& tab);
  IChatRoom* Room() const;  ///< null while there is none

  /// With that name the room can have a view of its own, which is shown then.
  std::string view;
  /// The player has tapped a line.
  std::function<void(const ChatChannelMessage& message)> onTapped;

 private:
  IChatRoom::Messages LinesOfRoom() const;  ///< a single null until it is open to the player
  void Refill();
  void OnMessage();
  int NumberOfCellsInTable() override { return static_cast<int>(lines_.size()); }
  void ConfigureCellForIndex(ChatMessageScrollViewCell& cell, int index) override;
  void CellSelected(ChatMessageScrollViewCell& cell, int index) override;
  void Submit();

  ChatChannel channel_ = ChatChannel::Global;
  IChatRoom::Messages lines_;  // of the list
  bool wasTyping_ = false;
  engine::Ref<ScrollViewContentController> list_;
  engine::Ref<engine::InputField> inputField_;
  engine::Ref<engine::Button> sendButton_;
};

}  // namespace corvane
