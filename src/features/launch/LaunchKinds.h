#pragma once

#include <cstdint>
#include <string_view>

namespace corvane {

enum class MissionType : std::int32_t;

/// What the launch screen shows and asks for a type of mission.
struct LaunchKind {
  enum class Enemies { None, Hidden, Shown };

  std::string_view currency = {};        ///< that it costs; empty: none
  std::string_view secondCurrency = {};  ///< shown besides
  Enemies enemies = Enemies::None;
  bool hasAttackOrder = true;  ///< the player may say whom to attack first
  bool canRaid = false;
  const char* title = "missionlaunch_title_battle";
  const char* button = "missionlaunch_button_battle";  ///< null: there is only the one for raids

  /// A plain one for types that this screen is not made for.
  static const LaunchKind& Of(MissionType type);
  bool IsDefense() const;  ///< nobody need take part
};

}  // namespace corvane
