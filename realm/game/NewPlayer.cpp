#include "realm/game/NewPlayer.h"

#include <algorithm>

#include "gamedata/GameData.h"
#include "protocol/EnumNames.h"
#include "protocol/building.h"
#include "protocol/permissions.h"
#include "realm/game/Collection.h"
#include "realm/game/Guilds.h"
#include "realm/game/NewItems.h"
#include "realm/game/Player.h"
#include "realm/game/QuestLog.h"
#include "realm/game/Rewards.h"
#include "realm/game/Vouchers.h"

namespace corvane::realm {
namespace {

constexpr const char* builtIn = R"({
  "heroes": [
    {"key": "pistoleer_fire"}, {"key": "mossback_nature"}, {"key": "lampwright_water"}, {"key": "reedbow_nature"},
    {"key": "knight_fire"}, {"key": "xpmat_fire"}, {"key": "xpmat_water"}
  ],
  "equipment": [
    {"key": "power_weapon"}, {"key": "armor_chest"}, {"key": "hp_helm"}, {"key": "speed_boots"},
    {"key": "crit_ring", "rarity": "Rare"}, {"key": "crown_fire"}
  ],
  "jewels": [{"type": "Power"}, {"type": "HP"}, {"type": "Speed"}, {"type": "Ability"}],
  "vouchers": [
    {"brings": "5000 soft_currency"}, {"brings": "speed_ring:2"}, {"boost": "MissionXPIncrease", "minutes": 60},
    {"brings": "1 mystical_scroll", "waitsFor": "festival_lanterns"}
  ],
  "currencies": {
    "soft_currency": 50000, "hard_currency": 500, "basic_scroll": 5, "mystical_scroll": 1, "region_rift_nature": 1,
    "crown_currency": 20, "energy": 60, "temple_key": 5, "arena_energy": 5, "guild_war_energy": 5,
    "hero_event_energy": 5, "hero_vault_energy": 5, "dungeon_event_key": 5, "coop_dungeon_energy": 5
  }
})";

/// Default values of every account.
constexpr const char* everybody = R"({
  "airships": 3,
  "buildings": {
    "barracks": 1, "summon": 1, "equipment": 1, "store": 1, "fusion": 0, "materiallab": 0, "artifactSummon": 0,
    "heroCrafting": 0
  },
  "storyRegions": [{"key": "story_1"}],
  "perks": {
    "MaxEnergy": 60, "EnergyPerMin": 0.2, "MaxKeys": 5, "TempleKeysPerMin": 0.02,
    "MaxArenaTokens": 5, "ArenaTokensPerMin": 0.02, "MaxGuildWarEnergy": 5, "GuildWarEnergyPerMin": 0.02,
    "MaxHeroEventEnergy": 5, "HeroCoreMultiOpenCount": 10, "RaidAmountLimit": 10, "AttackOrderSelectorUnlocked": 1
  }
})";

const JsonObject& RecordOf(const JsonValue& value) {
  if (const JsonObject* record = value.AsObject()) return *record;
  throw FormatError("Invalid table for new players: " + value.ToJson());
}

/// Returns the object with this name, or an empty one.
JsonObject Members(const JsonObject& table, const char* name) {
  return table.Has(name) ? table.GetObject(name) : JsonObject();
}
template <class Make>
void ForEach(const JsonObject& table, const char* name, const Make& make) {
  if (table.Has(name))
    for (const JsonValue& value : table.GetArray(name)) make(RecordOf(value));
}

void PutOn(QxItem_HeroItem& hero, QxItem_EquipmentItem& piece) {
  piece.equippedHeroID = hero.uniqueID;
  QxEquipment_EquipmentSlot& slot = hero.equippedSlots.emplace_back();
  slot.slotType = piece.slotType;
  slot.itemID = piece.uniqueID;
  hero.hasArtifact |= !piece.artifactKey.empty();
}

void AddHero(Player& player, const JsonObject& row) {
  QxItem_HeroItem record =
      NewHero(player.Data(), row.Get<std::string>("key"), row.Get("stars", 0), row.Get("level", 1));
  record.rank = row.Get("rank", 1);
  record.rankXP = row.Get("rankXp", std::int64_t{0});
  record.isAscended = row.Get("ascended", false);
  record.isActive = !row.Get("reserve", false);
  const HeroData& kind = player.Data().heroData[record.heroKey];
  const auto& most = record.isAscended ? kind.abilityUpgradesAscended : kind.abilityUpgrades;
  for (std::size_t i = 0; i < 4; ++i) record.abilityUpgradeCount[i] = std::min(row.Get("skills", 0), most[i + 1]);
  QxItem_HeroItem& hero = player.Add(std::move(record));
  if (!row.Has("wears")) return;
  for (const char* slot : {"helm", "chest", "boots", "weapon", "ring", "gloves"})
    PutOn(hero, player.Add(NewEquipment(player.Data(), row.Get<std::string>("wears") + '_' + slot, hero.stars,
                                        hero.stars * 2, QxEquipment_Rarity::Rare)));
}

void AddVouchers(Player& player, const JsonObject& row) {
  constexpr const char* subject = "voucher_subject_welcome";
  for (int i = row.Get("count", 1); i > 0; --i) {
    if (row.Has("boost"))
      SendBoost(player, convertToEnum<QxAccount_PerkType>(row.Get<std::string>("boost")), row.Get("minutes", 60),
                subject);
    else
      SendVoucher(player, ReadRewards(row.Get<std::string>("brings")).at(0), subject);
    player.Of<Vouchers>().back().waitsFor = row.Get("waitsFor", std::string());
  }
}

