#include "protocol/guild.h"

#include <functional>
#include <optional>

#include "foundation/Numbers.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "protocol/debug.h"
#include "realm/answers/Answers.h"
#include "realm/answers/GuildMembers.h"
#include "realm/chat/Talk.h"
#include "realm/game/GameServer.h"
#include "realm/game/Inhabitants.h"
#include "realm/game/Offers.h"
#include "realm/game/QuestLog.h"
#include "realm/game/Rewards.h"

namespace corvane::realm {
namespace {

/// Counts characters as players see them, not bytes.
bool IsLongerThan(std::string_view text, std::ptrdiff_t letters) {
  return std::ranges::count_if(text, [](char byte) { return (byte & 0xC0) != 0x80; }) > letters;
}

void Refuse(std::string_view reason) { throw Refusal(std::string(reason)); }

/// Throws Refusal if the name is invalid or taken by a guild other than `own`.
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

/// Missing settings stay unchanged.
struct Settings {
  std::optional<std::string> name = {}, emblemID = {}, motto = {}, announcement = {};
  std::optional<bool> open = {};
};

/// Applies all settings or none. Only the leader can change name and emblem.
void Change(Players& players, Player& player, Settings to) {
  // Clients also send back unchanged texts, which `InTheEyesOf` may have translated.
  for (std::optional<std::string>* text : {&to.motto, &to.announcement})
    for (const auto& [english, german] : guildTextsInGerman)
      if (*text == german) *text = english;
  QxGuild& guild = players.guilds.Of(player);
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
  TellMembers(players, guild, player);
}

void AnswerSettings(GameServer& server) {
  Players& players = server.GetPlayers();
  server.On<QxGuild_UpdateGuildRequest>([&players](const QxGuild_UpdateGuildRequest& ask, Player& player) {
    Settings to{.motto = ask.motto, .announcement = ask.announcement, .open = ask.open};
    if (!ask.name.empty()) to.name = ask.name;
    Change(players, player, to);  // the emblem has its own request, and experience cannot be set
    if (!ask.owner.empty()) HandOver(players, players.guilds.Of(player), player, ask.owner);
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

/// Returns the rewards that each member gets for new guild levels.
std::vector<Reward> RewardsBetween(const GameData& data, std::int32_t before, std::int32_t level) {
  std::vector<Reward> rewards;
  const auto& levels = data.guildLevelsRewardsData;
  for (auto reached = static_cast<std::size_t>(before); reached < std::min<std::size_t>(level, levels.Size());
       ++reached)
    std::ranges::copy(ReadRewards(levels[reached].GetOr("rewardItems", "")), std::back_inserter(rewards));
  return rewards;
}

/// Adds a member's gift to the guild's experience and informs all members.
void Raise(Players& players, const Player& giver, QxGuild& guild, std::int32_t xp) {
  players.scores.Add(ExperienceBoard(guild), giver.id.ToString(), xp);
  const GameData& data = giver.Data();
  const std::int32_t before = LevelOf(data, guild);
  QxGuild_LevelUpMessage risen;
  risen.previousGuildXp = guild.xp;
  guild.xp = SaturatingAdd(guild.xp, xp);
  const std::int32_t level = LevelOf(data, guild);
  guild.maxMembers = std::max(guild.maxMembers, RoomIn(data, guild));
  QxGuild_GuildXPUpdateMessage update;
  update.guildXPTotal = risen.newGuildXp = guild.xp;
  for (const QxGuildMembership& member : guild.members) {
    const auto player = players.Find(member.playerID);
    if (!player) continue;
    LimitAscension(*player, &guild);
    player->Push(update);
    if (level == before) continue;
    risen.rewards = Grant(*player, RewardsBetween(data, before, level));
    player->Push(risen);
    if (!player->Online()) player->Of<MissedGuildNews>().hasRisen = true;
  }
}

/// For testers: sets the guild's experience to the start of the level.
void SetLevel(Players& players, const QxDebug_SetGuildLevelMessage& ask, const Player& player) {
  QxGuild& guild = players.guilds.Of(player);
  const auto& levels = player.Data().guildLevelsData;
  const auto level = std::clamp<std::size_t>(static_cast<std::size_t>(std::max(ask.level, 1)), 1, levels.Size());
  const std::int32_t xp = levels[level - 1].GetOr("xpRequired", 0);
  guild.xp = std::min(guild.xp, xp);
  Raise(players, player, guild, xp - guild.xp);
}

constexpr double secondsToGiveToo = 60;

/// An inhabitant of the guild makes a gift, too.
void FollowExample(Players& players, Player& player) {
  player.After(secondsToGiveToo, [&players](Player& giver) {
    QxGuild* guild = players.guilds.Find(giver.guild);
    const auto mate = std::ranges::find(players.Inhabitants(), giver.guild, [](const Player* p) { return p->guild; });
    if (guild && mate != players.Inhabitants().end()) Raise(players, **mate, *guild, 50);
  });
}

void AnswerGifts(GameServer& server) {
  Players& players = server.GetPlayers();
  server.On<QxDebug_SetGuildLevelMessage>(
      [&players](const QxDebug_SetGuildLevelMessage& ask, Player& player) { SetLevel(players, ask, player); });
  server.On<QxGuild_DoContributionRequest>([&players](const QxGuild_DoContributionRequest& ask, Player& player) {
    QxGuild& guild = players.guilds.Of(player);
    const Offer offer = FindOffer(player.Data(), ask.contributionOfferID);
    if (offer.guildXp == 0) Refuse("store_purchase_offer_notavailable");
    Redeem(player, offer);
    QxGuild_DoContributionResponse answer;
    answer.prevGuildXPTotal = guild.xp;
    Raise(players, player, guild, offer.guildXp);
    FollowExample(players, player);
    Score(player, QxQuest_ObjectiveType::GuildContribution, offer.id);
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

/// Returns the guild with the texts of inhabitants in the player's language.
QxGuild InTheEyesOf(Player& player, QxGuild guild) {
  if (player.Of<Tongue>().isGerman)
    for (std::string* text : {&guild.motto, &guild.announcement})
      for (const auto& [english, german] : guildTextsInGerman)
        if (*text == english) *text = german;
  return guild;
}

template <class Answer>
Answer AnswerWithGuilds(const Players& players, Player& player, const std::function<bool(const QxGuild&)>& isMeant) {
  Answer answer;
  for (const QxGuild& guild : players.guilds)
    if (isMeant(guild)) answer.guilds.push_back(InTheEyesOf(player, guild));
  return answer;
}

/// Lets two inhabitants who are not leaders ask to join.
void AskTwoToJoin(Players& players, const QxGuild& guild) {
  int asked = 0;
  for (const Player* inhabitant : players.Inhabitants()) {
    const QxGuild* own = players.guilds.Find(inhabitant->guild);  // null if a player has dismissed the inhabitant
    if (asked == 2 || (own && HasGrade(*own, *inhabitant, QxGuild_Grade::owner))) continue;
    AskToJoin(players, *inhabitant, guild);
    ++asked;
  }
}

}  // namespace

void AnswerGuilds(GameServer& server) {
  AnswerSettings(server);
  AnswerGifts(server);
  Players& players = server.GetPlayers();
  server.On<QxGuild_GetMyGuildInfoRequest>([&players](const QxGuild_GetMyGuildInfoRequest&, Player& player) {
    QxGuild_GetMyGuildInfoResponse answer;
    if (const QxGuild* guild = players.guilds.Find(player.guild)) answer.guild = InTheEyesOf(player, *guild);
    const MissedGuildNews missed = std::exchange(player.Of<MissedGuildNews>(), {});
    answer.isLevelChanged = missed.hasRisen;
    answer.membershipChangedStatus = missed.membership;
    return answer;
  });
  const auto isAmong = [](const std::vector<std::string>& ids) {
    return [&ids](const QxGuild& guild) { return std::ranges::count(ids, guild.guildID.ToString()) > 0; };
  };
  server.On<QxGuild_GetGuildInfoRequest>([&players, isAmong](const QxGuild_GetGuildInfoRequest& ask, Player& player) {
    return AnswerWithGuilds<QxGuild_GetGuildInfoResponse>(players, player, isAmong(ask.guildGukeys));
  });
  server.On<QxGuild_GetGuildSummaryRequest>(
      [&players, isAmong](const QxGuild_GetGuildSummaryRequest& ask, Player& player) {
        return AnswerWithGuilds<QxGuild_GetGuildSummaryResponse>(players, player, isAmong(ask.guildGukeys));
      });
  server.On<QxGuild_SuggestGuildRequest>([&players](const QxGuild_SuggestGuildRequest&, Player& player) {
    return AnswerWithGuilds<QxGuild_SuggestGuildResponse>(players, player, [](const QxGuild&) { return true; });
  });
  server.On<QxGuild_FindGuildRequest>([&players](const QxGuild_FindGuildRequest& ask, Player& player) {
    return AnswerWithGuilds<QxGuild_FindGuildResponse>(players, player,
                                                       [name = LowerCase(ask.name)](const QxGuild& guild) {
                                                         return LowerCase(guild.name).find(name) != std::string::npos;
                                                       });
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
    Score(player, QxQuest_ObjectiveType::GuildJoin, guild.name);
    AskTwoToJoin(players, guild);
    return QxGuild_CreateGuildResponse();
  });
}

}  // namespace corvane::realm
