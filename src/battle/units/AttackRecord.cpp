/*
 * Tallies the results of an action per unit. The add methods get a unit's entry from EntryFor,
 * which creates it if needed, and update the entry together with the running totals. The queries
 * only read and never create entries, so an unaffected unit counts as zero or false. All records
 * share one pool of lists, from which the constructor takes and to which the destructor returns.
 */
#include "battle/units/AttackRecord.h"

#include "battle/units/BattleEntity.h"

namespace corvane {

std::vector<std::vector<AttackRecord::HeroAttackEntry>>& AttackRecord::Spare() {
  static std::vector<std::vector<HeroAttackEntry>> spare;
  return spare;
}

AttackRecord::AttackRecord(BattleEntity* attacker, Ability* ability, BattleEntity* originalTarget)
    : baseAbility(ability), attacker(attacker), originalTarget(originalTarget), lastTargetStruck(originalTarget) {
  if (Spare().empty()) return;
  // The list still holds the entries of an old record. They stay invisible because used_ starts at
  // 0 and entries() ends there.
  entries_ = std::move(Spare().back());
  Spare().pop_back();
}

// The entries are not cleared, so the memory of their effect lists is kept for reuse as well.
AttackRecord::~AttackRecord() { Spare().push_back(std::move(entries_)); }

const AttackRecord::HeroAttackEntry* AttackRecord::getEntryFor(const BattleEntity& hero) const {
  const auto found = std::ranges::find(entries(), &hero, &HeroAttackEntry::hero);
  return found == entries().end() ? nullptr : &*found;
}

// Slots are reused before the list grows: with 3 old slots, the first three units overwrite them
// and the fourth appends one. Growing can move the entries, so the reference is only valid until
// another unit is added.
AttackRecord::HeroAttackEntry& AttackRecord::EntryFor(BattleEntity& hero) {
  for (std::size_t i = 0; i < used_; ++i)
    if (entries_[i].hero == &hero) return entries_[i];
  if (used_ == entries_.size()) entries_.emplace_back();
  HeroAttackEntry& entry = entries_[used_++];
  // The effect list is moved out first, so that the assignment below resets every other field
  // without losing the allocated memory.
  std::vector<EffectEntry> room = std::move(entry.effectEntries);
  room.clear();
  entry = {.hero = &hero, .effectEntries = std::move(room)};
  return entry;
}

void AttackRecord::Struck(BattleEntity& hero) {
  lastTargetStruck = &hero;
  // Without an attacker there are no sides to compare, and the last enemy stays unchanged.
  if (attacker && attacker->teamType != hero.teamType) lastEnemyStruck = &hero;
}

void AttackRecord::addDamageToHero(BattleEntity& hero, std::int64_t damage) {
  HeroAttackEntry& entry = EntryFor(hero);
  entry.totalDamageTaken += damage;
  // Overwritten rather than added: hits of 100 and 40 leave a total of 140 and a last hit of 40.
  entry.damageTakenLastHit = damage;
  totalDamage_ += damage;
  Struck(hero);
}

// Healing doesn't call Struck, so the last target stays the one from before.
void AttackRecord::addToTotalInstantHealed(BattleEntity& hero, std::int64_t healing) {
  EntryFor(hero).totalInstantHealed += healing;
  totalInstantHeal_ += healing;
}

void AttackRecord::addCritToHero(BattleEntity& hero, std::int32_t count) {
  EntryFor(hero).crits += count;
  Struck(hero);
}

void AttackRecord::addKilledToHero(BattleEntity& hero) {
  EntryFor(hero).killed = true;
  Struck(hero);
}

void AttackRecord::addEffectToHero(BattleEntity& hero, EffectType type, float baseProc) {
  EntryFor(hero).effectEntries.push_back({type, baseProc});
  lastEffectTypeLanded = type;
  Struck(hero);
}

std::int64_t AttackRecord::getDamageOnHero(const BattleEntity& hero, bool total) const {
  const HeroAttackEntry* entry = getEntryFor(hero);
  return !entry ? 0 : total ? entry->totalDamageTaken : entry->damageTakenLastHit;
}

std::int32_t AttackRecord::critCountOnHero(const BattleEntity& hero) const {
  const HeroAttackEntry* entry = getEntryFor(hero);
  return entry ? entry->crits : 0;
}

std::int32_t AttackRecord::totalCrits() const {
  std::int32_t crits = 0;
  for (const HeroAttackEntry& entry : entries()) crits += entry.crits;
  return crits;
}

bool AttackRecord::killedHero(const BattleEntity& hero) const {
  const HeroAttackEntry* entry = getEntryFor(hero);
  return entry && entry->killed;
}

std::int32_t AttackRecord::totalKills() const {
  // Counts units, not deaths: a unit reported as killed twice still counts once.
  return static_cast<std::int32_t>(std::ranges::count(entries(), true, &HeroAttackEntry::killed));
}

std::int32_t AttackRecord::HeroAttackEntry::landedEffectOfTypeCount(EffectType type) const {
  return static_cast<std::int32_t>(std::ranges::count_if(
      effectEntries, [=](const EffectEntry& entry) { return entry.effectType == type && entry.HasLanded(); }));
}

std::int32_t AttackRecord::landedEffectOfTypeCount(EffectType type) const {
  std::int32_t count = 0;
  for (const HeroAttackEntry& entry : entries()) count += entry.landedEffectOfTypeCount(type);
  return count;
}

// Includes effects with a chance of 0, unlike the count by type. Two effects of one type with
// chances 0.5 and 0 give 2 here, but 1 there.
std::int32_t AttackRecord::landedEffectTotalCount() const {
  std::size_t count = 0;
  for (const HeroAttackEntry& entry : entries()) count += entry.effectEntries.size();
  return static_cast<std::int32_t>(count);
}

}  // namespace corvane
