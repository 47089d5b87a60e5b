#include "features/arena/ArenaRewardPanel.h"

#include "account/LeaderboardDataSource.h"
#include "engine/ui/Text.h"
#include "features/rewards/RewardItemVis.h"
#include "features/rewards/RewardItems.h"
#include "gamedata/LeaderboardRewardTable.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"
#include "ui/texts/UpdatingTimerText.h"

namespace corvane {

// --- cells ---

void ArenaRewardContentCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("titleText", titleText_);
  bind("rewardItemPanels", rewardItemPanels_, engine::Need::Optional);
}

void ArenaRewardContentCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
}

void ArenaRewardContentCell::setInfo(const LeaderboardRewardInfo& band) {
  if (band.min == band.max)
    NullSafeSetTextFromLoc(titleText_, "arena_reward_title_1", {band.min});
  else
    NullSafeSetTextFromLoc(titleText_, "arena_reward_title_2", {band.min, band.max});
  ShowRewards(rewardItemPanels_, band.rewards);
}

// --- panel ---

void ArenaRewardPanel::Bind(engine::Binding& bind) {
  using engine::Need;
  bind("seasonExpiresText", seasonExpiresText_, Need::Optional);
  bind("arenaRankingText", arenaRankingText_, Need::Optional);
  bind.List("scrollView", scrollView_).Cells<ArenaRewardContentCell>(this);
}

void ArenaRewardPanel::OnEnabled() {
  std::vector<LeaderboardRewardInfo> bands;
  for (const LeaderboardRewardTableEntry& entry : LeaderboardRewardTable::getTable("global_arena").rewardEntries) {
    const std::int32_t first = bands.empty() ? entry.threshold : bands.back().max + 1;
    bands.push_back({first, entry.threshold, RewardItemsOf(entry.rewards)});
  }
  ShowItems(*scrollView_, std::move(bands));
}

void ArenaRewardPanel::SetMemberInfo(const LeaderboardDataSource& info) {
  Object().GetOrAdd<UpdatingTimerText>().Init(seasonExpiresText_, info.endDate, "arena_expires_in");
  if (info.entityRank > 0)
    NullSafeSetTextFromLoc(arenaRankingText_, "arena_rank", {info.entityRank});
  else
    NullSafeSetTextFromLoc(arenaRankingText_, "arena_rank_none");
}

}  // namespace corvane
