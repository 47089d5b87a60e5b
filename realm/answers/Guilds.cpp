#include "protocol/guild.h"

#include <optional>

#include "foundation/Numbers.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "realm/answers/Answers.h"
#include "realm/game/GameServer.h"
#include "realm/game/Offers.h"
#include "realm/game/Rewards.h"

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

constexpr double secondsToAnswer = 10;  // an officer needs to take somebody in

/// Who belongs to a guild leaves it before the next.
void NeedRoomFor(const Player& player, const QxGuild& guild) {
  if (!player.guild.IsEmpty()) throw Refusal("alreadyMember");
  if (guild.memberCount >= guild.maxMembers) throw Refusal("guildFull");
}

/// In the eyes of players, who count letters.
bool IsLongerThan(std::string_view text, std::ptrdiff_t letters) {
  return std::ranges::count_if(text, [](char byte) { return (byte & 0xC0) != 0x80; }) > letters;
}

void Refuse(std::string_view reason) { throw Refusal(std::string(reason)); }

/// A guild may keep its own.
void CheckName(const Guilds& guilds, const std::string& name, const QxGukey& own = {}) {
  const bool isTaken = std::ranges::any_of(
      guilds, [&](const QxGuild& guild) { return guild.guildID != own && LowerCase(guild.name) == LowerCase(name); });
  const bool isBlank = name.find_first_not_of(' ') == std::string::npos;
  if (isTaken || isBlank || IsLongerThan(name, 30)) Refuse(QxGuild_ErrorConstants::NAME_UNAVAILABLE);
}

void CheckTexts(const std::string& motto, const std::string& announcement) {
  if (IsLongerThan(motto, 50)) Refuse(QxGuild_ErrorConstants::MOTTO_UNAVAILABLE);
  if (IsLongerThan(announcement, 255)) Refuse(QxGuild_ErrorConstants::ANNOUNCEMENT_UNAVAILABLE);
}

bool HasGrade(const QxGuild& guild, const Player& player, QxGuild_Grade grade) {
  return std::ranges::any_of(guild.members, [&](const QxGuildMembership& member) {
    return member.playerID == player.id.ToString() && member.grade == convertToString(grade);
  });
}

/// What is missing stays as it is.
struct Settings {
  std::optional<std::string> name = {}, emblemID = {}, motto = {}, announcement = {};
  std::optional<bool> open = {};
};

/// All of it or nothing. Name and emblem are the leader's.
void Change(Players& players, Player& player, const Settings& to) {
  QxGuild& guild = OwnGuild(players, player);
  const bool leads = HasGrade(guild, player, QxGuild_Grade::owner);
  const bool mayChange = leads || (HasGrade(guild, player, QxGuild_Grade::officer) && !to.name && !to.emblemID);
  if (!mayChange) Refuse("label_error");
  CheckTexts(to.motto.value_or(""), to.announcement.value_or(""));
  if (to.name && *to.name != guild.name) {
    CheckName(players.guilds, *to.name, guild.guildID);
    Redeem(player, FindOffer(player.Data(), std::string(QxGuild_DataConstants::GUILD_CHANGE_NAME_OFFER_ID)));
  }
  guild.name = to.name.value_or(guild.name);
  guild.emblemID = to.emblemID.value_or(guild.emblemID);
  guild.motto = to.motto.value_or(guild.motto);
  guild.announcement = to.announcement.value_or(guild.announcement);
  guild.open = to.open.value_or(guild.open);
}

void AnswerSettings(GameServer& server) {
  Players& players = server.GetPlayers();
  server.On<QxGuild_UpdateGuildRequest>([&players](const QxGuild_UpdateGuildRequest& ask, Player& player) {
    if (!ask.owner.empty()) Refuse("label_error");  // nobody can hand a guild over yet
    Settings to{.motto = ask.motto, .announcement = ask.announcement, .open = ask.open};
    if (!ask.name.empty()) to.name = ask.name;
    Change(players, player, to);  // the emblem has a request of its own, and experience is earned
    return QxGuild_UpdateGuildResponse();
  });
  server.On<QxGuild_SetEmblemRequest>([&players](const QxGuild_SetEmblemRequest& ask, Player& player) {
    Change(players, player, {.emblemID = ask.emblemID});
    return QxGuild_SetEmblemResponse();
  });
  server.On<QxGuild_SetNameRequest>([&players](const QxGuild_SetNameRequest& ask, Player& player) {
    Change(players, player, {.name = ask.name});
    return QxGuild_SetNameResponse();
  });
  server.On<QxGuild_SetMottoRequest>([&players](const QxGuild_SetMottoRequest& ask, Player& player) {
    Change(players, player, {.motto = ask.motto});
    return QxGuild_SetMottoResponse();
  });
  server.On<QxGuild_SetAnnouncementRequest>([&players](const QxGuild_SetAnnouncementRequest& ask, Player& player) {
    Change(players, player, {.announcement = ask.announcement});
    return QxGuild_SetAnnouncementResponse();
  });
}

std::int32_t LevelOf(const GameData& data, const QxGuild& guild) {
  std::int32_t level = 0;
  for (const Row row : data.guildLevelsData) level += row.GetOr("xpRequired", 0) <= guild.xp;
  return level;
}

