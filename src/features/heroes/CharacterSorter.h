#pragma once

#include <cstdint>

#include "battle/units/Character.h"

namespace corvane {

class Team;

/// Sorts lists of heroes. The numbers are stored as the player's choice.
///
///   std::ranges::sort(heroes, CharacterSorter{CharacterSorter::SortByLevel});
struct CharacterSorter {
  enum Style : std::int32_t { SortByStars, SortByLevel, SortByFactor, SortByHero, SortByFaction, SortByRole };

  Style style = SortByStars;
  std::int32_t Direction = 1;  ///< -1 reverses the order

  /// Returns a negative number if x comes first. Never returns 0 for different heroes.
  std::int32_t Compare(const Character& x, const Character& y) const;
  /// Accepts pointers to heroes or units.
  template <class Hero>
  bool operator()(const Hero& x, const Hero& y) const {
    return Compare(static_cast<const Character&>(*x), static_cast<const Character&>(*y)) < 0;
  }
};

/// Sorts teams by the totals of their heroes.
struct TeamSorter {
  enum Style : std::int32_t { SortTeamByName, SortTeamByStars, SortTeamByLevel };

  Style style = SortTeamByLevel;
  std::int32_t dir = 1;

  std::int32_t Compare(const Team& x, const Team& y) const;
  template <class TeamPointer>
  bool operator()(const TeamPointer& x, const TeamPointer& y) const {
    return Compare(*x, *y) < 0;
  }
};

}  // namespace corvane
