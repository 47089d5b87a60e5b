#pragma once

#include <string>
#include <string_view>

#include "journeys/Game.h"
#include "realm/Realm.h"

namespace corvane {

/// Marks all free gifts as taken, since their offers would pop up during the deeds.
void TakeGifts(realm::Player& player);

/// Plays the game by instructions:
///
///   Hands{game, realm}.Do("Equipment", "helm upgradeButton");
struct Hands {
  Game& game;
  realm::Realm& realm;

  /// Goes to a place and does something there. Returns the first step that is impossible, or an empty text.
  ///
  /// `place` is a screen, a link such as "worldmap|quest|daily", "*" and an example's key, "+" and a lesson, or "#" and
  /// a place of the map.
  ///
  /// `steps` are parts to tap, by name or path, separated by spaces. "!portrait" holds a part instead, "?ConfirmButton"
  /// may be missing. "@knight_fire" selects the next hero of that kind, "$marks_small" an offer. "nameInput=Ida" types,
  /// "90s" waits, "back" presses the back key, "away" drops the connection. "five" selects a team of five heroes,
  /// "fight" wins the battle and closes its results.
  std::string Do(std::string_view place, std::string_view steps);
  std::string Do(std::string_view steps);
  /// True if the step is a tap on one part.
  static bool IsTap(std::string_view step);

  /// Waits until every request has been answered or given up, and all messages have arrived.
  void Settle();
  /// Closes dialogs and screens, and logs in again if necessary.
  bool GetsBackToTheMap();

  // For messages:
  std::string Words();
  std::string CanBeTapped();

 private:
  bool Try(std::string_view step);
};

}  // namespace corvane
