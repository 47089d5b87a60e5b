#pragma once

#include "features/worldmap/nodes/BasicNodeVis.h"

namespace corvane {

/// A floor of a temple or dungeon. The server takes its key after it has agreed to the battle.
class TempleNodeVis : public BasicNodeVis {
 public:
  void SetUp(Setup setup) override;
  void OnNodeClicked() override;

 protected:
  std::string GetLastUsedAttackerOrderID() const override;
  void OpenMissionScreen(HeroRequirements requirements) override;
  void BeginRaid(const MissionLaunchScreenResult& launch) override;
  void BeginBattle(const MissionLaunchScreenResult& launch) override;
};

}  // namespace corvane
