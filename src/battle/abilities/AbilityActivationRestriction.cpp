#include "battle/abilities/AbilityActivationRestriction.h"

#include "account/Team.h"
#include "account/items/Equipment.h"
#include "battle/abilities/Ability.h"
#include "battle/units/Character.h"

namespace corvane {

const Kinds<AbilityActivationRestriction> activationRestrictionKinds = {
    Kind<AbilityActivationRestriction_Factor>{"factor", 0},
    Kind<AbilityActivationRestriction_Leader>{"leader", 1},
    Kind<AbilityActivationRestriction_Artifact>{"artifact", 2},
    Kind<AbilityActivationRestriction_Crown>{"crown", 3},
    Kind<AbilityActivationRestriction_Area>{"area", 4},
    Kind<AbilityActivationRestriction_StartInactive>{"startinactive", 5},
    Kind<AbilityActivationRestriction_Unlock>{"unlock", 6}};

void AbilityActivationRestriction_Factor::Describe(Fields& f) {
  f({"factor", "element"}, element);
  f({"min", "minCount"}, minCount);
}

bool AbilityActivationRestriction_Factor::canActivate(Ability&, const BattleEntity&, AreaRestriction,
                                                      const Team* team) const {
  const auto count = team ? std::ranges::count(team->getAllEntities(), element, &BattleEntity::Element) : 0;
  return count >= minCount;
}

bool AbilityActivationRestriction_Leader::canActivate(Ability&, const BattleEntity& unit, AreaRestriction,
                                                      const Team*) const {
  return unit.IsLeader;
}

bool AbilityActivationRestriction_Artifact::canActivate(Ability&, const BattleEntity& unit, AreaRestriction,
                                                        const Team*) const {
  return unit.IsArtifactEquipped;
}

void AbilityActivationRestriction_Crown::Describe(Fields& f) {
  f({"non_leader_percentage", "nonLeaderPercentage"}, nonLeaderPercentage);
}

bool AbilityActivationRestriction_Crown::canActivate(Ability& ability, const BattleEntity& unit, AreaRestriction,
                                                     const Team* team) const {
  const auto crownOf = [](const BattleEntity& entity) {
    return static_cast<const Character&>(entity).getEquipmentInSlot(QxEquipment_SlotType::crown);
  };
  if (team) {
    const auto crown = crownOf(unit);
    for (const auto& leader : team->getAllLeaders()) {
      const auto leaderCrown = crownOf(*leader);
      if (!crown || !leaderCrown || crown->abilityKey != leaderCrown->abilityKey) return false;
    }
  }
  if (!unit.IsLeader) ability.effectiveness = nonLeaderPercentage;
  return true;
}

void AbilityActivationRestriction_Area::Describe(Fields& f) { f({"area", "areaRestrict"}, areaRestrict); }

void AbilityActivationRestriction_Unlock::Describe(Fields& f) {
  f({"unlock_stars", "UnlockStars"}, UnlockStars);
  f({"unlock_level", "UnlockLevel"}, UnlockLevel);
}

bool AbilityActivationRestriction_Unlock::canActivate(Ability&, const BattleEntity& unit, AreaRestriction,
                                                      const Team*) const {
  return IsUnlocked(UnlockStars, UnlockLevel, unit.Stars, unit.Level());
}

}  // namespace corvane
