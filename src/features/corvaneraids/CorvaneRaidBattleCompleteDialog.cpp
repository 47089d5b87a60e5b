#include "features/corvaneraids/CorvaneRaidBattleCompleteDialog.h"

#include "battle/units/Character.h"
#include "battleview/hud/CombatStatsController.h"
#include "battleview/replays/ReplayManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/corvaneraids/RaidRules.h"
#include "features/rewards/RewardItemVis.h"
#include "foundation/Numbers.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/currency/CurrencyItem.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/FloatyTextManagerReward.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

constexpr std::string_view conquestPoints = "conquest_points";

}  // namespace

void CorvaneRaidBattleCompleteDialog::Bind(engine::Binding& bind) {
  using engine::Need;
  ScreenDialogController::Bind(bind);
  bind("missionNameText", missionNameText_, Need::Optional);
  bind("ineligibleForReward", ineligibleForReward_, Need::Optional);
  bind("bossHPLabel", bossHPLabel_, Need::Optional);
  bind("amt_battleDamage", amt_battleDamage_, Need::Optional);
  bind("amt_leaderboardSubtotal", amt_leaderboardSubtotal_, Need::Optional);
  bind("amt_leaderboardTotal", amt_leaderboardTotal_, Need::Optional);
  bind("amt_bounty_bonus", amt_bounty_bonus_, Need::Optional);
  bind("amt_vip_bonus", amt_vip_bonus_, Need::Optional);
  bind("label_bounty_bonus", label_bounty_bonus_, Need::Optional);
  bind("label_vip_bonus", label_vip_bonus_, Need::Optional);
  bind("replayButton", replayButton_, Need::Optional);
  bind("bossPortrait", bossPortrait_, Need::Optional);
  bind("bossContainer", bossContainer_);
  bind("rewardsVis", rewardsVis_);
  bind.Action("OnCombatStatsButtonClick", [this] { OnCombatStatsButtonClick(); });
  if (replayButton_)
    replayButton_->onClick.Add([this] { Services::Get<ReplayManager>().PlayEntryWithGukey(replayID_); });
}

void CorvaneRaidBattleCompleteDialog::Show(QxReward_RewardDefinition rewards,
                                           const QxMission_MissionDamageSummary& damageSummary,
                                           const CorvaneRaidInfo& info, const QxCorvaneRaid_RaidBoss& updatedBoss,
                                           const QxGukey& replayId) {
  boss_ = updatedBoss;
  damageSummary_ = damageSummary;
  replayID_ = replayId;
  // Long replays are not stored.
  SafeSetActive(replayButton_, Services::Get<ReplayManager>().HasEntryForUniqueID(replayId));
  auto& won = rewards.currencyAwarded;
  const auto conquest = std::ranges::find(won, conquestPoints, &QxCurrency_Pair::currencyKey);
  conqRewards_ = {};
  conqRewards_.currencyKey = conquestPoints;
  if (conquest != won.end()) {
    conqRewards_ = *conquest;
    won.erase(conquest);
  }
  for (std::size_t i = 0; i < rewardsVis_.size(); ++i) {
    SafeSetActive(rewardsVis_[i], i < won.size());
    if (i < won.size())
      rewardsVis_[i]->SetRewardByKey(won[i].currencyKey, 0,
                                     TruncateToInt32(static_cast<double>(won[i].currencyAmount)));
  }
  NullSafeSetText(missionNameText_, FloorName(boss_.raidId));
  bossContainer_->setCharacter(info.bossC);
  bossContainer_->SetCharacterHealthFraction(HealthFraction(boss_), true);
  NullSafeSetTextFromLoc(bossHPLabel_, "corvane_raid_boss_health", {GetPlayerFacingHPForBoss(boss_)});
  SetPortrait(bossPortrait_, boss_.raidId);
}

void CorvaneRaidBattleCompleteDialog::Breakdown(const QxCorvaneRaid_MissionResult& result) {
  const bool ineligible = result.alreadyGotBossRewards;
  const auto show = [ineligible](const engine::Ref<engine::Text>& label, const char* key, std::int64_t value,
                                 const char* keyIfIneligible = nullptr) {
    const bool counts = !ineligible || !keyIfIneligible;
    NullSafeSetTextFromLoc(label, std::string("corvane_raid_missionlaunch_results_") + (counts ? key : keyIfIneligible),
                           {value});
  };
  show(label_bounty_bonus_, "leaderboardBonusMult", TruncateToInt64(result.leaderboardBonusMult));
  show(label_vip_bonus_, "leaderboardVipBonusMult", TruncateToInt64(result.leaderboardBonusVIPMult));
  show(amt_battleDamage_, "battleDamage_amt", result.battleDamage);
  show(amt_leaderboardSubtotal_, "leaderboardSubtotal_amt", result.leaderboardSubtotal, "ineligible_value");
  show(amt_bounty_bonus_, "leaderboardBonusMult_amt", RoundToInt32(result.amtFromBonusMult), "ineligible_value");
  show(amt_vip_bonus_, "leaderboardVipBonusMult_amt", RoundToInt32(result.amtFromVIPMult), "ineligible_value");
  show(amt_leaderboardTotal_, "leaderboardTotal_amt", result.leaderboardTotal, "ineligible_value_na");
  SafeSetActive(ineligibleForReward_, !ineligible);
}

void CorvaneRaidBattleCompleteDialog::OnCombatStatsButtonClick() {
  if (Director().IsDialogActive("CombatStats")) return;
  Director().PushDialogWithKey("CombatStats", [summary = damageSummary_, boss = boss_](CombatStatsController& stats) {
    stats.Init(summary, {GetCharacterForBoss(boss)});
  });
}

void CorvaneRaidBattleCompleteDialog::DialogDidConfirm() {
  if (auto* texts = FloatyTextManagerReward::Instance()) texts->factoryCurrency(CurrencyItem(conqRewards_));
  ScreenDialogController::DialogDidConfirm();
}

}  // namespace corvane
