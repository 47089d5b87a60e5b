#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace corvane {

class Character;
struct MissionXML;
struct StageXML;

/// The enemies in each stage of a mission, for choosing the order of attack.
struct StageEnemies {
  using Enemies = std::vector<std::shared_ptr<Character>>;
  std::vector<Enemies> enemiesByStage;

  int stageCount() const { return static_cast<int>(enemiesByStage.size()); }
  /// Returns an empty list if the stage does not exist.
  Enemies getEnemiesForStage(int stage) const {
    return stage >= 0 && stage < stageCount() ? enemiesByStage[static_cast<std::size_t>(stage)] : Enemies();
  }
  Enemies getLastStageEnemies() const { return getEnemiesForStage(stageCount() - 1); }

  /// Returns the enemies of a stage, leader first. Always returns the same ones: enemies from the mission's pool are
  /// taken in the pool's order.
  static Enemies Of(const MissionXML& mission, const StageXML& stage, std::int32_t nodeLevel,
                    std::int32_t rankModifier = 1);
};

}  // namespace corvane
