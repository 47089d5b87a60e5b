#pragma once

#include <vector>

#include "features/friends/FriendCells.h"
#include "ui/lists/ScrollViewContentController.h"

namespace corvane {

class Dropdown;

/// Base of the tabs that list players. The player can choose the order.
class FriendsBasePanel : public engine::Component, public ItemsOf<PlayerCell, QxAccount_PlayerSummary> {
 public:
  enum class SortStyle : std::int32_t { Level, LastSessionStartDate };
  enum class SortDirection : std::int32_t { Ascending, Descending };
  using Summaries = std::vector<QxAccount_PlayerSummary>;
  /// Players with equal values are sorted by name in the same direction.
  static void Sort(Summaries& players, SortStyle style, SortDirection direction);

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

 protected:
  void SortSummaries();

  engine::Ref<ScrollViewContentController> list_;
  SortStyle style_ = SortStyle::Level;
  SortDirection direction_ = SortDirection::Descending;

 private:
  engine::Ref<Dropdown> sortDropdown_;
  engine::Ref<engine::Button> sortDirectionButton_;
  engine::Ref<engine::Image> sortDirectionImage_;
};

/// Lists friends, with gifts for them and a mode to remove them.
class FriendsListPanel final : public FriendsBasePanel {
 public:
  enum class State : std::int32_t { Normal, Manage };

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override { Refresh(); }

 private:
  void Show(PlayerCell& cell, const QxAccount_PlayerSummary& player) override;
  void Refresh();
  void SetState(State state);
  void Mark(const QxGukey& player, bool deletes);
  void ShowSaveButton();
  void OnSaveButtonClicked();
  void DeleteFriends();

  State state_ = State::Normal;
  std::vector<QxGukey> friendGukeysToDelete_;
  engine::Ref<engine::Button> giftAllButton_, findFriendsButton_, manageButton_, saveButton_, cancelButton_;
};

/// Lists the players who ask to become friends.
class FriendsRequestPanel final : public FriendsBasePanel {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override { RequestListInvitations(); }

 private:
  void Show(PlayerCell& cell, const QxAccount_PlayerSummary& player) override;
  void RequestListInvitations();
};

}  // namespace corvane
