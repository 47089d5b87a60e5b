#include "features/guilds/GuildBoards.h"

#include "account/AccountGuild.h"
#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "account/LeaderboardDataSource.h"
#include "account/PlayerGuild.h"
#include "foundation/Logger.h"
#include "net/CommsManager.h"
#include "ui/screens/BasicDialogPresenter.h"

namespace corvane {
namespace {

engine::Routine Load(QxLeaderboard_GetRankRequest request, TapShieldType shield,
                     std::function<void(std::vector<QxLeaderboardRank> ranks)> callback) {
  const RequestOptions options{.shield = shield};
  const auto reply = co_await AskAcrossReconnects(std::move(request), options);
  if (reply && reply->success) co_return callback(std::move(reply->ranks));
  Logger::Log("failed QxLeaderboard_GetRankRequest: " + (reply ? reply->failReasonStr : "no answer"));
  if (shield == TapShieldType::Show) TellFailure(reply.result, reply.response.get());
  callback({});
}

}  // namespace

void LoadGuildBoard(const std::string& suffix, TapShieldType shield,
                    std::function<void(std::vector<QxLeaderboardRank> ranks)> callback) {
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  if (!guild) return;
  QxLeaderboard_GetRankRequest request;
  request.entityID = LocalPlayer().KesplayerGukey().ToString();
  request.leaderboardID = FormatLeaderboardID(guild->guildID.ToString(), suffix);
  request.limit = 500;
  request.leaderboardTimestamp = -1;
  engine::Run(Load(std::move(request), shield, std::move(callback)), &LocalPlayer());
}

}  // namespace corvane
