#pragma once

#include "battle/units/Character.h"
#include "battle/units/CharacterFilter.h"

namespace corvane {

/// Who may enter a dungeon for two. Only what heroes are by themselves counts there; partners and allies come as they
/// are.
inline std::shared_ptr<CharacterFilter> CoopHeroFilter() {
  return std::make_shared<CharacterFilter_Delegate>(std::vector<CharacterFilter_Delegate::Condition>{
      [](const Character& hero) { return hero.GetEquipmentCount() == 0; }});
}

}  // namespace corvane
