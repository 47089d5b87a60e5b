#pragma once

#include "battle/abilities/TargetSelection.h"
#include "battle/effects/EffectText.h"
#include "gamedata/Fields.h"

namespace corvane {

class AttackPacket;
class AttackRecord;
class BattleEntity;
class MissionInstance;
class Show;
struct AbilityHitData;
struct EffectApplyMod;
struct EffectProcMod;

/// What an ability does to units around its hits: effects, healing, further damage. Passives and the scripts of enemies
/// have such entries too.
struct AbilitySecondaryEffect : Rule {
  Targetting targetting = Targetting::Target;
  std::string tag;
  TargetData targetData;
  float proc = 1;
  std::int32_t targetCount = 1;
  std::int32_t critCount = 0;  ///< crits that the action needs; -1: one on its first target
  std::int32_t critCountMult = 0;
  std::int32_t killCount = 0;
  std::int32_t killCountMult = 0;
  std::int32_t duration = 1;
  float data1 = 0;
  float data2 = 0;
  bool noAIWeight = false;
  float aimMod = 0;
  EffectText str1;
  EffectText str2;
  bool caresAboutDisenchant = false;
  float upgradeMin = 0;
  bool useAim = true;
  bool ignoreBlock = false;
  bool ignoreAim = false;
  float bonusAim = 0;
  float bonusBlock = 0;
  bool overrideCooldownChanges = false;
  bool shouldUseAimBlock = true;  ///< in records; no rule asks for it
  Rules<EffectApplyMod> applyMods;
  Rules<EffectProcMod> procMods;
  Rules<AbilityHitData> hitFX;
  Rules<AbilityHitData> specialFX;

  void Describe(Fields& f) override;

  /// Does its work on a unit. True when the rest is the battle's: to evaluate what it has put into the packet.
  virtual bool apply(BattleEntity& attacker, BattleEntity& target, AttackPacket& packet, MissionInstance& mission,
                     Show& show, AttackRecord& record) const = 0;
  /// After that evaluation.
  virtual void checkActualResults(BattleEntity& /*attacker*/, BattleEntity& /*target*/, MissionInstance&, Show&,
                                  const AttackPacket&, AttackRecord&) const {}
  /// Whether aim and block change its chance.
  virtual bool useAimBlock() const { return false; }
  virtual bool canTargetDead() const { return false; }
  /// The effect that it asks for by name; `None` for other kinds.
  virtual EffectType requestedType() const { return EffectType::None; }

  /// What it is worth to the AI on a target.
  std::int32_t evaluateTargetFull(BattleEntity& attacker, BattleEntity& target, MissionInstance& mission) const;
  virtual std::int32_t evaluateTarget(BattleEntity&, BattleEntity&, MissionInstance&) const { return 0; }

 protected:
  /// What all kinds give to the packet.
  void initPacket(AttackPacket& packet) const;
  void ApplyMods(BattleEntity& attacker, BattleEntity& target, AttackPacket& packet, const AttackRecord& record) const;
  /// The gates and the roll. The final chance goes into the packet.
  bool checkForProc(MissionInstance& mission, BattleEntity& attacker, BattleEntity& target, AttackPacket& packet,
                    Show& show, const AttackRecord& record) const;
};
extern const Kinds<AbilitySecondaryEffect> secondaryEffectKinds;

}  // namespace corvane
