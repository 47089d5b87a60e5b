/*
 * Decides what a unit does on its turn and against whom. ChooseAction collects the usable
 * abilities, then tries forced actions, a stored order and finally a choice of its own, and the
 * first step that yields an action ends the search. For its own choice it narrows the abilities by
 * silence, berserk or the AI script, lets getPossibleTargets reduce the enemies to those of the
 * best Worth, and ranks the remaining pairs of ability and target in BestActions. The order of the
 * usable abilities matters, because the first one serves as the basic ability.
 */
#include "battle/units/HeroAIManager.h"

#include "account/Team.h"
#include "battle/abilities/Ability.h"
#include "battle/abilities/TargettingFilter.h"
#include "battle/abilities/UnitList.h"
#include "battle/effects/CombatEffect.h"
#include "battle/flow/BattleTrace.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/BattleEntity.h"
#include "battle/units/CharacterAI.h"
#include "battle/units/CharacterAIXML.h"
#include "battle/units/ForcedAction.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "foundation/Random.h"

namespace corvane {

namespace {

using Abilities = std::vector<Ability*>;
using Action = std::optional<CharacterActionInfo>;

bool CanBeChosen(const Ability& ability) {
  return ability.isSelectable() && ability.rules().TargettingFilterHint != AbilityXML::AIPriority::Never;
}

/// Collects the usable abilities. A script limits them to those of its state.
void FindAvailable(const BattleEntity& unit, Abilities& available) {
  // Fills the list in the order of the script's references, so the first usable reference becomes
  // the basic ability in ChooseAction. If the state yields nothing, the error is logged and the
  // unit falls back to all its abilities that can be chosen.
  available.clear();
  if (unit.ai) {
    for (const CharacterAIStateAbilityRef& ref : unit.ai->currentState().abilityRefs)
      for (const auto& ability : unit.Abilities)
        if (ability->aiName() == ref.AIName && CanBeChosen(*ability)) available.push_back(ability.get());
    if (!available.empty()) return;
    Logger::Error("hero has an AI state with no available abilities", Logger::LocalAndRemote,
                  {{"hero", unit.XmlName()}, {"state", unit.ai->currentState().Name}});
  }
  for (const auto& ability : unit.Abilities)
    if (CanBeChosen(*ability)) available.push_back(ability.get());
  if (available.empty() && unit.XmlName() != "tutorial_b_elemental_01_dark")
    Logger::Error("No available moves for Character", Logger::LocalAndRemote, {{"hero", unit.XmlName()}});
}

/// Chooses a random ability from the script's state by weight.
Ability* DrawFromState(const CharacterAIState& state, const Abilities& available) {
  // A weight of -1 on an available ability switches the whole state to equal chances: weights -1,
  // 50, -1 count as 1, 0, 1. Otherwise negative weights count as 0.
  bool hasEqual = false;
  std::int64_t total = 0;
  const auto forEach = [&](auto&& visit) {
    for (const CharacterAIStateAbilityRef& ref : state.abilityRefs)
      for (Ability* ability : available)
        if (ability->aiName() == ref.AIName) visit(ref.weight, ability);
  };
  forEach([&](std::int32_t weight, Ability*) { hasEqual |= weight == -1; });
  const auto chance = [hasEqual](std::int32_t weight) { return hasEqual ? weight == -1 : std::max(weight, 0); };
  forEach([&](std::int32_t weight, Ability*) { total += chance(weight); });
  // Covers states whose weights are all 0 and abilities that came from the fallback and match no
  // reference. The list must not be empty, which ChooseAction ensures.
  if (total == 0) return available.front();

  std::int64_t left = Random::Between(0, total - 1);
  Ability* drawn = nullptr;
  // Subtracts the weights until the draw falls below 0. With weights 30 and 10, a draw of 29
  // becomes -1 and takes the first ability, while 30 becomes 0 and then -10, which takes the
  // second.
  forEach([&](std::int32_t weight, Ability* ability) {
    if (!drawn && (left -= chance(weight)) < 0) drawn = ability;
  });
  return drawn;
}

/// Priorities of targets. Lower values come first.
enum class Worth { TauntingWeak, Taunting, Priority, Neutral, Disadvantage, LastResort };

/// Returns the next enemy in the player's attack order.
BattleEntity* NextInAttackOrder(const MissionInstance& mission) {
  // The order is stored by stage and holds positions in the opponent's full list, dead units
  // included. Dead and stealthed enemies are passed over, but a position outside the list ends the
  // search without a result.
  const auto stage = static_cast<std::size_t>(mission.currentStage());
  if (stage >= mission.lastStageAttackOrder.size() || !mission.opponentTeam) return nullptr;
  const auto& enemies = mission.opponentTeam->getAllEntities();
  for (const std::int32_t place : mission.lastStageAttackOrder[stage]) {
    if (place < 0 || static_cast<std::size_t>(place) >= enemies.size()) return nullptr;
    BattleEntity* enemy = enemies[static_cast<std::size_t>(place)].get();
    if (!enemy->Dead && !enemy->hasEffectOfType(EffectType::Stealth)) return enemy;
  }
  return nullptr;
}

/// The best action for each priority of abilities. Useless actions come after all of them, and attacks on hidden
/// enemies last.
class BestActions {
 public:
  // The position of the hint in the order is its rank, so an action with hint Highest and score 1
  // beats one with hint High and score 900. A hint that is not in the list, such as Never, adds
  // nothing.
  void Add(AbilityXML::AIPriority hint, const CharacterActionInfo& action) {
    using enum AbilityXML::AIPriority;
    constexpr AbilityXML::AIPriority order[] = {Highest, High, Medium, Low, Lowest};
    for (std::size_t i = 0; i < std::size(order); ++i)
      if (order[i] == hint) Keep(i, action);
  }
  void AddUseless(const CharacterActionInfo& action) { Keep(useless, action); }
  void AddHidden(const CharacterActionInfo& action) { Keep(useless + 1, action); }

