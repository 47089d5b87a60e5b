#pragma once

#include <span>
#include <vector>

#include "battle/effects/EffectType.h"

namespace corvane {

class Ability;
class BattleEntity;
class CombatEffect;

/// The results of an action, or of the start or end of a turn: targets, damage and applied effects. Rules that depend
/// on critical hits or kills read it.
class AttackRecord {
 public:
  struct EffectEntry {
    EffectType effectType;
    float baseProcChance;
    /// Effects with a chance of 0 only count in totals.
    bool HasLanded() const { return baseProcChance > 0; }
  };
  struct HeroAttackEntry {
    BattleEntity* hero = nullptr;
    std::int64_t totalDamageTaken = 0;
    std::int64_t totalInstantHealed = 0;
    std::int64_t damageTakenLastHit = 0;
    std::int32_t crits = 0;
    bool killed = false;
    std::vector<EffectEntry> effectEntries;
    std::int32_t landedEffectOfTypeCount(EffectType type) const;
  };

  AttackRecord(BattleEntity* attacker, Ability* ability, BattleEntity* originalTarget);
  ~AttackRecord();
  AttackRecord(const AttackRecord&) = delete;

  Ability* baseAbility;    ///< null at the start and end of turns
  BattleEntity* attacker;  ///< can be null
  BattleEntity* originalTarget;
  BattleEntity* lastTargetStruck;
  BattleEntity* lastEnemyStruck = nullptr;
  EffectType lastEffectTypeLanded = EffectType::None;
  CombatEffect* lastEffectPurgedTransferredOrStolen = nullptr;

  std::span<const HeroAttackEntry> entries() const { return {entries_.data(), used_}; }
  /// Returns null if the unit was not affected.
  const HeroAttackEntry* getEntryFor(const BattleEntity& hero) const;
  void addDamageToHero(BattleEntity& hero, std::int64_t damage);
  void addToTotalInstantHealed(BattleEntity& hero, std::int64_t healing);
  void addCritToHero(BattleEntity& hero, std::int32_t count);
  void addKilledToHero(BattleEntity& hero);
  void addEffectToHero(BattleEntity& hero, EffectType type, float baseProc);

  std::int64_t totalDamage() const { return totalDamage_; }
  std::int64_t totalInstantHeal() const { return totalInstantHeal_; }
  std::int64_t getDamageOnHero(const BattleEntity& hero, bool total) const;
  std::int32_t critCountOnHero(const BattleEntity& hero) const;
  std::int32_t totalCrits() const;
  bool killedHero(const BattleEntity& hero) const;
  std::int32_t totalKills() const;
  std::int32_t landedEffectOfTypeCount(EffectType type) const;
  std::int32_t landedEffectTotalCount() const;

 private:
  HeroAttackEntry& EntryFor(BattleEntity& hero);
  void Struck(BattleEntity& hero);

  /// Lists of old records, reused to avoid allocations.
  static std::vector<std::vector<HeroAttackEntry>>& Spare();
  std::vector<HeroAttackEntry> entries_;
  std::size_t used_ = 0;
  std::int64_t totalDamage_ = 0;
  std::int64_t totalInstantHeal_ = 0;
};

}  // namespace corvane
