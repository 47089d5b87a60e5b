#pragma once

#include <map>
#include <string>

#include "account/FeatureManager.h"

namespace corvane {

class QxWorldMap_ServerStoryRegion;
class QxWorldMap_WorldMap;

/// How far the player is in each region of the story, which opens most of the game.
class StoryRegions final : public FeatureManager {
 public:
  explicit StoryRegions(ClientAccountData&) {}
  void Start(const LoginAccountData& login) override;
  void LocalPlayerDidLogin() override;

 private:
  struct Progress;
  void Take(const QxWorldMap_WorldMap& map);

  std::shared_ptr<Progress> progress_;
};

}  // namespace corvane
