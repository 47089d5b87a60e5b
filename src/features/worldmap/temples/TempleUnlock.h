#pragma once

#include <string>
#include <string_view>

namespace corvane {

/// What of the story must be won before a temple, dungeon or event opens to the player, as its row has it.
struct TempleUnlock {
  explicit TempleUnlock(std::string_view regionKey);

  bool isActive = false;  ///< it is in the game at all
  std::string storyKey, difficulty;
  std::int32_t node = 0;  ///< 0: the whole difficulty

  bool IsMet() const;
  /// Tells the player what to win.
  std::string LockedText() const;
};

}  // namespace corvane
