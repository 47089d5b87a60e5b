#pragma once

#include "battle/abilities/TargetChar.h"
#include "battle/effects/EffectFilter.h"
#include "battle/units/AttackRecord.h"
#include "gamedata/StatType.h"

namespace corvane {

class AttackPacket;

/// Changes an effect before an ability applies it, if a condition is met:
///
///   for (const auto& mod : applyMods) mod->apply(attacker, target, packet, record);
///
/// This base class has no condition. Derived classes define conditions and other numbers.
struct EffectApplyMod : Rule {
  float proc = 1;
  std::int32_t critCount = 0;  ///< 1 or more: requires a critical hit in the action
  std::int32_t killCount = 0;  ///< 1 or more: requires a kill in the action
  std::string tag;             ///< lets upgrades select it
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
  /// Returns its part of the AI's score for using the ability on the target.
  virtual std::int32_t evaluateTarget(const BattleEntity& /*attacker*/, const BattleEntity& /*target*/) const {
    return 0;
  }

 protected:
  struct Situation {
    BattleEntity* attacker;
    BattleEntity* character;  ///< the unit selected by `targetChar`
    const AttackPacket& packet;
    const AttackRecord* record;
  };
  struct Amounts {
    float data1;
    float data2;
  };
  /// Returns the numbers to add, or nothing if the condition is not met.
  virtual std::optional<Amounts> Check(const Situation&) const { return Amounts{data1, data2}; }
};
extern const Kinds<EffectApplyMod> effectApplyModKinds;

}  // namespace corvane