/// The guild's experience, and what the player gets when it reaches another level.
void Raise(Player& player, QxGuild& guild, std::int32_t xp) {
  QxGuild_LevelUpMessage risen;
  risen.previousGuildXp = guild.xp;
  const std::int32_t before = LevelOf(player.Data(), guild);
  guild.xp = SaturatingAdd(guild.xp, xp);
  const std::int32_t level = LevelOf(player.Data(), guild);
  QxGuild_GuildXPUpdateMessage update;
  update.guildXPTotal = risen.newGuildXp = guild.xp;
  player.Push(update);
  if (level == before) return;
  std::vector<Reward> rewards;
  const auto& levels = player.Data().guildLevelsRewardsData;
  for (std::int32_t reached = before; reached < level && static_cast<std::size_t>(reached) < levels.Size(); ++reached)
    for (Reward& reward : ReadRewards(levels[static_cast<std::size_t>(reached)].GetOr("rewardItems", "")))
      rewards.push_back(std::move(reward));
  risen.rewards = Grant(player, rewards);
  player.Push(risen);
}

void AnswerGifts(GameServer& server) {
  Players& players = server.GetPlayers();
  server.On<QxGuild_DoContributionRequest>([&players](const QxGuild_DoContributionRequest& ask, Player& player) {
    QxGuild& guild = OwnGuild(players, player);
    const Offer offer = FindOffer(player.Data(), ask.contributionOfferID);
    if (offer.guildXp == 0) Refuse("store_purchase_offer_notavailable");
    Redeem(player, offer);
    QxGuild_DoContributionResponse answer;
    answer.prevGuildXPTotal = guild.xp;
    Raise(player, guild, offer.guildXp);
    players.scores.Add(ExperienceBoard(guild), player.id.ToString(), offer.guildXp);
    answer.guildXPTotal = guild.xp;
    const std::vector<Reward> thanks = ReadRewards(offer.brings);
    Grant(player, thanks);
    for (const Reward& reward : thanks) {
      QxItem_ItemDefinition& item = answer.items.emplace_back();
      item.currencyKey = reward.key;
      item.quantity = reward.quantity;
    }
    return answer;
  });
}

}  // namespace

void AnswerGuilds(GameServer& server) {
  AnswerSettings(server);
  AnswerGifts(server);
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
    if (!guild.open) throw Refusal("label_error");
    NeedRoomFor(player, guild);
    players.guilds.Join(player, guild, QxGuild_Grade::member);
    TellMembership(player, QxGuild_MembershipChangedStatus::Added);
    return QxGuild_AutoJoinGuildResponse();
  });
  server.On<QxGuild_JoinGuildRequest>([&players](const QxGuild_JoinGuildRequest& ask, Player& player) {
    const QxGukey id = GuildOf(players, ask.guildID).guildID;
    NeedRoomFor(player, GuildOf(players, ask.guildID));
    player.After(secondsToAnswer, [&players, id](Player& asker) {
      QxGuild* guild = players.guilds.Find(id);
      if (!guild || !asker.guild.IsEmpty() || guild->memberCount >= guild->maxMembers) return;
      players.guilds.Join(asker, *guild, QxGuild_Grade::member);
      TellMembership(asker, QxGuild_MembershipChangedStatus::Added);
    });
    return QxGuild_JoinGuildResponse();
  });
  server.On<QxGuild_CreateGuildRequest>([&players](const QxGuild_CreateGuildRequest& ask, Player& player) {
    if (!player.guild.IsEmpty()) throw Refusal("alreadyMember");
    CheckName(players.guilds, ask.name);
    CheckTexts(ask.motto, ask.announcement);
    Redeem(player, FindOffer(player.Data(), std::string(QxGuild_DataConstants::GUILD_CREATE_OFFER_ID)));
    QxGuild& guild = players.guilds.Found(ask.name);
    guild.emblemID = ask.emblemID;
    guild.motto = ask.motto;
    guild.announcement = ask.announcement;
    players.guilds.Join(player, guild, QxGuild_Grade::owner);
    return QxGuild_CreateGuildResponse();
  });
  server.On<QxGuild_RemoveGuildMembersRequest>(
      [&players](const QxGuild_RemoveGuildMembersRequest& ask, Player& player) {
        // Leaving is all there is so far; nobody is sent away.
        if (ask.playerIDs != std::vector{player.id.ToString()}) throw Refusal("label_error");
        const QxGuild& guild = OwnGuild(players, player);
        // A guild is never without a leader.
        if (guild.members.size() > 1 && HasGrade(guild, player, QxGuild_Grade::owner)) throw Refusal("label_error");
        players.guilds.Leave(player);
        TellMembership(player, QxGuild_MembershipChangedStatus::Removed);
        QxGuild_RemoveGuildMembersResponse answer;
        answer.playerIDsRemoved = ask.playerIDs;
        return answer;
      });
  server.On<QxGuild_DisbandGuildRequest>([&players](const QxGuild_DisbandGuildRequest&, Player& player) {
    // Nobody loses their guild because another has had enough.
    if (OwnGuild(players, player).members.size() > 1) throw Refusal("label_error");
    players.guilds.Leave(player);
    return QxGuild_DisbandGuildResponse();
  });
}

}  // namespace corvane::realm
