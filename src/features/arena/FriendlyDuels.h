#pragma once

#include <string>

namespace corvane {

/// Friendly battles against the defence teams of friends and guild members. Works without the screen that called it.
struct FriendlyDuels {
  /// Opens the choice of a team against this player's defenders. Shows a message if there are none.
  static void BeginDuel(const std::string& playerID);
  /// Opens the choice of defenders. The current ones are selected at first.
  static void ChooseDefenders();
};

}  // namespace corvane
