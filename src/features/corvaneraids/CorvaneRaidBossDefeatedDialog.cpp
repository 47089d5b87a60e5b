#include "features/corvaneraids/CorvaneRaidBossDefeatedDialog.h"

#include "account/GlobalDataCache.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/corvaneraids/RaidRules.h"
#include "features/rewards/RewardItemPanel.h"
#include "foundation/TimeTools.h"
#include "protocol/guild.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/currency/CurrencyItem.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void CorvaneRaidBossDefeatedDialog::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("missionNameText", missionNameText_);
  bind("amt_raidScore", amt_raidScore_);
  bind("amt_leaderboardPosition", amt_leaderboardPosition_);
  bind("amt_completeTime", amt_completeTime_);
  bind("amt_globalBestCompleteTime", amt_globalBestCompleteTime_);
  bind("amt_globalBestCompleteCorvane", amt_globalBestCompleteCorvane_);
  bind("portrait", portrait_);
  bind("rewardItemPanels", rewardItemPanels_);
}

void CorvaneRaidBossDefeatedDialog::Init(const QxCorvaneRaid_OnBossKillMessage& msg) {
  NullSafeSetText(missionNameText_, FloorName(msg.boss.raidId));
  NullSafeSetTextFromLoc(amt_raidScore_, "corvane_raid_missionlaunch_results_leaderboardTotal_amt", {msg.raidScore});
  if (msg.leaderboardRank > 0)
    NullSafeSetTextFromLoc(amt_leaderboardPosition_, "label_number", {msg.leaderboardRank});
  else
    NullSafeSetText(amt_leaderboardPosition_, "-");  // the player earned no points
  NullSafeSetText(amt_completeTime_, TimeTools::GetPrettyStringForSeconds(msg.completeTime));
  NullSafeSetText(amt_globalBestCompleteTime_, "?");
  NullSafeSetText(amt_globalBestCompleteCorvane_, "?");
  SetPortrait(portrait_, msg.boss.raidId);

  const auto& won = msg.rewards.currencyAwarded;
  for (std::size_t i = 0; i < rewardItemPanels_.size(); ++i) {
    SafeSetActive(rewardItemPanels_[i], i < won.size());
    if (i < won.size()) rewardItemPanels_[i]->setItem(std::make_shared<CurrencyItem>(won[i]), true);
  }

  if (msg.bestCompleteTime < 0) return;
  NullSafeSetText(amt_globalBestCompleteTime_, TimeTools::GetPrettyStringForSeconds(msg.bestCompleteTime));
  GlobalDataCache::getGuildData({msg.bestCompleteCorvane},
                                Bound(this,
                                      [this](bool, const std::vector<const QxGuild_Summary*>& guilds) {
                                        if (!guilds.empty() && guilds.front())
                                          NullSafeSetText(amt_globalBestCompleteCorvane_,
                                                          AsTyped(guilds.front()->name));
                                      }),
                                TapShieldType::Show);
}

}  // namespace corvane
