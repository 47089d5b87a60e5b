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

/// What a battle that is fought and one that is replayed have in common: the mission, its stage and who stands there.
class BaseMissionData {
 public:
  explicit BaseMissionData(std::shared_ptr<MissionInfo> info);
  virtual ~BaseMissionData();
  BaseMissionData(const BaseMissionData&) = delete;

  const std::shared_ptr<MissionInfo> missionInfo;
  bool visualizerAttached = false;  ///< the battle screen shows it
  std::shared_ptr<Team> playerTeam;
  std::shared_ptr<Team> opponentTeam;  ///< of this stage
  /// Everybody of this stage, dead ones too. In the order of their turns once somebody has had one.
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

  /// Allies are on the player's side.
  const std::shared_ptr<Team>& getTeam(TeamType type) const;
  std::vector<BattleEntity*> getEntitiesFromTeam(TeamType type, bool includeDead, bool includeAlive) const;
  /// The same without a new list.
  void getEntitiesFromTeam(TeamType type, bool includeDead, bool includeAlive, std::vector<BattleEntity*>& out) const;
  static TeamType opposingTeam(TeamType type) {
    return type == TeamType::Player ? TeamType::Opponent : TeamType::Player;
  }

  virtual void preStageBegin();
  virtual void beginStage() {}

 protected:
  /// A unit that was hurt before the battle, or fell.
  static void BringHealth(BattleEntity& unit, float fraction);
  void BringHealthOfEnemies();

  std::int32_t currentStage_ = 0;
  bool combatIsPaused_ = false;
  std::vector<float> enemyStartHealthFractions_;
};

}  // namespace corvane
