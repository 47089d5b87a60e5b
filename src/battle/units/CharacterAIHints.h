#pragma once

#include <array>

#include "foundation/QxGukey.h"

namespace corvane {

/// What the player asks of a hero's automatic play. Only testers see it: the AI does not follow it.
struct CharacterAIHints {
  std::array<bool, 4> abilityLocks{};  ///< by the place of the ability; the basic one comes first
  QxGukey focusTargetID;               ///< the zero key: nobody in particular

  /// A hero and its copies in battles share theirs, for as long as the program runs.
  static CharacterAIHints& Of(const QxGukey& hero);
};

}  // namespace corvane
