#pragma once

#include "battle/units/Character.h"
#include "battle/units/CharacterFilter.h"

namespace corvane {

/// Accepts heroes for co-op dungeons. Equipment is not allowed there. Teams of partners and allies are not checked.
inline std::shared_ptr<CharacterFilter> CoopHeroFilter() {
  return std::make_shared<CharacterFilter_Delegate>(std::vector<CharacterFilter_Delegate::Condition>{
      [](const Character& hero) { return hero.GetEquipmentCount() == 0; }});
}

}  // namespace corvane
