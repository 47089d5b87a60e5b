#pragma once

#include <functional>
#include <memory>

#include "protocol/mission.h"

namespace corvane {

class MissionInfo;
class MissionInstance;

/// The dialog "Defeat" is one of these: the player may pay to go on, where the mission allows it.
class DefeatDialog {
 public:
  virtual ~DefeatDialog() = default;
  virtual void Show(std::shared_ptr<MissionInfo> info, bool allowContinue,
                    std::function<void(bool continueRequested)> onResult) = 0;
};

/// So are "RewardDialog", "RewardDialogNoXP" and "TournamentRewardDialog": what a battle has brought. The mission is
/// null for one that nobody watched.
class BattleResultDialog {
 public:
  virtual ~BattleResultDialog() = default;
  virtual void Show(std::shared_ptr<MissionInfo> info, const QxMission_MissionResultsResponse& results,
                    std::shared_ptr<MissionInstance> mission, bool showEnemyInfo, std::function<void()> onDone) = 0;
};

}  // namespace corvane
