#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

namespace corvane {

class Character;

enum class CheckFusionMaterialTypes : std::int32_t {
  BarracksMin4,  ///< too few heroes would be left
  UnderLevel3,   ///< new players keep their good ones
  Equipment,     ///< from here on the player may go on
  HigherStar,
  HigherQuality,
  SkilledHeroes
};

/// Goes on when nothing speaks against giving these heroes away, or when the player says so.
void CheckFusionMaterials(const Character& target, const std::vector<std::shared_ptr<Character>>& materials,
                          std::function<void()> goOn, std::span<const CheckFusionMaterialTypes> checksToExclude = {});

/// Says why a hero cannot be given, and leads to where it is busy.
void ShowWhyBusy(const Character& hero);

}  // namespace corvane
