#pragma once

#include <memory>
#include <vector>

#include "account/TeamType.h"
#include "gamedata/AutoplaySettings.h"

namespace corvane {

class BattleEntity;
class MissionInfo;
class Team;

enum class StageBeginPhase : std::int32_t { NeutralBuffs, Buffs, Debuffs };
enum class AutoplayState : std::int32_t { Off, Paused, Active };

/// Shared by live and recorded battles: the mission, its current stage and units.
class BaseMissionData {
 public:
  explicit BaseMissionData(std::shared_ptr<MissionInfo> info);
  virtual ~BaseMissionData();
  BaseMissionData(const BaseMissionData&) = delete;

  const std::shared_ptr<MissionInfo> missionInfo;
  bool visualizerAttached = false;  ///< true if the battle is visible on the screen
  std::shared_ptr<Team> playerTeam;
  std::shared_ptr<Team> opponentTeam;  ///< for the current stage
  /// All units of this stage, including dead ones. Sorted by turn order after the first turn.
  std::vector<BattleEntity*> allCharacters;
  std::int32_t characterTurnsTaken = 0;
  std::vector<std::vector<std::int32_t>> lastStageAttackOrder;
  AutoplaySpeedSettings autoPlaySpeed = AutoplaySpeedSettings::Normal;
  AutoplayState autoPlayState = AutoplayState::Active;

  std::int32_t currentStage() const { return currentStage_; }
  bool isFinalStage() const;
  float autoPlaySpeedMultiplier() const;
  bool actionCamAllowed() const;
  bool combatIsPaused() const { return combatIsPaused_; }
  void SetCombatIsPaused(bool isPaused);
  void requestAutoplaySpeedShiftMessage();

  /// Allies belong to the player's side.
  const std::shared_ptr<Team>& getTeam(TeamType type) const;
  std::vector<BattleEntity*> getEntitiesFromTeam(TeamType type, bool includeDead, bool includeAlive) const;
  /// Replaces the content of the list, whose memory can be reused.
  void getEntitiesFromTeam(TeamType type, bool includeDead, bool includeAlive, std::vector<BattleEntity*>& out) const;
  static TeamType opposingTeam(TeamType type) {
    return type == TeamType::Player ? TeamType::Opponent : TeamType::Player;
  }

  /// False until the player's team can be shown. A new battle first asks the server for skills and equipment.
  virtual bool IsPrepared() const { return true; }
  virtual void preStageBegin();
  virtual void beginStage() {}

 protected:
  /// Sets the health of a unit that was injured or defeated before the battle.
  static void BringHealth(BattleEntity& unit, float fraction);
  void BringHealthOfEnemies();

  std::int32_t currentStage_ = 0;
  bool combatIsPaused_ = false;
  std::vector<float> enemyStartHealthFractions_;
};

}  // namespace corvane
