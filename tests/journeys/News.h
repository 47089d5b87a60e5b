#pragma once

#include "journeys/Game.h"

namespace corvane {

/// Closes the dialogs that greet players on the map, such as completed quests.
inline void CloseNews(Game& game) {
  if (!game.SeesMap()) return;
  game.driver.RunFor(1);
  while (ScreenDirector::Director().CurrentDialog()) {
    ScreenDirector::Director().PopAllDialogs();
    game.driver.RunFor(1);
  }
}

}  // namespace corvane
