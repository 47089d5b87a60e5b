#include "features/guilds/GuildLeaderboardCells.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/PlayerGuild.h"
#include "engine/ui/Text.h"
#include "features/guilds/GuildInfoVis.h"
#include "protocol/account.h"
#include "protocol/guild.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/PlayerInfoPanel.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void RankContentCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("scoreText", scoreText_);
  bind("rankText", rankText_);
  bind("highlightFrame", highlightFrame_, engine::Need::Optional);
}

void RankContentCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
}

void RankContentCell::ShowRank(std::int32_t rank, std::int32_t score, bool isOwn) {
  NullSafeSetTextFromLoc(scoreText_, "guild_leaderboard_points_value", {score});
  NullSafeSetText(rankText_, std::to_string(rank));
  SafeSetActive(highlightFrame_, isOwn);
}

void GuildLeaderboardContentCell::Bind(engine::Binding& bind) {
  RankContentCell::Bind(bind);
  bind("playerInfoPanel", playerInfoPanel_);
}

void GuildLeaderboardContentCell::SetInfo(const QxAccount_PlayerSummary* player, std::int32_t rank,
                                          std::int32_t score) {
  playerInfoPanel_->setPlayer(player);
  ShowRank(rank, score, player && player->playerID == LocalPlayer().KesplayerGukey().ToString());
}

void GuildLeaderboardGuildContentCell::Bind(engine::Binding& bind) {
  RankContentCell::Bind(bind);
  bind("guildInfoVis", guildInfoVis_);
}

bool GuildLeaderboardGuildContentCell::SetInfo(const QxGuild_Summary* guild, std::int32_t rank, std::int32_t score) {
  SafeSetActive(guildInfoVis_, guild);
  guildInfoVis_->SetInfo(guild, -1, "", -1);
  const PlayerGuild* own = LocalPlayer().Get<AccountGuild>().guildData();
  const bool isOwn = guild && own && guild->guildID == own->guildID;
  ShowRank(rank, score, isOwn);
  return isOwn;
}

}  // namespace corvane
