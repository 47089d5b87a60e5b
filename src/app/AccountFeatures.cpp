#include "app/AccountFeatures.h"

#include <vector>

#include "features/notifications/NotificationsManager.h"
#include "features/quests/QuestManager.h"
#include "features/worldmap/StoryRegions.h"

namespace corvane {

std::span<const FeatureManager::Maker> AccountFeatures() {
  static const std::vector<FeatureManager::Maker> makers = {
      FeatureManager::Make<ClientNotificationsManager>,
      FeatureManager::Make<ServerNotificationsManager>,
      FeatureManager::Make<QuestManager>,
      FeatureManager::Make<StoryRegions>,
  };
  return makers;
}

}  // namespace corvane
