#pragma once

#include <memory>
#include <string>

#include "features/launch/MissionLaunch.h"

namespace corvane {

class BaseRiftRegion;

/// From a chosen team into a raid on a node: the server is asked, the battles are fought ahead, and the raid shows. It
/// needs no screen to live on.
struct NodeRaid {
  std::shared_ptr<BaseRiftRegion> region;
  std::string nodeKey;
  MissionLaunchScreenResult launch;
  bool refusalLogsOut = true;  ///< otherwise the player is told why and goes on
  bool showsRaid = true;       ///< otherwise the screen below will do it

  void Begin() &&;
};

}  // namespace corvane
