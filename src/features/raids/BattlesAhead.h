#pragma once

#include <memory>
#include <string>

#include "battle/flow/MissionManager.h"
#include "engine/Routine.h"

namespace corvane {

/// Simulates battles for a task in the background, one after another. Destroying it aborts the current battle.
///
///   auto battle = battles.Fight(params, options);
///   const QxMission_MissionResultInfo result = co_await battle;
class BattlesAhead {
 public:
  BattlesAhead() = default;
  ~BattlesAhead();

  static engine::RoutineOf<std::string> MissionText(std::string file);
  engine::RoutineOf<QxMission_MissionResultInfo> Fight(std::shared_ptr<MissionInfo> info, SimulationOptions options);
  engine::RoutineOf<QxMission_MissionResultInfo> Fight(const MissionParams& params, SimulationOptions options) {
    return Fight(MissionManager::CreateMissionInfo(params), std::move(options));
  }

 private:
  std::shared_ptr<MissionInstance> battle_;
};

}  // namespace corvane
