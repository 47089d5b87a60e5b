#include "features/guildwar/GuildWarEndDialogController.h"

#include "account/GlobalDataCache.h"
#include "engine/ui/Text.h"
#include "features/guilds/GuildInfoVis.h"
#include "features/guildwar/GuildWarTierRewardsDialogController.h"
#include "features/guildwar/OwnGuild.h"
#include "features/rewards/RewardItemVis.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void GuildWarEndDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("guildInfoParents", guildInfoParents_);
  bind("guildInfosByPlace", guildInfosByPlace_);
  bind("scoreLabelsByPlace", scoreLabelsByPlace_);
  bind("rewardItemsDataSource", rewardItemsDataSource_);
  bind("victorText", victorText_, engine::Need::Optional);
}

void GuildWarEndDialogController::SetWar(const AnyWar& war, std::string_view tier) {
  const auto& scores = war.scoresByRank();
  std::int32_t place = 0;
  for (std::size_t i = 0; i < guildInfoParents_.size(); ++i) {
    const bool isThere = i < scores.size();
    SafeSetActive(guildInfoParents_[i], isThere);
    if (!isThere) continue;
    const AnyWar::RankedScore& score = scores[i];
    if (IsOwnGuild(score.guildID)) place = score.rank;
    if (i < guildInfosByPlace_.size())
      guildInfosByPlace_[i]->LoadAndSetInfoForGukey(score.guildID.ToString(),
                                                    war.getSpriteFrameNameForGuild(score.guildID));
    if (i < scoreLabelsByPlace_.size())
      NullSafeSetTextFromLoc(scoreLabelsByPlace_[i], "guildwar_banner_count", {score.score});
  }
  if (!scores.empty()) ShowVictor(scores.front().guildID);
  rewardItemsDataSource_->SetRewards(GuildWarRewardsOfPlace(tier, place));
}

void GuildWarEndDialogController::ShowVictor(const QxGukey& guildID) {
  NullSafeSetTextFromLoc(victorText_, "guildwar_end_victortext", {"..."});
  const auto show = [this](bool success, const std::vector<const QxGuild_Summary*>& guilds) {
    if (success && !guilds.empty() && guilds.front())
      NullSafeSetTextFromLoc(victorText_, "guildwar_end_victortext", {AsTyped(guilds.front()->name)});
  };
  GlobalDataCache::getGuildData({guildID.ToString()}, Bound(this, show), TapShieldType::Show);
}

}  // namespace corvane
