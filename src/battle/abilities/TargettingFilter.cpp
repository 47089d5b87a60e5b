/*
 * Narrows a list of candidate units, in place, to those that an action may target. filterTargets
 * calls the Narrow of the concrete kind, which erases units and, except when choosing by stat,
 * leaves the rest in order. The standard kinds share NarrowTo, which tests life and group; some
 * first replace the group, while others use a test of their own instead. Each Describe adds its
 * fields after those of its base.
 */
#include "battle/abilities/TargettingFilter.h"

#include "battle/effects/CombatEffect.h"
#include "battle/units/BattleEntity.h"

namespace corvane {

constexpr std::pair<TargettingFilter_Standard::DeadFilter, std::string_view> deadFilterNames[] = {
    {TargettingFilter_Standard::DeadFilter::All, "all"},
    {TargettingFilter_Standard::DeadFilter::AliveOnly, "alive"},
    {TargettingFilter_Standard::DeadFilter::DeadOnly, "dead"}};
constexpr const auto& XmlNames(TargettingFilter_Standard::DeadFilter) { return deadFilterNames; }

const Kinds<TargettingFilter> targettingFilterKinds = {
    Kind<TargettingFilter_EnemiesTaunting>{"", 0},
    Kind<TargettingFilter_RemoveStealthedEnemies>{"", 1},
    Kind<TargettingFilter_Standard>{"", 2},
    Kind<AbilityTargettingFilter_ByAIName>{"ainame", 3},
    Kind<AbilityTargettingFilter_RequireNumberOfEffects>{"requirenumberofeffects", 4},
    Kind<AbilityTargettingFilter_RequireSpecificEffect>{"requirespecificeffect", 5},
    Kind<AbilityTargettingFilter_SortByStatValue>{"sortbystat", 6},
    Kind<AbilityTargettingFilter_Standard>{"standard", 7},
    Kind<CombatEffectTargettingFilter_Standard>{"", 8}};

void TargettingFilter::Describe(Fields& f) {
  f({"ignore_taunt", "ignoreTaunt"}, ignoreTaunt);
  f({"ignore_stealth", "ignoreStealth"}, ignoreStealth);
  f({"ai_only", "aiOnly"}, aiOnly);
}

void TargettingFilter_EnemiesTaunting::Narrow(std::vector<BattleEntity*>& possibles, const BattleEntity& attacker,
                                              const BattleEntity*) const {
  const auto isEnemy = [&](const BattleEntity* unit) { return unit->teamType != attacker.teamType; };
  const auto taunts = [](const BattleEntity* unit) { return unit->hasEffectOfType(EffectType::Taunt); };
  // The restriction needs a taunting enemy in the list that is alive and neither stunned nor
  // asleep. Once it applies, the other taunting enemies stay too, even those asleep. Units on the
  // attacker's side are never removed, so the filter does not disturb actions on allies.
  if (std::ranges::any_of(possibles, [&](const BattleEntity* unit) {
        return !unit->Dead && isEnemy(unit) && taunts(unit) && !unit->IsStunnedOrAsleep();
      }))
    std::erase_if(possibles, [&](const BattleEntity* unit) { return isEnemy(unit) && !taunts(unit); });
}

void TargettingFilter_RemoveStealthedEnemies::Narrow(std::vector<BattleEntity*>& possibles,
                                                     const BattleEntity& attacker, const BattleEntity*) const {
  const auto isEnemy = [&](const BattleEntity* unit) { return unit->teamType != attacker.teamType; };
  // Counts the living enemies still in the list. The lambda below captures the count by reference,
  // so it stays right even if the algorithm copies the lambda.
  auto living =
      std::ranges::count_if(possibles, [&](const BattleEntity* unit) { return !unit->Dead && isEnemy(unit); });
  std::erase_if(possibles, [&](const BattleEntity* unit) {
    // A stealthed enemy is removed only while at least two living enemies remain. If the only two
    // are both stealthed, the first goes, the count drops to 1, and the second stays as a possible
    // target. Taunt cancels the protection of stealth.
    const bool hides = isEnemy(unit) && living >= 2 && unit->hasEffectOfType(EffectType::Stealth) &&
                       !unit->hasEffectOfType(EffectType::Taunt);
    // Subtracts 1 only for a living unit, as dead ones were not counted.
    living -= hides && !unit->Dead;
    return hides;
  });
}

void TargettingFilter_Standard::Describe(Fields& f) {
  TargettingFilter::Describe(f);
  f("filter", filter);
  f({"dead_filter", "deadFilter"}, deadFilter);
}

void TargettingFilter_Standard::NarrowTo(Targetting group, std::vector<BattleEntity*>& possibles,
                                         const BattleEntity& attacker, const BattleEntity* target) const {
  const auto isMeant = [&](const BattleEntity& unit) {
    const bool isOnOwnSide = unit.teamType == attacker.teamType;
    switch (group) {
      case Targetting::AllNotMe:
        return &unit != &attacker;
      case Targetting::Self:
      case Targetting::SelfTeam:
      case Targetting::Attacker:
        return &unit == &attacker;
      case Targetting::AttackerTeam:
        return isOnOwnSide;
      case Targetting::AttackerTeamNotAttacker:
        return isOnOwnSide && &unit != &attacker;
      // These three groups depend only on the side. The target parameter plays no part, so they
      // also work before a target is chosen.
      case Targetting::Enemy:
      case Targetting::EnemyTeam:
      case Targetting::Target:
        return !isOnOwnSide;
      case Targetting::TargetTeam:
        // Without a target there is no team to compare with, so every unit passes.
        return !target || unit.teamType == target->teamType;
      case Targetting::TargetTeamNotTarget:
        return !target || (unit.teamType == target->teamType && &unit != target);
      default:
        // Groups without a case, such as All, add no restriction; the life test still applies.
        return true;
    }
  };
  const auto mayLive = [&](const BattleEntity& unit) {
    // Dead units must be resurrectable in addition to being allowed by deadFilter. With All,
    // living units pass, but a corpse that cannot be resurrected is still removed.
    if (!unit.Dead) return deadFilter != DeadFilter::DeadOnly;
    return deadFilter != DeadFilter::AliveOnly && unit.isResurrectable();
  };
  std::erase_if(possibles, [&](const BattleEntity* unit) { return !mayLive(*unit) || !isMeant(*unit); });
}

bool AbilityTargettingFilter_Standard::IsBad() const {
  return filter == Targetting::Target || filter == Targetting::TargetTeam || filter == Targetting::TargetTeamNotTarget;
}

void AbilityTargettingFilter_Standard::Narrow(std::vector<BattleEntity*>& possibles, const BattleEntity& attacker,
                                              const BattleEntity* target) const {
  // The replacement matters most for the team groups: with no target, NarrowTo would let every
  // unit pass, including the attacker's allies.
  NarrowTo(IsBad() ? Targetting::Enemy : filter, possibles, attacker, target);
}

void CombatEffectTargettingFilter_Standard::Narrow(std::vector<BattleEntity*>& possibles, const BattleEntity& attacker,
                                                   const BattleEntity* target) const {
  NarrowTo(filter == Targetting::Enemy ? Targetting::Target : filter, possibles, attacker, target);
}

void AbilityTargettingFilter_ByAIName::Describe(Fields& f) {
  TargettingFilter_Standard::Describe(f);
  f({"name", "aiName"}, aiName);
}

void AbilityTargettingFilter_ByAIName::Narrow(std::vector<BattleEntity*>& possibles, const BattleEntity&,
                                              const BattleEntity*) const {
  // The name alone decides, by exact comparison. The base's tests of group and life do not run, so
  // a dead unit with the right name stays.
  std::erase_if(possibles, [this](const BattleEntity* unit) { return unit->AIName != aiName; });
}

void AbilityTargettingFilter_RequireNumberOfEffects::Describe(Fields& f) {
  TargettingFilter_Standard::Describe(f);
  f({"min_count", "minCount"}, minCount);
  f({"max_count", "maxCount"}, maxCount);
  effects.Describe(f);
}

void AbilityTargettingFilter_RequireNumberOfEffects::Narrow(std::vector<BattleEntity*>& possibles, const BattleEntity&,
                                                            const BattleEntity*) const {
  std::erase_if(possibles, [this](const BattleEntity* unit) {
    // Persistent effects do not count, even if their type matches.
    const auto count = std::ranges::count_if(unit->Effects(), [this](const CombatEffect* effect) {
      return !effect->persistent && effects.Has(effect->type);
    });
    // A limit of -1 is switched off, and both limits are inclusive. With 1 and 2, units with one
    // or two matching effects stay, while those with none or three go. A maximum of 0 keeps only
    // units without a matching effect.
    return (minCount != -1 && count < minCount) || (maxCount != -1 && count > maxCount);
  });
}

void AbilityTargettingFilter_RequireSpecificEffect::Describe(Fields& f) {
  TargettingFilter_Standard::Describe(f);
  f("effect", effect);
  f({"revert", "allowRevert"}, allowRevert);
}

void AbilityTargettingFilter_RequireSpecificEffect::Narrow(std::vector<BattleEntity*>& possibles,
                                                           const BattleEntity& attacker,
                                                           const BattleEntity* target) const {
  const auto holdsIt = [this](const BattleEntity* unit) { return unit->hasEffectOfType(effect); };
  // The standard filter is a replacement, not an addition: if at least one unit has the effect,
  // only the effect counts, and neither side nor life is tested.
  if (allowRevert && std::ranges::none_of(possibles, holdsIt))
    TargettingFilter_Standard::Narrow(possibles, attacker, target);
  else
    std::erase_if(possibles, std::not_fn(holdsIt));
}

void AbilityTargettingFilter_SortByStatValue::Describe(Fields& f) {
  TargettingFilter_Standard::Describe(f);
  f("stat", stat);
  f({"sort", "compare"}, compare);
}

void AbilityTargettingFilter_SortByStatValue::Narrow(std::vector<BattleEntity*>& possibles, const BattleEntity&,
                                                     const BattleEntity*) const {
  BattleEntity* best = nullptr;
  // The first living unit starts as the best, and each later one must win the comparison against
  // it. This also settles ties: with values 40, 70 and 70, GreaterThan keeps the first 70 and
  // GreaterThanOrEqual the second.
  for (BattleEntity* unit : possibles)
    if (!unit->Dead && (!best || DoCompare(compare, unit->getStatValue(stat), best->getStatValue(stat)))) best = unit;
  // The list ends with one unit, or empty if nobody in it is alive.
  possibles.clear();
  if (best) possibles.push_back(best);
}

}  // namespace corvane
