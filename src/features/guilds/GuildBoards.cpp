#include "features/guilds/GuildBoards.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/LeaderboardDataSource.h"
#include "account/PlayerGuild.h"
#include "foundation/Logger.h"
#include "net/CommsManager.h"
#include "ui/screens/BasicDialogPresenter.h"

namespace corvane {

void LoadGuildBoard(const std::string& suffix, TapShieldType shield,
                    std::function<void(std::vector<QxLeaderboardRank> ranks)> callback) {
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  if (!guild) return;
  QxLeaderboard_GetRankRequest request;
  request.entityID = LocalPlayer().KesplayerGukey().ToString();
  request.leaderboardID = FormatLeaderboardID(guild->guildID.ToString(), suffix);
  request.limit = 500;
  request.leaderboardTimestamp = -1;
  CommsManager::Instance().Request(
      std::move(request), {.shield = shield},
      [shield, callback = std::move(callback)](ResponseResult result, auto* response) {
        if (response && response->success) return callback(std::move(response->ranks));
        Logger::Log("failed QxLeaderboard_GetRankRequest: " + (response ? response->failReasonStr : "no answer"));
        if (shield == TapShieldType::Show) TellFailure(result, response);
        callback({});
      });
}

}  // namespace corvane
