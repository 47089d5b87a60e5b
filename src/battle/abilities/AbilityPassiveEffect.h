#pragma once

#include "battle/Hooks.h"
#include "battle/abilities/TargetSelection.h"
#include "battle/flow/MissionType.h"
#include "battle/show/Show.h"
#include "battle/units/StatSums.h"
#include "gamedata/ElementType.h"
#include "gamedata/Fields.h"

namespace corvane {

class Ability;
class AttackPacket;
class AttackRecord;
class BattleEntity;
class CombatEffect;
class MissionInstance;
enum class StageBeginPhase : std::int32_t;
struct AbilityPassiveEffect;
struct AbilitySecondaryEffect;

/// The state of a passive effect on one unit. The rule itself is shared and immutable.
struct PassiveUse {
  const AbilityPassiveEffect* rule;
  Hooks hooks;  ///< hooks that its kind implements
  Ability* ability;
  BattleEntity* owner;
  float proc;
  std::int32_t usesLeft = 0;
  std::int32_t usesThisTurn = 0;
  std::int32_t reactCount = 0;  ///< events since the last reaction
  std::int32_t counter = 0;     ///< only for kinds that count
  float missedProcBonus = 0;
  float value = 0;                  ///< only for kinds with changing values
  CombatEffect* display = nullptr;  ///< shows a counter

  const AbilityPassiveEffect* operator->() const { return rule; }
  bool Answers(Hook hook) const { return hooks.Has(hook) && !IsSilenced(); }
  bool IsSilenced() const;  ///< true if the owner's amnesia disables it
};

/// A passive effect of an ability, which reacts to events of the battle or changes stats. Each kind overrides the
/// functions it needs.
struct AbilityPassiveEffect : Rule {
  std::string tag;
  ElementType elementRestrict = ElementType::None;
  FactionType factionRestrict = FactionType::None;
  std::vector<std::string> xmlRestrict;          ///< limits it to these heroes
  std::vector<MissionType> missionTypeRestrict;  ///< limits it to these mission types
  std::int32_t duration = 0;
  float proc = 1;
  float upgradeMin = 0;
  Targetting targetting = Targetting::Target;
  bool includeAlive = true;
  bool includeDead = false;
  std::int32_t targetCount = 100;
  bool targetRepeat = false;
  std::string targetSort;  ///< "stat", or empty for a random choice
  StatType targetSortData = StatType::None;
  std::int32_t targetSortDir = 1;  ///< 1 sorts from highest to lowest
  std::string targetFilter;
  std::string targetFilterData;
  TargetTest targetTest;            ///< test made from the two fields above
  bool disenchantSensitive = true;  ///< disabled while its owner has Amnesia

  void Describe(Fields& f) override;

  /// Initialises the state for a unit.
  virtual void Begin(PassiveUse&) const {}
  /// Returns the hooks that the kind implements:   Hooks Answers() const override { return PassiveHooks<ItsKind>(); }
  virtual Hooks Answers() const = 0;
  /// Returns the effects that it applies, or null.
  virtual std::vector<std::shared_ptr<const AbilitySecondaryEffect>>* effectList() { return nullptr; }

