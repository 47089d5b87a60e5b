#pragma once

#include <cstdint>
#include <string_view>

namespace corvane {

enum class MissionType : std::int32_t;

/// How the launch screen looks and behaves for a type of mission.
struct LaunchKind {
  enum class Enemies { None, Hidden, Shown };

  std::string_view currency = {};        ///< currency that the mission costs, or empty
  std::string_view secondCurrency = {};  ///< also shown
  Enemies enemies = Enemies::None;
  bool hasAttackOrder = true;  ///< the player can choose which enemies to attack first
  bool canRaid = false;
  const char* title = "missionlaunch_title_battle";
  const char* button = "missionlaunch_button_battle";  ///< null if there is only the raid button

  /// Returns default values for types that this screen does not support.
  static const LaunchKind& Of(MissionType type);
  bool IsDefense() const;  ///< defences can be left empty
};

}  // namespace corvane
