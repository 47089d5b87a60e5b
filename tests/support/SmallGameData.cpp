/*
 * Builds game data from a few short texts, so that a test states just the rows it cares about. The
 * caller's texts are laid over a map of defaults, the result becomes a lookup function, and
 * GameData is built on that function. Quests take a second path as well: they are written to a
 * database file, which is opened and attached before the data is handed out as const.
 */
#include "support/SmallGameData.h"

#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "gamedata/GameData.h"
#include "gamedata/GameDatabase.h"

namespace corvane {

std::function<AssetData(std::string_view name)> SmallGameFiles(Texts given) {
  Texts files = {
      {"currencies", "currencyKey\ngold"},
      {"heroes", "heroKey\nsquire"},
      {"hero_levels", "level\n1"},
      {"hero_stars", "stars\n1"},
      {"player_account", "level\n1"},
      {"region_types", "regionType\nplain"},
      {"story_regions", "regionKey\nmeadow"},
      {"zones", "zoneKey\nnorth"},
      {"equipment_sets", "setKey,setBonusVar2,setBonusVar3\nsupercrit,10,200\nheal,,20\ndodge,,20\nancientblock,,20"},
  };
  JsonObject defs = JsonObject::Parse(R"({
    "armorDilutionFactor": 300, "autoplaySettings": {"Normal": {}, "Fast": {"mult": 2}, "Fastest": {"mult": 3}},
    "coopDungeonEnergyPerMin": 1, "daily_reset_hour": 5, "dungeonEventKeysPerMin": 1, "guilds_unlockedLevel": 5,
    "heroEventEnergyPerMin": 1, "heroVaultEnergyPerMin": 1, "hours_til_lapsed_player_calendar_expires": 100,
    "lapsed_player_calendar_id": "lapsed", "main_hud_daily_login_unlock_story_key": "meadow",
    "maxCoopDungeonEnergy": 10, "maxDungeonEventKeys": 10, "maxHeroVaultEnergy": 10, "max_equipment_levels": {},
    "new_player_calendar_id": "new", "prompt_hero_missing_equipment": true, "speedBarMax": 200, "stat_floors": {}, "timed_dialog_interval_seconds": 20})");
  // Merging looks at top-level names only: a given "autoplaySettings" is put in as a whole,
  // without the default speeds it leaves out.
  if (given.contains("game_defs"))
    for (const auto& [name, value] : JsonObject::Parse(given["game_defs"])) defs.Put(name, value);
  given["game_defs"] = defs.ToJson();
  // A given text replaces the whole default file, so {"heroes", "heroKey\nknight"} leaves no
  // squire. The merged settings must already be in given here, or they would be lost.
  for (auto& [name, text] : given) files.insert_or_assign(name, std::move(text));

  // The map is captured by value because the returned function outlives this call.
  return [files](std::string_view name) {
    const auto file = files.find(name);
    return AssetData(file == files.end() ? "" : file->second);
  };
}

std::shared_ptr<const GameData> SmallGameData(Texts given) {
  // Must come before given is moved away below. If there are no quests, the index operator adds an
  // empty text for them.
  const Table quests("quests", given["quests"], Table::Cells::Plain);
  const engine::TemporaryFolder folder;
  engine::Files::Write(folder / "game.db", GameDatabase::Make({}, {&quests, 1}), engine::Files::Flush::No);
  const auto data = std::make_shared<GameData>(SmallGameFiles(std::move(given)));
  data->database = std::make_shared<GameDatabase>(folder / "game.db");  // stays open when deleted
  return data;
}

}  // namespace corvane
