#pragma once

#include <functional>
#include <string>
#include <unordered_map>

#include "account/AskAgain.h"
#include "engine/Routine.h"
#include "features/launch/MissionLaunch.h"
#include "protocol/mission.h"
#include "ui/screens/LoadScreenController.h"

namespace corvane {

/// Starts the battle of a node after the player has chosen a team: replaces the launch screen by a loading screen, asks
/// the server, and shows the battle. Does not depend on any screen:
///
///   QxMission_BeginTempleMissionRequest request;
///   ...
///   NodeBattle{.launch = result, .destination = LoadingDestination::Temple}.Begin(std::move(request));
struct NodeBattle {
  MissionLaunchScreenResult launch;
  LoadingDestination destination = LoadingDestination::Mission;
  MissionType missionType = MissionType::Unknown;  ///< Unknown uses that of the mission
  std::string description = {};                    ///< for the list of recorded battles; empty uses player and mission
  std::string refusedTitle = "worldmap_error", refusedMessage = {};  ///< empty uses the server's text
  std::int32_t nodeLevel = -1;                                       ///< -1 uses that of the node
  /// The remaining health of injured heroes, from 0 to 1.
  std::unordered_map<QxGukey, float> healthFractions = {};
  /// Called behind the loading screen instead of closing the launch screen.
  std::function<void()> leaveScreens = {};
  /// Called after the server has agreed, for example to pay the key of a temple. Returns false if the battle does not
  /// start and the player knows why.
  std::function<engine::RoutineOf<bool>(const QxMission_MissionInfo&)> pay = {};

  /// Accepts any request whose response contains the mission.
  template <class Request>
  void Begin(Request request) && {
    std::move(*this).Play([request = std::move(request)] { return Ask(request); });
  }

 private:
  struct Permission {
    bool answered = false, granted = false;
    std::string reason = {};
    QxMission_MissionInfo mission = {};
  };
  /// Repeats the request if its answer is lost, because the server may have taken the price. It does not take it twice.
  /// The loading screen needs no shield, but players who wait behind one for long are offered a way out.
  template <class Request>
  static engine::RoutineOf<Permission> Ask(Request request) {
    const auto reply = co_await AskAcrossReconnects(std::move(request), {.shield = TapShieldType::Invisible});
    if (!reply) co_return Permission();
    co_return Permission{true, reply->success, reply->failReasonStr, reply->missionInfo};
  }
  void Play(std::function<engine::RoutineOf<Permission>()> ask) &&;
  static engine::Routine GoOn(NodeBattle battle, std::function<engine::RoutineOf<Permission>()> ask);
  void TellRefusal(const Permission& permission) const;
  void Show(const QxMission_MissionInfo& mission) const;
};

}  // namespace corvane
