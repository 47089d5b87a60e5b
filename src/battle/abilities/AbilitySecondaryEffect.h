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

/// An effect of an ability besides its hits: a status effect, healing or more damage. Also used by passives and by
/// scripts of enemies.
struct AbilitySecondaryEffect : Rule {
  Targetting targetting = Targetting::Target;
  std::string tag;
  TargetData targetData;
  float proc = 1;
  std::int32_t targetCount = 1;
  std::int32_t critCount = 0;  ///< number of critical hits required in the action; -1 requires one on its first target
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
  bool shouldUseAimBlock = true;  ///< only stored in records, not used by any rule
  Rules<EffectApplyMod> applyMods;
  Rules<EffectProcMod> procMods;
  Rules<AbilityHitData> hitFX;
  Rules<AbilityHitData> specialFX;

  void Describe(Fields& f) override;

  /// Applies the effect to a unit. Returns true if the battle must then evaluate the packet.
  virtual bool apply(BattleEntity& attacker, BattleEntity& target, AttackPacket& packet, MissionInstance& mission,
                     Show& show, AttackRecord& record) const = 0;
  /// Called after the packet was evaluated.
  virtual void checkActualResults(BattleEntity& /*attacker*/, BattleEntity& /*target*/, MissionInstance&, Show&,
                                  const AttackPacket&, AttackRecord&) const {}
  /// True if aim and block change its chance.
  virtual bool useAimBlock() const { return false; }
  virtual bool canTargetDead() const { return false; }
  /// Returns the status effect that it applies, or `None`.
  virtual EffectType requestedType() const { return EffectType::None; }

  /// Returns the AI's score for a target.
  std::int32_t evaluateTargetFull(BattleEntity& attacker, BattleEntity& target, MissionInstance& mission) const;
  virtual std::int32_t evaluateTarget(BattleEntity&, BattleEntity&, MissionInstance&) const { return 0; }

 protected:
  /// Sets the values in the packet that all kinds share.
  void initPacket(AttackPacket& packet) const;
  void ApplyMods(BattleEntity& attacker, BattleEntity& target, AttackPacket& packet, const AttackRecord& record) const;
  /// Checks the conditions and rolls. Writes the final chance into the packet.
  bool checkForProc(MissionInstance& mission, BattleEntity& attacker, BattleEntity& target, AttackPacket& packet,
                    Show& show, const AttackRecord& record) const;
};
extern const Kinds<AbilitySecondaryEffect> secondaryEffectKinds;

}  // namespace corvane
