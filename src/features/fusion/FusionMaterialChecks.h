#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

namespace corvane {

class Character;

enum class CheckFusionMaterialTypes : std::int32_t {
  BarracksMin4,  ///< too few heroes would remain
  UnderLevel3,   ///< new players must keep their good heroes
  Equipment,     ///< this and the following checks only warn
  HigherStar,
  HigherQuality,
  SkilledHeroes
};

/// Calls `goOn` if these heroes may be used up and the player has confirmed all warnings.
void CheckFusionMaterials(const Character& target, const std::vector<std::shared_ptr<Character>>& materials,
                          std::function<void()> goOn, std::span<const CheckFusionMaterialTypes> checksToExclude = {});

/// Only warns. Calls `goOn` if none of these heroes is valuable or the player has confirmed the warnings.
void ConfirmFusionMaterials(const Character& target, const std::vector<std::shared_ptr<Character>>& materials,
                            std::function<void()> goOn, std::span<const CheckFusionMaterialTypes> checksToExclude = {});

}  // namespace corvane
