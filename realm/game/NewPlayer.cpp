#include "realm/game/NewPlayer.h"

#include "protocol/EnumNames.h"
#include "realm/game/Player.h"

namespace corvane::realm {
namespace {

// Keys and tunables are those of the tables in content/; "wornBy" is the position of a hero, from 0.
constexpr const char* builtIn = R"({
  "heroes": [
    {"key": "pistoleer_fire", "stars": 3},
    {"key": "mossback_nature", "stars": 3},
    {"key": "lampwright_water", "stars": 3},
    {"key": "reedbow_nature", "stars": 3},
    {"key": "knight_fire", "stars": 3},
    {"key": "pistoleer_water", "stars": 3},
    {"key": "pistoleer_light", "stars": 4},
    {"key": "stoker_dark", "stars": 4},
    {"key": "kitewing_shadow", "stars": 4},
    {"key": "mothseer_ethereal", "stars": 4},
    {"key": "xpmat_fire", "stars": 2},
    {"key": "xpmat_water", "stars": 2}
  ],
  "equipment": [
    {"key": "power_weapon", "slot": "weapon", "set": "power", "stat": "powerFlat", "wornBy": 0},
    {"key": "armor_chest", "slot": "chest", "set": "armor", "stat": "armorFlat", "wornBy": 0},
    {"key": "hp_helm", "slot": "helm", "set": "hp", "stat": "hpFlat", "wornBy": 1},
    {"key": "speed_boots", "slot": "boots", "set": "speed", "stat": "speedFlat"},
    {"key": "crit_ring", "slot": "ring", "set": "crit", "stat": "critPercent"}
  ],
  "jewels": [
    {"type": "Power", "stat": "powerFlat"},
    {"type": "HP", "stat": "hpFlat"},
    {"type": "Speed", "stat": "speedFlat"}
  ],
  "currencies": {
    "soft_currency": 50000, "hard_currency": 500, "basic_scroll": 5, "mystical_scroll": 1,
    "energy": 60, "temple_key": 5, "arena_energy": 5, "guild_war_energy": 5,
    "hero_event_energy": 5, "hero_vault_energy": 5, "dungeon_event_key": 5, "coop_dungeon_energy": 5
  },
  "buildings": {
    "barracks": 1, "summon": 1, "equipment": 1, "store": 1, "fusion": 0, "materiallab": 0, "artifactSummon": 0,
    "heroCrafting": 0
  },
  "airships": 3,
  "storyRegions": ["story_1"],
  "perks": {
    "MaxEnergy": 60, "EnergyPerMin": 0.2, "MaxKeys": 5, "TempleKeysPerMin": 0.02,
    "MaxArenaTokens": 5, "ArenaTokensPerMin": 0.02, "MaxGuildWarEnergy": 5, "GuildWarEnergyPerMin": 0.02,
    "MaxHeroEventEnergy": 5, "HeroCoreMultiOpenCount": 10, "RaidAmountLimit": 10, "MaxAscensionLevel": 5,
    "AttackOrderSelectorUnlocked": 1
  },
  "tunables": {
    "heroEventEnergyPerMin": 0.02, "maxHeroVaultEnergy": 5, "heroVaultEnergyPerMin": 0.02,
    "maxDungeonEventKeys": 5, "dungeonEventKeysPerMin": 0.02,
    "maxCoopDungeonEnergy": 5, "coopDungeonEnergyPerMin": 0.02
  }
})";

template <class Item>
Item Make(Player& player, QxItem_InventoryType type) {
  Item item;
  item.type = type;
  item.uniqueID = player.NewKey();
  item.quantity = 1;
  return item;
}

const JsonObject& RecordOf(const JsonValue& value) {
  if (const JsonObject* record = value.AsObject()) return *record;
  throw FormatError("What a new player begins with cannot be " + value.ToJson());
}

}  // namespace

