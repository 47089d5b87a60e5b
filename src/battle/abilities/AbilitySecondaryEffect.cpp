/*
 * Carries what the kinds of secondary effect have in common: the description of their fields, the
 * preparation of the packet, the test whether the effect happens, and the AI's score. The
 * protected helpers work on a packet, so their order matters: initPacket adds aimMod to the
 * packet's aim, which checkForProc reads. Crits and kills of the action come from the
 * AttackRecord.
 */
#include "battle/abilities/AbilitySecondaryEffect.h"

#include "battle/abilities/AbilityHitData.h"
#include "battle/effects/EffectApplyMod.h"
#include "battle/effects/EffectProcMod.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/BattleEntity.h"
#include "foundation/Random.h"

namespace corvane {

void AbilitySecondaryEffect::Describe(Fields& f) {
  f({"target", "targetting"}, targetting);
  f("tag", tag);
  DescribeTargetData(f, {"target_data", "targetData"}, targetData);
  f("proc", proc);
  f({"target_count", "targetCount"}, targetCount);
  f({"crit_count", "critCount"}, critCount);
  f({"crit_count_mult", "critCountMult"}, critCountMult);
  f({"kill_count", "killCount"}, killCount);
  f({"kill_count_mult", "killCountMult"}, killCountMult);
  f("duration", duration);
  f("data1", data1);
  f("data2", data2);
  f({"no_ai_weight", "noAIWeight"}, noAIWeight);
  f({"aim", "aimMod"}, aimMod);
  DescribeText(f, "str1", str1);
  DescribeText(f, "str2", str2);
  f({"disenchant_sensitive", "caresAboutDisenchant"}, caresAboutDisenchant);
  f({"upgrade_min", "upgradeMin"}, upgradeMin);
  f({"use_aimblock", "useAim"}, useAim);
  f({"ignore_block", "ignoreBlock"}, ignoreBlock);
  f({"ignore_aim", "ignoreAim"}, ignoreAim);
  f({"bonus_aim", "bonusAim"}, bonusAim);
  f({"bonus_block", "bonusBlock"}, bonusBlock);
  f({"override_cooldownchanges", "overrideCooldownChanges"}, overrideCooldownChanges);
  f({"", "shouldUseAimBlock"}, shouldUseAimBlock);
  f.List({"apply_mods", "applyModBinders"}, applyMods, effectApplyModKinds);
  f.List({"proc_mods", "procModBinders"}, procMods, effectProcModKinds);
  f.List({"hit_fx", "hitFXBinders"}, hitFX, hitDataKinds);
  f.List({"special_fx", "specialFXBinders"}, specialFX, hitDataKinds);
}

void AbilitySecondaryEffect::initPacket(AttackPacket& packet) const {
  packet.effect.duration = duration;
  // This adds to the aim already in the packet, so a second call on the same packet would count
  // aimMod twice.
  packet.addToStatValue(StatType::Aim, aimMod);
}

void AbilitySecondaryEffect::ApplyMods(BattleEntity& attacker, BattleEntity& target, AttackPacket& packet,
                                       const AttackRecord& record) const {
  for (const auto& mod : applyMods) mod->apply(&attacker, target, packet, &record);
}

bool AbilitySecondaryEffect::checkForProc(MissionInstance& mission, BattleEntity& attacker, BattleEntity& target,
                                          AttackPacket& packet, Show& show, const AttackRecord& record) const {
  const BattleEntity* first = record.originalTarget;
  // A count of 0 sets no condition, -1 looks at the first target and a positive count at the whole
  // action. A failure here makes no roll and leaves actualProcChance unwritten.
  if (critCount == -1 && !(first && record.critCountOnHero(*first) > 0)) return false;
  if (critCount > 0 && record.totalCrits() < critCount) return false;
  if (killCount == -1 && !(first && record.killedHero(*first))) return false;
  if (killCount > 0 && record.totalKills() < killCount) return false;

  float chance = proc;
  for (const auto& mod : procMods) chance += mod->getAppliedMod(mission, &attacker, target, &record);
  float withoutBlock = chance;
  // A chance of 0 or less is left alone, since two negative factors would give a positive chance.
  // With proc 0.5, aim 0.2 and block 0.5, withoutBlock is 0.5 * 1.2 = 0.6 and chance is 0.5 * 0.7
  // = 0.35.
  if (chance > 0 && useAim && useAimBlock()) {
    const float aim = ignoreAim ? 0 : packet.getStatValue(StatType::Aim) + bonusAim;
    const float block =
        ignoreBlock ? 0
                    : target.getStatValue(StatType::Dodge) + packet.getStatValue(StatType::WeakHitChance) + bonusBlock;
    withoutBlock = chance * (aim + 1);
    chance *= aim - block + 1;
  }
  packet.actualProcChance = chance;
  if (chance >= 1) return true;
  const float roll = chance > 0 ? Random::rollPercent() : 0;
  if (roll < chance) return true;
  // In that example a roll of 0.4 lost only to block and shows the text, while 0.7 fails silently.
  // If block pushes the chance to 0 or below, roll is 0 and the text shows whenever withoutBlock
  // is positive.
  if (roll < withoutBlock) show.FloatyText(target, FloatyTextType::Status, "combat_status_blocked");
  return false;
}

std::int32_t AbilitySecondaryEffect::evaluateTargetFull(BattleEntity& attacker, BattleEntity& target,
                                                        MissionInstance& mission) const {
  std::int32_t score = evaluateTarget(attacker, target, mission);
  // Mods can't rescue a target that the effect itself scores below 1. A kind that doesn't override
  // evaluateTarget ends here with 0.
  if (score < 1) return 0;
  for (const auto& mod : applyMods) score += mod->evaluateTarget(attacker, target);
  for (const auto& mod : procMods) score += mod->evaluateTarget(attacker, target);
  return score;
}

}  // namespace corvane
