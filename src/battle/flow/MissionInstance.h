#pragma once

#include <deque>
#include <functional>
#include <map>
#include <optional>

#include "battle/BattleMemory.h"
#include "battle/abilities/Targetting.h"
#include "battle/flow/BaseMissionData.h"
#include "battle/flow/BattleDetail.h"
#include "battle/flow/BattleNumbers.h"
#include "battle/show/Show.h"
#include "battle/units/AttackPacket.h"
#include "protocol/mission.h"

namespace corvane {

class Ability;
class AttackRecord;
class BattleDetailTracker;
class CombatEffect;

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
  std::optional<float> data1;
  std::optional<float> data2;
  EffectText str1;
  EffectText str2;
  bool floatyTextEnabled = true;
};

/// One battle, from its first turn to its result. Whether somebody watches is for its stagehand to know.
class MissionInstance : public BaseMissionData {
 public:
  static constexpr float TURN_GO_THRESHOLD = 100;  ///< the initiative at which a unit may act

  using MissionResultCallback = std::function<void(const QxMission_MissionResultInfo&)>;
  MissionInstance(std::shared_ptr<MissionInfo> info, bool simulateCombat, MissionResultCallback onResult);
  ~MissionInstance() override;

  // --- what rules ask ---
  BattleMemory& memory();  ///< of the mission's info, which outlives the battle
  const BattleNumbers numbers;
  const GameData::Share data;
  AttackRecord* currentAttackRecord = nullptr;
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
  void queueSpecialAction(const SpecialAction& action);
  SpecialActionType specialActionForCharacter(const BattleEntity& unit) const;
  bool characterHasSpecialActionType(const BattleEntity& unit, SpecialActionType type) const;
  void useAbilityOnTarget(Ability& ability, BattleEntity& attacker, BattleEntity& target);
  /// What is shown of the step that is being decided.
  ShowGroup& group();

 private:
  std::deque<SpecialAction> specialActions_;
};

}  // namespace corvane
