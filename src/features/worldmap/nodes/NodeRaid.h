#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Ref.h"
#include "features/launch/MissionLaunch.h"

namespace corvane {

class BaseRiftRegion;
class QxRaidTask;
class ScreenController;

/// Starts a raid after the player has chosen a team: asks the server, simulates the battles, and shows the raid. Does
/// not depend on any screen.
struct NodeRaid {
  std::shared_ptr<BaseRiftRegion> region;
  std::string nodeKey;
  MissionLaunchScreenResult launch;
  bool showsConquest = false;  ///< also show what the guild needs for its next reward

  void Begin() &&;

  /// Waits a few seconds for the simulated battles, then closes these screens and shows the raid.
  static void ShowStart(std::shared_ptr<QxRaidTask> raid, std::vector<engine::Ref<ScreenController>> left,
                        bool showsConquest = false);
};

}  // namespace corvane
