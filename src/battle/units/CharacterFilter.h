#pragma once

#include <algorithm>
#include <functional>
#include <span>
#include <vector>

#include "foundation/QxGukey.h"
#include "gamedata/Fields.h"

namespace corvane {

class Character;

/// Which heroes may be chosen. Filters are shared and never change.
struct CharacterFilter : Rule {
  virtual bool Accepts(const Character& hero) const = 0;

  /// Takes the others off a list of heroes, or of units.
  template <class Heroes>
  void filter(Heroes& heroes) const {
    std::erase_if(heroes, [this](const auto& hero) { return !Accepts(static_cast<const Character&>(*hero)); });
  }
};

/// A filter of conditions that must all hold:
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

// What a hero is good for, itself and for the growth of another one.
bool IsHeroUsableAsFusionTarget(const Character& hero);
bool IsHeroUsableInEvolution(const Character& target, const Character& hero);
bool IsHeroUsableInEvolutionOrTraining(const Character& target, const Character& hero);
bool IsHeroUsableInTraining(const Character& target, const Character& hero);
bool IsHeroUsableInRanking(const Character& target, const Character& hero);
bool IsHeroUsableInFusion(std::span<const QxGukey> busyIDs, const Character& target, const Character& hero);
/// The target itself is not.
bool IsHeroPartOfFamily(const Character& target, const Character& hero);

}  // namespace corvane
