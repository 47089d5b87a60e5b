#pragma once

#include "ui/controls/CountControl.h"
#include "ui/screens/ScreenController.h"

namespace corvane {

class TabButtonGroup;

/// "Friends": friends, gifts, invitations and suggestions. Each tab updates itself.
class FriendsScreenController final : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  void ShowReferFriend();

 private:
  void Refresh();

  engine::Ref<TabButtonGroup> tabButtonGroup_;
  engine::Ref<engine::Text> numFriendsText_;
};

/// "FriendsRefer": only the tab for inviting new players.
class FriendsScreenController2 final : public ScreenController {};

/// Counts gifts to open, gifts to send and requests.
class FriendRequestsCountControl final : public CountControl {
 public:
  void Bind(engine::Binding& bind) override;
  std::int32_t GetCount() override;

 private:
  bool includeGiftsReadyToCollect_ = true, includeGiftsReadyToSend_ = true, includeFriendRequests_ = true;
};

}  // namespace corvane
