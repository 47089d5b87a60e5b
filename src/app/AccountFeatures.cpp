#include "app/AccountFeatures.h"

#include <vector>

#include "features/notifications/NotificationsManager.h"
#include "features/quests/QuestManager.h"

namespace corvane {

std::span<const FeatureManager::Maker> AccountFeatures() {
  static const std::vector<FeatureManager::Maker> makers = {
      FeatureManager::Make<ClientNotificationsManager>,
      FeatureManager::Make<ServerNotificationsManager>,
      FeatureManager::Make<QuestManager>,
  };
  return makers;
}

}  // namespace corvane
