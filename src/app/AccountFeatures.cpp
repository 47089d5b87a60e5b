#include "app/AccountFeatures.h"

#include <vector>

namespace corvane {

std::span<const FeatureManager::Maker> AccountFeatures() {
  static const std::vector<FeatureManager::Maker> makers = {
      // FeatureManager::Make<QuestManager>,
  };
  return makers;
}

}  // namespace corvane