  Action Best() const {
    for (const Action& action : best_)
      if (action) return action;
    return {};
  }

 private:
  static constexpr std::size_t useless = 5;
  void Keep(std::size_t rank, const CharacterActionInfo& action) {
    // Only a higher score replaces an action, so the first one added wins a tie.
    if (!best_[rank] || action.score > best_[rank]->score) best_[rank] = action;
  }
  std::array<Action, useless + 2> best_;
};

Action ChooseBest(MissionInstance& mission, const BattleEntity& attacker, const Abilities& usable,
                  BattleEntity* preferred) {
  BestActions best;
  UnitList targets;
  for (Ability* ability : usable) {
    BattleEntity* lowest = nullptr;
    HeroAIManager::getPossibleTargets(targets, mission, *ability, attacker, preferred, lowest);
    // Filters again because getPossibleTargets can add the preferred enemy without checking that
    // it passed the ability's filters.
    ability->filterTargets(targets, mission, true);
    if (BattleTrace::choices)
      BattleTrace::Say({"eval of ", ability->name(), " has ", targets.size(), " valid targets"});
    for (BattleEntity* target : targets) {
      const bool isEnemy = target->teamType != attacker.teamType;
      // Stealth is tested before invincibility, so an enemy with both ends up in the last rank.
      // Such enemies stay in the list to give the unit something to do when no better action
      // exists.
      if (isEnemy && target->hasEffectOfType(EffectType::Stealth)) {
        best.AddHidden({target, ability, -100});
      } else if (isEnemy && target->hasEffectOfType(EffectType::Invincibility)) {
        best.AddUseless({target, ability, -100});
      } else if (std::int32_t score = ability->evaluateTarget(mission, *target); score < 1) {
        best.AddUseless({target, ability, score});
      } else {
        // Favours finishing off the weakest enemy: a score of 100 with an HPPercentLost of 0.5
        // becomes 150. This changes the order within the ability's own rank, not the rank.
        if (isEnemy && target == lowest)
          score = TruncateToInt32(static_cast<float>(score) * (1 + target->getStatValue(StatType::HPPercentLost)));
        if (BattleTrace::choices)
          BattleTrace::Say({"eval of ", ability->name(), " on ", target->XmlName(), " returned ", score});
        best.Add(ability->rules().TargettingFilterHint, {target, ability, score});
      }
    }
  }
  return best.Best();
}

// Covers enemies that do not actively taunt. The order of the checks matters: invincibility
// outweighs a death mark, and a death mark outweighs the elements.
Worth WorthOf(const BattleEntity& enemy, const BattleEntity& attacker, bool ignoreStealth) {
  if (enemy.hasEffectOfType(EffectType::Invincibility)) return Worth::LastResort;
  if (!ignoreStealth && enemy.hasEffectOfType(EffectType::Stealth)) return Worth::LastResort;
  if (enemy.hasEffectOfType(EffectType::DeathMark)) return Worth::Priority;
  switch (compareElement(attacker.Element, enemy.Element)) {
    case ElementCompare::Advantage:
      return Worth::Priority;
    case ElementCompare::Disadvantage:
      return Worth::Disadvantage;
    default:
      return Worth::Neutral;
  }
}

}  // namespace

std::optional<CharacterActionInfo> HeroAIManager::ChooseAction(MissionInstance& mission, ShowGroup& group,
                                                               BattleEntity& attacker, BattleEntity* preferred) {
  if (BattleTrace::choices) BattleTrace::Say({"chooseAction begins for ", attacker.XmlName()});
  Show& show = group.At(&attacker);
  // Shared by all calls. FindAvailable clears it first, so nothing carries over from the previous
  // unit.
  static Abilities usable;  // reuses its memory
  FindAvailable(attacker, usable);
  if (usable.empty()) return {};
  // Refers to the ability itself and not to the list's slot, so it stays valid when the list is
  // reassigned below.
  Ability& basic = *usable.front();

  bool isOver = false;
  Action forced = FindForcedAction(mission, show, attacker, basic, isOver);
  if (isOver) return {};
  // Comes after the search for forced actions, which can set the duration of a provocation to 0.
  attacker.EffectsDirty(mission, show);
  if (forced) {
    if (BattleTrace::attacks)
      BattleTrace::Say({"forcing ", attacker.XmlName(), " to attack ", forced->baseTarget->XmlName()});
    return forced;
  }
  // Takes the order out of the unit, so it is used at most once and is lost if its target has no
  // health left or its ability cannot be selected. A forced action returns earlier and leaves the
  // order for a later call. Silence and berserk are checked only afterwards and do not affect it.
  if (const auto ordered = std::exchange(attacker.CachedAction, nullptr);
      ordered && ordered->baseTarget->HP() > 0 && ordered->ability->isSelectable())
    return *ordered;

  const bool isBerserk = attacker.hasEffectOfType(EffectType::Berserk);
  const bool isSilent =
      attacker.hasEffectOfType(EffectType::Silence) || attacker.hasEffectOfType(EffectType::SilenceEmpowered);
  // A unit with both effects shows the silence text but still picks its target at random like a
  // berserk one.
  if (isSilent || isBerserk) {
    usable.assign(1, &basic);
    show.FloatyText(attacker, FloatyTextType::Status, isSilent ? "silenced_floaty_text" : "berserk_floaty_text");
  } else if (attacker.ai) {
    usable.assign(1, DrawFromState(attacker.ai->currentState(), usable));
  }
  // The stored attack order replaces a missing or dead mark only for the player's units. Others go
  // on without a preferred enemy.
  if (!preferred || preferred->Dead)
    preferred = attacker.teamType == TeamType::Player ? NextInAttackOrder(mission) : nullptr;

  if (isBerserk) {
    UnitList targets;
    BattleEntity* lowest = nullptr;
    getPossibleTargets(targets, mission, basic, attacker, preferred, lowest);
    basic.filterTargets(targets, mission, true);
    if (!targets.empty()) return CharacterActionInfo{targets[Random::Index(targets.size())], &basic, 100};
  } else if (const Action best = ChooseBest(mission, attacker, usable, preferred)) {
    return best;
  }
  if (const std::string& file = mission.missionInfo->missionXMLFilename;
      !file.empty() && file.find("tutorial") == std::string::npos)
    Logger::Error("character has no actions available", Logger::LocalAndRemote,
                  {{"mission", file}, {"attacker", attacker.XmlName()}});
  return {};
}

void HeroAIManager::getPossibleTargets(std::vector<BattleEntity*>& targets, MissionInstance& mission,
                                       const Ability& ability, const BattleEntity& attacker, BattleEntity* preferred,
                                       BattleEntity*& lowest) {
  lowest = nullptr;
  bool ignoreTaunt = false;
  bool ignoreStealth = false;
  // One filter that ignores taunt or stealth is enough for the whole ability.
  if (const auto& filters = ability.rules().TargettingRestrictions)
    for (const auto& filter : *filters) {
      ignoreTaunt |= filter->ignoreTaunt;
      ignoreStealth |= filter->ignoreStealth;
    }
  const bool isPreferredSeen = preferred && (ignoreStealth || !preferred->hasEffectOfType(EffectType::Stealth));

  targets.assign(mission.allCharacters.begin(), mission.allCharacters.end());
  ability.filterTargets(targets, mission, true);
  UnitList enemies;
  // Moves the enemies to their own list and leaves the allies at the front of targets, where they
  // stay whatever happens to the enemies.
  std::erase_if(targets, [&](BattleEntity* unit) {
    const bool isEnemy = unit->teamType != attacker.teamType;
    if (isEnemy) enemies.push_back(unit);
    return isEnemy;
  });
  if (enemies.empty()) return;

  // Keeps only targets with the highest priority.
  Worth highest = Worth::LastResort;
  const std::size_t own = targets.size();
  // An enemy of better worth throws out those collected so far and keeps the allies before
  // position own. For Neutral, Priority, Neutral, the second replaces the first and the third is
  // refused. Since highest starts at LastResort, the first enemy is always accepted.
  const auto add = [&](BattleEntity* enemy, Worth worth) {
    if (worth > highest) return;
    if (worth < highest) targets.resize(own);
    highest = worth;
    targets.push_back(enemy);
  };
  for (BattleEntity* enemy : enemies) {
    if (enemy->Dead || enemy->hasEffectOfType(EffectType::Immutable)) continue;
    if (!ignoreTaunt && enemy->hasEffectOfType(EffectType::Taunt) && !enemy->IsStunnedOrAsleep()) {
      // A preferred enemy that taunts settles the matter at once: it becomes the only enemy in the
      // list, and lowest keeps what was found up to here.
      if (isPreferredSeen && preferred == enemy) {
        targets.resize(own);
        targets.push_back(enemy);
        return;
      }
      const bool isWeak = compareElement(attacker.Element, enemy->Element) == ElementCompare::Advantage;
      add(enemy, isWeak ? Worth::TauntingWeak : Worth::Taunting);
      continue;
    }
    const Worth worth = WorthOf(*enemy, attacker, ignoreStealth);
    // Taunting enemies never get here, so lowest comes from the others. An enemy with a death
    // shield takes the place only if it is empty or held by a berserk enemy, and a berserk holder
    // gives way to the next candidate whatever its health.
    if (worth != Worth::LastResort && !enemy->hasEffectOfType(EffectType::DeathMark)) {
      const bool isLower = !lowest || lowest->hasEffectOfType(EffectType::Berserk) ||
                           (!enemy->hasEffectOfType(EffectType::DeathShield) &&
                            enemy->getStatValue(StatType::HPPercent) < lowest->getStatValue(StatType::HPPercent));
      if (isLower) lowest = enemy;
    }
    // Leaves the Priority rank to the preferred enemy, which is added after the loop. There it
    // displaces neutral and worse enemies, itself included, so it is not listed twice, but it is
    // refused if a taunting enemy was found.
    if (!(isPreferredSeen && worth == Worth::Priority)) add(enemy, worth);
  }
  if (isPreferredSeen) add(preferred, Worth::Priority);
}

}  // namespace corvane
