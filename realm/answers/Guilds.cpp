#include "protocol/guild.h"

#include "foundation/TextTools.h"
#include "realm/answers/Answers.h"
#include "realm/game/GameServer.h"

namespace corvane::realm {
namespace {

/// What a guild's list of members cannot do without.
QxGuild& OwnGuild(Players& players, const Player& player) {
  if (QxGuild* guild = players.guilds.Find(player.guild)) return *guild;
  throw Refusal("label_error");
}

QxGuild& GuildOf(Players& players, const std::string& id) {
  QxGuild* guild = QxGukey::IsGukey(id) ? players.guilds.Find(QxGukey(id)) : nullptr;
  return guild ? *guild : throw Refusal("label_error");
}

void TellMembership(Player& player, QxGuild_MembershipChangedStatus status) {
  QxGuild_GuildMembershipChangedMessage message;
  message.membershipChangedStatus = status;
  player.Push(message);
}

}  // namespace

void AnswerGuilds(GameServer& server) {
  Players& players = server.GetPlayers();
  server.On<QxGuild_GetMyGuildInfoRequest>([&players](const QxGuild_GetMyGuildInfoRequest&, Player& player) {
    QxGuild_GetMyGuildInfoResponse answer;
    if (const QxGuild* guild = players.guilds.Find(player.guild)) answer.guild = *guild;
    return answer;
  });
  server.On<QxGuild_GetGuildInfoRequest>([&players](const QxGuild_GetGuildInfoRequest& ask, Player&) {
    QxGuild_GetGuildInfoResponse answer;
    for (const QxGuild& guild : players.guilds)
      if (std::ranges::count(ask.guildGukeys, guild.guildID.ToString())) answer.guilds.push_back(guild);
    return answer;
  });
  server.On<QxGuild_GetGuildSummaryRequest>([&players](const QxGuild_GetGuildSummaryRequest& ask, Player&) {
    QxGuild_GetGuildSummaryResponse answer;
    for (const QxGuild& guild : players.guilds)
      if (std::ranges::count(ask.guildGukeys, guild.guildID.ToString())) answer.guilds.push_back(guild);
    return answer;
  });
  server.On<QxGuild_SuggestGuildRequest>([&players](const QxGuild_SuggestGuildRequest&, Player&) {
    QxGuild_SuggestGuildResponse answer;
    answer.guilds.assign(players.guilds.begin(), players.guilds.end());
    return answer;
  });
  server.On<QxGuild_FindGuildRequest>([&players](const QxGuild_FindGuildRequest& ask, Player&) {
    QxGuild_FindGuildResponse answer;
    for (const QxGuild& guild : players.guilds)
      if (LowerCase(guild.name).find(LowerCase(ask.name)) != std::string::npos) answer.guilds.push_back(guild);
    return answer;
  });
  server.On<QxGuild_GetGuildRequestsRequest>([&players](const QxGuild_GetGuildRequestsRequest&, Player& player) {
    QxGuild_GetGuildRequestsResponse answer;
    OwnGuild(players, player);
    return answer;
  });
  server.On<QxGuild_AutoJoinGuildRequest>([&players](const QxGuild_AutoJoinGuildRequest& ask, Player& player) {
    QxGuild& guild = GuildOf(players, ask.guildID);
    if (!guild.open || guild.memberCount >= guild.maxMembers) throw Refusal("label_error");
    players.guilds.Join(player, guild, QxGuild_Grade::pledge);
    TellMembership(player, QxGuild_MembershipChangedStatus::Added);
    return QxGuild_AutoJoinGuildResponse();
  });
  server.On<QxGuild_RemoveGuildMembersRequest>(
      [&players](const QxGuild_RemoveGuildMembersRequest& ask, Player& player) {
        // Leaving is all there is so far; nobody is sent away.
        if (ask.playerIDs != std::vector{player.id.ToString()}) throw Refusal("label_error");
        OwnGuild(players, player);
        players.guilds.Leave(player);
        TellMembership(player, QxGuild_MembershipChangedStatus::Removed);
        QxGuild_RemoveGuildMembersResponse answer;
        answer.playerIDsRemoved = ask.playerIDs;
        return answer;
      });
}

}  // namespace corvane::realm
