#pragma once

#include "battle/flow/MissionInstance.h"

namespace corvane {

class QxCorvaneRaid_RaidBoss;
class Row;

/// An attack on a raid boss, who starts with the health left by earlier attacks.
class MissionInstanceCorvaneRaid final : public MissionInstance {
 public:
  /// `floor` is the raid floor's row, which strengthens the boss. The boss leads the enemies of the first stage.
  MissionInstanceCorvaneRaid(std::shared_ptr<MissionInfo> info, const QxCorvaneRaid_RaidBoss& bossInfo,
                             MissionResultCallback onResult, const Row& floor);

  /// The damage to the boss after the battle, or 0 if there was none.
  float GetDamageDone() const { return bossHPPreBattle_ - std::max(bossHPPostBattle_, 0.0f); }

 protected:
  void endStage(bool completed, bool quit) override;

 private:
  BattleEntity* boss_ = nullptr;
  float bossHPPreBattle_ = 0;
  float bossHPPostBattle_ = 0;
};

}  // namespace corvane
