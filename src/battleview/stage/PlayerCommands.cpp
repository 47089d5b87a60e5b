/*
 * Turns taps into battle commands in two steps: Choose selects an ability and reports its targets
 * as arrows, then Click checks the tapped unit and carries the command out. Click takes one of
 * three paths, depending on whether autoplay is active, paused or neither. The display is reached
 * only through the callbacks, which must be set before use because they are called without a
 * check.
 */
#include "battleview/stage/PlayerCommands.h"

#include <algorithm>

#include "battle/abilities/Ability.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/BattleEntity.h"
#include "battle/units/HeroAIManager.h"
#include "foundation/Logger.h"

namespace corvane {
namespace {

using Arrow = CharacterBillboard::ArrowType;

// The team is compared first, so an ally gets the Advantage arrow whatever its element, even when
// dead.
Arrow ArrowFor(const BattleEntity& unit, const BattleEntity& target) {
  if (BattleEntity::IsSameTeam(unit.teamType, target.teamType)) return Arrow::Advantage;
  if (target.Dead) return Arrow::Neutral;
  switch (compareElement(unit.Element, target.Element)) {
    case ElementCompare::Advantage:
      return Arrow::Advantage;
    case ElementCompare::Disadvantage:
      return Arrow::Disadvantage;
    case ElementCompare::Neutral:
      break;
  }
  return Arrow::Neutral;
}

}  // namespace

BattleEntity* PlayerCommands::Actor() const {
  return mission_->autoPlayState == AutoplayState::Paused ? mission_->getCharacterByID(selected_)
                                                          : mission_->currentlyActiveEntity;
}

void PlayerCommands::Choose(std::int32_t abilityIndexID) {
  BattleEntity* actor = Actor();
  ability_ = actor ? actor->AbilityForIndexID(abilityIndexID) : nullptr;
  // Lets Click recognise an ability that was selected in an earlier turn.
  turn_ = mission_->characterTurnsTaken;
  Arrows arrows;
  if (ability_ && (mission_->acceptingUserClicks() || mission_->autoPlayState == AutoplayState::Paused))
    for (const BattleEntity* target : ability_->TargetsForPlayer(*mission_))
      arrows[target->uniqueID] = ArrowFor(*actor, *target);
  showArrows(arrows);
}

void PlayerCommands::ShowPreferred() const {
  const BattleEntity* preferred = mission_->autoPlayTargettedCharacter;
  showPreferred(preferred ? preferred->uniqueID : QxGukey());
}

void PlayerCommands::Click(const QxGukey& uniqueID) {
  BattleEntity* tapped = mission_->IsRunning() ? mission_->getCharacterByID(uniqueID) : nullptr;
  if (!tapped) return;
  if (mission_->autoPlayState == AutoplayState::Active) {
    if (BattleEntity::IsSameTeam(tapped->teamType, TeamType::Player) || tapped->hasEffectOfType(EffectType::Stealth) ||
        tapped->hasEffectOfType(EffectType::Immutable))
      return;
    // A reference, so the assignment below changes the battle's own target. Tapping the marked
    // unit again clears it.
    BattleEntity*& preferred = mission_->autoPlayTargettedCharacter;
    preferred = preferred == tapped ? nullptr : tapped;
    return ShowPreferred();
  }
  if (mission_->autoPlayState == AutoplayState::Paused) return ClickWhilePaused(*tapped);
  BattleEntity* actor = Actor();
  // The next turn begins shortly before its abilities are shown.
  if (!mission_->acceptingUserClicks() || !actor || !ability_ || turn_ != mission_->characterTurnsTaken)
    return Logger::Log("User clicked on character, but we aren't having that right now " + tapped->XmlName());
  const auto targets = ability_->TargetsForPlayer(*mission_);
  if (std::ranges::find(targets, tapped) == targets.end()) return showOutOfReach(tapped->uniqueID);
  showArrows({});
  // Empties ability_ before the call, so another tap gives no second command until Choose has run
  // again.
  mission_->useActiveCharacter(*std::exchange(ability_, nullptr), *tapped);
}

/// Sets the target for the selected hero's next turn, or selects the tapped hero.
void PlayerCommands::ClickWhilePaused(BattleEntity& tapped) {
  // A target of the selected ability takes precedence over a new selection: a tap on a hero that
  // the ability can reach gives the order instead of selecting that hero.
  if (BattleEntity* actor = Actor(); actor && ability_ && &ability_->parent() == actor) {
    const auto targets = ability_->TargetsForPlayer(*mission_);
    if (std::ranges::find(targets, &tapped) != targets.end()) {
      actor->CachedAction = std::make_shared<CharacterActionInfo>(
          CharacterActionInfo{&tapped, std::exchange(ability_, nullptr), CharacterActionInfo::certain});
      selected_ = {};
      return showArrows({});
    }
  }
  // Only living heroes of the player with at least one ability can be selected, so front() below
  // has an element.
  if (tapped.teamType != TeamType::Player || tapped.Dead || tapped.Abilities.empty()) {
    if (Actor() && ability_) showOutOfReach(tapped.uniqueID);
    return;
  }
  selected_ = tapped.uniqueID;
  showSelected(selected_);
  Choose(tapped.Abilities.front()->indexID);
}

}  // namespace corvane