  // --- hooks; those shared with effects work the same way ---
  virtual void AddStats(const PassiveUse&, StatSums&) const {}
  /// For changes that depend on another stat. Called at each read, returns an amount.
  virtual float getStatMod(const PassiveUse&, StatType) const { return 0; }
  virtual void missionBegin(PassiveUse&, MissionInstance&, Show&) const {}
  virtual void stageBegin(PassiveUse&, MissionInstance&, int /*stage*/, Show&, AttackRecord*, StageBeginPhase) const {}
  virtual void selfTurnBegin(PassiveUse&, MissionInstance&, Show&, AttackRecord*) const {}
  virtual void turnBegin(PassiveUse&, MissionInstance&, Show&, AttackRecord*) const {}
  virtual void reactToAttack(PassiveUse&, MissionInstance&, BattleEntity& /*attacker*/, AttackPacket&, AttackPhase,
                             Show&, AttackRecord*) const {}
  virtual void reactToHit(PassiveUse&, MissionInstance&, BattleEntity& /*target*/, AttackPacket&, AttackPhase, Show&,
                          AttackRecord*) const {}
  virtual void reactToEffect(PassiveUse&, MissionInstance&, BattleEntity* /*attacker*/, BattleEntity& /*target*/,
                             CombatEffect&, Show&, AttackRecord*) const {}
  virtual void reactToEffectPurged(PassiveUse&, MissionInstance&, BattleEntity* /*purger*/, BattleEntity& /*target*/,
                                   CombatEffect&, Show&, AttackRecord*) const {}
  virtual void checkDamage(PassiveUse&, MissionInstance&, AttackPacket&, Show&) const {}
  virtual void checkFinalDamage(PassiveUse&, MissionInstance&, AttackPacket&, Show&) const {}
  virtual void takeDamage(PassiveUse&, MissionInstance&, BattleEntity& /*target*/, AttackPacket&, Show&) const {}
  virtual float checkHealing(PassiveUse&, MissionInstance&, float amount, Show&) const { return amount; }
  virtual void takeHealing(PassiveUse&, MissionInstance&, BattleEntity* /*healer*/, float /*amount*/, Show&) const {}
  virtual float checkInit(PassiveUse&, MissionInstance&, float amount, Show&) const { return amount; }
  virtual void characterDied(PassiveUse&, MissionInstance&, BattleEntity& /*deceased*/, BattleEntity* /*killer*/, Show&,
                             AttackRecord*) const {}
  virtual void resurrect(PassiveUse&, MissionInstance&, Show&, AttackRecord*) const {}

 protected:
  /// True if it can affect the unit in this battle.
  bool canAttachToCharacter(const PassiveUse& use, const MissionInstance& mission, const BattleEntity& unit) const;
  /// Chooses the targets after an event.
  void getTargets(const PassiveUse& use, MissionInstance& mission, BattleEntity* attacker, BattleEntity* target,
                  std::vector<BattleEntity*>& picked) const;
};

template <class T>
constexpr Hooks PassiveHooks() {
  using Base = AbilityPassiveEffect;
  return HookIf(&T::AddStats, &Base::AddStats, Hook::Stats) |
         HookIf(&T::getStatMod, &Base::getStatMod, Hook::StatsAtRead) |
         HookIf(&T::missionBegin, &Base::missionBegin, Hook::MissionBegin) |
         HookIf(&T::stageBegin, &Base::stageBegin, Hook::StageBegin) |
         HookIf(&T::selfTurnBegin, &Base::selfTurnBegin, Hook::SelfTurnBegin) |
         HookIf(&T::turnBegin, &Base::turnBegin, Hook::TurnBegin) |
         HookIf(&T::reactToAttack, &Base::reactToAttack, Hook::ReactToAttack) |
         HookIf(&T::reactToHit, &Base::reactToHit, Hook::ReactToHit) |
         HookIf(&T::reactToEffect, &Base::reactToEffect, Hook::ReactToEffect) |
         HookIf(&T::reactToEffectPurged, &Base::reactToEffectPurged, Hook::ReactToEffectPurged) |
         HookIf(&T::checkDamage, &Base::checkDamage, Hook::CheckDamage) |
         HookIf(&T::checkFinalDamage, &Base::checkFinalDamage, Hook::CheckFinalDamage) |
         HookIf(&T::takeDamage, &Base::takeDamage, Hook::TakeDamage) |
         HookIf(&T::checkHealing, &Base::checkHealing, Hook::CheckHealing) |
         HookIf(&T::takeHealing, &Base::takeHealing, Hook::TakeHealing) |
         HookIf(&T::checkInit, &Base::checkInit, Hook::CheckInit) |
         HookIf(&T::characterDied, &Base::characterDied, Hook::CharacterDied) |
         HookIf(&T::resurrect, &Base::resurrect, Hook::Resurrect);
}
extern const Kinds<AbilityPassiveEffect> passiveEffectKinds;

}  // namespace corvane
