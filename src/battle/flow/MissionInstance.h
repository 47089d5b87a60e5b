#pragma once

#include <functional>
#include <optional>
#include <unordered_map>

#include "battle/BattleMemory.h"
#include "battle/abilities/Targetting.h"
#include "battle/flow/BaseMissionData.h"
#include "battle/flow/BattleDetail.h"
#include "battle/flow/BattleNumbers.h"
#include "battle/show/Show.h"
#include "battle/units/AttackPacket.h"
#include "foundation/Tracked.h"
#include "protocol/mission.h"

namespace corvane {

class Ability;
class AttackRecord;
class BattleDetailTracker;
class CombatEffect;
class GameData;
class PerkManager;
struct GuildConquest;

/// In the order in which they are taken.
enum class SpecialActionType : std::int32_t {
  None,
  Revenge,
  Counterattack,
  DelayedResurrection,
  FreeAttack,
  FreeAction,
  Noop = 10
};

/// A turn out of turn.
struct SpecialAction {
  SpecialActionType actionType = SpecialActionType::None;
  BattleEntity* activator = nullptr;
  BattleEntity* target = nullptr;
  Ability* ability = nullptr;
  std::optional<float> data1{};
  std::optional<float> data2{};
  EffectText str1{};
  EffectText str2{};
  bool floatyTextEnabled = true;
};

/// One battle, from its first turn to its result. Whether somebody watches is for its stagehand to know. A battle that
/// is not shown goes on by itself; one that is waits until each step has been seen.
///
///   const auto battle = std::make_shared<MissionInstance>(info, true, [](const auto& result) { ... });
///   battle->beginMission();
///   while (battle->IsRunning()) battle->tick();
class MissionInstance : public BaseMissionData, public Tracked, public std::enable_shared_from_this<MissionInstance> {
 public:
  static constexpr float TURN_GO_THRESHOLD = 100;  ///< the initiative at which a unit may act
  // Milliseconds of a tick for battles in the background; the second while a screen waits for them.
  static constexpr std::int32_t SIM_DURATION_IN_MS = 15;
  static constexpr std::int32_t LOADING_SCREEN_SIM_DURATION_IN_MS = 25;
  /// Special actions take no time. Further ones in a row do, so that units who answer each other for ever meet the
  /// battle's time limit.
  static constexpr std::int32_t LONGEST_FREE_CHAIN = 100;

  using MissionResultCallback = std::function<void(const QxMission_MissionResultInfo&)>;
  /// `simulateCombat`: the result goes to the callback, and to no server.
  MissionInstance(std::shared_ptr<MissionInfo> info, bool simulateCombat, MissionResultCallback onResult = nullptr);
  ~MissionInstance() override;

  std::shared_ptr<Stagehand> stagehand;
  bool grantRewardsOnMissionSuccess = true;
  bool showVictoryScreenOnMissionSuccess = true;

  // --- its course ---
  /// Fractions of health that units bring along: of heroes by their keys, of each stage's enemies by their places.
  using HealthFractions = std::unordered_map<QxGukey, float>;
  void beginMission(const HealthFractions& ofHeroes = {}, std::vector<float> ofEnemies = {});
  /// Starts the turns that are due. A battle that is not shown gets some milliseconds for as many as it can.
  void tick();
  void preStageBegin() override;
  void beginStage() override;
  /// The player gives up.
  void quitMission();
  /// The player has paid for another try.
  void continueMission();
  /// For testers, and for effects that end a battle.
  void instantWinStage();
  void instantWinBattle(bool allowOverride);
  /// The same for whatever they want to see out of turn. No turn follows from it.
  void Interfere(const std::function<void(ShowGroup& group)>& change);
  /// Sends the result to the server, or asks the player to connect again first.
  void sendMissionResults(bool blockForResponse);
  void Shutdown();

  bool IsRunning() const { return state_ == State::Active; }
  bool HasShutDown() const { return state_ == State::Completed; }
  /// `Defeat` until it is decided otherwise.
  QxMission_MissionResult missionResult = QxMission_MissionResult::Defeat;
  float GetProgress() const;  ///< 0 to 1
  float simulatedSeconds() const { return duration_; }
  const BattleDetailTracker& battleDetailTracker() const { return *tracker_; }
  BattleEntity* getCharacterByID(const QxGukey& uniqueID) const;

  // --- the player's part ---
  /// The unit whose turn it is waits to be told what to do.
  bool acceptingUserClicks() const { return acceptingUserClicks_; }
  /// What it does, and its turn is over.
  void useActiveCharacter(Ability& ability, BattleEntity& target);
  /// Lets the AI take the turn that waits for the player.
  void doAIAction();
  void requestAutoplayToggleMessage();
  BattleEntity* autoPlayTargettedCharacter = nullptr;  ///< the enemy whom the AI shall prefer

  // --- what rules ask ---
  BattleMemory& memory();  ///< of the mission's info, which outlives the battle
  const std::shared_ptr<const GameData> data;
  const BattleNumbers numbers;
  AttackRecord* currentAttackRecord = nullptr;  ///< of the last action
  BattleEntity* currentlyActiveEntity = nullptr;

