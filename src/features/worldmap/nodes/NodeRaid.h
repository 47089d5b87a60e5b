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

/// From a chosen team into a raid on a node: the server is asked, the battles are fought ahead, and the raid shows. It
/// needs no screen to live on.
struct NodeRaid {
  std::shared_ptr<BaseRiftRegion> region;
  std::string nodeKey;
  MissionLaunchScreenResult launch;
  bool refusalLogsOut = true;  ///< otherwise the player is told why and goes on
  bool showsRaid = true;       ///< otherwise the screen below will do it
  bool showsConquest = false;  ///< with what the guild still lacks for its reward

  void Begin() &&;

  /// Waits until the battles are fought ahead. Then those screens close, and the raid can be watched.
  static void ShowStart(std::shared_ptr<QxRaidTask> raid, std::vector<engine::Ref<ScreenController>> left,
                        bool showsRaid = true, bool showsConquest = false);
};

}  // namespace corvane
