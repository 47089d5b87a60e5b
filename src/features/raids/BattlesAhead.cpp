/*
 * Wraps mission loading and battle simulation, which answer through callbacks, in routines that a
 * task can await. The battle in progress is remembered, so that the destructor can shut it down.
 */
#include "features/raids/BattlesAhead.h"

#include "battle/flow/events.h"
#include "gamedata/Definitions.h"

namespace corvane {

BattlesAhead::~BattlesAhead() {
  // The member is cleared before the event is fired, and a battle that has already shut down gets
  // no second event.
  const auto battle = std::exchange(battle_, nullptr);
  if (battle && !battle->HasShutDown()) EventManager::Fire(ShutdownMissionEvent(battle->missionInfo));
}

engine::RoutineOf<std::string> BattlesAhead::MissionText(std::string file) {
  engine::Answer<std::string> mission;
  Definitions::LoadMissionXMLs({std::move(file)}, [mission](const std::string&, std::string_view xml) mutable {
    mission.Set(std::string(xml));
  });
  co_return co_await mission.Arrived();
}

engine::RoutineOf<QxMission_MissionResultInfo> BattlesAhead::Fight(std::shared_ptr<MissionInfo> info,
                                                                   SimulationOptions options) {
  engine::Answer<QxMission_MissionResultInfo> result;
  options.resultCallback = [result](const QxMission_MissionResultInfo& info) mutable { result.Set(info); };
  battle_ = Services::Get<MissionManager>().SimulateCombat(std::move(info), std::move(options));
  QxMission_MissionResultInfo answer = co_await result.Arrived();
  // Once the result is in, the battle is released and the destructor has nothing left to abort.
  battle_ = nullptr;
  co_return answer;
}

}  // namespace corvane