  // --- hits ---
  AttackPacket& GetOrCreatePacket(BattleEntity& creator, BattleEntity* initialTarget, ElementType element,
                                  FactionType faction, Ability* ability);
  void ReleasePacketToPool(AttackPacket& packet);
  /// Rolls, changes and deals the packet's damage, applies its effect and lets die who has nothing left.
  AttackPacket& evaluateAttack(BattleEntity& attacker, BattleEntity& target, AttackPacket& packet, Show& show,
                               AttackRecord* record);
  void killCharacter(BattleEntity& target, BattleEntity* attacker, Show& show, AttackRecord* record);

  // --- what everybody's passives hear ---
  void reportTurnBegin(Show& show, AttackRecord* record);
  void reportEffect(BattleEntity* attacker, BattleEntity& target, CombatEffect& effect, Show& show,
                    AttackRecord* record);
  void reportEffectPurged(BattleEntity* purger, BattleEntity& target, CombatEffect& effect, Show& show,
                          AttackRecord* record);
  void reportAttack(AttackPacket& packet, Show& show, AttackPhase phase, AttackRecord* record);
  void ReportDamageTaken(BattleEntity& target, AttackPacket& packet, Show& show, std::string_view note);
  void ReportBattleDetail(const BattleDetail& detail);

  // --- turns ---
  /// What the active unit does out of turn, if it carries the mark of such an attack.
  SpecialAction specialAction;
  /// Unless the unit has one of that type already.
  void queueSpecialAction(const SpecialAction& action);
  /// The first of the unit's.
  SpecialActionType specialActionForCharacter(const BattleEntity& unit) const;
  bool characterHasSpecialActionType(const BattleEntity& unit, SpecialActionType type) const;
  void useAbilityOnTarget(Ability& ability, BattleEntity& attacker, BattleEntity& target);
  /// What is shown of the step that is being decided.
  ShowGroup& group();

 protected:
  virtual void endStage(bool completed, bool quit);

 private:
  enum class State { Active, PendingResults, Completed, PendingEnd };

  // --- turns (BattleTurns.cpp) ---
  void activateNextCharacter();
  bool StartTurn();
  void SimulateTurns();
  void TimeOut();
  BattleEntity* NextByInitiative();
  BattleEntity* TakeSpecialAction();
  void ResurrectLate(const SpecialAction& action, Show& show);
  void BeginTurn(BattleEntity& actor);
  bool HasTargetForPlayer(const BattleEntity& actor);
  void characterTurnTaken();
  void deactivateCurrentCharacter(bool waitForAnimComplete);
  void GoOnWhenShown();
  void ReleaseAllPacketsToPool();
  void QueueAnimationGroup();

  // --- hits (BattleAttacks.cpp) ---
  struct Hit;
  bool RollHit(Hit& hit);
  void DealDamage(Hit& hit);
  void ShareWithGuardians(Hit& hit);
  void ReflectHit(Hit& hit);
  void StrikeBack(Hit& hit, float damage, std::string_view note);
  void applyEffect(Hit& hit);
  void BuryTheFallen(Hit& hit);

  // --- stages and the end (BattleStages.cpp) ---
  void BeginWithTeam(const HealthFractions& ofHeroes);
  void BeginMissionFor(BattleEntity& unit);
  void applyPerksToTeam(const Team& team, const PerkManager& perks);
  bool IsATeamDead(bool& won) const;
  void MoveToNextStage();
  void LogDebugWin();
  void sendBattleComplete(bool won);

  // --- results (BattleResults.cpp) ---
  void finalizeBattleComplete();
  void sendSimulationResults();
  void EndFriendlyBattle(bool victory);
  void FillResults(QxMission_MissionResultsRequest& request, float progress) const;
  template <class Request>
  void Send(Request request, bool blockForResponse);
  void DisplayCantSendResultsDialog();
  void OnResults(const QxMission_MissionResultsResponse* response, const GuildConquest& conquestBefore);
  std::int32_t FallenOpponents() const;
  std::vector<std::string> OpponentTelemetry() const;

  const bool simulateCombat_;
  const MissionResultCallback onResult_;
  State state_ = State::Active;
  bool isShutDown_ = false;
  std::unique_ptr<BattleDetailTracker> tracker_;
  std::shared_ptr<ShowGroup> group_;

  std::vector<SpecialAction> specialActions_;  // in the order in which they are taken
  std::int32_t specialActionsInARow_ = 0;
  bool nextCharacterAllowed_ = false;
  bool isHeldUp_ = false;  // a turn was due while the battle was paused
  bool acceptingUserClicks_ = false;
  bool instantCompleteRequested_ = false;
  bool debugWon_ = false;
  std::int32_t continueCount_ = 0;
  std::int32_t timesPutOff_ = 0;  // by a server that still works on the battle's ticket

  float duration_ = 0;  // simulated seconds
  bool countsTowardsDuration_ = false;
  const float secondsPerTurn_;
  const float timeOut_;
  const bool isBetweenPlayers_;
  const std::int32_t enrageTurnsStart_;
  const std::int32_t enrageTurnsRepeat_;

  const bool tauntIsTold_;

  struct Place {
    float value;
    BattleEntity* unit;
  };
  std::vector<Place> turnOrder_;  // by initiative
  std::vector<Place> guardians_;  // of the unit that is being hit
  std::vector<float> guardianWeights_;

  std::vector<std::unique_ptr<AttackPacket>> packets_;  // all; those in use stand first
  std::size_t packetsInUse_ = 0;
};

}  // namespace corvane
