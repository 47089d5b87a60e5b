#include "engine/Templates.h"
#include "features/friends/FriendsManager.h"
#include "features/friends/FriendsPanels.h"
#include "features/friends/FriendsScreenController.h"
#include "features/friends/FriendsSearchScreenController.h"

namespace corvane {

void RegisterFriends() {
  FeatureManager::Add<FriendsManager>();
  engine::Templates::Register<FriendsScreenController>("Friends");
  engine::Templates::Register<FriendsSearchScreenController>("FriendsSearch");
  engine::Templates::Components<FriendRequestsCountControl, FriendsListPanel, FriendsRequestPanel, FriendsAddPanel>();
}

}  // namespace corvane
