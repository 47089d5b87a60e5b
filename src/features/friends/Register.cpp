#include "features/friends/FriendsManager.h"

namespace corvane {

void RegisterFriends() { FeatureManager::Add<FriendsManager>(); }

}  // namespace corvane
