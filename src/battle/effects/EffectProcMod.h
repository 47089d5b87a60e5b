#pragma once

#include "battle/abilities/StatComparison.h"
#include "battle/abilities/TargetChar.h"
#include "battle/abilities/Targetting.h"
#include "battle/units/AttackRecord.h"
#include "gamedata/StatType.h"

namespace corvane {

class MissionInstance;

/// Changes a chance or number of an ability depending on the battle:
///
///   for (const auto& mod : procMods) proc += mod->getAppliedMod(mission, attacker, target, record);
struct EffectProcMod : Rule {
  float mod = 0;
  bool useMult = true;         ///< multiply by the number of applied effects, for kinds that count them
  std::int32_t critCount = 0;  ///< 1 or more: requires a critical hit in the action
  std::int32_t killCount = 0;  ///< 1 or more: requires a kill in the action
  std::string tag;             ///< lets upgrades select it
  bool disenchantSensitive = false;

  void Describe(Fields& f) override;

  float getAppliedMod(const MissionInstance& mission, BattleEntity* attacker, BattleEntity& target,
                      const AttackRecord* record) const;
  /// Returns its part of the AI's score for using the ability on the target.
  virtual std::int32_t evaluateTarget(BattleEntity& /*attacker*/, BattleEntity& /*target*/) const { return 0; }

 protected:
  struct Situation {
    const MissionInstance& mission;
    BattleEntity* attacker;
    BattleEntity& target;
    const AttackRecord* record;
    BattleEntity* Find(TargetChar name) const { return getCharacter(name, attacker, &target, record); }
  };
  virtual bool NeedsCritsAndKills() const { return true; }
  virtual float Check(const Situation& now) const = 0;
};
extern const Kinds<EffectProcMod> effectProcModKinds;

struct EffectProcMod_BasedOnStat final : EffectProcMod, StatComparison {
  void Describe(Fields& f) override;
  std::int32_t evaluateTarget(BattleEntity& attacker, BattleEntity& target) const override;

 protected:
  float Check(const Situation& now) const override;

 private:
  bool Passes(BattleEntity* attacker, BattleEntity& target, const AttackRecord* record) const;
};

}  // namespace corvane
