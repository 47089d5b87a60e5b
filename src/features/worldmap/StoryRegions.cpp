#include "features/worldmap/StoryRegions.h"

#include "account/LoginAccountData.h"
#include "net/CommsManager.h"
#include "ui/StoryProgress.h"

namespace corvane {

struct StoryRegions::Progress final : StoryProgress {
  bool HasStoryNodeUnlocked(std::string_view regionKey, std::int32_t nodeIndex) const override {
    const auto region = highestNodes.find(regionKey);
    return region != highestNodes.end() && region->second >= nodeIndex;
  }
  std::map<std::string, std::int32_t, std::less<>> highestNodes;  // by region
};

void StoryRegions::Start(const LoginAccountData& login) {
  progress_ = std::make_shared<Progress>();
  Services::Set<StoryProgress>(progress_);
  Take(login.worldMap.map);
}

void StoryRegions::LocalPlayerDidLogin() {
  CommsManager& comms = CommsManager::Instance();
  WhileLoggedIn(comms.AddServerMessageListener<QxWorldMap_UpdateStoryProgressMessage>(
      [this](const QxWorldMap_UpdateStoryProgressMessage& message) {
        progress_->highestNodes[message.storyKey] = message.storyRegion.highestNode;
        EventManager::Fire(UpdateStoryProgressMessage());
      }));
  WhileLoggedIn(comms.AddServerMessageListener<QxWorldMap_UpdateWorldMessage>(
      [this](const QxWorldMap_UpdateWorldMessage& message) { Take(message.map); }));
}

void StoryRegions::Take(const QxWorldMap_WorldMap& map) {
  progress_->highestNodes.clear();
  for (const auto& region : map.storyRegions) progress_->highestNodes[region.regionKey] = region.highestNode;
  EventManager::Fire(UpdateStoryProgressMessage());
}

}  // namespace corvane
