#pragma once

#include <functional>
#include <string>
#include <unordered_map>

#include "engine/Routine.h"
#include "features/launch/MissionLaunch.h"
#include "net/CommsManager.h"
#include "protocol/mission.h"
#include "ui/screens/LoadScreenController.h"

namespace corvane {

/// From a chosen team into the battle of a node: a loading screen takes the place of the launch screen, the server is
/// asked, and the battle shows. It needs no screen to live on:
///
///   QxMission_BeginTempleMissionRequest request;
///   ...
///   NodeBattle{.launch = result, .destination = LoadingDestination::Temple}.Begin(std::move(request));
struct NodeBattle {
  MissionLaunchScreenResult launch;
  LoadingDestination destination = LoadingDestination::Mission;
  MissionType missionType = MissionType::Unknown;  ///< Unknown: the mission's own
  std::string description = {};  ///< in the list of recorded battles; empty: the player and the mission
  bool refusalLogsOut = true;    ///< otherwise the player is told why and goes on
  std::string refusedTitle = "worldmap_error", refusedMessage = {};  ///< empty: the server's own words
  std::int32_t nodeLevel = -1;                                       ///< -1: that of the node
  /// What wounded heroes have left, from 0 to 1.
  std::unordered_map<QxGukey, float> healthFractions = {};
  /// Behind the loading screen, instead of closing the launch screen.
  std::function<void()> leaveScreens = {};
  /// What the server wants after it has agreed: the key of a temple. False when there will be no battle, of which the
  /// player knows.
  std::function<engine::RoutineOf<bool>(const QxMission_MissionInfo&)> pay = {};

  /// Any request whose answer brings the mission.
  template <class Request>
  void Begin(Request request) && {
    std::move(*this).Play([request = std::move(request)](std::function<void(Permission)> then) {
      CommsManager::Instance().Request(request, {.shield = TapShieldType::None},
                                       [then](ResponseResult, auto* response) {
                                         Permission permission;
                                         if (response) {
                                           permission.answered = true;
                                           permission.granted = response->success;
                                           permission.reason = response->failReasonStr;
                                           permission.mission = std::move(response->missionInfo);
                                         }
                                         then(std::move(permission));
                                       });
    });
  }

 private:
  struct Permission {
    bool answered = false, granted = false;
    std::string reason = {};
    QxMission_MissionInfo mission = {};
  };
  void Play(std::function<void(std::function<void(Permission)> then)> ask) &&;
  void OnPermission(const Permission& permission) const;
  static engine::Routine PayAndShow(NodeBattle battle, QxMission_MissionInfo mission);
  void Show(const QxMission_MissionInfo& mission) const;
};

}  // namespace corvane
