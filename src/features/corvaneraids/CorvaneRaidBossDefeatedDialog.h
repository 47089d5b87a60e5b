#pragma once

#include <vector>

#include "protocol/corvaneraids.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

class RewardItemPanel;

/// "CorvaneRaidBossDefeated": the guild has defeated a boss. Shows the player's score, rank and rewards.
class CorvaneRaidBossDefeatedDialog final : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void Init(const QxCorvaneRaid_OnBossKillMessage& msg);

 private:
  engine::Ref<engine::Text> missionNameText_, amt_raidScore_, amt_leaderboardPosition_, amt_completeTime_;
  engine::Ref<engine::Text> amt_globalBestCompleteTime_, amt_globalBestCompleteCorvane_;
  engine::Ref<engine::Image> portrait_;
  std::vector<engine::Ref<RewardItemPanel>> rewardItemPanels_;
};

}  // namespace corvane