NewPlayer::NewPlayer(const std::string& json) : table_(JsonObject::Parse(json.empty() ? builtIn : json)) {}

void NewPlayer::Equip(Player& player) const {
  player.account.accountName = "Player " + player.id.ToString().substr(0, 4);
  for (int i = table_.Get<int>("airships"); i > 0; --i)
    player.account.airships.push_back(Make<QxItem_AirshipItem>(player, QxItem_InventoryType::Airship));
  for (const auto& [key, amount] : table_.GetObject("currencies")) player.currencies[key] = amount.To<std::int64_t>();

  for (const JsonValue& value : table_.GetArray("heroes")) {
    const JsonObject& row = RecordOf(value);
    auto& hero = player.heroes.emplace_back(Make<QxItem_HeroItem>(player, QxItem_InventoryType::Hero));
    hero.heroKey = row.Get<std::string>("key");
    hero.stars = row.Get<int>("stars");
    hero.rank = 1;
    hero.ownerGukey = player.id;
  }
  for (const JsonValue& value : table_.GetArray("equipment")) {
    const JsonObject& row = RecordOf(value);
    auto& piece = player.equipment.emplace_back(Make<QxItem_EquipmentItem>(player, QxItem_InventoryType::Equipment));
    piece.equipmentKey = row.Get<std::string>("key");
    piece.slotType = convertToEnum<QxEquipment_SlotType>(row.Get<std::string>("slot"));
    piece.setType = convertToEnum<QxEquipment_SetType>(row.Get<std::string>("set"));
    piece.statType = convertToEnum<QxEquipment_StatType>(row.Get<std::string>("stat"));
    piece.stars = piece.level = 1;
    if (!row.Has("wornBy")) continue;
    QxItem_HeroItem& hero = player.heroes.at(row.Get<std::size_t>("wornBy"));
    piece.equippedHeroID = hero.uniqueID;
    QxEquipment_EquipmentSlot& slot = hero.equippedSlots.emplace_back();
    slot.slotType = piece.slotType;
    slot.itemID = piece.uniqueID;
  }
  for (const JsonValue& value : table_.GetArray("jewels")) {
    const JsonObject& row = RecordOf(value);
    auto& jewel = player.jewels.emplace_back(Make<QxItem_JewelItem>(player, QxItem_InventoryType::Jewel));
    jewel.jewelType = convertToEnum<QxEquipment_JewelType>(row.Get<std::string>("type"));
    jewel.primaryStat = convertToEnum<QxEquipment_StatType>(row.Get<std::string>("stat"));
    jewel.stars = jewel.level = 1;
  }
  for (const auto& [key, level] : table_.GetObject("buildings")) {
    auto& building = player.buildings.emplace_back(Make<QxItem_BuildingItem>(player, QxItem_InventoryType::Building));
    building.buildingKey = key;
    building.level = level.To<int>();
  }
  for (const JsonValue& key : table_.GetArray("storyRegions")) {
    auto& region = player.map.storyRegions.emplace_back();
    region.isNull = false;
    region.regionID = player.NewKey();
    region.regionKey = key.To<std::string>();
    region.regionLevel = 1;
  }
  for (const auto& [name, value] : table_.GetObject("perks")) {
    auto& perk = player.perks.emplace_back();
    perk.perkType = convertToEnum<QxAccount_PerkType>(name);
    QxAccount_PerkMod& mod = perk.mods.emplace_back();
    mod.data = value.To<float>();
    mod.source = "account";
    player.rates[name] = value.To<double>();
  }
  for (const auto& [name, value] : table_.GetObject("tunables")) player.rates[name] = value.To<double>();

  QxTeam_TeamData& team = player.teams.emplace_back();
  team.teamID = player.NewKey();
  team.teamName = "1";
  for (std::size_t i = 0; i < std::min<std::size_t>(5, player.heroes.size()); ++i)
    team.heroes.push_back(player.heroes[i].uniqueID);
}

}  // namespace corvane::realm
