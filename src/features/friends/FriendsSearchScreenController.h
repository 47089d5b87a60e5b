#pragma once

#include <map>
#include <string>
#include <vector>

#include "features/friends/FriendCells.h"
#include "net/TapShieldType.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenController.h"

namespace engine {
class InputField;
}

namespace corvane {

enum class ResponseResult : std::int32_t;

/// A list of players that remembers which ones were invited.
class FoundPlayers final : public Tracked, public ItemsOf<FriendAddContentCell, QxFriends_FriendInfo> {
 public:
  void ShowFound(std::vector<QxFriends_FriendInfo> players);
  engine::Ref<ScrollViewContentController> list;

 private:
  void Show(FriendAddContentCell& cell, const QxFriends_FriendInfo& info) override;
  void Invite(const QxAccount_PlayerSummary& player);
  void SetInvitation(const std::string& playerID, FriendAddContentCell::Invitation invitation);

  std::map<std::string, FriendAddContentCell::Invitation> invitations_;
};

/// The tab with players suggested by the server.
class FriendsAddPanel final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnEnabled() override { Run(Load()); }

 private:
  engine::Routine Load();

  FoundPlayers found_;
};

/// "FriendsSearch": suggested players, or a search by name.
class FriendsSearchScreenController final : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

  /// An empty name loads suggestions.
  void LoadSearchedFriendsBySearchKey(const std::string& name);
  void LoadSuggestedFriends();

 private:
  void ShowStatus(const char* key);
  void ShowNumFriends();
  template <class Request>
  engine::Routine Load(Request request, bool isSearch);
  void Take(std::vector<QxFriends_FriendInfo> players, bool isSearch);

  FoundPlayers found_;
  int query_ = 0;  // to ignore the results of older searches
  engine::Ref<engine::Button> searchButton_, refreshButton_;
  engine::Ref<engine::InputField> searchInput_;
  engine::Ref<engine::Text> statusText_, numFriendsText_;
};

}  // namespace corvane
