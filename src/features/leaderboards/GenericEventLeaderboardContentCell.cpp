#include "features/leaderboards/GenericEventLeaderboardContentCell.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/PlayerGuild.h"
#include "engine/ui/Text.h"
#include "features/guilds/GuildInfoVis.h"
#include "features/rewards/RewardItemVis.h"
#include "protocol/leaderboard.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/PlayerInfoPanel.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void GenericEventLeaderboardContentCell::Bind(engine::Binding& bind) {
  using engine::Need;
  ScrollViewContentCell::Bind(bind);
  bind("rankText", rankText);
  bind("pointsText", pointsText, Need::Optional);
  bind("playerInfoPanel", playerInfoPanel_, Need::Optional);
  bind("guildInfoPanel", guildInfoPanel_, Need::Optional);
  bind("highlightFrame", highlightFrame_, Need::Optional);
  bind("rewardPanels", rewardPanels_, Need::Optional);
}

void GenericEventLeaderboardContentCell::Show(const QxLeaderboardRank& rank, std::string_view displayStringID,
                                              const Rewards& rewards, bool isPlayer) {
  entityID_ = rank.entityID;
  NullSafeSetTextFromLoc(pointsText, displayStringID, {rank.score});
  NullSafeSetTextFromLoc(rankText, "label_number", {rank.rank});
  SafeSetActive(playerInfoPanel_, isPlayer);
  SafeSetActive(guildInfoPanel_, !isPlayer);
  configureRewards(rewards);
}

void GenericEventLeaderboardContentCell::configureForPlayer(const QxLeaderboardRank& rank,
                                                            std::string_view displayStringID, const Rewards& rewards) {
  Show(rank, displayStringID, rewards, true);
  if (playerInfoPanel_) playerInfoPanel_->setPlayer(rank.entityID, false, false);
  SafeSetActive(highlightFrame_, rank.entityID == LocalPlayer().KesplayerGukey().ToString());
}

void GenericEventLeaderboardContentCell::configureForGuild(const QxLeaderboardRank& rank, std::int32_t wins,
                                                           std::string_view displayStringID, const Rewards& rewards) {
  Show(rank, displayStringID, rewards, false);
  const PlayerGuild* own = LocalPlayer().Get<AccountGuild>().guildData();
  SafeSetActive(highlightFrame_, own && own->guildID.ToString() == rank.entityID);
  if (!guildInfoPanel_) return;
  guildInfoPanel_->HideAllElements();
  const auto show = [this, id = entityID_, wins](bool success, const std::vector<const QxGuild_Summary*>& guilds) {
    if (success && !guilds.empty() && entityID_ == id) guildInfoPanel_->SetInfo(guilds.front(), -1, "", wins);
  };
  GlobalDataCache::getGuildData({entityID_}, Bound(this, show), TapShieldType::None);
}

void GenericEventLeaderboardContentCell::configureRewards(const Rewards& rewards) {
  ShowRewards(rewardPanels_, rewards);
}

}  // namespace corvane
