#include "protocol/account.h"

#include "foundation/TimeTools.h"
#include "realm/answers/Answers.h"
#include "realm/answers/Friends.h"
#include "realm/answers/GuildMembers.h"
#include "realm/game/GameServer.h"
#include "realm/game/Offers.h"
#include "realm/game/QuestLog.h"

namespace corvane::realm {
namespace {

bool NameIsTaken(const Players& players, const std::string& name) {
  return std::any_of(players.begin(), players.end(),
                     [&](const auto& entry) { return entry.second->account.accountName == name; });
}

/// The first change of the name is free.
void Rename(Players& players, Player& player, const std::string& name) {
  if (NameIsTaken(players, name)) throw Refusal(std::string(QxAccount_ErrorConstants::NAME_UNAVAILABLE));
  const bool isFirst = player.Of<Redeems>()["account_change_name_limited"] == 0;
  Redeem(player, FindOffer(player.Data(), isFirst ? "account_change_name_limited" : "account_change_name"));
  player.account.accountName = name;
  TellFriends(players, player);
  if (const QxGuild* guild = players.guilds.Find(player.guild)) TellMembers(players, *guild, player);
  Score(player, QxQuest_ObjectiveType::PlayerRename, {});
}

}  // namespace

void AnswerAccount(GameServer& server) {
  server.On<QxAccount_DateRequest>([](const QxAccount_DateRequest&, Player&) {
    QxAccount_DateResponse answer;
    answer.dateMS = TimeTools::GetUnixTimeStampUTC(Now());
    answer.offsetSeconds_DEBUG = TimeOffset();
    return answer;
  });
  server.On<QxAccount_AccountLoginDataRequest>([](const QxAccount_AccountLoginDataRequest&, Player& player) {
    QxAccount_AccountLoginDataResponse answer;
    answer.loginData = player.account;
    answer.permissionsData = player.Of<QxPermissions_PermissionsData>();
    answer.permissionsData.qaPermissions = true;
    return answer;
  });
  server.On<QxAccount_SetFirstLoadCompleteDateMessage>(
      [](const QxAccount_SetFirstLoadCompleteDateMessage&, Player& player) {
        QxAccount_FirstLoadCompleteDateResponse answer;
        answer.firstLoadCompleteDate = player.account.firstLoadCompleteDate = Now();
        return answer;
      });
  server.On<QxAccount_SetNewPlayerCalendarVersionRequest>(
      [](const QxAccount_SetNewPlayerCalendarVersionRequest& ask, Player& player) {
        player.account.newPlayerCalendarVersion = ask.calendarVersion;
        return QxAccount_SetNewPlayerCalendarVersionResponse();
      });
  server.On<QxAccount_GetMyPerksRequest>([](const QxAccount_GetMyPerksRequest&, Player& player) {
    QxAccount_PerksResponse answer;
    answer.perks = player.perks;
    return answer;
  });

  server.On<QxAccount_UpdateAccountNameRequest>(
      [&players = server.GetPlayers()](const QxAccount_UpdateAccountNameRequest& ask, Player& player) {
        QxAccount_UpdateAccountNameResponse answer;
        try {
          Rename(players, player, ask.newAccountName);
        } catch (const Refusal& refusal) {
          answer.failReasonStr = refusal.what();
        }
        answer.accountName = player.account.accountName;  // the client may already show the new name
        return answer;
      });
  server.On<QxAccount_SetAccountImageRequest>([](const QxAccount_SetAccountImageRequest& ask, Player& player) {
    QxAccount_SetAccountImageResponse answer;
    answer.emblemID = player.account.accountEmblemID = ask.emblemID;
    return answer;
  });
  server.On<QxAccount_GetPlayerSummaryRequest>(
      [&players = server.GetPlayers()](const QxAccount_GetPlayerSummaryRequest& ask, Player&) {
        QxAccount_GetPlayerSummaryResponse answer;
        answer.summariesSuccess = true;
        for (const std::string& id : ask.playerIDs)
          if (const auto player = players.Find(id)) answer.summaries.push_back(player->Summary());
        return answer;
      });
}

}  // namespace corvane::realm
