#pragma once

#include "battle/abilities/TargetChar.h"
#include "battle/effects/EffectFilter.h"
#include "battle/units/AttackRecord.h"
#include "gamedata/StatType.h"

namespace corvane {

class AttackPacket;

/// Changes the effect that an ability is about to put on a unit, when its condition holds:
///
///   for (const auto& mod : applyMods) mod->apply(attacker, target, packet, record);
///
/// This base is the standard kind, which has no condition. The others differ in theirs and in the numbers they add.
struct EffectApplyMod : Rule {
  float proc = 1;
  std::int32_t critCount = 0;  ///< 1 or more: only when the action has had a critical hit
  std::int32_t killCount = 0;  ///< 1 or more: only when the action has killed
  std::string tag;             ///< by which upgrades find it
  TargetChar targetChar = TargetChar::Target;
  bool forceCrit = false;
  float data1 = 0;
  float data2 = 0;
  std::int32_t duration = 0;
  float aim = 0;
  EffectText str1;
  EffectText str2;

  void Describe(Fields& f) override;

  void apply(BattleEntity* attacker, BattleEntity& target, AttackPacket& packet, const AttackRecord* record) const;
  /// What it adds to the AI's score of aiming the ability at the target.
  virtual std::int32_t evaluateTarget(const BattleEntity& /*attacker*/, const BattleEntity& /*target*/) const {
    return 0;
  }

 protected:
  struct Situation {
    BattleEntity* attacker;
    BattleEntity* character;  ///< that `targetChar` names
    const AttackPacket& packet;
    const AttackRecord* record;
  };
  struct Amounts {
    float data1;
    float data2;
  };
  /// What is added to the effect's numbers; nothing when the condition fails.
  virtual std::optional<Amounts> Check(const Situation&) const { return Amounts{data1, data2}; }
};
extern const Kinds<EffectApplyMod> effectApplyModKinds;

}  // namespace corvane
