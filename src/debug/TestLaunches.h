#pragma once

#include <string>

namespace corvane {

/// Options of the debug menu that begin something longer. Each takes what was typed.
struct TestLaunches {
  /// "1", "1:30", "-2.12:00": the server's clock goes so far ahead, and all that hangs on it.
  static void SetTimeOffset(const std::string& typed);
  /// "mission_story_1_3 40": any mission at any level, with a team that is remembered.
  static void PlayMission(const std::string& typed);
  /// Fights a floor of the dungeon for two without a partner.
  static void TestCoop(const std::string& typed);
  /// Takes memory until the device complains, and gives it all back then.
  static void CauseMemoryCrash(const std::string& typed);
};

}  // namespace corvane
