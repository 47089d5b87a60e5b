/*
 * Holds the current game data object and fills new ones from a source of files. The constructor
 * works in a fixed order: it reads the files, checks that certain tables have rows, and then
 * derives the values that need finished tables. An error in any of these steps leaves the
 * constructor as an exception, so no half-filled object can reach `SetCurrent`, which the caller
 * has to call separately.
 */
#include "gamedata/GameData.h"

namespace corvane {
namespace {

// Null until the first `SetCurrent`. Replacing it gives up just this reference, so code that holds
// a share keeps the older data alive.
GameData::Share current;

/// Settings that are read without a default.
constexpr const char* neededTunables[] = {"armorDilutionFactor",
                                          "autoplaySettings",
                                          "coopDungeonEnergyPerMin",
                                          "daily_reset_hour",
                                          "dungeonEventKeysPerMin",
                                          "guilds_unlockedLevel",
                                          "heroEventEnergyPerMin",
                                          "heroVaultEnergyPerMin",
                                          "lapsed_player_calendar_id",
                                          "hours_til_lapsed_player_calendar_expires",
                                          "maxCoopDungeonEnergy",
                                          "main_hud_daily_login_unlock_story_key",
                                          "maxDungeonEventKeys",
                                          "maxHeroVaultEnergy",
                                          "max_equipment_levels",
                                          "new_player_calendar_id",
                                          "prompt_hero_missing_equipment",
                                          "speedBarMax",
                                          "stat_floors",
                                          "timed_dialog_interval_seconds"};

constexpr std::pair<AutoplaySpeedSettings, std::string_view> speedNames[] = {
    {AutoplaySpeedSettings::Normal, "Normal"},
    {AutoplaySpeedSettings::Fast, "Fast"},
    {AutoplaySpeedSettings::Fastest, "Fastest"}};

/// Finds the highest level for each number of stars, up to the first gap.
std::map<std::int32_t, std::int32_t> HighestLevels(const CSVRowByKey& levels) {
  std::map<std::int32_t, std::int32_t> highest;
  for (std::int32_t stars = 1; stars <= 10; ++stars) {
    // The access inserts 0, so numbers of stars without any levels get an entry too. With the keys
    // "3_1", "3_2" and "3_4" the loop stops at the missing "3_3" and the entry for 3 is 2.
    std::int32_t& level = highest[stars];
    while (levels.Has(std::to_string(stars) + '_' + std::to_string(level + 1))) ++level;
  }
  return highest;
}

}  // namespace

const GameData& GameData::Current() {
  if (current) return *current;
  throw NullError("The game data isn't loaded yet.");
}
bool GameData::IsLoaded() { return current != nullptr; }
// `Current()` is called for its check: before the first load it throws, so callers don't get a
// null share.
GameData::Share GameData::CurrentShare() { return Current(), current; }
void GameData::SetCurrent(Share data) { current = std::move(data); }

GameData::GameData(const Source& source) {
  // The files must come first, because the later steps read the tables that the file jobs have
  // filled.
  ReadFiles(source);
  CheckRows();
  ReadEquipmentSets();
  equipmentMaxLevelForStarsData = HighestLevels(equipmentLevelsData);
  jewelMaxLevelForStarsData = HighestLevels(jewelLevelsData);
}

// Runs as the reader of one file while other files may be read on other threads, so it must not
// use members that other readers fill.
void GameData::ReadTunables(std::string_view text) {
  gameDefs = JsonObject::Parse(text);
  for (const char* name : neededTunables) gameDefs.At(name);

  RANK_VERSION = gameDefs.Get("rankup_version", 0);
  for (const auto& [speed, name] : speedNames) {
    const JsonObject& settings = gameDefs.GetObject("autoplaySettings").GetObject(name);
    autoplaySettings[speed] = {settings.Get("mult", 1.0f), settings.Get("actionCam", true)};
  }
  const JsonObject& maxLevels = gameDefs.GetObject("max_equipment_levels");
  for (const auto& [slot, levels] : maxLevels)
    equipmentMaxLevelOverride.Put(slot, maxLevels.GetList<std::int32_t>(slot));
}

void GameData::ReadEquipmentSets() {
  // The cells contain percentages: 25 gives 0.25. A missing row is an error, while a row without a
  // value in the column gives 0.
  const auto share = [this](const char* set, const char* column) {
    const Row row = equipmentSetData.Find(set);
    if (!row) throw FormatError("equipment_sets: there must be a row '" + std::string(set) + "'.");
    return row.Has(column) ? row.Get<float>(column) / 100 : 0;
  };
  SUPERCRIT_CHANCE = share("supercrit", "setBonusVar2");
  SUPERCRIT_MULT = share("supercrit", "setBonusVar3");
  HEAL_HOTS_CHANCE = share("heal", "setBonusVar3");
  DODGE_REFLECT_AMOUNT = share("dodge", "setBonusVar3");
  ANCIENTBLOCK_REFLECT_AMOUNT = share("ancientblock", "setBonusVar3");
}

void GameData::CheckRows() const {
  const auto needRows = [](const char* name, const auto& table) {
    if (table.Size() == 0) throw FormatError(std::string(name) + ": there must be at least one row.");
  };
  needRows("currencies", currencyData);
  needRows("heroes", heroData);
  needRows("hero_levels", heroLevelsData);
  needRows("hero_stars", heroStarsData);
  needRows("player_account", accountData);
  needRows("region_types", regionTypesData);
  needRows("story_regions", storyRegionData);
  needRows("zones", zoneData);
}

}  // namespace corvane
