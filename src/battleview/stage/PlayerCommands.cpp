#include "battleview/stage/PlayerCommands.h"

#include <algorithm>

#include "battle/abilities/Ability.h"
#include "battle/abilities/TargettingFilter.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/BattleEntity.h"
#include "foundation/Logger.h"

namespace corvane {
namespace {

using Arrow = CharacterBillboard::ArrowType;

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

std::vector<BattleEntity*> PlayerCommands::Targets(const BattleEntity* tapped) const {
  std::vector<BattleEntity*> units = mission_->allCharacters;
  const BattleEntity& actor = *mission_->currentlyActiveEntity;
  bool ignoresStealth = false, ignoresTaunt = false;
  for (const auto& filter : *ability_->rules().TargettingRestrictions) {
    ignoresStealth |= filter->ignoreStealth;
    ignoresTaunt |= filter->ignoreTaunt;
  }
  if (!ignoresStealth) TargettingFilter_RemoveStealthedEnemies().filterTargets(units, actor, false, tapped);
  if (!ignoresTaunt) TargettingFilter_EnemiesTaunting().filterTargets(units, actor, false, tapped);
  ability_->filterTargets(units, *mission_, false);
  return units;
}

void PlayerCommands::Choose(std::int32_t abilityIndexID) {
  BattleEntity* actor = mission_->currentlyActiveEntity;
  ability_ = actor ? actor->AbilityForIndexID(abilityIndexID) : nullptr;
  Arrows arrows;
  if (ability_ && mission_->acceptingUserClicks())
    for (const BattleEntity* target : Targets(nullptr)) arrows[target->uniqueID] = ArrowFor(*actor, *target);
  showArrows(arrows);
}

void PlayerCommands::Click(const QxGukey& uniqueID) {
  BattleEntity* tapped = mission_->getCharacterByID(uniqueID);
  if (!tapped || tapped->hasEffectOfType(EffectType::Immutable)) return;
  if (mission_->autoPlayState == AutoplayState::Active) {
    if (BattleEntity::IsSameTeam(tapped->teamType, TeamType::Player) || tapped->hasEffectOfType(EffectType::Stealth))
      return;
    BattleEntity*& preferred = mission_->autoPlayTargettedCharacter;
    preferred = preferred == tapped ? nullptr : tapped;
    return showPreferred(preferred ? preferred->uniqueID : QxGukey());
  }
  if (!mission_->acceptingUserClicks() || !mission_->currentlyActiveEntity || !ability_)
    return Logger::Log("User clicked on character, but we aren't having that right now " + tapped->XmlName());
  const auto targets = Targets(tapped);
  if (std::ranges::find(targets, tapped) == targets.end())
    return Logger::Log("Clicked character is not in the valid targets list for the current ability");
  showArrows({});
  mission_->useActiveCharacter(*std::exchange(ability_, nullptr), *tapped);
}

}  // namespace corvane
