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

/// A battle against another player's team, which replaces the enemies of a mission.
struct PvpMission {
  /// Skips unreadable heroes. Throws FormatError if the mission does not exist or has no stage.
  PvpMission(std::string opponentID, std::string missionFile, const std::vector<QxItem_PlatformHeroItem>& heroes);

  /// Creates the battle between this team and the player's heroes. It needs no server.
  std::shared_ptr<MissionInfo> MakeBattle(const std::vector<QxGukey>& heroIDs, MissionType type) const;

  std::string opponentID;  ///< id of the player, or empty
  std::string missionFile;
  std::vector<std::shared_ptr<Character>> enemies;
  std::shared_ptr<const MissionXML> mission;
};

/// Replaces the launch screen with the battle.
void ShowPvpBattle(std::shared_ptr<MissionInfo> battle, std::string description, AttackOrders lastStageAttackOrder,
                   engine::Ref<ScreenController> launchScreen);

/// The player's choices before a battle in the arena, or at a node that a player holds in a guild war.
struct ArenaLaunchScreenResult {
  std::int32_t raidAmount = 0;  ///< 0: a single battle
  bool confirmed = true;
  std::string confirmFailReasonStr;
  std::vector<QxGukey> selectedHeroIDs;
  QxGukey selectedAirshipID;
  std::shared_ptr<MissionInfo> fakeMissionInfo;  ///< the battle, created by the client
  AttackOrders lastStageAttackOrder;
  std::optional<QxPVP_ArenaOpponent> opponent;  ///< set for raids
};

/// The opponent of such a launch, in addition to the common setup.
struct ArenaLaunch {
  std::string opponentID;
  QxPVP_FullTeam team;
  std::int32_t refreshCost = 0;  ///< price of another opponent in gold; in guild wars, the energy for the battle
  std::optional<QxPVP_ArenaOpponent> raidOpponent;
  std::function<void(const ArenaLaunchScreenResult&)> onResult;
};

}  // namespace corvane
