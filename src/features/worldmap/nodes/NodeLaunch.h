#pragma once

#include <functional>
#include <string>

#include "features/launch/MissionLaunch.h"

namespace corvane {

class BaseRiftRegion;

/// The steps from a tapped node to a chosen team, shared by all kinds of nodes.
struct NodeLaunch {
  /// Checks that nothing else is running in the region, that there is storage for possible rewards, and that an airship
  /// is free. Otherwise tells the player.
  static bool CheckRequirements(const BaseRiftRegion& region, bool mayBringMortals = true, bool mayBringSpirits = true);

  /// Checks the storage for additional items. If it is too small, tells the player and offers more.
  struct Room {
    std::int32_t equipment = 1, jewels = 1, mortalHeroes = 1, spiritHeroes = 1;
  };
  static bool CheckAndBuyInventoryCapacity(Room wanted);

  /// Receives null if the mission is invalid.
  using OnMission = std::function<void(const std::shared_ptr<const MissionXML>&)>;
  static void LoadMission(const std::string& missionFileName, OnMission onMission);

  /// Opens the launch screen with the mission, the node's texts and the last team. `attackOrderID` identifies the
  /// stored order of attacks. `onConfirmed` must not depend on the screen below.
  static void Open(const BaseRiftRegion& region, const std::string& nodeKey, const std::string& missionFileName,
                   const std::string& attackOrderID, MissionLaunchSetup setup,
                   std::function<void(const MissionLaunchScreenResult&)> onConfirmed);
};

}  // namespace corvane
