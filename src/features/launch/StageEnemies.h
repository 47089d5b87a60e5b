#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace corvane {

class Character;
struct MissionXML;
struct StageXML;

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

  /// Those of one stage, their leader first, and the same each time one looks: who is drawn from the mission's pool is
  /// taken in its order.
  static Enemies Of(const MissionXML& mission, const StageXML& stage, std::int32_t nodeLevel,
                    std::int32_t rankModifier = 1);
};

}  // namespace corvane
