#pragma once

#include "features/tutorial/Pupil.h"
#include "journeys/Game.h"

namespace corvane {

/// Does what tutorials ask for, and nothing else. Returns false if they end before `done` returns true.
inline bool Obey(Game& game, const std::function<bool()>& done) {
  for (int i = 0; i < 300 && !done(); ++i) {
    if (!game.Until([&] { return done() || NextStepOfTutorial(); })) break;
    game.driver.RunFor(0.5);
    if (const auto step = done() ? nullptr : NextStepOfTutorial()) step();
  }
  return done();
}

}  // namespace corvane
