#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "battle/flow/MissionType.h"
#include "engine/scene/Ref.h"
#include "features/launch/MissionLaunch.h"
#include "protocol/pvp.h"

namespace corvane {

class Character;
class MissionInfo;
class ScreenController;
struct MissionXML;

/// A battle against another player's team, which takes the place of a mission's enemies.
struct PvpMission {
  /// Heroes that cannot be read are left out. Throws FormatError when there is no such mission.
  PvpMission(std::string opponentID, std::string missionFile, const std::vector<QxItem_PlatformHeroItem>& heroes);

  /// The same against the player's heroes, ready to be fought without the server.
  std::shared_ptr<MissionInfo> MakeBattle(const std::vector<QxGukey>& heroIDs, MissionType type) const;

  std::string opponentID;  ///< of a player, or empty
  std::string missionFile;
  std::vector<std::shared_ptr<Character>> enemies;
  std::shared_ptr<const MissionXML> mission;
};

/// Shows it in place of the screen on which the team was chosen.
void ShowPvpBattle(std::shared_ptr<MissionInfo> battle, std::string description, AttackOrders lastStageAttackOrder,
                   engine::Ref<ScreenController> launchScreen);

/// What the player has decided before a battle in the arena, or for a node that somebody holds in a guild war.
struct ArenaLaunchScreenResult {
  std::int32_t raidAmount = 0;  ///< 0: a single battle
  bool confirmed = true;
  std::string confirmFailReasonStr;
  std::vector<QxGukey> selectedHeroIDs;
  QxGukey selectedAirshipID;
  std::shared_ptr<MissionInfo> fakeMissionInfo;  ///< the battle, made here
  AttackOrders lastStageAttackOrder;
  std::optional<QxPVP_ArenaOpponent> opponent;  ///< of raids
};

/// Whom such a launch is against, beside the set-up that all launches have.
struct ArenaLaunch {
  std::string opponentID;
  QxPVP_FullTeam team;
  std::int32_t refreshCost = 0;  ///< gold for another opponent
  std::optional<QxPVP_ArenaOpponent> raidOpponent;
  std::function<void(const ArenaLaunchScreenResult&)> onResult;
};

}  // namespace corvane
