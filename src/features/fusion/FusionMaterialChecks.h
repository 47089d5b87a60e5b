#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "account/FeatureManager.h"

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

/// Tells why a hero cannot be used, with a button that leads to the place where it is busy.
void ShowWhyBusy(const Character& hero);
/// Tells the player where a hero is busy. Returns false if it is not busy in this context.
bool ShowWhyAway(const Character& hero, BusyContext context = BusyContext::Any);

}  // namespace corvane
