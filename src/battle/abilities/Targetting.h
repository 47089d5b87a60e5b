/*
 * Holds the vocabulary of targeting rules: unit groups, comparisons and attack phases, with the
 * text for each value. The XmlNames overloads use their argument only for its type, so that
 * generic code can get the table that belongs to an enum.
 */
#pragma once

#include <cstdint>
#include <string_view>
#include <utility>

namespace corvane {

/// A group of units relative to an attacker and a target.
enum class Targetting : std::int32_t {
  All,
  AllNotMe,
  // Differs from Attacker in GetPossibleTargets only if the caller passes another unit as itself.
  Self,
  SelfTeam,
  Attacker,
  AttackerTeam,
  AttackerTeamNotAttacker,
  // GetPossibleTargets reads this as the single current target, whereas TargettingFilter_Standard
  // accepts every unit on the other side.
  Enemy,
  EnemyTeam,
  Target,
  TargetTeam,
  TargetTeamNotTarget,
  LastTargetStruck,
  // Falls back to all living enemies if no struck enemy is recorded.
  LastEnemyStruck,
  NotSelfTeam,
  // Yields an empty list in GetPossibleTargets, but as a filter group it excludes nobody.
  DEBUG_None
};

constexpr std::pair<Targetting, std::string_view> targettingNames[] = {
    {Targetting::All, "all"},
    {Targetting::AllNotMe, "allnotme"},
    {Targetting::Self, "self"},
    {Targetting::SelfTeam, "self_team"},
    {Targetting::Attacker, "attacker"},
    {Targetting::AttackerTeam, "attacker_team"},
    {Targetting::AttackerTeamNotAttacker, "attacker_team_exclusive"},
    {Targetting::Enemy, "enemy"},
    {Targetting::EnemyTeam, "enemy_team"},
    {Targetting::Target, "target"},
    {Targetting::TargetTeam, "target_team"},
    {Targetting::TargetTeamNotTarget, "target_team_exclusive"},
    {Targetting::LastTargetStruck, "last_target_struck"},
    {Targetting::LastEnemyStruck, "last_enemy_struck"},
    {Targetting::NotSelfTeam, "not_self_team"},
    {Targetting::DEBUG_None, "debug_none_never_use_this"}};
constexpr const auto& XmlNames(Targetting) { return targettingNames; }

enum class Compare : std::int32_t { GreaterThan, GreaterThanOrEqual, Equals, LessThanOrEqual, LessThan };

constexpr std::pair<Compare, std::string_view> compareNames[] = {{Compare::GreaterThan, "gt"},
                                                                 {Compare::GreaterThanOrEqual, "gte"},
                                                                 {Compare::Equals, "eq"},
                                                                 {Compare::LessThanOrEqual, "lte"},
                                                                 {Compare::LessThan, "lt"}};
constexpr const auto& XmlNames(Compare) { return compareNames; }

// The first value is the left operand: GreaterThan with 3 and 2 is true. Equals is an exact float
// comparison, and a NaN on either side makes all five results false.
constexpr bool DoCompare(Compare how, float a, float b) {
  switch (how) {
    case Compare::GreaterThan:
      return a > b;
    case Compare::GreaterThanOrEqual:
      return a >= b;
    case Compare::Equals:
      return a == b;
    case Compare::LessThanOrEqual:
      return a <= b;
    case Compare::LessThan:
      return a < b;
  }
  return false;
}

/// Whether a report refers to one hit or to the whole use of an ability.
enum class AttackPhase : std::int32_t { Hit, Total, Any };

constexpr std::pair<AttackPhase, std::string_view> attackPhaseNames[] = {
    {AttackPhase::Hit, "hit"}, {AttackPhase::Total, "total"}, {AttackPhase::Any, "any"}};
constexpr const auto& XmlNames(AttackPhase) { return attackPhaseNames; }

}  // namespace corvane
