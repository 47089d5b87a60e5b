#pragma once

#include <memory>
#include <string>

#include "battle/flow/StageXML.h"

namespace corvane {

class Character;
class JsonObject;
class MissionInfo;
class Team;

/// A stage with its enemies, ready for battle.
struct MissionStage {
  MissionStage();
  MissionStage(const StageXML& xml, const MissionInfo& mission);
  // Recorded battles contain only teams and arena.
  explicit MissionStage(const JsonObject& json);
  JsonObject ToJson() const;

  std::string arenaName;
  std::shared_ptr<Team> opposingTeam;    ///< leader first, towers and airships last
  std::shared_ptr<Team> opposingTowers;  ///< only in recorded battles
  // Applied when the battle moves to this stage:
  bool clearEffects = true;
  float partyHealPerc = 0.2f;  ///< fraction of maximum health restored to living heroes
  bool disableActionCams = false;
};

}  // namespace corvane
