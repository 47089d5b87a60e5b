#include "realm/game/Guilds.h"

#include <algorithm>

#include "gamedata/GameData.h"
#include "protocol/EnumNames.h"
#include "realm/game/Player.h"

namespace corvane::realm {

QxGuild& Guilds::Found(std::string_view name) {
  QxGuild& guild = guilds_.emplace_back();
  guild.name = name;
  guild.guildID = {0x6775696C64, ++founded_};
  guild.maxMembers = 30;
  guild.open = true;
  return guild;
}

QxGuild* Guilds::Find(const QxGukey& id) {
  const auto guild = std::ranges::find(guilds_, id, &QxGuild::guildID);
  return guild == guilds_.end() ? nullptr : &*guild;
}
QxGuild* Guilds::Find(std::string_view name) {
  const auto guild = std::ranges::find(guilds_, name, &QxGuild::name);
  return guild == guilds_.end() ? nullptr : &*guild;
}
QxGuild& Guilds::Of(const Player& player) {
  if (QxGuild* guild = Find(player.guild)) return *guild;
  throw Refusal("chat_no_guild_title");
}

void Guilds::Join(Player& player, QxGuild& guild, QxGuild_Grade grade) {
  Leave(player);
  player.guild = guild.guildID;
  QxGuildMembership& member = guild.members.emplace_back();
  member.guildID = guild.guildID.ToString();
  member.playerID = player.id.ToString();
  member.grade = convertToString(grade);
  ++guild.memberCount;
  std::erase_if(requests, [&](const QxGuildRequest& request) { return request.playerID == member.playerID; });
  LimitAscension(player, &guild);
}

void Guilds::Leave(Player& player) {
  if (QxGuild* guild = Find(player.guild)) {
    std::erase_if(guild->members, [&](const auto& member) { return member.playerID == player.id.ToString(); });
    guild->memberCount = static_cast<std::int32_t>(guild->members.size());
    if (guild->members.empty()) guilds_.remove_if([&](const QxGuild& other) { return &other == guild; });
  }
  player.guild = {};
  LimitAscension(player, nullptr);
}

void LimitAscension(Player& player, const QxGuild* guild) {
  constexpr const char* source = "guild";
  const std::int32_t highest = player.Data().gameDefs.GetOr("max_stat_ascension_level", 20);
  const auto limit = static_cast<float>(guild ? std::min(LevelOf(player.Data(), *guild), highest) : 0);
  auto perk = std::ranges::find(player.perks, QxAccount_PerkType::MaxAscensionLevel, &QxAccount_Perk::perkType);
  if (perk == player.perks.end()) {
    perk = player.perks.emplace(perk);
    perk->perkType = QxAccount_PerkType::MaxAscensionLevel;
    perk->mods.emplace_back().source = source;
  }
  QxAccount_PerkMod& mod = perk->mods.front();
  if (mod.source != source || std::exchange(mod.data, limit) == limit) return;
  QxAccount_PerksMessage news;
  news.perks = player.perks;
  player.Push(news);
}

QxGuildMembership* MembershipOf(QxGuild& guild, std::string_view playerID) {
  const auto member = std::ranges::find(guild.members, playerID, &QxGuildMembership::playerID);
  return member == guild.members.end() ? nullptr : &*member;
}

bool HasGrade(const QxGuild& guild, const Player& player, QxGuild_Grade grade) {
  return std::ranges::any_of(guild.members, [&](const QxGuildMembership& member) {
    return member.playerID == player.id.ToString() && member.grade == convertToString(grade);
  });
}

std::int32_t LevelOf(const GameData& data, const QxGuild& guild) {
  std::int32_t level = 0;
  for (const Row row : data.guildLevelsData) level += row.GetOr("xpRequired", 0) <= guild.xp;
  return level;
}

std::int32_t RoomIn(const GameData& data, const QxGuild& guild) {
  std::int32_t room = 30, left = LevelOf(data, guild);
  for (const Row row : data.guildLevelsRewardsData)
    if (left-- > 0 && row.GetOr("rewardsText", "").find("guild_level_text_members") != std::string::npos) room += 2;
  return room;
}

}  // namespace corvane::realm
