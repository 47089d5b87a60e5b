/*
 * Looks through a unit's effects for one that dictates its next action, such as a counterattack, a
 * free attack, a provocation or confusion. Find walks the effects in order while its helpers write
 * to the shared action_, so the result depends on the order of the effects and on how each helper
 * treats an action that is already there. The mission's specialAction supplies the target for
 * counterattacks, revenge and free attacks.
 */
#include "battle/units/ForcedAction.h"

#include "battle/abilities/Ability.h"
#include "battle/abilities/TargettingFilter.h"
#include "battle/abilities/UnitList.h"
#include "battle/effects/CombatEffect.h"
#include "battle/effects/EffectQueries.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/BattleEntity.h"
#include "foundation/Random.h"

namespace corvane {

namespace {

using Action = std::optional<CharacterActionInfo>;

class Search {
 public:
  Search(MissionInstance& mission, Show& show, BattleEntity& unit, Ability& basic)
      : mission_(mission), show_(show), unit_(unit), basic_(basic) {}

  // Writes isOver only for counter, revenge and free attacks, so the caller must set it to false
  // first. If such an attack has become impossible, an action forced by an earlier effect is
  // dropped too.
  Action Find(bool& isOver) {
    for (std::size_t i = 0; i < unit_.Effects().size(); ++i) {
      CombatEffect& effect = *unit_.Effects()[i];
      switch (effect.type) {
        case EffectType::CounterAttacking:
        case EffectType::RevengeAttacking: {
          BattleEntity* target = mission_.specialAction.target;
          if ((isOver = !target || target->Dead)) return {};
          Force(*target, basic_, effect.type);
          Tell(effect.type == EffectType::CounterAttacking ? "counter_floaty_text" : "revenge_floaty_text");
          break;
        }
        case EffectType::FreeAttacking:
          if ((isOver = !FreeAttack())) return {};
          break;
        case EffectType::Provoke:
        case EffectType::ProvokeEmpowered:
          Provoke(effect);
          break;
        case EffectType::Confuse:
        case EffectType::ConfuseEmpowered:
          Confuse(effect.type);
          return action_;  // takes precedence over all others
        default:
          break;
      }
    }
    return action_;
  }

 private:
  void Force(BattleEntity& target, Ability& ability, EffectType by) {
    action_ = {&target, &ability, CharacterActionInfo::certain, by};
  }
  void Tell(std::string_view key) {
    show_.FloatyText(unit_, FloatyTextType::Status, key, 0, HeroAIManager::forcedTextOffset);
  }

  /// Returns false if its target is dead and no other is allowed.
  bool FreeAttack() {
    const SpecialAction& order = mission_.specialAction;
    BattleEntity* target = order.target;
    // A dead target ends the search unless the order allows a shift. In that case the target is
    // cleared and the random choice below can take over.
    if (target && target->Dead) {
      if (!order.str2.Contains("allowAttackShift")) return false;
      target = nullptr;
    }
    Ability* ability = &basic_;
    // Runs backwards because the last match wins: if two abilities share the name, the one nearer
    // the front of the list is used. Without a match the basic ability stays.
    for (auto own = unit_.Abilities.rbegin(); own != unit_.Abilities.rend(); ++own)
      if (!order.str1.IsEmpty() && order.str1 == (*own)->aiName()) ability = own->get();

    if (target) {
      Force(*target, *ability, EffectType::FreeAttacking);
    } else if (!action_) {
      // A random target does not replace an action that an earlier effect has forced, whereas a
      // given target does.
      UnitList enemies;
      mission_.getEntitiesFromTeam(MissionInfo::opposingTeam(unit_.teamType), false, true, enemies);
      if (!order.str2.Contains("ignoreStealth"))
        TargettingFilter_RemoveStealthedEnemies().filterTargets(enemies, unit_, true);
      if (!order.str2.Contains("ignoreTaunt")) TargettingFilter_EnemiesTaunting().filterTargets(enemies, unit_, true);
      if (!enemies.empty()) Force(*enemies[Random::Index(enemies.size())], *ability, EffectType::FreeAttacking);
    }
    if (action_) Tell("freeattack_floaty_text");
    return true;
  }

  void Provoke(CombatEffect& effect) {
    BattleEntity* provoker = ProvokerOf(effect);
    if (!provoker || provoker->Dead) {
      // Expires the effect along with its provoker. ChooseAction calls EffectsDirty after the
      // search, when the duration is already 0.
      effect.duration = 0;
    } else if (!action_) {
      // Counter and free attacks show their own text and can replace this action later in the
      // loop.
      if (!unit_.hasEffectOfType(EffectType::CounterAttacking) && !unit_.hasEffectOfType(EffectType::FreeAttacking))
        Tell("provoked_floaty_text");
      Force(*provoker, basic_, effect.type);
    }
  }

  void Confuse(EffectType type) {
    UnitList units;
    // Opponents are considered only if no teammate besides the unit itself is found.
    for (const TeamType team : {unit_.teamType, MissionInfo::opposingTeam(unit_.teamType)}) {
      mission_.getEntitiesFromTeam(team, false, true, units);
      std::erase(units, &unit_);
      if (!units.empty()) break;
    }
    // With nobody to hit, an action from an earlier effect stays and is returned by Find.
    if (units.empty()) return;
    Force(*units[Random::Index(units.size())], basic_, type);
    Tell("confused_floaty_text");
  }

  MissionInstance& mission_;
  Show& show_;
  BattleEntity& unit_;
  Ability& basic_;
  Action action_;
};

}  // namespace

std::optional<CharacterActionInfo> FindForcedAction(MissionInstance& mission, Show& show, BattleEntity& unit,
                                                    Ability& basic, bool& isOver) {
  return Search(mission, show, unit, basic).Find(isOver);
}

}  // namespace corvane
