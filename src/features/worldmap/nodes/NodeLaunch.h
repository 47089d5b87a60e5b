#pragma once

#include <functional>
#include <string>

#include "features/launch/MissionLaunch.h"

namespace corvane {

class BaseRiftRegion;

/// From a tapped node to a chosen team: what all kinds of nodes have in common.
struct NodeLaunch {
  /// Nothing else goes on in the region, there is room for what a battle may bring, and an airship is free. Otherwise
  /// the player is told.
  static bool CheckRequirements(const BaseRiftRegion& region, bool mayBringMortals = true, bool mayBringSpirits = true);

  /// Room for so many more things of each kind. When there is too little the player is told, and can buy some.
  struct Room {
    std::int32_t equipment = 1, jewels = 1, mortalHeroes = 1, spiritHeroes = 1;
  };
  static bool CheckAndBuyInventoryCapacity(Room wanted);

  /// Null when it cannot be read.
  using OnMission = std::function<void(const std::shared_ptr<const MissionXML>&)>;
  static void LoadMission(const std::string& missionFileName, OnMission onMission);

  /// Opens the launch screen for a node and fills in the mission, the node's texts and the last team. The order in
  /// which enemies are attacked is remembered under `attackOrderID`. `onConfirmed` must not need the screen below.
  static void Open(const BaseRiftRegion& region, const std::string& nodeKey, const std::string& missionFileName,
                   const std::string& attackOrderID, MissionLaunchSetup setup,
                   std::function<void(const MissionLaunchScreenResult&)> onConfirmed);
};

}  // namespace corvane
