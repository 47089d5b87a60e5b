#pragma once

#include "features/worldmap/nodes/BasicNodeVis.h"

namespace corvane {

/// A node of a hero event or hero vault.
class HeroEventNodeVis final : public BasicNodeVis {
 private:
  bool CheckRequirements() override;
  std::string GetLastUsedAttackerOrderID() const override { return setup_.region->regionKey; }
  void OpenMissionScreen(HeroRequirements requirements) override;
  void BeginRaid(const MissionLaunchScreenResult& launch) override;
  void BeginBattle(const MissionLaunchScreenResult& launch) override;
  void RememberAttempt() const;
};

}  // namespace corvane
