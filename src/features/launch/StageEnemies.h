#pragma once

#include <memory>
#include <vector>

namespace corvane {

class Character;

/// Who waits in each stage of a mission, for the order in which they are to be attacked.
struct StageEnemies {
  using Enemies = std::vector<std::shared_ptr<Character>>;
  std::vector<Enemies> enemiesByStage;

  int stageCount() const { return static_cast<int>(enemiesByStage.size()); }
  /// Nobody in a stage that there is not.
  Enemies getEnemiesForStage(int stage) const {
    return stage >= 0 && stage < stageCount() ? enemiesByStage[static_cast<std::size_t>(stage)] : Enemies();
  }
  Enemies getLastStageEnemies() const { return getEnemiesForStage(stageCount() - 1); }
};

}  // namespace corvane
