#include "features/guilds/ViewGuildLeaderboardScreenController.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/LeaderboardDataSource.h"
#include "account/PlayerGuild.h"
#include "account/events.h"
#include "engine/ui/Text.h"
#include "features/guilds/GuildMainScreenController.h"
#include "foundation/Logger.h"
#include "net/CommsManager.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

constexpr std::int32_t mostRanks = 500;

}  // namespace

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
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  if (!tab || !guild) return;
  NullSafeSetTextFromLoc(descriptionText_, tab->tabData + "-description");
  board_ = FormatLeaderboardID(guild->guildID.ToString(), tab->tabData);
  QxLeaderboard_GetRankRequest request;
  request.entityID = LocalPlayer().KesplayerGukey().ToString();
  request.leaderboardID = board_;
  request.limit = mostRanks;
  request.leaderboardTimestamp = -1;
  CommsManager::Instance().Request(std::move(request), {},
                                   Bound(this, [this, board = board_](ResponseResult, auto* response) {
                                     if (board == board_) Take(board, response);
                                   }));
}

void ViewGuildLeaderboardScreenController::Take(const std::string& board, QxLeaderboard_GetRankResponse* response) {
  if (!response || !response->success) return Logger::Log("failed QxLeaderboard_GetRankRequest: " + board);
  std::vector<std::string> players;
  for (const QxLeaderboardRank& rank : response->ranks) players.push_back(rank.entityID);
  const auto show = [this, board, ranks = std::move(response->ranks)](bool success, const auto&) {
    if (success && board == board_) ShowItems(*scrollViewContentController_, ranks);
  };
  GlobalDataCache::getPlayerData(players, Bound(this, show), TapShieldType::Show);
}

void ViewGuildLeaderboardScreenController::Show(GuildLeaderboardContentCell& cell, const QxLeaderboardRank& rank) {
  cell.SetInfo(GlobalDataCache::getPlayerData(rank.entityID), rank.rank, rank.score);
}

}  // namespace corvane
