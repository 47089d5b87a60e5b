#pragma once

#include "gamedata/GameData.h"

namespace corvane {

/// What a T works out of the game data, once, and again when there is other data. Main thread only.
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
