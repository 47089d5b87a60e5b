#pragma once

#include <functional>
#include <memory>

#include "protocol/mission.h"

namespace corvane {

class MissionInfo;
class MissionInstance;

/// Interface of the dialog "Defeat", where the player can pay to continue if the mission allows it.
class DefeatDialog {
 public:
  virtual ~DefeatDialog() = default;
  virtual void Show(std::shared_ptr<MissionInfo> info, bool allowContinue,
                    std::function<void(bool continueRequested)> onResult) = 0;
  /// Returns true if the player has already paid to continue, but the answer was lost. May be empty.
  std::function<bool()> isPaid;
};

/// Interface of "RewardDialog", "RewardDialogNoXP" and "TournamentRewardDialog", which show the results of a battle.
/// The mission is null for background battles.
class BattleResultDialog {
 public:
  virtual ~BattleResultDialog() = default;
  virtual void Show(std::shared_ptr<MissionInfo> info, const QxMission_MissionResultsResponse& results,
                    std::shared_ptr<MissionInstance> mission, bool showEnemyInfo, std::function<void()> onDone) = 0;
};

}  // namespace corvane
