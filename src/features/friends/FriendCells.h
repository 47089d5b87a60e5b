#pragma once

#include <functional>

#include "protocol/friends.h"
#include "ui/lists/ScrollViewContentCell.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace corvane {

class CharacterPortraitContainer;
class PlayerInfoPanel;

/// A player in a list, with a button to visit the player's heroes.
class PlayerCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

 protected:
  /// `present` is the text key for players who are online. Null leaves the line empty.
  void SetPlayer(const QxAccount_PlayerSummary& player, const char* present = "panel_friends_online");

  QxAccount_PlayerSummary playerSummary_;
  engine::Ref<engine::Text> lastLoginTimeAgo_;

 private:
  engine::Ref<PlayerInfoPanel> playerInfo_;
  engine::Ref<engine::Button> visitButton_;
};

class FriendContentCell final : public PlayerCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  /// `onMark` receives whether to remove the friend.
  void SetData(const QxAccount_PlayerSummary& player, bool manages, bool deletes, std::function<void(bool)> onMark);

 private:
  std::function<void(bool)> onMark_;
  engine::Ref<engine::SceneObject> giftSent_;
  engine::Ref<engine::Button> giftButton_, deleteButton_, undoButton_;
};

class FriendRequestContentCell final : public PlayerCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetData(const QxAccount_PlayerSummary& player) { SetPlayer(player, nullptr); }

 private:
  engine::Ref<engine::Button> acceptInvitationButton_, declineInvitationButton_;
};

/// A player who could be invited.
class FriendAddContentCell final : public PlayerCell {
 public:
  enum class Invitation : std::uint8_t { None, OnItsWay, Sent };

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetData(const QxFriends_FriendInfo& info, Invitation invitation, std::function<void()> onInvite);

 private:
  std::function<void()> onInvite_;
  engine::Ref<CharacterPortraitContainer> repHero_;
  engine::Ref<engine::Button> inviteButton_;
  engine::Ref<engine::Text> inviteButtonText_;
};

}  // namespace corvane
