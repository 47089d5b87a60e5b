#pragma once

#include <algorithm>
#include <functional>
#include <span>
#include <vector>

#include "foundation/QxGukey.h"
#include "gamedata/Fields.h"

namespace corvane {

class Character;

/// A filter for heroes. Filters are shared and immutable.
struct CharacterFilter : Rule {
  virtual bool Accepts(const Character& hero) const = 0;

  /// Removes other heroes or units from a list.
  template <class Heroes>
  void filter(Heroes& heroes) const {
    std::erase_if(heroes, [this](const auto& hero) { return !Accepts(static_cast<const Character&>(*hero)); });
  }
};

/// A filter whose conditions must all be met:
///
///   CharacterFilter_Delegate({&Character::IsUsableInCombat, [](const Character& hero) { return hero.Stars > 3; }})
///   CharacterFilter_Delegate({std::bind_front(IsHeroUsableInTraining, std::cref(*target))})
struct CharacterFilter_Delegate final : CharacterFilter {
  using Condition = std::function<bool(const Character&)>;
  explicit CharacterFilter_Delegate(std::vector<Condition> conditions) : conditions(std::move(conditions)) {}
  bool Accepts(const Character& hero) const override {
    return std::ranges::all_of(conditions, [&hero](const Condition& condition) { return condition(hero); });
  }
  std::vector<Condition> conditions;
};

// Possible uses of a hero, partly for the growth of another one.
bool IsHeroUsableAsFusionTarget(const Character& hero);
bool IsHeroUsableInEvolution(const Character& target, const Character& hero);
bool IsHeroUsableInEvolutionOrTraining(const Character& target, const Character& hero);
bool IsHeroUsableInTraining(const Character& target, const Character& hero);
bool IsHeroUsableInRanking(const Character& target, const Character& hero);
bool IsHeroUsableInFusion(std::span<const QxGukey> busyIDs, const Character& target, const Character& hero);
/// False for the target itself.
bool IsHeroPartOfFamily(const Character& target, const Character& hero);

}  // namespace corvane
