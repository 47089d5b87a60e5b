#pragma once

#include <string>
#include <string_view>

namespace corvane {

/// The part of the story that unlocks a temple, dungeon or event, according to its row.
struct TempleUnlock {
  explicit TempleUnlock(std::string_view regionKey);

  bool isActive = false;  ///< true if it is part of the game
  std::string storyKey, difficulty;
  std::int32_t node = 0;  ///< 0 means the whole difficulty

  bool IsMet() const;
  /// Returns a text with the condition.
  std::string LockedText() const;
};

}  // namespace corvane
