#pragma once

#include "gamedata/GameData.h"

namespace corvane {

/// Calculates a T from the game data once, and again after the data changed. Main thread only.
///
///   FromGameData<HeroTables>()->GetMaxStars()
template <class T>
const std::shared_ptr<const T>& FromGameData() {
  static GameData::Share data;
  static std::shared_ptr<const T> made;
  if (data.get() != &GameData::Current()) {
    made = std::make_shared<const T>(GameData::Current());
    data = GameData::CurrentShare();
  }
  return made;
}

}  // namespace corvane
