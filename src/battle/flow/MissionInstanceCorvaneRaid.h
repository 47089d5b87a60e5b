#pragma once

#include "battle/flow/MissionInstance.h"

namespace corvane {

class QxCorvaneRaid_RaidBoss;
class Row;

/// An attack on a raid's boss, who comes with the health that earlier ones have left.
class MissionInstanceCorvaneRaid final : public MissionInstance {
 public:
  /// `floor` is the row of the raid's floor, which makes the boss stronger. The boss leads the first stage's enemies.
  MissionInstanceCorvaneRaid(std::shared_ptr<MissionInfo> info, const QxCorvaneRaid_RaidBoss& bossInfo,
                             MissionResultCallback onResult, const Row& floor);

  /// To the boss, when the battle has ended; 0 when there is none.
  float GetDamageDone() const { return bossHPPreBattle_ - std::max(bossHPPostBattle_, 0.0f); }

 protected:
  void endStage(bool completed, bool quit) override;

 private:
  BattleEntity* boss_ = nullptr;
  float bossHPPreBattle_ = 0;
  float bossHPPostBattle_ = 0;
};

}  // namespace corvane
