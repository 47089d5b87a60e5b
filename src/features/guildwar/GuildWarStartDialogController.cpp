#include "features/guildwar/GuildWarStartDialogController.h"

#include "account/ClientAccountData.h"
#include "account/LeaderboardDataSource.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/Driver.h"
#include "engine/ui/Text.h"
#include "features/guilds/GuildInfoVis.h"
#include "features/guildwar/GuildWarTierRewardsDialogController.h"
#include "features/rewards/RewardItemVis.h"
#include "foundation/Logger.h"
#include "foundation/TimeTools.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"
#include "protocol/leaderboard.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void GuildWarStartDialogController::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScreenDialogController::Bind(bind);
  bind("currentRankImage", currentRankImage_, Optional);
  bind("currentRankNameText", currentRankNameText_);
  bind("currentRankAmountText", currentRankAmountText_, Optional);
  bind("endsInText", endsInText_);
  bind("guildInfos", guildInfos_);
  bind("rewardItemsDataSources", rewardItemsDataSources_);
}

void GuildWarStartDialogController::SetWar(const AnyWar& war, const std::string& tier) {
  end_ = war.times.GetPostPhaseStart();
  if (tier.empty())
    Logger::Error("No warTierID yet");
  else
    ShowTier(tier);
  const auto& guilds = war.getGuilds();
  for (std::size_t i = 0; i < guildInfos_.size(); ++i) {
    SafeSetActive(guildInfos_[i], i < guilds.size());
    if (i < guilds.size())
      guildInfos_[i]->LoadAndSetInfoForGukey(guilds[i].guildID.ToString(),
                                             war.getSpriteFrameNameForGuild(guilds[i].guildID));
  }
}

void GuildWarStartDialogController::ShowTier(const std::string& tier) {
  const Row row = GameData::Current().guildWarTierData.Find(tier);
  SafeSetSpriteAsync(currentRankImage_, "atlas-arena-dynamic", row.GetOr("tierImage", ""));
  NullSafeSetTextFromLoc(currentRankNameText_, row.GetOr("tierNameID", ""));
  for (std::size_t i = 0; i < rewardItemsDataSources_.size(); ++i)
    rewardItemsDataSources_[i]->SetRewards(GuildWarRewardsOfPlace(tier, static_cast<std::int32_t>(i) + 1));
  ShowRating();
}

void GuildWarStartDialogController::ShowRating() {
  NullSafeSetText(currentRankAmountText_, "...");
  const std::string board(QxLeaderboard_Definitions::GLOBAL_GUILD_WAR_RATING_LEADERBOARD_ID);
  LocalPlayer().getLeaderboardData(board).loadRanksWithCallback(
      Bound(this, [this](const LeaderboardDataSource& ratings, bool success) {
        if (success) NullSafeSetTextFromLoc(currentRankAmountText_, "cw_trophycount_text", {ratings.entityScore});
      }));
}

void GuildWarStartDialogController::OnStep() {
  const double now = engine::Driver::Current().UnscaledTime();
  if (now < nextRefresh_) return;
  nextRefresh_ = now + 1;
  const TimeSpan left = end_ - ClientTime::CurrentTime();
  if (left.ticks <= 0) return NullSafeSetTextFromLoc(endsInText_, "guildwar_is_over_text");
  NullSafeSetTextFromLoc(endsInText_, "guildwar_ends_in_text", {TimeTools::GetPrettyStringForTime(left)});
}

}  // namespace corvane
