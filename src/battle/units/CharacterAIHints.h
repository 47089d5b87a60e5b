#pragma once

#include <array>

#include "foundation/QxGukey.h"

namespace corvane {

/// The player's hints for a hero's automatic play. Only testers see them, and the AI ignores them.
struct CharacterAIHints {
  std::array<bool, 4> abilityLocks{};  ///< by position; the basic ability is first
  QxGukey focusTargetID;               ///< zero if there is none

  /// Shared by a hero and its copies in battles until the program ends.
  static CharacterAIHints& Of(const QxGukey& hero);
};

}  // namespace corvane
