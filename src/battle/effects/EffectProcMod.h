#pragma once

#include "battle/abilities/StatComparison.h"
#include "battle/abilities/TargetChar.h"
#include "battle/abilities/Targetting.h"
#include "battle/units/AttackRecord.h"
#include "gamedata/StatType.h"

namespace corvane {

class MissionInstance;

/// Says by how much the situation changes a chance or a count of an ability:
///
///   for (const auto& mod : procMods) proc += mod->getAppliedMod(mission, attacker, target, record);
struct EffectProcMod : Rule {
  float mod = 0;
  bool useMult = true;         ///< with the number of effects that have landed, where a kind counts them
  std::int32_t critCount = 0;  ///< 1 or more: only when the action has had a critical hit
  std::int32_t killCount = 0;  ///< 1 or more: only when the action has killed
  std::string tag;             ///< by which upgrades find it
  bool disenchantSensitive = false;

  void Describe(Fields& f) override;

  float getAppliedMod(const MissionInstance& mission, BattleEntity* attacker, BattleEntity& target,
                      const AttackRecord* record) const;
  /// What it adds to the AI's score of aiming the ability at the target.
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
