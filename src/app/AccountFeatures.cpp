/*
 * Lists the makers of the features that keep data of the player's account. The caller gets a view
 * of one fixed list, and its order has a meaning: the store comes first and the path of the
 * ancients last.
 */
#include "app/AccountFeatures.h"

#include <vector>

#include "features/friends/FriendsManager.h"
#include "features/notifications/NotificationsManager.h"
#include "features/notifications/SystemMessageManager.h"
#include "features/pathoftheancients/PathOfTheAncientsData.h"
#include "features/quests/QuestManager.h"
#include "features/store/StoreManager.h"
#include "features/store/VoucherManager.h"
#include "features/worldmap/regions/WorldMap.h"

namespace corvane {

std::span<const FeatureManager::Maker> AccountFeatures() {
  // Static because the returned span only points into this vector. It is filled on the first call
  // and must not change later, or spans already handed out could dangle.
  static const std::vector<FeatureManager::Maker> makers = {
      FeatureManager::Make<StoreManager>,
      FeatureManager::Make<VoucherManager>,
      FeatureManager::Make<ClientNotificationsManager>,
      FeatureManager::Make<ServerNotificationsManager>,
      FeatureManager::Make<QuestManager>,
      FeatureManager::Make<SystemMessageManager>,
      FeatureManager::Make<WorldMap>,
      FeatureManager::Make<FriendsManager>,
      FeatureManager::Make<PathOfTheAncientsData>,
  };
  return makers;
}

}  // namespace corvane
