#include "realm/game/Players.h"

#include "protocol/building.h"
#include "protocol/equipment.h"
#include "protocol/hero.h"
#include "protocol/inventory.h"
#include "protocol/team.h"
#include "realm/game/Collection.h"
#include "realm/game/Inhabitants.h"
#include "realm/game/Rewards.h"

namespace corvane::realm {
namespace {

std::uint64_t Mix(std::string_view text, std::uint64_t hash) {
  for (const char c : text) hash = (hash ^ static_cast<std::uint8_t>(c)) * 0x100000001b3;
  return hash;
}

/// Distributes the guild's experience to its members, most to the first.
void ShareExperience(const QxGuild& guild, Scores& scores) {
  std::int32_t left = guild.xp;
  for (const QxGuildMembership& member : guild.members) {
    const std::int32_t share = &member == &guild.members.back() ? left : left / 2;
    scores.Add(ExperienceBoard(guild), member.playerID, share);
    left -= share;
  }
}

/// Saved items can refer to others that could not be read.
void ForgetMissingItems(Player& player) {
  const auto isMissing = [](const QxGukey& key, const auto& items) {
    return !key.IsEmpty() && std::ranges::none_of(items, [&](const auto& item) { return item.uniqueID == key; });
  };
  for (QxItem_HeroItem& hero : player.heroes)
    for (QxEquipment_EquipmentSlot& slot : hero.equippedSlots)
      if (isMissing(slot.itemID, player.equipment)) slot.itemID = {};
  for (QxItem_EquipmentItem& piece : player.equipment) {
    if (isMissing(piece.equippedHeroID, player.heroes)) piece.equippedHeroID = {};
    for (QxEquipment_JewelSlot& socket : piece.jewelSlots)
      if (isMissing(socket.jewelID, player.jewels)) socket.jewelID = {};
  }
  for (QxItem_JewelItem& jewel : player.jewels)
    if (isMissing(jewel.equippedEquipmentID, player.equipment)) jewel.equippedEquipmentID = {};
  for (QxTeam_TeamData& team : player.teams)
    std::erase_if(team.heroes, [&](const QxGukey& hero) { return isMissing(hero, player.heroes); });
}

}  // namespace

Players::Players(Loop& loop, const Content& content, NewPlayer newPlayer, const JsonObject& world)
    : loop_(loop), content_(content), newPlayer_(std::move(newPlayer)) {
  const JsonObject table = JsonObject::Parse(inhabitants);
  if (world.Size() > 0) {
    FromJson(world, *this);
    for (const JsonValue& value : world.GetArray("players"))
      TryToRead("a player", [&] {
        JsonObject its;
        FromJson(value, its);  // throws if it is not an object
        const auto player = Make(QxGukey(its.Get<std::string>("id")));
        FromJson(its, *player);
        ForgetMissingItems(*player);
        AddPerksOfLevels(*player);  // the bonuses may have changed since
        for (const QxItem_HeroItem& hero : player->heroes)
          player->Of<Collection>().Add(player->Data(), hero);  // earlier versions did not add all of them
        players_[its.Get<std::string>("identity")] = player;
      });
  }
  const bool isNew = guilds.begin() == guilds.end();
  for (const JsonValue& value : isNew ? table.GetArray("guilds") : JsonArray()) {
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
  for (const QxGuild& guild : guilds)
    if (isNew) ShareExperience(guild, scores);
}

JsonObject Players::World() {
  JsonObject world = *ToJson(*this).AsObject();
  JsonArray all;
  for (const auto& [identity, player] : players_) {
    JsonObject its = *ToJson(*player).AsObject();
    its.Put("identity", identity);
    its.Put("id", player->id.ToString());
    all.Add(std::move(its));
  }
  world.Put("players", std::move(all));
  return world;
}

std::shared_ptr<Player> Players::Make(const QxGukey& id) {
  auto player = std::make_shared<Player>(loop_, content_, id);
  player->onPaid = [this, its = player.get()](const std::string& currency, std::int64_t amount) {
    CountForBoards(*this, *its, currency, amount);
  };
  return player;
}

Player& Players::Get(std::string_view identity, const NewPlayer& start, std::string_view language) {
  if (const auto known = players_.find(identity); known != players_.end()) return *known->second;
  QxGukey id(Mix(identity, 0xcbf29ce484222325), Mix(identity, 0x84222325cbf29ce4));
  while (Find(id)) ++id.c1;  // the device's first player has moved to another device
  const auto player = Make(id);
  start.Equip(*player, guilds, language);
  players_.emplace(identity, player);
  return *player;
}

void Players::Move(std::string_view device, const Player& to) {
  const auto from = std::ranges::find_if(players_, [&](const auto& entry) { return entry.second.get() == &to; });
  if (from == players_.end()) return;
  if (const auto other = players_.find(device); other != players_.end()) return from->second.swap(other->second);
  auto entry = players_.extract(from);
  entry.key() = device;
  players_.insert(std::move(entry));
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
