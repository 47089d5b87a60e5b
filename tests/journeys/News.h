#pragma once

#include "journeys/Game.h"

namespace corvane {

/// Closes what greets players on the map, one after another: quests that are done, and where the story goes on.
inline void CloseNews(Game& game) {
  if (!game.SeesMap()) return;
  game.driver.RunFor(1);
  while (ScreenDirector::Director().CurrentDialog()) {
    ScreenDirector::Director().PopAllDialogs();
    game.driver.RunFor(1);
  }
}

}  // namespace corvane
