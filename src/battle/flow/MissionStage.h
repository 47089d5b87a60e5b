#pragma once

#include <memory>
#include <string>

#include "battle/flow/StageXML.h"

namespace corvane {

class Character;
class JsonObject;
class MissionInfo;
class Team;

/// A stage that is ready to be fought, with all its enemies.
struct MissionStage {
  MissionStage();
  MissionStage(const StageXML& xml, const MissionInfo& mission);
  // Recorded battles keep the teams and the arena only.
  explicit MissionStage(const JsonObject& json);
  JsonObject ToJson() const;

  std::string arenaName;
  std::shared_ptr<Team> opposingTeam;    ///< its leader first; towers and airships last
  std::shared_ptr<Team> opposingTowers;  ///< only recorded battles have any
  // When the battle moves on to this stage:
  bool clearEffects = true;
  float partyHealPerc = 0.2f;  ///< of what they can have, to the player's living units
  bool disableActionCams = false;
};

}  // namespace corvane
