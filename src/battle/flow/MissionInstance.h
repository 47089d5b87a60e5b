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

/// Sorted by priority.
enum class SpecialActionType : std::int32_t {
  None,
  Revenge,
  Counterattack,
  DelayedResurrection,
  FreeAttack,
  FreeAction,
  Noop = 10
};

/// An extra turn.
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

/// A battle from its first turn to its result. Its stagehand knows whether it is shown. A visible battle waits until
/// each step has been shown. Other battles continue immediately.
///
///   const auto battle = std::make_shared<MissionInstance>(info, true, [](const auto& result) { ... });
///   battle->beginMission();
///   while (battle->IsRunning()) battle->tick();
class MissionInstance : public BaseMissionData, public Tracked, public std::enable_shared_from_this<MissionInstance> {
 public:
  static constexpr float TURN_GO_THRESHOLD = 100;  ///< initiative needed for a turn
  // Time per tick for background battles, in milliseconds. The second value applies while a screen is waiting for them.
  static constexpr std::int32_t SIM_DURATION_IN_MS = 15;
  static constexpr std::int32_t LOADING_SCREEN_SIM_DURATION_IN_MS = 25;
  /// Special actions take no simulated time. After this many in a row they do, so that units that react to each other
  /// endlessly reach the time limit.
  static constexpr std::int32_t LONGEST_FREE_CHAIN = 100;

  using MissionResultCallback = std::function<void(const QxMission_MissionResultInfo&)>;
  /// With `simulateCombat`, the result goes to the callback instead of the server.
  MissionInstance(std::shared_ptr<MissionInfo> info, bool simulateCombat, MissionResultCallback onResult = nullptr);
  ~MissionInstance() override;

  std::shared_ptr<Stagehand> stagehand;
  bool grantRewardsOnMissionSuccess = true;
  bool showVictoryScreenOnMissionSuccess = true;

  // --- control ---
  /// The health of units at the start, as a fraction. Heroes are identified by key, enemies by position in each stage.
  using HealthFractions = std::unordered_map<QxGukey, float>;
  void beginMission(const HealthFractions& ofHeroes = {}, std::vector<float> ofEnemies = {});
  /// Starts turns that are due. A background battle runs as many turns as possible in a few milliseconds.
  void tick();
  bool IsPrepared() const override { return isPrepared_; }
  void preStageBegin() override;
  void beginStage() override;
  /// Ends the battle without victory, for example when the player gives up.
  void quitMission();
  /// Called when the player has paid to continue after a defeat.
  void continueMission();
  /// For testers and for effects that end a battle.
  void instantWinStage();
  void instantWinBattle(bool allowOverride);
  /// Lets testers change and show something between turns. Does not start another turn.
  void Interfere(const std::function<void(ShowGroup& group)>& change);
  /// Sends the result to the server. If there is no connection, asks the player to reconnect first.
  void sendMissionResults(bool blockForResponse);
  void Shutdown();

  bool IsRunning() const { return state_ == State::Active; }
  bool HasShutDown() const { return state_ == State::Completed; }
  /// Stays `Defeat` until the battle is decided.
  QxMission_MissionResult missionResult = QxMission_MissionResult::Defeat;
  float GetProgress() const;  ///< 0 to 1
  float simulatedSeconds() const { return duration_; }
  const BattleDetailTracker& battleDetailTracker() const { return *tracker_; }
  BattleEntity* getCharacterByID(const QxGukey& uniqueID) const;

  // --- player's actions ---
  /// True while the active unit is waiting for the player's choice.
  bool acceptingUserClicks() const { return acceptingUserClicks_; }
  /// Performs the chosen action and ends the turn.
  void useActiveCharacter(Ability& ability, BattleEntity& target);
  /// Lets the AI play the turn that is waiting for the player.
  void doAIAction();
  void requestAutoplayToggleMessage();
  BattleEntity* autoPlayTargettedCharacter = nullptr;  ///< the AI's preferred target

  // --- data for rules ---
  BattleMemory& memory();  ///< owned by the mission info, which outlives the battle
  const std::shared_ptr<const GameData> data;
  const BattleNumbers numbers;
  AttackRecord* currentAttackRecord = nullptr;  ///< last action
  BattleEntity* currentlyActiveEntity = nullptr;

  // --- hits ---
  AttackPacket& GetOrCreatePacket(BattleEntity& creator, BattleEntity* initialTarget, ElementType element,
                                  FactionType faction, Ability* ability);
  void ReleasePacketToPool(AttackPacket& packet);
  /// Rolls, changes and applies the packet's damage and effect. Kills units without health.
  AttackPacket& evaluateAttack(BattleEntity& attacker, BattleEntity& target, AttackPacket& packet, Show& show,
                               AttackRecord* record);
  void killCharacter(BattleEntity& target, BattleEntity* attacker, Show& show, AttackRecord* record);

  // --- notification of passives ---
  void reportTurnBegin(Show& show, AttackRecord* record);
  void reportEffect(BattleEntity* attacker, BattleEntity& target, CombatEffect& effect, Show& show,
                    AttackRecord* record);
  void reportEffectPurged(BattleEntity* purger, BattleEntity& target, CombatEffect& effect, Show& show,
                          AttackRecord* record);
  void reportAttack(AttackPacket& packet, Show& show, AttackPhase phase, AttackRecord* record);
  void ReportDamageTaken(BattleEntity& target, AttackPacket& packet, Show& show, std::string_view note);
  void ReportBattleDetail(const BattleDetail& detail);

  // --- turns ---
  /// The current extra action if the active unit is marked for one.
  SpecialAction specialAction;
  /// Does nothing if the unit already has an action of this type.
  void queueSpecialAction(const SpecialAction& action);
  /// Returns the type of the unit's first queued action, or None.
  SpecialActionType specialActionForCharacter(const BattleEntity& unit) const;
  bool characterHasSpecialActionType(const BattleEntity& unit, SpecialActionType type) const;
  void useAbilityOnTarget(Ability& ability, BattleEntity& attacker, BattleEntity& target);
  /// The display of the current step.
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
  bool isPrepared_ = false;
  bool isShutDown_ = false;
  std::unique_ptr<BattleDetailTracker> tracker_;
  std::shared_ptr<ShowGroup> group_;

  std::vector<SpecialAction> specialActions_;  // sorted by priority
  std::int32_t specialActionsInARow_ = 0;
  bool nextCharacterAllowed_ = false;
  bool isHeldUp_ = false;  // a turn was due during a pause
  bool acceptingUserClicks_ = false;
  bool instantCompleteRequested_ = false;
  bool debugWon_ = false;
  std::int32_t continueCount_ = 0;
  std::int32_t timesPutOff_ = 0;  // how often the server asked to wait because it is still processing the ticket

  float duration_ = 0;  // in simulated seconds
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
  std::vector<Place> turnOrder_;  // sorted by initiative
  std::vector<Place> guardians_;  // guardians of the current target
  std::vector<float> guardianWeights_;

  std::vector<std::unique_ptr<AttackPacket>> packets_;  // packets in use come first
  std::size_t packetsInUse_ = 0;
};

}  // namespace corvane
