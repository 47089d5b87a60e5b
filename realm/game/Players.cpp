#include "realm/game/Players.h"

#include "realm/game/Inhabitants.h"

namespace corvane::realm {
namespace {

std::uint64_t Mix(std::string_view text, std::uint64_t hash) {
  for (const char c : text) hash = (hash ^ static_cast<std::uint8_t>(c)) * 0x100000001b3;
  return hash;
}

/// As if its members had given all that the guild has, the first the most.
void ShareExperience(const QxGuild& guild, Scores& scores) {
  std::int32_t left = guild.xp;
  for (const QxGuildMembership& member : guild.members) {
    const std::int32_t share = &member == &guild.members.back() ? left : left / 2;
    scores.Add(ExperienceBoard(guild), member.playerID, share);
    left -= share;
  }
}

}  // namespace

Players::Players(Loop& loop, const Content& content, NewPlayer newPlayer)
    : loop_(loop), content_(content), newPlayer_(std::move(newPlayer)) {
  const JsonObject table = JsonObject::Parse(inhabitants);
  for (const JsonValue& value : table.GetArray("guilds")) {
    const JsonObject& row = *value.AsObject();
    QxGuild& guild = guilds.Found(row.Get<std::string>("name"));
    guild.emblemID = row.Get<std::string>("emblem");
    guild.xp = row.Get<int>("xp");
    guild.open = row.Get<bool>("open");
    guild.maxMembers = row.Get("maxMembers", RoomIn(content.Data(), guild));
    guild.motto = row.Get<std::string>("motto");
    guild.announcement = row.Get<std::string>("announcement");
  }
  for (const JsonValue& value : table.GetArray("players")) {
    const JsonObject& row = *value.AsObject();
    inhabitants_.push_back(&Get(row.Get<std::string>("name"), NewPlayer(row)));
  }
  for (const QxGuild& guild : guilds) ShareExperience(guild, scores);
}

Player& Players::Get(std::string_view identity, const NewPlayer& start, std::string_view language) {
  std::shared_ptr<Player>& player = players_[std::string(identity)];
  if (!player) {
    const QxGukey id(Mix(identity, 0xcbf29ce484222325), Mix(identity, 0x84222325cbf29ce4));
    auto fresh = std::make_shared<Player>(loop_, content_, id);
    start.Equip(*fresh, guilds, language);
    fresh->onPaid = [this, its = fresh.get()](const std::string& currency, std::int64_t amount) {
      CountForBoards(*this, *its, currency, amount);
    };
    player = std::move(fresh);
  }
  return *player;
}

void Players::Move(std::string_view device, const Player& to) {
  for (auto& [from, player] : players_)
    if (player.get() == &to) return std::swap(player, players_[std::string(device)]);
}

void Players::Forget(Player& player) {
  guilds.Leave(player);
  std::erase_if(players_, [&](const auto& entry) { return entry.second.get() == &player; });
}

std::shared_ptr<Player> Players::Find(const QxGukey& id) const {
  for (const auto& [device, player] : players_)
    if (player->id == id) return player;
  return nullptr;
}
std::shared_ptr<Player> Players::Find(std::string_view id) const {
  return QxGukey::IsGukey(id) ? Find(QxGukey(id)) : nullptr;
}

}  // namespace corvane::realm
