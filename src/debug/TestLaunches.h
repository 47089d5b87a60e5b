#pragma once

#include <string>

namespace corvane {

/// Longer actions of the debug menu. Each receives the typed text.
struct TestLaunches {
  /// Moves the server's clock by "1", "1:30" or "-2.12:00".
  static void SetTimeOffset(const std::string& typed);
  /// Plays any mission at any level, for example "mission_story_1_3 40". Remembers the team.
  static void PlayMission(const std::string& typed);
  /// Plays a floor of a co-op dungeon without a partner.
  static void TestCoop(const std::string& typed);
  /// Allocates memory until the device sends a warning, then frees it.
  static void CauseMemoryCrash(const std::string& typed);
};

}  // namespace corvane
