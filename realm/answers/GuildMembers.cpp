#include "realm/answers/GuildMembers.h"

#include <algorithm>

#include "protocol/EnumNames.h"
#include "protocol/guild.h"
#include "realm/answers/Answers.h"
#include "realm/game/GameServer.h"
#include "realm/game/GuildWars.h"
#include "realm/game/QuestLog.h"

namespace corvane::realm {
namespace {

using Grade = QxGuild_Grade;

constexpr double secondsToAnswer = 10;  // time that an officer needs to accept a request

QxGuild& GuildOf(Players& players, const std::string& id) {
  QxGuild* guild = QxGukey::IsGukey(id) ? players.guilds.Find(QxGukey(id)) : nullptr;
  return guild ? *guild : throw Refusal("label_error");
}

void TellMembership(Player& player, QxGuild_MembershipChangedStatus status) {
  if (!player.Online()) player.Of<MissedGuildNews>().membership = status;
  QxGuild_GuildMembershipChangedMessage message;
  message.membershipChangedStatus = status;
  player.Push(message);
}

bool IsFull(const QxGuild& guild) { return guild.memberCount >= guild.maxMembers; }

/// Throws Refusal if the guild is full or the player belongs to another one.
void NeedRoomFor(const Player& player, const QxGuild& guild) {
  if (!player.guild.IsEmpty()) throw Refusal("alreadyMember");
  if (IsFull(guild)) throw Refusal("guildFull");
}

/// All guilds that the player has asked, and the new one, must reload their lists.
void TakeIn(Players& players, Player& player, QxGuild& guild) {
  const std::vector<QxGuildRequest> requests = players.guilds.requests;
  players.guilds.Join(player, guild, Grade::member);
  for (const QxGuildRequest& request : requests)
    if (const QxGuild* asked = players.guilds.Find(QxGukey(request.guildID));
        request.playerID == player.id.ToString() && asked && asked != &guild)
      TellMembers(players, *asked, player);
  TellMembers(players, guild, player);
  Score(player, QxQuest_ObjectiveType::GuildJoin, guild.name);
  TellMembership(player, QxGuild_MembershipChangedStatus::Added);
}

void LetGo(Players& players, Player& player) {
  std::apply([&](const auto&... wars) { (wars->Recall(player), ...); }, players.wars);
  players.guilds.Leave(player);
}

/// Guilds of inhabitants accept everybody while they have room.
void AwaitOfficer(Players& players, const QxGuildRequest& request) {
  const auto isAsked = [=](const QxGuildRequest& other) {
    return other.guildID == request.guildID && other.playerID == request.playerID;
  };
  const auto player = players.Find(request.playerID);
  if (!player) return;
  player->After(secondsToAnswer, [&players, id = request.guildID, isAsked](Player& asker) {
    QxGuild* guild = players.guilds.Find(QxGukey(id));
    if (!guild || IsFull(*guild) || std::ranges::none_of(players.guilds.requests, isAsked)) return;
    const bool isLedByInhabitant = std::ranges::any_of(
        players.Inhabitants(), [&](const Player* inhabitant) { return HasGrade(*guild, *inhabitant, Grade::owner); });
    if (isLedByInhabitant) TakeIn(players, asker, *guild);
  });
}

void AnswerRequests(GameServer& server) {
  Players& players = server.GetPlayers();
  for (const QxGuildRequest& request : players.guilds.requests) AwaitOfficer(players, request);
  server.On<QxGuild_AutoJoinGuildRequest>([&players](const QxGuild_AutoJoinGuildRequest& ask, Player& player) {
    QxGuild& guild = GuildOf(players, ask.guildID);
    if (!guild.open) throw Refusal("label_error");
    NeedRoomFor(player, guild);
    TakeIn(players, player, guild);
    return QxGuild_AutoJoinGuildResponse();
  });
  server.On<QxGuild_JoinGuildRequest>([&players](const QxGuild_JoinGuildRequest& ask, Player& player) {
    NeedRoomFor(player, GuildOf(players, ask.guildID));
    AskToJoin(players, player, GuildOf(players, ask.guildID));
    AwaitOfficer(players, players.guilds.requests.back());
    return QxGuild_JoinGuildResponse();
  });
  server.On<QxGuild_GetGuildRequestsRequest>([&players](const QxGuild_GetGuildRequestsRequest&, Player& player) {
    QxGuild_GetGuildRequestsResponse answer;
    const std::string id = players.guilds.Of(player).guildID.ToString();
    std::ranges::copy_if(players.guilds.requests, std::back_inserter(answer.requests),
                         [&](const QxGuildRequest& request) { return request.guildID == id; });
    return answer;
  });
  server.On<QxGuild_ManageGuildRequestsRequest>([&players](const auto& ask, Player& player) {
    QxGuild& guild = players.guilds.Of(player);
    if (!HasGrade(guild, player, Grade::owner) && !HasGrade(guild, player, Grade::officer))
      throw Refusal("label_error");
    if (ask.accept && IsFull(guild)) throw Refusal("guildFull");
    QxGuild_ManageGuildRequestsResponse answer;
    for (const std::string& id : ask.playerIDs) {
      const auto asker = players.Find(id);
      if (!asker || (ask.accept && IsFull(guild))) continue;
      const auto isIts = [&](const auto& request) {
        return request.playerID == id && request.guildID == guild.guildID.ToString();
      };
      if (std::erase_if(players.guilds.requests, isIts) == 0) continue;
      ask.accept ? TakeIn(players, *asker, guild) : TellMembers(players, guild, player);
      answer.playerIDsAffected.push_back(id);
    }
    return answer;
  });
}

/// Officers can manage lower ranks. The leader can manage everybody else.
bool Commands(const QxGuild& guild, const Player& player, std::string_view grade) {
  if (HasGrade(guild, player, Grade::owner)) return grade != convertToString(Grade::owner);
  return HasGrade(guild, player, Grade::officer) &&
         (grade == convertToString(Grade::member) || grade == convertToString(Grade::pledge));
}

}  // namespace

void TellMembers(const Players& players, const QxGuild& guild, const Player& but) {
  for (const QxGuildMembership& member : guild.members)
    if (const auto player = players.Find(member.playerID); player && player.get() != &but)
      player->Push(QxGuild_GuildMembershipChangedMessage());  // clients do not reload on any other message
}

void AskToJoin(Players& players, const Player& player, const QxGuild& guild) {
  QxGuildRequest request;
  request.guildID = guild.guildID.ToString();
  request.playerID = player.id.ToString();
  std::erase_if(players.guilds.requests, [&](const QxGuildRequest& other) {
    return other.guildID == request.guildID && other.playerID == request.playerID;
  });
  players.guilds.requests.push_back(std::move(request));
  TellMembers(players, guild, player);
}

void HandOver(Players& players, QxGuild& guild, const Player& from, const std::string& to) {
  QxGuildMembership* next = MembershipOf(guild, to);
  if (!next || !HasGrade(guild, from, Grade::owner)) throw Refusal("label_error");
  MembershipOf(guild, from.id.ToString())->grade = convertToString(Grade::officer);
  next->grade = convertToString(Grade::owner);
  QxGuild_GuildGradeChangedMessage message;
  message.grade = Grade::owner;
  players.Find(to)->Push(message);
  TellMembers(players, guild, from);
}

void AnswerGuildMembers(GameServer& server) {
  AnswerRequests(server);
  Players& players = server.GetPlayers();
  server.On<QxGuild_ManageGuildMembersGradeRequest>([&players](const auto& ask, Player& player) {
    QxGuild& guild = players.guilds.Of(player);
    QxGuild_ManageGuildMembersGradeResponse answer;
    for (const QxGuildGradeChange& change : ask.changes) {
      QxGuildMembership* member = MembershipOf(guild, change.playerID);
      if (!member || !Commands(guild, player, member->grade) || !Commands(guild, player, change.grade)) continue;
      member->grade = change.grade;
      answer.changesAllowed.push_back(change);
      QxGuild_GuildGradeChangedMessage message;
      message.grade = convertToEnum<Grade>(change.grade);
      players.Find(change.playerID)->Push(message);
    }
    TellMembers(players, guild, player);
    return answer;
  });
  server.On<QxGuild_RemoveGuildMembersRequest>([&players](const auto& ask, Player& player) {
    QxGuild_RemoveGuildMembersResponse answer;
    for (const std::string& id : ask.playerIDs) {
      QxGuild& guild = players.guilds.Of(player);
      const QxGuildMembership* member = MembershipOf(guild, id);
      const auto who = players.Find(id);
      if (!member || !who) continue;
      // All members may leave, except the leader of a guild with other members.
      const bool leaves = who.get() == &player && (guild.memberCount == 1 || !HasGrade(guild, player, Grade::owner));
      if (!leaves && !Commands(guild, player, member->grade)) continue;
      TellMembers(players, guild, player);
      LetGo(players, *who);
      TellMembership(*who, QxGuild_MembershipChangedStatus::Removed);
      answer.playerIDsRemoved.push_back(id);
      if (leaves) break;
    }
    const bool wantsToLeave = ask.playerIDs == std::vector{player.id.ToString()};
    if (answer.playerIDsRemoved.empty())
      throw Refusal(wantsToLeave ? "guild_owner_leave_message" : "guild_members_manage_refused");
    return answer;
  });
  server.On<QxGuild_DisbandGuildRequest>([&players](const QxGuild_DisbandGuildRequest&, Player& player) {
    // Only the last member can dissolve the guild.
    if (players.guilds.Of(player).members.size() > 1) throw Refusal("label_error");
    LetGo(players, player);
    return QxGuild_DisbandGuildResponse();
  });
}

}  // namespace corvane::realm
