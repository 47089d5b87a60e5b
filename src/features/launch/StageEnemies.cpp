#include "features/launch/StageEnemies.h"

#include "battle/flow/EnemyMaking.h"
#include "battle/units/Character.h"
#include "foundation/Random.h"

namespace corvane {

StageEnemies::Enemies StageEnemies::Of(const MissionXML& mission, const StageXML& stage, std::int32_t nodeLevel,
                                       std::int32_t rankModifier) {
  const Random::Seeded sameLevels(static_cast<std::uint64_t>(nodeLevel));
  Enemies enemies;
  std::size_t drawn = 0;
  for (const StageXML::EnemyEntry& entry : stage.Enemies) {
    auto enemy = entry.Pool ? CreateEnemyFromPool(entry, mission.Pool, drawn, drawn, nodeLevel, rankModifier)
                            : CreateEnemyFromXML(entry, nodeLevel, rankModifier);
    if (entry.Pool) ++drawn;
    if (!enemy) continue;
    enemy->IsLeader = enemies.empty();
    enemies.push_back(std::move(enemy));
  }
  return enemies;
}

}  // namespace corvane
