#include "realm/game/Guilds.h"

#include <algorithm>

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

void Guilds::Join(Player& player, QxGuild& guild, QxGuild_Grade grade) {
  Leave(player);
  player.guild = guild.guildID;
  QxGuildMembership& member = guild.members.emplace_back();
  member.guildID = guild.guildID.ToString();
  member.playerID = player.id.ToString();
  member.grade = convertToString(grade);
  ++guild.memberCount;
}

void Guilds::Leave(Player& player) {
  if (QxGuild* guild = Find(player.guild)) {
    std::erase_if(guild->members, [&](const auto& member) { return member.playerID == player.id.ToString(); });
    guild->memberCount = static_cast<std::int32_t>(guild->members.size());
    if (guild->members.empty()) guilds_.erase(guilds_.begin() + (guild - guilds_.data()));
  }
  player.guild = {};
}

}  // namespace corvane::realm