void AddStoryRegion(Player& player, const JsonObject& row) {
  auto& region = player.map.storyRegions.emplace_back();
  region.isNull = false;
  region.regionID = player.NewKey();
  region.regionKey = row.Get<std::string>("key");
  region.regionLevel = 1;
  region.highestNode = row.Get("highestNode", 0);
  region.currentDifficulty = row.Get<std::string>("currentDifficulty", "story_diff01");
  if (row.Has("completedDifficulties"))
    region.completedDifficulties = row.GetList<std::string>("completedDifficulties");
  player.Data().storyRegionData.At(region.regionKey);
}

void AddDungeon(Player& player, const JsonObject& row) {
  auto& region = player.map.coopRegions.emplace_back();
  region.isNull = false;
  region.regionID = player.NewKey();
  region.regionKey = row.Get<std::string>("key");
  region.regionLevel = 1;
  region.activeTimeSpanKey = player.Data().regionSchedulesData.At(region.regionKey).GetOr("activeTimespan", "");
  region.floorsAttempted = region.floorsDefeated = row.Get("floors", 0);
}

}  // namespace

NewPlayer::NewPlayer(const std::string& json) : table_(JsonObject::Parse(json.empty() ? builtIn : json)) {}

void NewPlayer::Equip(Player& player, Guilds& guilds, std::string_view language) const {
  JsonObject table = JsonObject::Parse(everybody);
  for (const auto& [name, value] : table_) table.Put(name, value);

  const std::string nameless = language == "German" ? "Spieler " : "Player ";
  player.account.accountName = table.Get("name", nameless + player.id.ToString().substr(0, 4));
  player.account.accountXp = table.Get("accountXp", 0);
  player.account.accountVIPXp = table.Get("vipXp", 0);
  player.account.accountEmblemID = table.Get<std::string>("emblem", "");
  player.account.newPlayerCalendarVersion = 1;
  player.Of<QxPermissions_PermissionsData>().developerPermissions = table.Get("developer", false);
  player.capacity = table.Get("capacity", 0);
  player.created = player.created - TimeSpan::FromDays(table.Get("daysAgo", 0));
  for (int i = table.Get<int>("airships"); i > 0; --i) player.Add(QxItem_AirshipItem());
  for (const auto& [key, amount] : Members(table, "currencies")) player.currencies[key] = amount.To<std::int64_t>();

  ForEach(table, "heroes", [&](const JsonObject& row) { AddHero(player, row); });
  player.Of<Collection>().unseen.clear();  // only later heroes are marked as new
  ForEach(table, "equipment", [&](const JsonObject& row) {
    auto& piece =
        player.Add(NewEquipment(player.Data(), row.Get<std::string>("key"), row.Get("stars", 1), row.Get("level", 1),
                                convertToEnum<QxEquipment_Rarity>(row.Get<std::string>("rarity", "Normal"))));
    if (row.Has("wornBy")) PutOn(player.heroes.at(row.Get<std::size_t>("wornBy")), piece);
  });
  ForEach(table, "jewels", [&](const JsonObject& row) {
    player.Add(NewJewel(convertToEnum<QxEquipment_JewelType>(row.Get<std::string>("type")), row.Get("stars", 1),
                        row.Get("level", 1)));
  });
  ForEach(table, "vouchers", [&](const JsonObject& row) { AddVouchers(player, row); });
  for (const auto& [key, level] : Members(table, "buildings")) {
    auto& building = player.buildings.emplace_back();
    building.type = QxItem_InventoryType::Building;
    building.uniqueID = player.NewKey();
    building.quantity = 1;
    building.buildingKey = key;
    building.level = level.To<int>();
  }
  ForEach(table, "storyRegions", [&](const JsonObject& row) { AddStoryRegion(player, row); });
  ForEach(table, "dungeons", [&](const JsonObject& row) { AddDungeon(player, row); });
  for (const auto& [name, value] : Members(table, "perks")) {
    auto& perk = player.perks.emplace_back();
    perk.perkType = convertToEnum<QxAccount_PerkType>(name);
    QxAccount_PerkMod& mod = perk.mods.emplace_back();
    mod.data = value.To<float>();
    mod.source = "account";
  }
  AddPerksOfLevels(player);
  const JsonObject quests = Members(table, "quests");
  for (const auto& [list, state] :
       {std::pair("rewarded", QuestState::Rewarded), std::pair("completed", QuestState::Completed)})
    if (quests.Has(list))
      for (const std::string& key : quests.GetList<std::string>(list)) player.Of<QuestLog>().quests[key].state = state;

  if (const JsonObject guild = Members(table, "guild"); guild.Size() > 0) {
    const auto name = guild.Get<std::string>("name");
    QxGuild* found = guilds.Find(name);
    guilds.Join(player, found ? *found : guilds.Found(name),
                convertToEnum<QxGuild_Grade>(guild.Get<std::string>("grade", "member")));
  }

  QxTeam_TeamData& team = player.teams.emplace_back();
  team.teamID = player.NewKey();
  team.teamName = "1";
  for (const QxItem_HeroItem* hero : player.TeamOf({})) team.heroes.push_back(hero->uniqueID);
}

}  // namespace corvane::realm
