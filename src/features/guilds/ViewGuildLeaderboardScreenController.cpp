/*
 * Ranks guild members on the leaderboard chosen by the selected tab. Loading takes two steps:
 * first the ranks are requested, then the data of the players in them, and only then is the list
 * filled. The name of the last requested board is kept as a member, and both steps compare it with
 * their own copy, so that a late answer for a tab the player has left is dropped.
 */
#include "features/guilds/ViewGuildLeaderboardScreenController.h"

#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/events.h"
#include "engine/ui/Text.h"
#include "features/guilds/GuildBoards.h"
#include "features/guilds/GuildMainScreenController.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void ViewGuildLeaderboardScreenController::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("tabGroup", tabGroup_);
  bind("descriptionText", descriptionText_);
  bind.List("scrollViewContentController", scrollViewContentController_).Cells<GuildLeaderboardContentCell>(this);
  ExpectTabs(tabGroup_, {"guild-leaderboard-xp", "guild-leaderboard-temple-progression"});
}

void ViewGuildLeaderboardScreenController::OnCreated() {
  tabGroup_->onSelected.Add([this] { RefreshLeaderboard(); });
  Listen<PlayerGuildInformationChanged>([this](const auto&) { CloseWithoutGuild(*this); });
}

void ViewGuildLeaderboardScreenController::BeginScreen() { RefreshLeaderboard(); }

void ViewGuildLeaderboardScreenController::RefreshLeaderboard() {
  const TabButton* tab = tabGroup_->CurrentlySelectedTabButton();
  // Without a selected tab there is no board to ask for, and the previous content stays.
  if (!tab) return;
  NullSafeSetTextFromLoc(descriptionText_, tab->tabData + "-description");
  board_ = tab->tabData;
  // The lambda holds a copy of the name, as `board_` may have changed by the time the ranks
  // arrive.
  LoadGuildBoard(board_, TapShieldType::Show, Bound(this, [this, board = board_](std::vector<QxLeaderboardRank> ranks) {
                   if (board == board_) Introduce(std::move(ranks));
                 }));
}

void ViewGuildLeaderboardScreenController::Introduce(std::vector<QxLeaderboardRank> ranks) {
  std::vector<std::string> players;
  // The IDs are collected before `ranks` is moved into the lambda below, which leaves it without
  // usable content.
  for (const QxLeaderboardRank& rank : ranks) players.push_back(rank.entityID);
  const auto show = [this, board = board_, ranks = std::move(ranks)](bool success, const auto&) {
    if (success && board == board_) ShowItems(*scrollViewContentController_, ranks);
  };
  GlobalDataCache::getPlayerData(players, Bound(this, show), TapShieldType::Show);
}

void ViewGuildLeaderboardScreenController::Show(GuildLeaderboardContentCell& cell, const QxLeaderboardRank& rank) {
  // Reads the player from the cache without a callback, relying on Introduce to have requested the
  // data before the list was shown.
  cell.SetInfo(GlobalDataCache::getPlayerData(rank.entityID), rank.rank, rank.score);
}

}  // namespace corvane
