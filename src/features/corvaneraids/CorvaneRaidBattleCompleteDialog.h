#pragma once

#include <memory>
#include <vector>

#include "features/corvaneraids/CorvaneRaidInfo.h"
#include "protocol/currency.h"
#include "protocol/mission.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace corvane {

class CharacterPortraitContainer;
class RewardItemVis;

/// "CorvaneRaidBountyResults": rewards and score of an attack on the guild's boss.
class CorvaneRaidBattleCompleteDialog final : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;

  void Show(QxReward_RewardDefinition rewards, const QxMission_MissionDamageSummary& damageSummary,
            const CorvaneRaidInfo& info, const QxCorvaneRaid_RaidBoss& updatedBoss, const QxGukey& replayId);
  void Breakdown(const QxCorvaneRaid_MissionResult& result);
  void DialogDidConfirm() override;
  void DialogDidCancel() override { DialogDidConfirm(); }

  /// Delays the message about a defeated boss until this dialog is closed.
  std::shared_ptr<void> heldKills;

 private:
  void OnCombatStatsButtonClick();

  engine::Ref<engine::Text> missionNameText_, ineligibleForReward_, bossHPLabel_;
  engine::Ref<engine::Text> amt_battleDamage_, amt_leaderboardSubtotal_, amt_leaderboardTotal_;
  engine::Ref<engine::Text> amt_bounty_bonus_, amt_vip_bonus_, label_bounty_bonus_, label_vip_bonus_;
  engine::Ref<engine::Button> replayButton_;
  engine::Ref<engine::Image> bossPortrait_;
  engine::Ref<CharacterPortraitContainer> bossContainer_;
  std::vector<engine::Ref<RewardItemVis>> rewardsVis_;

  QxMission_MissionDamageSummary damageSummary_;
  QxCorvaneRaid_RaidBoss boss_;
  QxCurrency_Pair conqRewards_;  // shown as floating text when the dialog closes
  QxGukey replayID_;
};

}  // namespace corvane
