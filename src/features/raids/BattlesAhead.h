#pragma once

#include <memory>
#include <string>

#include "battle/flow/MissionManager.h"
#include "engine/Routine.h"

namespace corvane {

/// Battles that a task fights in the background, one after another. The one under way ends with it.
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
